/*
 * Escapes text for requests and gives a small read-only view of answers parsed by libxml2.
 * Elements share ownership of the parsed document, so one taken from an answer stays valid after
 * the others are gone. Lookups go by name at any depth, and what is missing comes back as empty
 * text.
 */
#include "tarvik/mail/ews/xml.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/text.h"
#include "tarvik/text/template.h"

#include <libxml/parser.h>

namespace tarvik {

namespace {

std::string text_of_xml(const xmlChar* text)
{
    return text ? reinterpret_cast<const char*>(text) : "";
}

}

// Drops control characters other than tab, line feed and carriage return, which XML 1.0 forbids
// even in escaped form.
std::string xml_text(std::string_view text)
{
    std::string allowed;
    for (char c : valid_utf8(text))
        if (static_cast<unsigned char>(c) >= ' ' || c == '\t' || c == '\n' || c == '\r')
            allowed += c;
    return escape_html(allowed);
}

XmlElement parse_xml(std::string_view text)
{
    // Without XML_PARSE_HUGE the library takes no attachment of more than ten million letters.
    std::shared_ptr<xmlDoc> document(
        xmlReadMemory(text.data(), static_cast<int>(text.size()), nullptr, nullptr,
                      XML_PARSE_NONET | XML_PARSE_NOERROR | XML_PARSE_NOWARNING | XML_PARSE_HUGE),
        xmlFreeDoc);
    xmlNode* root = document ? xmlDocGetRootElement(document.get()) : nullptr;
    if (!root)
        throw ValueError("The answer is no XML.");
    return {std::move(document), root};
}

// The local name without its prefix, so "FolderId" matches whatever prefix the server chose.
std::string XmlElement::name() const
{
    return text_of_xml(node_->name);
}

std::string XmlElement::text() const
{
    // libxml2 allocates this copy, and it has to be released with xmlFree.
    std::unique_ptr<xmlChar, void (*)(void*)> text(xmlNodeGetContent(node_), xmlFree);
    return text_of_xml(text.get());
}

std::string XmlElement::attribute(const char* name) const
{
    std::unique_ptr<xmlChar, void (*)(void*)> value(xmlGetNoNsProp(node_, BAD_CAST name), xmlFree);
    return text_of_xml(value.get());
}

std::vector<XmlElement> XmlElement::children() const
{
    std::vector<XmlElement> elements;
    for (xmlNode* node = node_->children; node; node = node->next)
        if (node->type == XML_ELEMENT_NODE)
            elements.push_back({document_, node});
    return elements;
}

// Goes depth first, each child before its descendants, so matches are in document order and find()
// gives the earliest.
std::vector<XmlElement> XmlElement::all(std::string_view name) const
{
    std::vector<XmlElement> found;
    for (const XmlElement& child : children()) {
        if (child.name() == name)
            found.push_back(child);
        for (XmlElement& element : child.all(name))
            found.push_back(std::move(element));
    }
    return found;
}

std::optional<XmlElement> XmlElement::find(std::string_view name) const
{
    std::vector<XmlElement> found = all(name);
    return found.empty() ? std::nullopt : std::optional(found.front());
}

std::string XmlElement::text_of(std::string_view name) const
{
    auto element = find(name);
    return element ? element->text() : "";
}

}
