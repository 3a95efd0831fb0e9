#pragma once

#include <string>
#include <string_view>

namespace tarvik {

// What a reader of the page sees, for e-mails without a plain text: blocks and rows on lines of their own, a
// tab between the cells of a row. Takes broken HTML as browsers do.
std::string extract_text_from_html(std::string_view html_text);

}
