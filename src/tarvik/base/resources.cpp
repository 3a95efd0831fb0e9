#include "tarvik/base/resources.h"

#include <dlfcn.h>

namespace tarvik {

std::filesystem::path library_folder()
{
    static const auto folder = [] {
        Dl_info library{};
        static const char in_this_library = 0;
        dladdr(&in_this_library, &library);
        return std::filesystem::absolute(library.dli_fname).parent_path();
    }();
    return folder;
}

std::filesystem::path resource_folder()
{
    static const auto folder = []() -> std::filesystem::path {
        std::error_code ignored;
        std::filesystem::path place = library_folder();
        for (int level = 0; level < 3; ++level, place = place.parent_path())
            if (std::filesystem::is_directory(place / "share/tarvik", ignored))
                return place / "share/tarvik";
        return TARVIK_SOURCE_RESOURCES;
    }();
    return folder;
}

}
