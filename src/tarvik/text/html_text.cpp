#include "tarvik/text/html_text.h"

#include "tarvik/base/text.h"
#include "tarvik/text/characters.h"

#include <algorithm>
#include <libxml/HTMLparser.h>
#include <memory>
#include <unordered_map>
#include <utility>

namespace tarvik {

namespace {

// What stands between two words, the stronger ones last.
enum class Gap
{
    none,
    blank,
    line,
    cell,
    row
};

const std::unordered_map<std::string_view, Gap>& gaps()
{
    static const std::unordered_map<std::string_view, Gap> GAPS = [] {
        std::unordered_map<std::string_view, Gap> gaps{
            {"td", Gap::cell}, {"th", Gap::cell}, {"tr", Gap::row}};
        for (const char* block :
             {"address", "article", "aside", "blockquote", "body",     "caption",    "center", "dd",
              "details", "div",     "dl",    "dt",         "fieldset", "figcaption", "figure", "footer",
              "form",    "h1",      "h2",    "h3",         "h4",       "h5",         "h6",     "header",
              "hr",      "legend",  "li",    "main",       "nav",      "ol",         "option", "p",
              "pre",     "section", "table", "ul"})
            gaps.emplace(block, Gap::line);
        return gaps;
    }();
    return GAPS;
}

// Writes a page as a browser copies it: white space is one blank, blocks and rows begin lines, and tabs
// stand between cells.
class PageText
{
public:
    void add(const xmlNode* node, bool keeps_lines = false)
    {
        for (; node; node = node->next) {
            if (node->type == XML_TEXT_NODE && node->content) // scripts and styles are CDATA
                add_text(reinterpret_cast<const char*>(node->content), keeps_lines);
            else if (node->type == XML_ELEMENT_NODE)
                add_element(node, keeps_lines);
            else
                add(node->children, keeps_lines);
        }
    }

    const std::string& text() const { return text_; }

private:
    void add_element(const xmlNode* node, bool keeps_lines)
    {
        const std::string_view name = reinterpret_cast<const char*>(node->name);
        if (name == "title")
            return;
        if (name == "br") {
            if (gap_ != Gap::blank)
                end_gap();
            gap_ = Gap::none;
            text_ += '\n';
            return;
        }
        const auto found = gaps().find(name);
        const Gap gap = found == gaps().end() ? Gap::none : found->second;
        leave(gap);
        add(node->children, keeps_lines || name == "pre" || name == "textarea" || is_styled_so(node));
        leave(gap == Gap::cell ? Gap::none : gap); // the next cell begins with its own
    }

    static bool is_styled_so(const xmlNode* node)
    {
        const std::unique_ptr<xmlChar, void (*)(void*)> style(xmlGetProp(node, BAD_CAST "style"), xmlFree);
        return style && std::string_view(reinterpret_cast<const char*>(style.get())).find("pre-wrap") !=
                            std::string_view::npos;
    }

    void add_text(std::string_view text, bool keeps_lines)
    {
        for (char c : text) {
            const bool is_blank = c == ' ' || c == '\t' || c == '\n' || c == '\r' || c == '\f';
            if (is_blank && !keeps_lines) {
                leave(Gap::blank);
            } else if (c != '\r') {
                end_gap();
                text_ += c;
            }
        }
    }

    void leave(Gap gap) { gap_ = std::max(gap_, gap); }

    void end_gap()
    {
        const Gap gap = std::exchange(gap_, Gap::none);
        const bool is_at_start = text_.empty() || text_.back() == '\n';
        if (gap != Gap::none && !is_at_start)
            text_ += gap == Gap::blank ? ' ' : gap == Gap::cell ? '\t' : '\n';
    }

    std::string text_;
    Gap gap_ = Gap::none;
};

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
    const std::string html = valid_utf8(html_text);
    std::unique_ptr<xmlDoc, void (*)(xmlDoc*)> page(
        htmlReadMemory(html.data(), static_cast<int>(html.size()), nullptr, "UTF-8",
                       HTML_PARSE_RECOVER | HTML_PARSE_NOERROR | HTML_PARSE_NOWARNING | HTML_PARSE_NONET |
                           HTML_PARSE_IGNORE_ENC),
        xmlFreeDoc);
    PageText text;
    if (page)
        text.add(page->children);
    return without_outer_white_space(text.text());
}

}
