/*
 * Supplies conversions and checks that configuration sections attach to their fields. A conversion
 * changes the raw input in place before it is stored, and a refused value becomes an entry in
 * Problems instead of an exception, so reading can go on and report other fields too. Warnings
 * about old field names are worded here as well.
 */
#include "tarvik/config/field_rules.h"

#include "tarvik/base/host.h"
#include "tarvik/config/disk_size.h"
#include "tarvik/config/http_url.h"

#include <fmt/format.h>

namespace tarvik::config_rules {

namespace {

// Lets a function that throws ValueError report as a field does.
void convert(Value& input, Problems& problems, auto converted)
{
    try {
        // The input is assigned only after the conversion has succeeded, so a refused value stays
        // as it was.
        input = converted(input);
    } catch (const ValueError& error) {
        problems.add(error.message());
    }
}

}

Conversion http_url()
{
    return [](Value& input, Problems& problems) {
        // Input that is not text is left alone here, without a problem of its own.
        if (input.is_text())
            convert(input, problems, [](const Value& url) { return normalized_http_url(url.as_text()); });
    };
}

void must_be_a_folder(const std::filesystem::path& folder, Problems& problems)
{
    // With an error code, is_directory gives false instead of throwing, so a folder that cannot be
    // examined is reported like a missing one.
    std::error_code ignored;
    if (!std::filesystem::is_directory(folder, ignored))
        problems.expected("an existing folder", folder.string());
}

Conversion disk_size(std::string attribute_name, std::int64_t max_in_docker)
{
    // Captures copies, because the conversion outlives this call.
    return [attribute_name, max_in_docker](Value& input, Problems& problems) {
        convert(input, problems,
                [&](const Value& size) { return parse_disk_size(size, max_in_docker, attribute_name); });
    };
}

Value written_disk_size(const std::int64_t& size, const WriteStyle& style)
{
    return style.human_readable ? Value(format_byte_size(size)) : Value(size);
}

Conversion hostname_from_api_url(std::string section)
{
    // Works on the map of the whole section, since it reads two fields to make a third.
    return [section](Value& input, Problems&) {
        const Value& address = input["api_url"];
        if (!address.is_text())
            return;
        warn_deprecated(api_url_warning(section));
        const Value& protocol = input["protocol"];
        // An explicit hostname wins over the old fields, though the warning is given all the same.
        // Without a textual protocol, "http" is used.
        if (!input.as_map().contains("hostname"))
            input.as_map().set("hostname", (protocol.is_text() ? protocol.as_text() : "http") + "://" +
                                               address.as_text());
    };
}

std::string renamed_warning(const std::string& old_name, const std::string& section, const std::string& name)
{
    return fmt::format("Field '{}' is deprecated in {}-configuration, use '{}' instead", old_name, section,
                       name);
}

std::string api_url_warning(const std::string& section)
{
    // The missing outer quotes are supplied by the format in renamed_warning, which puts its own
    // around the whole: 'api_url' and 'protocol'.
    return renamed_warning("api_url' and 'protocol", section, "hostname");
}

}
