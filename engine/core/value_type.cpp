/*
 * Turns enumeration names, rows of floats, rotations and colours into text and back for the value
 * types, and copies records field by field. The readers write their result after the whole text
 * has proved valid, so a failed read leaves the old value alone.
 */
#include "engine/core/value_type.h"

#include "engine/core/component.h"

int FindEnumName(std::string_view names, std::string_view name) {
    const std::string wanted = ToLowerAscii(Trim(name));
    int index = 0;
    for (std::string_view each : Split(names, ',')) {
        if (!wanted.empty() && ToLowerAscii(Trim(each)) == wanted) return index;
        ++index;
    }
    return -1;
}

std::string EnumName(std::string_view names, int value) {
    const auto all = Split(names, ',');
    // Numbers without a name are written as digits, which Choice reads back.
    return value >= 0 && value < int(all.size()) && !names.empty() ? std::string(Trim(all[value])) : Concat(value);
}

bool ReadFloats(std::string_view text, float* values, int count) {
    float read[8];
    int found = 0;
    for (std::string_view part : Split(Trim(text), ' ')) {
        if (Trim(part).empty()) continue;
        const auto number = ParseNumber(part);
        // Tested before the write, which keeps `found` within `read` for counts up to 8.
        if (!number || found == count) return false;
        read[found++] = *number;
    }
    if (found != count && found != 1) return false;
    // For a count of 3, "2" gives 2, 2, 2, while "1 2" has been refused above.
    for (int i = 0; i < count; ++i) values[i] = read[found == 1 ? 0 : i];
    return true;
}

std::string WriteFloats(const float* values, int count) {
    std::string text;
    for (int i = 0; i < count; ++i) text += (i ? " " : "") + FormatNumber(values[i]);
    return text;
}

bool value_types::Rotation::FromText(void* value, std::string_view text, SceneObject*) const {
    Vec3 degrees;
    if (!ReadFloats(text, &degrees.x, 3)) return false;
    *static_cast<Quat*>(value) = FromEuler(degrees);
    return true;
}

std::string value_types::Rotation::ToText(const void* value) const {
    const Vec3 degrees = glm::round(ToEuler(*static_cast<const Quat*>(value)) * 1000.0f) / 1000.0f;  // not 9.999998
    return WriteFloats(&degrees.x, 3);
}

bool value_types::ColorValue::FromText(void* value, std::string_view text, SceneObject*) const {
    const auto color = ParseColor(text);
    if (color) *static_cast<::Color*>(value) = *color;
    return color.has_value();
}

void value_types::CopyRecord(const ClassInfo& info, void* to, const void* from) {
    for (const Field& field : info.Fields()) {
        if (field.offset < 0) continue;
        // Going through the field's own type lets a reference be redirected into the copy.
        field.type->Copy(static_cast<char*>(to) + field.offset, static_cast<const char*>(from) + field.offset);
    }
}
