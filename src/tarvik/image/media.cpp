/*
 * Opens the module for pictures and videos at the first call of media_files and keeps the object
 * that its entry function returns.
 */
#include "tarvik/image/media.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/resources.h"

#include <dlfcn.h>

namespace tarvik {

namespace {

const MediaFiles* load()
{
    void* module = dlopen((library_folder() / MEDIA_MODULE).c_str(), RTLD_NOW | RTLD_LOCAL);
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
    // Threads that arrive together wait for one load; after an exception the next call tries
    // again.
    static const MediaFiles* files = load();
    return *files;
}

}
