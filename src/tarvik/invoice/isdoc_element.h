#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct _xmlDoc;
struct _xmlNode;

namespace tarvik::isdoc {

// An element of the document it came from, or none: what is missing has no children and an empty text.
// Elements are known by their names without a prefix.
class Element
{
public:
    explicit operator bool() const { return node_ != nullptr; }
    std::string name() const;
    std::string attribute(const char* name) const;

    std::vector<Element> all(std::string_view name) const; // its children of that name
    Element at(std::string_view path) const;               // "Payment/Details"; the first one of each name
    std::string text(std::string_view path = {}) const;    // without the white space around it

private:
    friend class Document;
    explicit Element(_xmlNode* node = nullptr) : node_(node) {}

    _xmlNode* node_;
};

class Document
{
public:
    // Throws ValueError for what is no XML, and for XML that defines its own entities.
    explicit Document(std::string_view xml);
    Element root() const;

private:
    std::shared_ptr<_xmlDoc> document_;
};

}
