#include "engine/data/xml.h"

#include <algorithm>
#include <pugixml.hpp>
#include <utility>

#include "engine/core/text.h"

struct XmlDocument::Content {
    std::string text;  // the parser decodes in a copy of its own
    pugi::xml_document tree;
};

static pugi::xml_node Node(void* node) { return pugi::xml_node(static_cast<pugi::xml_node_struct*>(node)); }

static pugi::xml_node Wanted(pugi::xml_node node, std::string_view name) {
    while (node && (node.type() != pugi::node_element || (!name.empty() && name != node.name()))) node = node.next_sibling();
    return node;
}

static pugi::xml_node NextInText(pugi::xml_node node, pugi::xml_node top) {
    if (node.first_child()) return node.first_child();
    while (node != top && !node.next_sibling()) node = node.parent();
    return node == top ? pugi::xml_node() : node.next_sibling();
}

static pugi::xml_attribute Item(void* item) { return pugi::xml_attribute(static_cast<pugi::xml_attribute_struct*>(item)); }

std::string_view XmlAttribute::Name() const { return Item(item_).name(); }
std::string_view XmlAttribute::Value() const { return Item(item_).value(); }
XmlAttribute XmlAttribute::Next() const { return XmlAttribute(Item(item_).next_attribute().internal_object()); }

std::string_view XmlElement::Name() const { return Node(node_).name(); }
XmlAttribute XmlElement::FirstAttribute() const { return XmlAttribute(Node(node_).first_attribute().internal_object()); }

static pugi::xml_attribute Find(pugi::xml_node node, std::string_view name) {
    pugi::xml_attribute attribute = node.first_attribute();
    while (attribute && name != attribute.name()) attribute = attribute.next_attribute();
    return attribute;
}

bool XmlElement::Has(std::string_view attribute) const { return bool(Find(Node(node_), attribute)); }
std::string_view XmlElement::Attribute(std::string_view name) const { return Find(Node(node_), name).value(); }

XmlElement XmlElement::Parent() const {
    const pugi::xml_node parent = Node(node_).parent();
    return XmlElement(parent.type() == pugi::node_element ? parent.internal_object() : nullptr);
}
XmlElement XmlElement::Child(std::string_view name) const {
    return XmlElement(Wanted(Node(node_).first_child(), name).internal_object());
}
XmlElement XmlElement::Next(std::string_view name) const {
    return XmlElement(Wanted(Node(node_).next_sibling(), name).internal_object());
}

std::vector<XmlElement> XmlElement::Children(std::string_view name) const {
    std::vector<XmlElement> all;
    for (XmlElement child = Child(name); child; child = child.Next(name)) all.push_back(child);
    return all;
}

std::vector<XmlElement> XmlElement::All(std::string_view name) const {
    std::vector<XmlElement> all;
    const pugi::xml_node top = Node(node_);
    for (pugi::xml_node node = top; node; node = NextInText(node, top)) {
        if (node.type() == pugi::node_element && name == node.name()) all.push_back(XmlElement(node.internal_object()));
    }
    return all;
}

std::string XmlElement::Text() const {
    std::string text;
    const pugi::xml_node top = Node(node_);
    for (pugi::xml_node node = top; node; node = NextInText(node, top)) {
        if (node.type() == pugi::node_pcdata || node.type() == pugi::node_cdata) text += node.value();
    }
    return text;
}

// ---- the document ----

// The parser is lenient about what stands beside the one outermost element.
static std::string_view CheckOutside(const pugi::xml_document& tree, pugi::xml_node& wrong) {
    bool hasRoot = false;
    for (wrong = tree.first_child(); wrong; wrong = wrong.next_sibling()) {
        if (wrong.type() == pugi::node_element) {
            if (std::exchange(hasRoot, true)) return "a second outermost element; expected one that holds all";
        } else if (wrong.type() == pugi::node_pcdata && !Trim(wrong.value()).empty()) {
            return "text outside of the outermost element";
        }
    }
    return hasRoot ? "" : "no element; expected one that holds all";
}

static pugi::xml_node FindTooDeep(const pugi::xml_document& tree) {
    int depth = 0;
    for (pugi::xml_node node = tree.first_child(); node;) {
        if (depth > XmlDocument::kDeepest) return node;
        if (node.first_child()) {
            node = node.first_child();
            ++depth;
            continue;
        }
        while (node && !node.next_sibling()) {
            node = node.parent();
            --depth;
        }
        if (node) node = node.next_sibling();
    }
    return {};
}

