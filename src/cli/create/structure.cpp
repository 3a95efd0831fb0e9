#include "cli/create/structure.h"

#include "tarvik/base/files.h"
#include "tarvik/base/resources.h"
#include "tarvik/base/text.h"
#include "tarvik/text/template.h"

namespace tarvik::cli {

namespace {

std::filesystem::path template_file(const std::string& name)
{
    return resource_folder() / "repository" / name;
}

void create(const std::filesystem::path& root, const File& file)
{
    const std::filesystem::path target = root / file.name();
    if (std::filesystem::exists(target))
        return;
    try {
        if (file.template_variables.empty())
            std::filesystem::copy_file(template_file(file.source_file), target);
        else
            write_file(target, file.render_template());
    } catch (...) { // on a full disk; the next call would take a part of a file for the whole
        std::error_code ignored;
        std::filesystem::remove(target, ignored);
        throw;
    }
}

void create(const std::filesystem::path& root, const Folder& folder)
{
    std::filesystem::create_directory(root / folder.name);
    init_folder_structure(root / folder.name, folder.files);
}

}

std::string File::name() const
{
    return overwritten_name.empty() ? replace_all(source_file, ".tmpl", "") : overwritten_name;
}

std::string File::render_template() const
{
    // {{ name | python | safe }}: a value as a literal of the language, whatever stands in it.
    const TemplateTools tools{
        .filters = {{"python", [](const Value& value) { return Value(printed(value)); }}}};
    return Template(read_file(template_file(source_file))).render(template_variables, tools);
}

void init_folder_structure(const std::filesystem::path& root, const Structure& structure)
{
    for (const auto& entry : structure)
        std::visit([&](const auto& item) { create(root, item); }, entry);
}

}
