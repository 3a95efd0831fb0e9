/*
 * Makes file names for projects: slugs, dated names for exports, and names for new projects that
 * are still free in their folder.
 */
#include "editor/core/project/file_names.h"

#include <QRegularExpression>

namespace tarvik::editor {

namespace {

QRegularExpression words(const char* pattern)
{
    // Without this option \w would match ASCII letters and digits only, and slugify would empty
    // names in other scripts.
    return QRegularExpression(pattern, QRegularExpression::UseUnicodePropertiesOption);
}

}

std::string slugify(const std::string& name)
{
    static const QRegularExpression OTHER_SIGNS = words(R"([^\w\s-])"), GAPS = words(R"([\s_-]+)"),
                                    ENDS = words("^-+|-+$");
    // The ends come last, as the gaps leave hyphens there: " My App (v2)! " becomes " my app v2 ",
    // then "-my-app-v2-", then "my-app-v2".
    return QString::fromStdString(name)
        .toLower()
        .remove(OTHER_SIGNS)
        .replace(GAPS, "-")
        .remove(ENDS)
        .toStdString();
}

std::string export_file_name(const std::string& project_name, const std::string& extension,
                             const DateTime& time)
{
    std::string slug = slugify(project_name);
    return (slug.empty() ? "project" : slug) + "_" + format_time(time, "%Y%m%d_%H%M%S") + "." + extension;
}

std::filesystem::path untitled_file(const std::filesystem::path& folder)
{
    int number = 0;
    std::error_code ignored;
    // The count is where the search below starts, not yet a free number: with "Untitled1.json"
    // alone it is 1, which is taken, so the result is "Untitled2.json". A folder that can't be
    // opened counts as empty.
    for (const auto& entry : std::filesystem::directory_iterator(folder, ignored))
        if (entry.path().extension() == ".json" && entry.path().stem().string().starts_with("Untitled"))
            ++number;
    for (;; ++number) {
        std::filesystem::path file = folder / ("Untitled" + (number ? std::to_string(number) : "") + ".json");
        if (!std::filesystem::exists(file))
            return file;
    }
}

}
