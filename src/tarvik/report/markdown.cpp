/*
 * Renders Markdown through md4c with raw HTML switched off, then goes over the produced attributes
 * and replaces link and image addresses of unlisted schemes by "#". The outer paragraph tags are
 * cut last.
 */
#include "tarvik/report/markdown.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/text.h"

#include <algorithm>
#include <array>
#include <md4c-html.h>

namespace tarvik {

namespace {

bool is_harmless(std::string_view address)
{
    constexpr std::array<std::string_view, 3> SCHEMES = {"http", "https", "mailto"};
    // Only a colon before any slash, question mark or hash ends a scheme, so "docs/a:b" is
    // relative.
    auto scheme_end = address.find_first_of(":/?#");
    bool relative = scheme_end == address.npos || address[scheme_end] != ':';
    return relative || std::ranges::count(SCHEMES, ascii_lower(std::string(address.substr(0, scheme_end))));
}

// The renderer escapes every quote of the text, so all that are left enclose values of its own attributes.
std::string without_harmful_addresses(const std::string& html)
{
    std::vector<std::string> parts = split(html, "\"");
    // Splitting at quotes puts the attribute values at odd positions, each right after the part
    // that ends with its attribute's name.
    for (std::size_t value = 1; value < parts.size(); value += 2) {
        const std::string& before = parts[value - 1];
        if ((before.ends_with(" href=") || before.ends_with(" src=")) && !is_harmless(parts[value]))
            parts[value] = "#";
    }
    return join(parts, "\"");
}

}

std::string convert_markdown_to_safe_html(std::string_view markdown)
{
    std::string html;
    // Captures nothing, as md4c takes a plain function pointer; the output arrives in pieces and
    // finds its string through the last argument.
    auto append = [](const char* text, MD_SIZE size, void* target) {
        static_cast<std::string*>(target)->append(text, size);
    };
    if (md_html(markdown.data(), static_cast<MD_SIZE>(markdown.size()), append, &html, MD_FLAG_NOHTML, 0) !=
        0)
        throw RuntimeError("The Markdown text cannot be converted.");
    // The renderer ends a paragraph with a line break, which would hide the closing tag from the
    // test below if it were not trimmed first.
    html = trim(without_harmful_addresses(html));
    if (html.starts_with("<p>"))
        html.erase(0, 3);
    if (html.ends_with("</p>"))
        html.resize(html.size() - 4);
    return html;
}

}
