/*
 * Turns HTML into plain text while libxml2 reads it, without building a tree. read_page connects
 * the parser's events to a PageText, which writes characters at once but only remembers the gap
 * between them. Tags and white space raise that pending gap, and the next visible character writes
 * it as a single blank, tab or line break. So gaps do not pile up, and one at the very end is not
 * written. Finally the white space around the whole text is cut off.
 */
#include "tarvik/text/html_text.h"

#include "tarvik/base/text.h"
#include "tarvik/text/characters.h"
#include "tarvik/text/html_parser.h"

#include <algorithm>
#include <unordered_map>
#include <utility>
#include <vector>

namespace tarvik {

namespace {

// What stands between two words, the stronger ones last.
enum class Gap
{
    // The order matters, as leave keeps the greater of two gaps.
    none,
    blank,
    line,
    // Above a line, so that a block inside a cell does not break the row:
    // "<td><p>a</p></td><td>b</td>" gives "a", a tab and "b".
    cell,
    // Above a cell, so that the first cell of the next row begins a line and not a tab.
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

std::string_view view(const xmlChar* text)
{
    // An attribute without a value comes as a null pointer.
    return text ? reinterpret_cast<const char*>(text) : std::string_view();
}

// Writes a page as a browser copies it: white space is one blank, blocks and rows begin lines, and tabs
// stand between cells. It follows the page from tag to tag, without a tree of it: old programs leave
// thousands of elements open inside each other.
class PageText
{
public:
    void begin(std::string_view name, const xmlChar** attributes)
    {
        // One entry for each open element, taken off again by end. Elements inside a "pre" inherit
        // its setting.
        keeps_lines_.push_back(keeps_lines() || name == "pre" || name == "textarea" ||
                               is_styled_so(attributes));
        titles_ += name == "title";
        if (name == "br") {
            // A blank before the break is dropped, but a pending line is written first:
            // "<p>a</p><br>b" has an empty line between "a" and "b".
            if (gap_ != Gap::blank)
                end_gap();
            gap_ = Gap::none;
            text_ += '\n';
        } else {
            leave(gap_around(name));
        }
    }

    void end(std::string_view name)
    {
        // Guards against an end without a beginning, as pop_back on an empty vector is undefined.
        if (!keeps_lines_.empty())
            keeps_lines_.pop_back();
        titles_ -= name == "title";
        const Gap gap = gap_around(name);
        leave(gap == Gap::cell ? Gap::none : gap); // the next cell begins with its own
    }

    void add(std::string_view text)
    {
        if (titles_ > 0)
            return;
        for (char c : text) {
            const bool is_blank = c == ' ' || c == '\t' || c == '\n' || c == '\r' || c == '\f';
            if (is_blank && !keeps_lines()) {
                // White space is only noted, so "a", several blanks and "b" come out with one
                // blank.
                leave(Gap::blank);
            } else if (c != '\r') {
                end_gap();
                text_ += c;
            }
        }
    }

    const std::string& text() const { return text_; }

private:
    static Gap gap_around(std::string_view name)
    {
        const auto found = gaps().find(name);
        return found == gaps().end() ? Gap::none : found->second;
    }

    static bool is_styled_so(const xmlChar** attributes) // names and values in turn
    {
        for (; attributes && attributes[0]; attributes += 2)
            if (view(attributes[0]) == "style" &&
                view(attributes[1]).find("pre-wrap") != std::string_view::npos)
                return true;
        return false;
    }

    bool keeps_lines() const { return !keeps_lines_.empty() && keeps_lines_.back(); }
    void leave(Gap gap) { gap_ = std::max(gap_, gap); }

    void end_gap()
    {
        const Gap gap = std::exchange(gap_, Gap::none);
        // At the start of a line the gap is dropped. Thus the first cell of a row gets no tab, and
        // a block right after a "br" no second line break.
        const bool is_at_start = text_.empty() || text_.back() == '\n';
        if (gap != Gap::none && !is_at_start)
            text_ += gap == Gap::blank ? ' ' : gap == Gap::cell ? '\t' : '\n';
    }

    std::string text_;
    Gap gap_ = Gap::none;
    std::vector<bool> keeps_lines_; // of each open element
    int titles_ = 0;
};

void read_page(const std::string& html, PageText& page)
{
    const HtmlParser parser = html_parser(html);
    if (!parser)
        return;
    // Replaces all handlers of libxml2, including those that would build the tree. The events not
    // set here stay null and are passed over.
    xmlSAXHandler handler{};
    handler.startElement = [](void* page, const xmlChar* name, const xmlChar** attributes) {
        static_cast<PageText*>(page)->begin(view(name), attributes);
    };
    handler.endElement = [](void* page, const xmlChar* name) {
        static_cast<PageText*>(page)->end(view(name));
    };
    handler.characters = [](void* page, const xmlChar* text, int size) {
        static_cast<PageText*>(page)->add(
            {reinterpret_cast<const char*>(text), static_cast<std::size_t>(size)});
    };
    // Must not be null: libxml2 would then hand the contents of scripts to the characters handler,
    // and they would show up in the text.
    handler.cdataBlock = [](void*, const xmlChar*, int) {}; // scripts and styles
    *parser->sax = handler;
    parser->userData = &page;
    htmlParseDocument(parser.get());
}

std::string without_outer_white_space(const std::string& text)
{
    // Works on code points, since white space outside ASCII takes several bytes in UTF-8.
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
    PageText text;
    // A temporary made here lives until read_page returns, and so outlives the parser that reads
    // from it.
    read_page(valid_utf8(html_text), text);
    return without_outer_white_space(text.text());
}

}
