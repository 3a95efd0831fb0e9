/*
 * Parses ISDOC XML with libxml2 and hands out light handles to its nodes. Document owns the parsed
 * tree; an Element merely points into it, so a Document must outlive the Elements taken from it. A
 * lookup that finds nothing yields an empty Element, which later lookups accept, so callers can
 * chain paths without checking each step.
 */
#include "tarvik/invoice/isdoc_element.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/text.h"

#include <libxml/parser.h>

namespace tarvik::isdoc {

namespace {

std::string text_of_xml(const xmlChar* text)
{
    return text ? reinterpret_cast<const char*>(text) : "";
}

}

Document::Document(std::string_view xml)
{
    // NONET keeps the parser off the network, and the other two flags keep its messages off the
    // error output. Failure shows as a null document.
    document_ = {xmlReadMemory(xml.data(), static_cast<int>(xml.size()), nullptr, nullptr,
                               XML_PARSE_NONET | XML_PARSE_NOERROR | XML_PARSE_NOWARNING),
                 xmlFreeDoc};
    if (!document_)
        throw ValueError("The ISDOC file is no well-formed XML.");
    // A few lines of them could grow into gigabytes of text.
    if (document_->intSubset)
        throw ValueError("The ISDOC file defines entities of its own, which no invoice needs.");
}

Element Document::root() const
{
    return Element(xmlDocGetRootElement(document_.get()));
}

std::string Element::name() const
{
    return node_ ? text_of_xml(node_->name) : "";
}

std::string Element::attribute(const char* name) const
{
    if (!node_)
        return "";
    // libxml2 returns a copy that the caller must free, or null for a missing attribute, which
    // becomes an empty text.
    std::unique_ptr<xmlChar, void (*)(void*)> value(xmlGetNoNsProp(node_, BAD_CAST name), xmlFree);
    return text_of_xml(value.get());
}

std::vector<Element> Element::all(std::string_view name) const
{
    std::vector<Element> found;
    // Looks at direct children alone. White space and comments between the elements are nodes too,
    // hence the type check.
    for (xmlNode* child = node_ ? node_->children : nullptr; child; child = child->next)
        if (child->type == XML_ELEMENT_NODE && text_of_xml(child->name) == name)
            found.push_back(Element(child));
    return found;
}

Element Element::at(std::string_view path) const
{
    Element element = *this;
    // Once a step finds nothing, the element stays empty through the remaining steps.
    for (const std::string& name : split(path, "/")) {
        std::vector<Element> found = element.all(name);
        element = found.empty() ? Element() : found.front();
    }
    return element;
}

std::string Element::text(std::string_view path) const
{
    Element element = path.empty() ? *this : at(path);
    if (!element)
        return "";
    // The content includes the text of all nested elements, again as a copy to be freed.
    std::unique_ptr<xmlChar, void (*)(void*)> text(xmlNodeGetContent(element.node_), xmlFree);
    return trim(text_of_xml(text.get()));
}

}
