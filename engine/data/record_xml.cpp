/*
 * Turns records into XML text and back by walking the fields their classes have registered.
 * WriteRecord and ReadRecord handle the outermost element; below it WriteFields and WriteValue
 * call each other down through nested records and lists, and ReadFields and ReadValue take the
 * same path the other way. The two directions have to agree on element names, part names and the
 * spelling of special floats, so a change in one needs its counterpart in the other.
 */
#include "engine/data/record_xml.h"

#include <cmath>
#include <limits>

#include "engine/data/xml.h"

using Kind = ValueType::Kind;

static constexpr std::string_view kMark = "\xEF\xBB\xBF";
static constexpr std::string_view kDeclaration = R"(<?xml version="1.0" encoding="utf-8"?>)";
static constexpr std::string_view kNamespaces =
    R"( xmlns:xsi="http://www.w3.org/2001/XMLSchema-instance" xmlns:xsd="http://www.w3.org/2001/XMLSchema")";

// Records that belong to a class are registered as "Outer::Inner".
static std::string_view ElementName(const ClassInfo& info) {
    const std::string_view name = info.name;
    const size_t colon = name.rfind(':');
    return colon == name.npos ? name : name.substr(colon + 1);
}

// Items have no field name, so their element is named after their type. Reading goes by position
// and doesn't look at these names.
static std::string_view ItemName(const ValueType& type) {
    if (type.Record()) return ElementName(*type.Record());
    switch (type.kind) {
        case Kind::Truth: return "boolean";
        case Kind::Integer: return "int";
        case Kind::Number: return "float";
        case Kind::Text: return "string";
        case Kind::Vector: return "Point";
        case Kind::Color: return "Color";
        case Kind::List: return "List";
        default: return "Item";
    }
}

// Vectors, rotations and colours are numbers side by side.
static std::string_view PartNames(const ValueType& type) {
    const std::string_view names = type.kind == Kind::Color ? "rgba" : type.kind == Kind::Vector ? "xyzw" : "";
    // The size gives the number of parts: a vector of 12 bytes has 12 / 4 = 3, so "xyz". For other
    // kinds the result is empty, which tells callers to treat the value as a whole.
    return names.substr(0, type.size / sizeof(float));
}

// XML Schema spells the special values this way, and ParseFloatText takes the same three back.
static std::string FloatText(float value) {
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value > 0 ? "INF" : "-INF";
    return FormatNumber(value);
}

static std::optional<float> ParseFloatText(std::string_view text) {
    text = Trim(text);
    if (text == "NaN") return std::numeric_limits<float>::quiet_NaN();
    if (text == "INF") return std::numeric_limits<float>::infinity();
    if (text == "-INF") return -std::numeric_limits<float>::infinity();
    return ParseNumber(text);
}

// ---- writing ----

static void WriteFields(const ClassInfo& info, const void* record, std::string& xml);

static void WriteValue(std::string_view name, const ValueType& type, const void* value, std::string& xml) {
    if (!type.IsSet(value)) return;
    const size_t start = xml.size();
    xml += Concat("<", name, ">");
    const size_t content = xml.size();
    if (const ClassInfo* record = type.Record()) {
        WriteFields(*record, value, xml);
    } else if (type.kind == Kind::List) {
        for (size_t i = 0; i < type.Count(value); ++i) {
            WriteValue(ItemName(*type.Element()), *type.Element(), type.At(const_cast<void*>(value), i), xml);
        }
    } else if (const std::string_view parts = PartNames(type); !parts.empty()) {
        const auto* numbers = static_cast<const float*>(value);
        for (size_t i = 0; i < parts.size(); ++i) {
            xml += Concat("<", parts[i], ">", FloatText(numbers[i]), "</", parts[i], ">");
        }
    } else if (type.kind == Kind::Number && type.size == sizeof(float)) {
        xml += FloatText(*static_cast<const float*>(value));
    } else {
        xml += EscapeXml(type.ToText(value));
    }
    // Nothing was added since the opening tag, so that tag is cut off again and the short form
    // takes its place: an empty list gives "<curves />" instead of "<curves></curves>".
    if (xml.size() > content) {
        xml += Concat("</", name, ">");
    } else {
        xml.resize(start);
        xml += Concat("<", name, " />");
    }
}

static void WriteFields(const ClassInfo& info, const void* record, std::string& xml) {
    for (const Field& field : info.Fields()) {
        // ReadFields passes over shorthands as well, so such a field neither appears in the text
        // nor is taken from it.
        if (field.isShorthand) continue;
        field.Reach(const_cast<void*>(record), false, [&](const void* value) {
            WriteValue(field.name, *field.type, value, xml);
            return 0;
        });
    }
}

std::string WriteRecord(const ClassInfo& info, const void* record) {
    const std::string_view name = ElementName(info);
    std::string xml = Concat(kMark, kDeclaration, "<", name, kNamespaces, ">");
    WriteFields(info, record, xml);
    return xml + Concat("</", name, ">");
}

// ---- reading ----

static bool ReadFields(const ClassInfo& info, void* record, XmlElement element);

static bool ReadValue(const ValueType& type, void* value, XmlElement element) {
    if (const ClassInfo* record = type.Record()) return ReadFields(*record, value, element);
    if (type.kind == Kind::List) {
        const auto items = element.Children();
        // The list takes its length from the file: one that held five items and meets three child
        // elements ends with three.
        type.Resize(value, items.size());
        for (size_t i = 0; i < items.size(); ++i) {
            if (!ReadValue(*type.Element(), type.At(value, i), items[i])) return false;
        }
        return true;
    }
    if (const std::string_view parts = PartNames(type); !parts.empty()) {
        for (size_t i = 0; i < parts.size(); ++i) {
            const XmlElement part = element.Child(parts.substr(i, 1));
            // A part that is left out counts as 0, while one that is there but can't be read as a
            // number fails the whole record.
            const auto number = part ? ParseFloatText(part.Text()) : 0.0f;
            if (!number) return false;
            static_cast<float*>(value)[i] = *number;
        }
        return true;
    }
    if (type.kind == Kind::Number && type.size == sizeof(float)) {
        const auto number = ParseFloatText(element.Text());
        if (number) *static_cast<float*>(value) = *number;
        return number.has_value();
    }
    return type.FromText(value, element.Text(), nullptr);
}

static bool ReadFields(const ClassInfo& info, void* record, XmlElement element) {
    // Fields look for their elements, not the other way round. So the order in the text doesn't
    // matter, elements without a field are passed over, and a field without an element keeps the
    // value it had.
    for (const Field& field : info.Fields()) {
        const XmlElement child = element.Child(field.name);
        if (!child || field.isShorthand) continue;
        const bool isRead = field.Reach(record, true, [&](void* value) { return ReadValue(*field.type, value, child); });
        if (!isRead) return false;
    }
    return true;
}

// On failure the record may be half filled, since fields before the bad one have been written
// already. RecordFromXml therefore drops its record when this returns false.
bool ReadRecord(const ClassInfo& info, void* record, std::string_view xml) {
    const XmlDocument document = XmlDocument::Parse(std::string(xml));
    return document.Root().Name() == ElementName(info) && ReadFields(info, record, document.Root());
}
