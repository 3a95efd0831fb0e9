#pragma once

#include <QString>

namespace tarvik::editor {

// Where users of this build find its maker and its documentation.
inline constexpr const char* WEB_SITE = "https://www.example.com/";
inline constexpr const char* DOCUMENTATION = "https://docs.example.com/";

// Fills {web_site}, {documentation} and {current_year} in a text.
QString with_product_info(const QString& text);

}
