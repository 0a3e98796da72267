#pragma once
#include <string>
#include <string_view>

// Web addresses as texts.

// True for http and https with a host, and nothing in it that an address can't hold.
bool IsWebAddress(std::string_view address);

std::string EscapeUrl(std::string_view text);    // everything but letters, digits and "-_.~"
std::string UnescapeUrl(std::string_view text);  // "+" counts as a blank
