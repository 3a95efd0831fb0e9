/*
 * Turns the path in a block's file_path parameter into the child blocks of the scenario it names.
 * load_scenario_children logs a failure and gives an empty list, while check_import lets the same
 * failure throw, with its reason. Both go through read_scenario, which keeps the chain of open
 * files in files_being_read, so that a file met again further down the chain ends in an error and
 * not in endless reading.
 */
#include "editor/core/blocks/imported_scenario.h"

#include "editor/core/log/editor_log.h"
#include "editor/core/stored/document_file.h"
#include "tarvik/base/errors.h"
#include "tarvik/record/json.h"

#include <algorithm>
#include <filesystem>

namespace tarvik::editor {

namespace {

// The files that are being read, each for an import in the one before it.
thread_local std::vector<std::filesystem::path> files_being_read;

BlockPtr read_root(const std::filesystem::path& file)
{
    const Value document = parse_json(read_document(file));
    const Value& root = document["root_action"]; // the first versions had nothing around it
    StoredReader reader(root.is_null() ? document : root);
    return Block::read(reader.root(), reader, true);
}

std::string path_in(const Block& importing)
{
    const ParameterValue& path = importing["file_path"];
    return path.content() && path.value().truth() ? path.value().as_text() : std::string();
}

std::vector<BlockPtr> read_scenario(const Block& importing)
{
    const std::string path = path_in(importing);
    if (path.empty())
        throw ValueError("No scenario file is chosen.");
    std::error_code missing;
    // Links and relative parts are resolved, so two spellings of one file compare equal in the
    // chain.
    const std::filesystem::path file = std::filesystem::canonical(path, missing);
    if (missing)
        throw FileNotFoundError("Scenario file not found: " + path);
    if (std::ranges::find(files_being_read, file) != files_being_read.end())
        throw RuntimeError("Failed to load scenario: " + path + " imports itself.");
    // The destructor takes the file off the chain on a throw too. Left there, it would make a
    // later import on this thread look like a cycle.
    struct BeingRead
    {
        explicit BeingRead(const std::filesystem::path& file) { files_being_read.push_back(file); }
        ~BeingRead() { files_being_read.pop_back(); }
    } being_read(file);
    try {
        return read_root(file)->children();
    } catch (const std::exception& error) {
        throw RuntimeError("Failed to load scenario: " + path + ": " + error.what());
    }
}

}

std::vector<BlockPtr> load_scenario_children(const Block& importing)
{
    if (path_in(importing).empty())
        return {};
    try {
        return read_scenario(importing);
    } catch (const std::exception& error) {
        get_editor_logger("project").error(error.what());
        return {};
    }
}

void check_import(const Block& importing)
{
    // A block that has children is not read again. One without them passes if its file really
    // holds no blocks.
    if (importing.children().empty() && !read_scenario(importing).empty())
        throw RuntimeError("Failed to load scenario: " + path_in(importing) +
                           " imports itself, or was changed a moment ago.");
}

void reload_imported(Block& importing)
{
    // The old children go before the file is read, so a failed load leaves the block empty.
    while (!importing.children().empty())
        importing.remove_child(*importing.children().back());
    importing.insert_children(0, load_scenario_children(importing));
}

}
