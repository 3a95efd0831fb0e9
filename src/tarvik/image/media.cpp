#include "tarvik/image/media.h"

#include "tarvik/base/errors.h"

#include <dlfcn.h>

namespace tarvik {

namespace {

const MediaFiles* load()
{
    Dl_info here{};
    dladdr(reinterpret_cast<const void*>(&media_files), &here);
    auto path = std::filesystem::path(here.dli_fname).parent_path() / MEDIA_MODULE;
    void* module = dlopen(path.c_str(), RTLD_NOW | RTLD_LOCAL);
    void* entry = module ? dlsym(module, MEDIA_MODULE_ENTRY) : nullptr;
    if (!entry)
        throw ImportError(
            std::string("The module for pictures and videos cannot be loaded; reinstall tarvik. ") +
            dlerror());
    return reinterpret_cast<MediaModuleEntry>(entry)();
}

}

const MediaFiles& media_files()
{
    static const MediaFiles* files = load();
    return *files;
}

}
