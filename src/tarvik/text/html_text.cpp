#include "tarvik/text/html_text.h"

#include "tarvik/base/text.h"
#include "tarvik/text/characters.h"

#include <libxml/HTMLparser.h>
#include <memory>

namespace tarvik {

namespace {

void add_text(const xmlNode* node, std::string& text)
{
    for (; node; node = node->next) {
        if (node->type == XML_TEXT_NODE && node->content) // scripts and styles are CDATA
            text += reinterpret_cast<const char*>(node->content);
        add_text(node->children, text);
    }
}

std::string without_outer_white_space(const std::string& text)
{
    std::u32string characters = to_code_points(text);
    std::size_t start = 0, end = characters.size();
    while (start < end && is_white_space(characters[start]))
        ++start;
    while (end > start && is_white_space(characters[end - 1]))
        --end;
    return to_utf8(std::u32string_view(characters).substr(start, end - start));
}

}

std::string extract_text_from_html(std::string_view html_text)
{
    std::string html = replace_all(valid_utf8(html_text), "<br>", "\n");
    std::unique_ptr<xmlDoc, void (*)(xmlDoc*)> page(
        htmlReadMemory(html.data(), static_cast<int>(html.size()), nullptr, "UTF-8",
                       HTML_PARSE_RECOVER | HTML_PARSE_NOERROR | HTML_PARSE_NOWARNING | HTML_PARSE_NONET |
                           HTML_PARSE_IGNORE_ENC),
        xmlFreeDoc);
    std::string text;
    if (page)
        add_text(page->children, text);
    return without_outer_white_space(text);
}

}
