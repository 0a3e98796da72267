#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>

// Finds where words may break, by the patterns that Liang's method uses: digits between letters, of which
// the highest at a place counts; odd ones allow a break.
class Hyphenator {
public:
    explicit Hyphenator(std::string_view patterns);

    // Soft hyphens in each run of more than 5 letters, but not in the last run unless all of `word` is one.
    std::string HyphenateWord(std::string_view word) const;

private:
    std::string HyphenateRun(const std::u32string& letters) const;

    std::unordered_map<std::u32string, std::string> levels_;  // letters to the digits around them
    size_t longest_ = 0;
};

// Soft hyphens for justified texts, in the translator's language. Tags in angle brackets stay as they are.
class TextJustificationHyphenSupporter {
public:
    static void Initialize();  // after a change of language; the patterns are read on first use
    static std::string GetHyphenization(const std::string& fulltext);
    static std::string GetWordHyphenization(const std::string& word);
};

// The pattern file of a language: shipped with the app, or installed on the system.
class ResourcesPatternsLoader {
public:
    explicit ResourcesPatternsLoader(std::string patternsFileName) : patternsFilePath(std::move(patternsFileName)) {}
    std::string LoadPatterns() const;

    std::string patternsFilePath;
};
