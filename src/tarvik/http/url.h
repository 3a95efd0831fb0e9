#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace tarvik {

using UrlParameters = std::vector<std::pair<std::string, std::string>>;

// Exactly one slash between the two; a path in the base stays. A complete URL as path replaces the base.
std::string join_url(std::string_view base, std::string_view path);

std::string url_encoded(std::string_view text);
std::string url_encoded(const UrlParameters& parameters); // a=1&b=x%20y
std::string with_query(std::string url, const UrlParameters& parameters);

bool is_on_this_machine(std::string_view url); // localhost, 127.0.0.1...

// Whether the text has a scheme and a host or a path.
bool validate_url(std::string_view text);

std::string without_password(std::string_view url); // and without the user name
// The address as messages and logs may show it: the query can hold an access token.
std::string url_for_messages(std::string_view url);

}
