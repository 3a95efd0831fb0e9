#pragma once

#include "tarvik/record/value.h"

#include <filesystem>
#include <string>
#include <variant>
#include <vector>

// Files of a new project, made out of those in resources/repository.
namespace tarvik::cli {

struct File
{
    std::string source_file;
    std::string overwritten_name; // empty = that of the source, without ".tmpl"
    ValueMap template_variables;  // none = it is copied as it is

    std::string name() const;
    std::string render_template() const;
};

struct Folder
{
    std::string name;
    std::vector<std::variant<File, Folder>> files;
};
using Structure = std::vector<std::variant<File, Folder>>;

// Only adds: what exists stays as it is.
void init_folder_structure(const std::filesystem::path& root, const Structure& structure);

}
