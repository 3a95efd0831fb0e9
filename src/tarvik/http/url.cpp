/*
 * Builds, checks and shortens URLs by cutting text, without a full parser. One helper splits an
 * address into scheme, host and path as views into the caller's text; the checks for this machine
 * and the removal of passwords rest on it. Validation works on its own and is looser, as it also
 * lets through addresses without a host.
 */
#include "tarvik/http/url.h"

#include "tarvik/base/ascii.h"
#include "tarvik/base/text.h"

#include <algorithm>
#include <fmt/format.h>

namespace tarvik {

namespace {

struct UrlParts
{
    std::string_view scheme, host, path; // "https://", "user:password@host:1", "/a/b"
};

// The query and fragment go first, so that a slash or "://" inside them is not taken for part of
// the address. Without a scheme the host starts at 0: "a.com/b" gives "", "a.com" and "/b". The
// views last only as long as the text behind the argument.
UrlParts parts_of(std::string_view url)
{
    url = url.substr(0, url.find_first_of("?#"));
    auto marker = url.find("://");
    auto host = marker == url.npos ? 0 : marker + 3;
    auto path = std::min(url.find('/', host), url.size());
    return {url.substr(0, host), url.substr(host, path - host), url.substr(path)};
}

}

std::string join_url(std::string_view base, std::string_view path)
{
    if (path.starts_with("http://") || path.starts_with("https://"))
        return std::string(path);
    while (base.ends_with('/'))
        base.remove_suffix(1);
    while (path.starts_with('/'))
        path.remove_prefix(1);
    return fmt::format("{}/{}", base, path);
}

std::string url_encoded(std::string_view text)
{
    std::string encoded;
    for (char c : text) {
        bool plain = ascii::is_letter_or_digit(c) || c == '-' || c == '_' || c == '.' || c == '~';
        if (plain)
            encoded += c;
        else
            encoded += fmt::format("%{:02X}", static_cast<unsigned char>(c));
    }
    return encoded;
}

std::string url_encoded(const UrlParameters& parameters)
{
    std::vector<std::string> pairs;
    for (const auto& [name, value] : parameters)
        pairs.push_back(url_encoded(name) + "=" + url_encoded(value));
    return join(pairs, "&");
}

std::string with_query(std::string url, const UrlParameters& parameters)
{
    if (parameters.empty())
        return url;
    return url + (url.find('?') == url.npos ? "?" : "&") + url_encoded(parameters);
}

bool is_on_this_machine(std::string_view url)
{
    std::string host = ascii_lower(without_password(url));
    std::string_view name = parts_of(host).host;
    // This comes before the cut at the colon, which would leave only "[" of an IPv6 address.
    if (name.starts_with("[::1]"))
        return true;
    name = name.substr(0, name.find(':'));
    // The digits and dots are checked to the end, so "127.example.com" does not pass as local.
    return name == "localhost" ||
           (name.starts_with("127.") && name.find_first_not_of("0123456789.") == name.npos);
}

bool validate_url(std::string_view text)
{
    auto fits_scheme = [&](char c) {
        return ascii::is_letter_or_digit(c) || c == '+' || c == '-' || c == '.';
    };
    auto colon = text.find(':');
    // An empty text has no colon and returns here before its first character is read.
    if (colon == text.npos || colon == 0 || !ascii::is_letter(text[0]) ||
        !std::ranges::all_of(text.substr(0, colon), fits_scheme))
        return false;
    std::string_view rest = text.substr(colon + 1);
    rest = rest.substr(0, rest.find_first_of("?#"));
    if (rest.starts_with("//"))
        rest.remove_prefix(2);
    std::string_view host = rest.substr(0, rest.find('/'));
    bool half_bracketed = (host.find('[') == host.npos) != (host.find(']') == host.npos);
    return !rest.empty() && !half_bracketed;
}

std::string without_password(std::string_view url)
{
    std::string_view host = parts_of(url).host;
    // The last @ counts, so one inside the password goes with it.
    auto at = host.rfind('@');
    if (at == host.npos)
        return std::string(url);
    auto start = static_cast<std::size_t>(host.data() - url.data());
    return std::string(url.substr(0, start)) + std::string(url.substr(start + at + 1));
}

std::string url_for_messages(std::string_view url)
{
    return without_password(url.substr(0, url.find_first_of("?#")));
}

}
