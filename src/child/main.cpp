#include "streaming_process.h"
#include "tarvik/base/resources.h"
#include "tarvik/runner/runner_process.h"

#include <dlfcn.h>

namespace {

// Stands in a module, so that no other process loads what it links.
void run_pdf_pages(tarvik::ParentProcess& parent)
{
    void* module =
        dlopen((tarvik::library_folder() / "libtarvik_pdf_pages.so").c_str(), RTLD_NOW | RTLD_LOCAL);
    void* entry = module ? dlsym(module, "tarvik_draw_pdf_pages") : nullptr;
    if (!entry)
        throw tarvik::ImportError(
            std::string("The module for PDF pages cannot be loaded; reinstall tarvik. ") + dlerror());
    reinterpret_cast<void (*)(tarvik::ParentProcess&)>(entry)(parent);
}

}

int main()
{
    return tarvik::run_helper(
        {{"runner", tarvik::run_runner}, {"streaming", tarvik::run_streaming}, {"pdf", run_pdf_pages}});
}
