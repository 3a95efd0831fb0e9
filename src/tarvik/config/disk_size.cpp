/*
 * Turns a configured disk size into bytes and writes bytes as short text. An integer is taken as
 * it is; other values go as text through a pattern that splits number and prefix, and a Decimal
 * does the arithmetic so that fractions stay exact. The limits for Docker are applied last, to the
 * finished number.
 */
#include "tarvik/config/disk_size.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/host.h"

#include <fmt/format.h>
#include <regex>

namespace tarvik {

namespace {

std::string exponent_of(const std::string& si_prefix)
{
    static const std::pair<const char*, const char*> PREFIXES[] = {
        {"y", "-24"}, {"z", "-21"}, {"a", "-18"}, {"f", "-15"}, {"p", "-12"}, {"n", "-9"},
        {"µ", "-6"},  {"m", "-3"},  {"k", "3"},   {"M", "6"},   {"G", "9"},   {"T", "12"},
        {"P", "15"},  {"E", "18"},  {"Z", "21"},  {"Y", "24"},
    };
    for (const auto& [prefix, exponent] : PREFIXES)
        if (si_prefix == prefix)
            return exponent;
    // Reached for a number without a prefix, which then counts plain bytes.
    return "0";
}

std::int64_t bytes_in(std::string text, const std::string& attribute_name)
{
    // An "E" followed by digits is an exponent, and alone it is the prefix: "1E3" is 1000, "1E" is
    // 10 to the 18th. "µ" stands outside the brackets because it takes two bytes in UTF-8, and a
    // bracket matches a single char.
    static const std::regex FORM(
        "\\s*([-+]?(?:[0-9]+\\.?[0-9]*|\\.[0-9]+))(?:[eE]([-+]?[0-9]{1,3})|\\s*(µ|[yzafpnmkMGTPEZY]))?\\s*");
    if (text.ends_with('B'))
        text.pop_back();
    std::smatch parts;
    // The length is tested first, so that the regex never works on very long text.
    if (text.size() > 100 || !std::regex_match(text, parts, FORM))
        throw ValueError(
            "Value for `" + attribute_name +
            "` could not be parsed. Please use int value or a string in correspondence with SI prefixes. "
            "List of the SI prefixes can be found via the following link "
            "https://www.bipm.org/en/measurement-units/si-prefixes");
    std::string exponent = parts[2].matched ? parts[2].str() : exponent_of(parts[3].str());
    try {
        // "1.5G" becomes "1.5e9" and so 1500000000. A result that to_integer refuses is reported
        // below as too large.
        return Decimal(parts[1].str() + "e" + exponent).to_integer();
    } catch (const ValueError&) {
        throw ValueError("Value for `" + attribute_name + "` is more than any disk holds.");
    }
}

}

std::int64_t parse_disk_size(const Value& value, std::optional<std::int64_t> max_docker_env_value,
                             const std::string& attribute_name, bool in_docker)
{
    // Checked even outside Docker, so a wrong maximum shows up everywhere.
    if (max_docker_env_value && *max_docker_env_value <= 0)
        throw ValueError("Max disk size for docker must be greater than 0.");
    std::int64_t size = value.is(Value::Kind::integer)
                            ? value.as_integer()
                            : bytes_in(value.is_text() ? value.as_text() : printed(value), attribute_name);
    if (size < 0)
        throw ValueError("Value must be greater or equal to 0.");
    // The maximum only replaces 0. A positive size is returned unchanged, even above the maximum,
    // and 0 stays unlimited outside Docker or without a maximum.
    if (size > 0 || !in_docker || !max_docker_env_value)
        return size;
    warn(
        fmt::format("Max disk size for {} in docker is not allowed to be unlimited. Setting the value to {}.",
                    attribute_name, *max_docker_env_value));
    return *max_docker_env_value;
}

std::string format_byte_size(std::int64_t bytes_value)
{
    // Zero has no unit. Otherwise 999 gives "999 B" and 1500 gives "1.50 KB"; GB is the largest
    // unit, so two million million bytes are "2000.00 GB".
    if (bytes_value == 0)
        return "0";
    if (bytes_value < 1000)
        return fmt::format("{} B", bytes_value);
    auto size = static_cast<double>(bytes_value);
    if (bytes_value < 1'000'000)
        return fmt::format("{:.2f} KB", size / 1e3);
    if (bytes_value < 1'000'000'000)
        return fmt::format("{:.2f} MB", size / 1e6);
    return fmt::format("{:.2f} GB", size / 1e9);
}

}
