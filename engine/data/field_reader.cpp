/*
 * Fills the fields of an object or record from XML. ReadRecord walks an element's attributes and
 * then its children; each is matched to a field by name and read by ReadText or ReadElement, which
 * call themselves for lists and go back to ReadRecord for nested records. Whatever doesn't fit is
 * reported with file and line, and reading goes on with the next field, so one pass shows as many
 * problems as it can.
 */
#include "engine/data/field_reader.h"

#include <algorithm>

#include "engine/core/bound_method.h"
#include "engine/data/problem.h"
#include "engine/data/theme.h"

// Says where a value was written, for the line in a report, and from which object its paths start.
// It holds only views and handles, so it must not outlive the document.
struct FieldReader::Place {
    std::string_view field;
    XmlElement element;
    std::string_view attribute;  // none: the element's content
    SceneObject* from;
};

void FieldReader::Problem(XmlElement element, std::string_view attribute, const std::string& text) const {
    ReportProblem(source_.file, document_.LineOf(element, attribute), text);
}

// Returns null after reporting, and the callers then skip that attribute or child.
const Field* FieldReader::FindField(const ClassInfo& info, std::string_view name, XmlElement element,
                                    std::string_view attribute) const {
    const Field* field = info.FindField(name);
    if (field) return field;
    std::string known;
    for (const Field& each : info.Fields()) known += Concat(known.empty() ? "" : ", ", each.name);
    Problem(element, attribute, Concat(info.name, " has no field \"", name, "\"; expected ", known.empty() ? "none" : known));
    return nullptr;
}

std::string FieldReader::Reason(const ValueType& type, std::string_view text, const Place& place) const {
    const std::string found = Concat(place.field, " is \"", text.substr(0, 200), "\"; ");
    switch (type.kind) {
        case ValueType::Kind::Reference:
            // Runs only after a failed read and follows the path once more, to tell a path that
            // leads nowhere from one whose target is of the wrong type.
            if (!ResolveReference(place.from, text)) return found + "nothing is at that path; expected a " + type.Name();
            return found + "what is there doesn't fit; expected a " + type.Name();
        case ValueType::Kind::Asset: return found + "there is no such resource; expected the " + type.Name();
        case ValueType::Kind::Event:
            return found + "expected an object's path, \":\" and a component where one is meant, \".\" and its method";
        case ValueType::Kind::Record: return found + "expected a child element with the record's fields";
        default: return found + type.Complaint(text, place.from);
    }
}

// "@name" stands for the theme's value; in texts only where it stands alone, since people may write to @someone.
static std::string WithTheme(std::string_view text, bool isText, std::string& unknown) {
    std::string result;
    for (size_t at = 0; at < text.size();) {
        // At the last word the search gives npos, which min turns into the end of the text.
        size_t end = std::min(text.find_first_of(" ;", at), text.size());
        const std::string_view word = text.substr(at, end - at);
        // The cast is needed because isalpha is undefined for negative values, which bytes beyond
        // ASCII can have as plain char. A lone "@" or one before a digit stays as written.
        const bool isName = word.size() > 1 && word[0] == '@' && std::isalpha(static_cast<unsigned char>(word[1]));
        // With gap as 4, "@gap 2;@gap" becomes "4 2;4" for a number field, but a text field keeps
        // it as it is.
        if (isName && (!isText || word.size() == text.size())) {
            const auto value = ThemeValue(word.substr(1));
            if (!value) unknown = word.substr(1);
            result += value.value_or("");
        } else {
            result += word;
        }
        while (end < text.size() && (text[end] == ' ' || text[end] == ';')) result += text[end++];
        at = end;
    }
    return result;
}

