#include "tarvik/base/resources.h"

#include <dlfcn.h>

namespace tarvik {

std::filesystem::path resource_folder()
{
    static const auto folder = []() -> std::filesystem::path {
        Dl_info library{};
        static const char in_this_library = 0;
        if (dladdr(&in_this_library, &library) != 0 && library.dli_fname) {
            std::error_code ignored;
            auto place = std::filesystem::absolute(library.dli_fname, ignored).parent_path();
            for (int level = 0; level < 3; ++level, place = place.parent_path())
                if (std::filesystem::is_directory(place / "share/tarvik", ignored))
                    return place / "share/tarvik";
        }
        return TARVIK_SOURCE_RESOURCES;
    }();
    return folder;
}

}
