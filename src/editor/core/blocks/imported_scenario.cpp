#include "editor/core/blocks/imported_scenario.h"

#include "editor/core/log/editor_log.h"
#include "tarvik/base/errors.h"
#include "tarvik/base/files.h"
#include "tarvik/record/json.h"

#include <algorithm>
#include <filesystem>

namespace tarvik::editor {

namespace {

// The files that are being read, each for an import in the one before it.
thread_local std::vector<std::filesystem::path> files_being_read;

BlockPtr read_root(const std::filesystem::path& file)
{
    const Value document = parse_json(read_file(file));
    const Value& root = document["root_action"]; // the first versions had nothing around it
    StoredReader reader(root.is_null() ? document : root);
    return Block::read(reader.root(), reader, true);
}

}

std::vector<BlockPtr> load_scenario_children(const Block& importing)
{
    const ParameterValue& path = importing["file_path"];
    if (!path.content() || !path.value().truth())
        return {};
    const std::string file_path = path.value().as_text();
    Logger& log = get_editor_logger("project");
    std::error_code missing;
    const std::filesystem::path file = std::filesystem::canonical(file_path, missing);
    if (missing) {
        log.error("Scenario file not found: " + file_path);
        return {};
    }
    if (std::ranges::find(files_being_read, file) != files_being_read.end()) {
        log.error("Failed to load scenario: " + file_path + " imports itself.");
        return {};
    }
    files_being_read.push_back(file);
    std::vector<BlockPtr> children;
    try {
        children = read_root(file)->children();
    } catch (const std::exception& error) {
        log.exception("Failed to load scenario: " + file_path, error);
    }
    files_being_read.pop_back();
    return children;
}

void reload_imported(Block& importing)
{
    while (!importing.children().empty())
        importing.remove_child(*importing.children().back());
    importing.insert_children(0, load_scenario_children(importing));
}

}
