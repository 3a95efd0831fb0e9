/*
 * Looks up a system's key code in that system's column of the key table, row by row, and gives
 * back the key of the first row that matches.
 */
#include "editor/core/keys/native_keys.h"

#include "editor/core/keys/key_table.h"
#include "tarvik/base/exceptions.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>

namespace tarvik::editor {

namespace {

#if defined(_WIN32)
constexpr std::string_view THIS_PLATFORM = "Windows";
#elif defined(__APPLE__)
constexpr std::string_view THIS_PLATFORM = "Darwin";
#else
constexpr std::string_view THIS_PLATFORM = "Linux";
#endif

std::size_t column_of(std::string_view platform)
{
    // In the order of KeyInfo::codes, for the position found here is the index there: "Darwin"
    // gives 2.
    static constexpr std::array<std::string_view, 3> PLATFORMS{"Windows", "Linux", "Darwin"};
    auto found = std::ranges::find(PLATFORMS, platform);
    if (found == PLATFORMS.end())
        throw NotImplementedError("Platform not supported");
    return static_cast<std::size_t>(found - PLATFORMS.begin());
}

}

BaseKey get_key_from_native_code(int native_code, std::string_view platform)
{
    const std::size_t column = column_of(platform.empty() ? THIS_PLATFORM : platform);
    // NO_CODE is ruled out, or -1 would match the first key that this platform lacks.
    for (const KeyInfo& info : key_table())
        if (info.codes[column] == native_code && native_code != NO_CODE)
            return info.key;
    throw ValueError(fmt::format("Key 0x{:x} not supported", native_code));
}

}
