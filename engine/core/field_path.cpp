/*
 * Turns text such as "Image.color.a" into a class, a field and a channel number, checking each
 * step against the registered classes. On failure it returns false with a message in error, and
 * path may be left partly filled.
 */
#include "engine/core/field_path.h"

#include "engine/core/text.h"

// The letter's place in xyzw, else in rgba: "a" gives 3, as "w" does. Longer names give -1.
static int ChannelOf(std::string_view name) {
    if (name.size() != 1) return -1;
    const size_t vector = std::string_view("xyzw").find(name[0]), color = std::string_view("rgba").find(name[0]);
    return vector != std::string_view::npos ? int(vector) : color != std::string_view::npos ? int(color) : -1;
}

bool FieldPath::Parse(std::string_view text, FieldPath& path, std::string& error) {
    path = {};
    const auto parts = Split(Trim(text), '.');
    if (parts.size() == 1 && parts[0] == "active") return true;
    path.info = FindClass(parts[0]);
    if (!path.info) {
        error = Concat("there is no class ", parts[0]);
        return false;
    }
    if (parts.size() < 2 || parts.size() > 3) {
        error = Concat("\"", text, "\" should read Class.field or Class.field.x");
        return false;
    }
    path.field = path.info->FindField(parts[1]);
    // A registered field named enabled wins over the switch.
    if (!path.field && parts[1] == "enabled" && parts.size() == 2) return true;
    if (!path.field) {
        error = Concat(parts[0], " has no field ", parts[1]);
        return false;
    }
    if (parts.size() == 2) return true;
    path.channel = ChannelOf(parts[2]);
    if (path.channel >= 0 && path.channel < path.field->type->Channels()) return true;
    error = Concat(parts[0], ".", parts[1], " has no part ", parts[2]);
    return false;
}
