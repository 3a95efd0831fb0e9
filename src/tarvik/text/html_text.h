#pragma once

#include <string>
#include <string_view>

namespace tarvik {

// What a reader of the page sees, for e-mails without a plain text. "<br>" breaks the line; other markup
// vanishes. Takes broken HTML as browsers do.
std::string extract_text_from_html(std::string_view html_text);

}
