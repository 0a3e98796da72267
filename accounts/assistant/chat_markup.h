#pragma once
#include <string>
#include <string_view>

// Answers come in Markdown. This gives the tags of our labels: headings, bold, italic, struck, code, lists, quotes, tables as
// lines, and links to the web. What isn't closed stands as it was written, and tags in the text mean nothing.
std::string TagsFromMarkdown(std::string_view markdown);

// Takes out the links that lead to a file; of several empty lines one stays.
std::string WithoutFileLink(std::string_view text, std::string_view filePath);

// The longest start of the text that isn't larger than this and ends with a line, a word or at least a letter.
std::string_view StartOf(std::string_view text, size_t size);
