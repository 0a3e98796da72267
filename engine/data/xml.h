#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// An XML text as elements. Nothing outside the text is ever read, and no entity is defined by it.
// Elements are light handles; they and their texts live as long as their document.
class XmlAttribute {
public:
    explicit operator bool() const { return item_; }
    std::string_view Name() const;
    std::string_view Value() const;
    XmlAttribute Next() const;

private:
    friend class XmlElement;
    explicit XmlAttribute(void* item) : item_(item) {}
    void* item_ = nullptr;
};

class XmlElement {
public:
    XmlElement() = default;
    explicit operator bool() const { return node_; }
    bool operator==(const XmlElement&) const = default;

    std::string_view Name() const;
    bool Has(std::string_view attribute) const;
    std::string_view Attribute(std::string_view name) const;  // empty where it is missing
    XmlAttribute FirstAttribute() const;

    // Any element where no name is given.
    XmlElement Parent() const;
    XmlElement Child(std::string_view name = {}) const;
    XmlElement Next(std::string_view name = {}) const;
    std::vector<XmlElement> Children(std::string_view name = {}) const;
    std::vector<XmlElement> All(std::string_view name) const;  // at any depth, in the text's order

    std::string Text() const;  // entities decoded, tags left out

private:
    friend class XmlDocument;
    explicit XmlElement(void* node) : node_(node) {}
    void* node_ = nullptr;
};

class XmlDocument {
public:
    static constexpr size_t kMostBytes = 64 << 20;
    static constexpr int kDeepest = 500;  // elements in each other, so that readers may go down step by step

    XmlDocument() = default;
    static XmlDocument Parse(std::string text);  // with or without a byte-order mark

    XmlElement Root() const;  // none where the text is no XML: Error() then tells why
    const std::string& Error() const { return error_; }
    int ErrorLine() const { return errorLine_; }

    int LineOf(XmlElement element, std::string_view attribute = {}) const;
    std::string InnerMarkup(XmlElement element) const;  // as it stands in the text

private:
    struct Content;
    int LineAt(size_t offset) const;

    std::shared_ptr<const Content> content_;
    std::string error_;
    int errorLine_ = 0;
};

std::string EscapeXml(std::string_view text);  // for texts and attributes
