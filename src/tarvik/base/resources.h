#pragma once

#include <filesystem>
#include <string_view>

namespace tarvik {

// Fonts, templates, message catalogues and other data that the runtime carries: share/tarvik beside the
// installed library, resources/ of the source tree for one that was only built.
std::filesystem::path resource_folder();

// Where this library lies. Its modules stand beside it.
std::filesystem::path library_folder();

// Where Python finds the package of this library.
std::filesystem::path python_folder();

// A program that belongs to this library, in bin/ of the build folder or of the installation; throws
// FileNotFoundError.
std::filesystem::path program_path(std::string_view name);

}
