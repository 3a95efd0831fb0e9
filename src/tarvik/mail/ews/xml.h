#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct _xmlDoc;
struct _xmlNode;

// XML as the web service of Exchange speaks it. Elements are known by their names without a prefix.
namespace tarvik {

std::string xml_text(std::string_view text); // ready to stand in an element or an attribute

class XmlElement
{
public:
    std::string name() const;
    std::string text() const; // of the element and all inside it
    std::string attribute(const char* name) const;

    std::vector<XmlElement> children() const;
    std::vector<XmlElement> all(std::string_view name) const;    // at any depth
    std::optional<XmlElement> find(std::string_view name) const; // the first one at any depth
    std::string text_of(std::string_view name) const;            // of that one; empty without any

private:
    friend XmlElement parse_xml(std::string_view text);
    XmlElement(std::shared_ptr<_xmlDoc> document, _xmlNode* node)
        : document_(std::move(document)), node_(node)
    {
    }

    std::shared_ptr<_xmlDoc> document_;
    _xmlNode* node_;
};

XmlElement parse_xml(std::string_view text); // throws ValueError

}
