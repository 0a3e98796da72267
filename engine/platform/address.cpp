/*
 * Tells web addresses from other texts, and turns texts into the percent form of addresses and
 * back. Nothing here reports an error: unfit text gives false or is kept as it stands.
 */
#include "engine/platform/address.h"

#include <algorithm>
#include <charconv>

#include "engine/core/text.h"

bool IsWebAddress(std::string_view address) {
    const size_t colon = address.find("://");
    if (colon == address.npos) return false;
    const std::string scheme = ToLowerAscii(address.substr(0, colon));
    const std::string_view rest = address.substr(colon + 3);
    const auto isPlain = [](char c) { return static_cast<unsigned char>(c) > ' ' && c != 127; };
    return (scheme == "http" || scheme == "https") && !rest.empty() && rest[0] != '/' &&
           std::ranges::all_of(rest, isPlain);
}

std::string EscapeUrl(std::string_view text) {
    constexpr std::string_view kPlain = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_.~";
    constexpr std::string_view kDigits = "0123456789ABCDEF";
    std::string escaped;
    for (const char c : text) {
        if (kPlain.find(c) != kPlain.npos) {
            escaped += c;
        } else {
            // Unsigned, so that the shift can't go negative for UTF-8: 0xC3 gives the digits 12
            // and 3, so %C3.
            const auto byte = static_cast<unsigned char>(c);
            escaped += {'%', kDigits[byte >> 4], kDigits[byte & 15]};
        }
    }
    return escaped;
}

std::string UnescapeUrl(std::string_view text) {
    std::string plain;
    for (size_t i = 0; i < text.size(); ++i) {
        unsigned code = 0;
        const char* digits = text.data() + i + 1;
        // Both digits must be there and be hexadecimal; else the percent sign stays, as in %zz or
        // a %4 at the end.
        if (text[i] == '%' && i + 2 < text.size() && std::from_chars(digits, digits + 2, code, 16).ptr == digits + 2) {
            plain += char(code);
            i += 2;
        } else {
            plain += text[i] == '+' ? ' ' : text[i];
        }
    }
    return plain;
}
