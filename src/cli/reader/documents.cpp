/*
 * Gathers the PDF files a command works on from folders and ZIP archives, and refuses the lot if
 * two share a name. Archives are unpacked to disk first, so that their documents are ordinary
 * paths from then on. These paths stay valid just as long as the temporary folder, which the
 * caller owns.
 */
#include "cli/reader/documents.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/files.h"
#include "tarvik/base/text.h"
#include "tarvik/logging/simple_logger.h"
#include "tarvik/logging/zip_reader.h"

#include <algorithm>
#include <fmt/format.h>
#include <map>

namespace tarvik::cli {

namespace {

using std::filesystem::path;

std::string lower_extension(const path& file)
{
    return ascii_lower(file.extension().string());
}

// Extensions are compared in lower case, so the one asked for must be given that way, with its
// dot. Sorting is needed because a directory iterator promises no order.
std::vector<path> files_below(const path& folder, const std::string& extension)
{
    std::vector<path> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
        if (entry.is_regular_file() && lower_extension(entry.path()) == extension)
            files.push_back(entry.path());
    std::ranges::sort(files);
    return files;
}

// Whatever the archive calls it, the file lies below the folder.
path place_below(const path& folder, const std::string& name)
{
    // Goes through the name part by part and leaves out roots, drives and dots: "..\..\a\b.pdf"
    // ends up as a/b.pdf below the folder, and "C:\x\b.pdf" as x/b.pdf.
    path place = folder;
    for (const path& part : path(replace_all(name, "\\", "/")).relative_path())
        if (part != ".." && part != "." && !part.string().ends_with(":"))
            place /= part;
    return place;
}

std::vector<path> get_files_from_zip(const path& archive, const path& folder)
{
    Logger& log = get_simple_logger();
    log.info("Extracting ZIP '" + archive.filename().string() +
             "' to temporary directory: " + folder.string());
    std::filesystem::create_directories(folder);
    const logging::ZipReader zip(archive);
    for (const std::string& name : zip.names()) {
        const path file = place_below(folder, name);
        // A name ending in a slash is a folder. For a file the parent is made too, as an archive
        // need not list its folders, or not before their files. JSON files are unpacked as well,
        // because extraction looks for stored answers beside the PDF.
        std::filesystem::create_directories(name.ends_with("/") ? file : file.parent_path());
        if (!name.ends_with("/"))
            write_file(file, zip.read(name).value_or(""), FileAccess::owner_only, FileSync::later);
    }
    const std::vector<path> documents = files_below(folder, ".pdf");
    log.info(fmt::format("Found {} PDF files and {} JSON files in {}", documents.size(),
                         files_below(folder, ".json").size(), archive.string()));
    return documents;
}

}

// Collects from all inputs before it compares, so a clash between two folders or a folder and an
// archive is found too. An input that is neither adds nothing.
std::vector<path> check_pdf_files_duplication(const std::vector<path>& inputs, const path& temporary_folder)
{
    std::vector<path> documents;
    for (const path& input : inputs) {
        std::vector<path> found;
        if (std::filesystem::is_directory(input))
            found = files_below(input, ".pdf");
        else if (lower_extension(input) == ".zip")
            found = get_files_from_zip(input, temporary_folder / ("zip_" + input.stem().string()));
        documents.insert(documents.end(), found.begin(), found.end());
    }

    std::map<std::string, std::vector<std::string>> by_name;
    // Names differing just in case count as equal, so "A.pdf" and "a.PDF" clash. A file reached
    // through two overlapping inputs also clashes with itself.
    for (const path& document : documents)
        by_name[ascii_lower(document.filename().string())].push_back(document.string());
    bool has_duplicates = false;
    for (const auto& [name, paths] : by_name)
        if (paths.size() > 1) {
            has_duplicates = true;
            get_simple_logger().info(fmt::format("Duplicated files '{}' found {}-times", name, paths.size()));
            get_simple_logger().info("\n" + join(paths, "\n"));
        }
    // Thrown after the loop, so that the log names every group of duplicates at once.
    if (has_duplicates)
        throw RuntimeError(
            "To continue with script execution firstly solve file duplicates. There cannot be multiple "
            "files with the same name.");
    return documents;
}

}