XmlDocument XmlDocument::Parse(std::string text) {
    XmlDocument document;
    if (text.starts_with("\xEF\xBB\xBF")) text.erase(0, 3);
    if (text.size() > kMostBytes) {
        document.error_ = Concat("the file has ", text.size() >> 20, " MB; at most ", kMostBytes >> 20, " are read");
        return document;
    }
    const auto content = std::make_shared<Content>();
    content->text = std::move(text);
    document.content_ = content;
    constexpr unsigned kOptions = pugi::parse_default | pugi::parse_ws_pcdata | pugi::parse_fragment;
    const auto result = content->tree.load_buffer(content->text.data(), content->text.size(), kOptions, pugi::encoding_utf8);
    if (!result) {
        document.errorLine_ = document.LineAt(size_t(result.offset));
        document.error_ = Concat("this is no complete XML: ", result.description());
    } else {
        pugi::xml_node wrong;
        document.error_ = CheckOutside(content->tree, wrong);
        if (const pugi::xml_node deep = FindTooDeep(content->tree); deep && document.error_.empty()) {
            document.error_ = Concat("elements lie more than ", kDeepest, " deep in each other");
            wrong = deep;
        }
        if (!document.error_.empty()) document.errorLine_ = document.LineAt(size_t(std::max<ptrdiff_t>(wrong.offset_debug(), 0)));
    }
    return document;
}

XmlElement XmlDocument::Root() const {
    if (!content_ || !error_.empty()) return {};
    return XmlElement(Wanted(content_->tree.first_child(), {}).internal_object());
}

int XmlDocument::LineAt(size_t offset) const {
    const auto end = content_->text.begin() + ptrdiff_t(std::min(offset, content_->text.size()));
    return 1 + int(std::count(content_->text.begin(), end, '\n'));
}

// Where the start tag ends, behind its ">"; `at` lies inside it.
static size_t EndOfTag(const std::string& text, size_t at) {
    for (char quote = 0; at < text.size(); ++at) {
        const char c = text[at];
        if (quote ? c == quote : c == '"' || c == '\'') {
            quote = quote ? 0 : c;
        } else if (c == '>' && !quote) {
            return at + 1;
        }
    }
    return text.size();
}

int XmlDocument::LineOf(XmlElement element, std::string_view attribute) const {
    const ptrdiff_t offset = Node(element.node_).offset_debug();
    if (!content_ || offset < 0) return 0;
    const std::string& text = content_->text;
    if (!attribute.empty()) {
        const size_t end = EndOfTag(text, size_t(offset));
        for (size_t at = text.find(attribute, size_t(offset)); at < end; at = text.find(attribute, at + 1)) {
            const char before = text[at - 1], after = text[at + attribute.size()];
            if (std::isspace(static_cast<unsigned char>(before)) && (after == '=' || after == ' ')) return LineAt(at);
        }
    }
    return LineAt(size_t(offset));
}

std::string XmlDocument::InnerMarkup(XmlElement element) const {
    const ptrdiff_t offset = Node(element.node_).offset_debug();
    if (!content_ || offset < 0) return {};
    const std::string& text = content_->text;
    const size_t start = EndOfTag(text, size_t(offset));
    if (text[start - 2] == '/') return {};
    size_t at = start;
    for (int depth = 1; at < text.size();) {
        at = text.find('<', at);
        if (at == text.npos) break;
        const std::string_view rest = std::string_view(text).substr(at);
        if (rest.starts_with("<!--")) {
            at = text.find("-->", at);
        } else if (rest.starts_with("<![CDATA[")) {
            at = text.find("]]>", at);
        } else if (rest.starts_with("<?")) {
            at = text.find("?>", at);
        } else if (rest.starts_with("</")) {
            if (--depth == 0) return text.substr(start, at - start);
            ++at;
        } else {
            at = EndOfTag(text, at);
            if (text[at - 2] != '/') ++depth;
        }
    }
    return {};
}

std::string EscapeXml(std::string_view text) {
    std::string escaped;
    escaped.reserve(text.size());
    for (const char c : text) {
        switch (c) {
            case '&': escaped += "&amp;"; break;
            case '<': escaped += "&lt;"; break;
            case '>': escaped += "&gt;"; break;
            case '"': escaped += "&quot;"; break;
            default: escaped += c;
        }
    }
    return escaped;
}