bool FieldReader::ReadText(void* value, const ValueType& type, std::string_view text, const Place& place) const {
    // Lives outside the block below because text points into it until the function returns.
    std::string themed;
    if (text.find('@') != text.npos) {
        std::string unknown;
        themed = WithTheme(text, type.kind == ValueType::Kind::Text, unknown);
        if (!unknown.empty()) {
            Problem(place.element, place.attribute, Concat(place.field, " asks for @", unknown, ", which the theme doesn't have"));
            return false;
        }
        text = themed;
    }
    if (type.kind == ValueType::Kind::List) {
        // Blank text means an empty list, not a list with one blank item. Theme values are already
        // in place here, so one that contains ";" gives several items.
        const auto parts = Trim(text).empty() ? std::vector<std::string_view>() : Split(text, ';');
        type.Resize(value, parts.size());
        bool all = true;
        // The &= doesn't stop at the first failure, so each bad item gets its own report.
        for (size_t i = 0; i < parts.size(); ++i) all &= ReadText(type.At(value, i), *type.Element(), Trim(parts[i]), place);
        return all;
    }
    const bool fits = type.FromText(value, text, place.from);
    if (!fits) Problem(place.element, place.attribute, Reason(type, text, place));
    // Content from a package may bind only to classes that MayUse allows. The event is already
    // bound at this point, so a single refused method has to unbind it again.
    if (fits && source_.package && type.kind == ValueType::Kind::Event) {
        for (const BoundMethod& bound : type.AsEvent(value)->Bound()) {
            if (MayUse(*bound.info)) continue;
            Problem(place.element, place.attribute, Concat(place.field, ": ", bound.info->name, " isn't open to content"));
            type.AsEvent(value)->Unbind();
            return false;
        }
    }
    return fits;
}

bool FieldReader::ReadElement(void* value, const ValueType& type, XmlElement element, const Place& place) {
    // Gives true even where a field inside failed, since that field has reported itself.
    if (const ClassInfo* record = type.Record()) {
        ReadRecord(value, *record, element, place.from);
        return true;
    }
    const XmlElement first = element.Child();
    // Each child element is one item, whatever its name, and reports problems at its own line. A
    // list without children falls through to the text form, split at ";".
    if (type.kind == ValueType::Kind::List && first) {
        const auto items = element.Children();
        type.Resize(value, items.size());
        for (size_t i = 0; i < items.size(); ++i) {
            ReadElement(type.At(value, i), *type.Element(), items[i], {place.field, items[i], {}, place.from});
        }
        return true;
    }
    // Lettering with tags in it stays as it is written.
    const std::string text = first ? document_.InnerMarkup(element) : element.Text();
    return ReadText(value, type, Trim(text), place);
}

// Looks at single texts and at lists, and lets empty names pass. The const_cast only satisfies At,
// which takes a plain pointer; nothing is written.
void FieldReader::CheckMethodNames(const Field& field, const void* value, const Place& place) const {
    const auto check = [&](std::string_view name) {
        if (name.empty() || IsKnownMethod(name)) return;
        Problem(place.element, place.attribute, Concat(field.name, " is \"", name, "\"; no class has such a method"));
    };
    if (field.type->kind == ValueType::Kind::Text) return check(field.type->ToText(value));
    if (field.type->kind != ValueType::Kind::List) return;
    for (size_t i = 0; i < field.type->Count(value); ++i) {
        check(field.type->Element()->ToText(field.type->At(const_cast<void*>(value), i)));
    }
}

void FieldReader::ReadAttribute(void* object, const ClassInfo& info, XmlElement element, XmlAttribute attribute,
                                SceneObject* from) {
    const std::string_view name = attribute.Name();
    const Field* field = FindField(info, name, element, name);
    if (!field) return;
    const Place place{name, element, name, from};
    // Method names are looked up only while data is being checked and only once the text fits. An
    // unknown one is reported but doesn't change the result.
    field->Reach(object, true, [&](void* value) {
        const bool fits = ReadText(value, *field->type, attribute.Value(), place);
        if (fits && field->namesMethod && IsCheckingData()) CheckMethodNames(*field, value, place);
        return fits;
    });
}

void FieldReader::ReadChild(void* object, const ClassInfo& info, XmlElement child, SceneObject* from) {
    const Field* field = FindField(info, child.Name(), child, {});
    if (!field) return;
    const Place place{field->name, child, {}, from};
    field->Reach(object, true, [&](void* value) {
        const bool fits = ReadElement(value, *field->type, child, place);
        if (fits && field->namesMethod && IsCheckingData()) CheckMethodNames(*field, value, place);
        return fits;
    });
}

void FieldReader::ReadRecord(void* record, const ClassInfo& info, XmlElement element, SceneObject* from) {
    // Attributes come first, so where a plain field is given both ways, the child element's value
    // is the one that stays.
    for (XmlAttribute attribute = element.FirstAttribute(); attribute; attribute = attribute.Next()) {
        ReadAttribute(record, info, element, attribute, from);
    }
    for (XmlElement child = element.Child(); child; child = child.Next()) ReadChild(record, info, child, from);
}
