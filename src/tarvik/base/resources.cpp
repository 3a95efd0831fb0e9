/*
 * Finds what belongs to the library from the library's own place on disk, not from the working
 * folder. The dynamic loader tells that place, and find_installed searches upwards from it. The
 * library and resource folders are worked out once, at the first call; python_folder and
 * program_path search anew each time.
 */
#include "tarvik/base/resources.h"

#include "tarvik/base/errors.h"

#include <dlfcn.h>
#include <fmt/format.h>

namespace tarvik {

namespace {

// From the folder of this library upwards, which lies at most two folders deep in its installation.
std::filesystem::path find_installed(const std::filesystem::path& name)
{
    std::error_code ignored;
    std::filesystem::path place = library_folder();
    // From /opt/t/lib/a this tries that folder, then /opt/t/lib, then /opt/t; the nearest match
    // wins. A place that cannot be examined counts as one without the name.
    for (int level = 0; level < 3; ++level, place = place.parent_path())
        if (std::filesystem::exists(place / name, ignored))
            return place / name;
    return {};
}

}

std::filesystem::path library_folder()
{
    static const auto folder = [] {
        Dl_info library{};
        // Its address lies within this library, so dladdr names the library and not the program
        // that loaded it.
        static const char in_this_library = 0;
        dladdr(&in_this_library, &library);
        return std::filesystem::absolute(library.dli_fname).parent_path();
    }();
    return folder;
}

std::filesystem::path resource_folder()
{
    static const auto folder = [] {
        auto installed = find_installed("share/tarvik");
        return installed.empty() ? std::filesystem::path(TARVIK_SOURCE_RESOURCES) : installed;
    }();
    return folder;
}

std::filesystem::path python_folder()
{
    // Empty when nothing is found; unlike program_path this does not throw.
    return find_installed(TARVIK_PYTHON_DIR);
}

std::filesystem::path program_path(std::string_view name)
{
    auto program = find_installed(std::filesystem::path("bin") / name);
    if (program.empty())
        throw FileNotFoundError(fmt::format("The program {} was not found near {}; reinstall tarvik.", name,
                                            library_folder().string()));
    return program;
}

}
