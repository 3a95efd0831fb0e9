/*
 * Hands four helper modes to run_helper: two are linked into this program, the other two live in
 * modules that are loaded only when their mode runs.
 */
#include "streaming_process.h"
#include "tarvik/base/resources.h"
#include "tarvik/runner/runner_process.h"

#include <dlfcn.h>

namespace {

// A mode that stands in a module, so that no other process loads what it links.
tarvik::HelperMode in_module(const std::string& library, const char* entry)
{
    return [=](tarvik::ParentProcess& parent) {
        void* module = dlopen((tarvik::library_folder() / library).c_str(), RTLD_NOW | RTLD_LOCAL);
        void* run = module ? dlsym(module, entry) : nullptr;
        // One check covers both failures, since dlsym is skipped when dlopen gives null; dlerror
        // then tells which step failed.
        if (!run)
            throw tarvik::ImportError("The module " + library + " cannot be loaded; reinstall tarvik. " +
                                      dlerror());
        reinterpret_cast<void (*)(tarvik::ParentProcess&)>(run)(parent);
    };
}

}

int main()
{
    return tarvik::run_helper({{"runner", tarvik::run_runner},
                               {"streaming", tarvik::run_streaming},
                               {"pdf", in_module("libtarvik_pdf_pages.so", "tarvik_draw_pdf_pages")},
                               {"codes", in_module("libtarvik_code_reader.so", "tarvik_read_codes")}});
}
