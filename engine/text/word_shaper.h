#pragma once
#include <span>
#include <string_view>

#include "engine/text/shaped_text.h"

struct _PangoItem;

// The glyphs of a part of an item. `character` counts from the part's start. Words of scripts whose letters stand alone
// are remembered, since texts repeat them all the time. The glyphs hold until the next call.
std::span<const ShapedGlyph> ShapeWord(const _PangoItem& item, std::uint16_t font, std::string_view word);
bool HasSeparateWords(const _PangoItem& item);
