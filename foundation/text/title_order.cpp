/*
 * Compares titles by a reduced form without case and accents, and turns text into capitals, both
 * by way of GLib's Unicode functions.
 */
#include "foundation/text/title_order.h"

#include <glib.h>

#include <memory>

using Letters = std::unique_ptr<char, decltype(&g_free)>;

// Letters without case and accents: an accent stands alone once a letter is taken apart.
static std::string PlainLetters(std::string_view title) {
    const Letters apart(g_utf8_normalize(title.data(), gssize(title.size()), G_NORMALIZE_ALL), &g_free);
    if (!apart) return std::string(title);  // no valid text
    const Letters folded(g_utf8_casefold(apart.get(), -1), &g_free);
    std::string plain;
    for (const char* at = folded.get(); *at; at = g_utf8_next_char(at)) {
        if (!g_unichar_ismark(g_utf8_get_char(at))) plain.append(at, size_t(g_utf8_next_char(at) - at));
    }
    return plain;
}

int CompareTitles(std::string_view first, std::string_view second) {
    const int order = PlainLetters(first).compare(PlainLetters(second));
    // "Água" and "agua" both reduce to "agua", so their bytes decide. The result is 0 only for
    // identical titles, which keeps a sorted list in a fixed order.
    return order ? order : first.compare(second);
}

std::string InCapitals(std::string_view text) {
    if (!g_utf8_validate(text.data(), gssize(text.size()), nullptr)) return std::string(text);
    // The string is copied before the temporary frees GLib's buffer.
    return Letters(g_utf8_strup(text.data(), gssize(text.size())), &g_free).get();
}
