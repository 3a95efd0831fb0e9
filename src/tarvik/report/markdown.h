#pragma once

#include <string>
#include <string_view>

namespace tarvik {

// HTML that a report can show whoever wrote the text: HTML in it becomes visible text, and links lead only
// to web pages and mail addresses. A single paragraph stands without its <p>.
std::string convert_markdown_to_safe_html(std::string_view markdown);

}
