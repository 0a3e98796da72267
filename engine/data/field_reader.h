#pragma once
#include <string>

#include "engine/core/component.h"
#include "engine/data/xml.h"

class ResourceRoot;

// Where a text comes from.
struct DataSource {
    std::string file;                       // for messages
    std::shared_ptr<ResourceRoot> package;  // where names are looked for first; it reaches only what is open to content
};

// Writes registered fields as an XML element gives them. An attribute holds a simple value or a list with ";"
// between; a child element named after the field holds a long text, a record's fields, or a list's items.
class FieldReader {
public:
    FieldReader(const XmlDocument& document, DataSource source) : document_(document), source_(std::move(source)) {}

    // `from` is where reference paths start.
    void ReadAttribute(void* object, const ClassInfo& info, XmlElement element, XmlAttribute attribute, SceneObject* from);
    void ReadChild(void* object, const ClassInfo& info, XmlElement child, SceneObject* from);
    void ReadRecord(void* record, const ClassInfo& info, XmlElement element, SceneObject* from);

    void Problem(XmlElement element, std::string_view attribute, const std::string& text) const;
    bool MayUse(const ClassInfo& info) const { return !source_.package || info.openToContent; }

protected:
    const XmlDocument& document_;
    DataSource source_;

private:
    struct Place;
    const Field* FindField(const ClassInfo& info, std::string_view name, XmlElement element, std::string_view attribute) const;
    bool ReadText(void* value, const ValueType& type, std::string_view text, const Place& place) const;
    bool ReadElement(void* value, const ValueType& type, XmlElement element, const Place& place);
    void CheckMethodNames(const Field& field, const void* value, const Place& place) const;
    std::string Reason(const ValueType& type, std::string_view text, const Place& place) const;
};
