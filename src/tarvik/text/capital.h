#pragma once

#include <string>
#include <string_view>

namespace tarvik {

std::string with_capital(std::string_view text); // "invoice sent" -> "Invoice sent", and the rest as it is
std::string capitalized(std::string_view text);  // "PDF file" -> "Pdf file"

}
