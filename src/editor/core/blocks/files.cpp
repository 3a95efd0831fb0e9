/*
 * Builds the block types that act on files, folders and open windows of a Windows machine. All of
 * them come from `windows_block`, which gives the shared "config" options, the menu place, the
 * kinds of robot and the `steps` function. A step is a call in two stages: an imported action
 * takes the arguments, and what comes back is called with the robot. When a block is completed,
 * `mend_options` gathers options held beside the other parameters into "config".
 */
#include "editor/core/block/base_blocks.h"
#include "editor/core/block/block.h"
#include "editor/core/blocks/families.h"
#include "editor/core/values/options.h"
#include "editor/core/values/primitive.h"

#include <algorithm>
#include <array>

namespace tarvik::editor {

namespace {

constexpr const char* MODULE = "file_actions";

// The arguments of an action on Windows come from parameters: by position where they have no name.
using Arguments = std::vector<std::pair<std::string, std::string>>;

// Older files hold some of the options beside the others; what they lack is up to the runtime.
void mend_options(Block& block)
{
    static constexpr std::array OLDER{"timeout", "as_admin", "sleep_time", "sensitive_data"};
    // A block with none of these names keeps its "config" untouched. A single one is enough to
    // have the whole of "config" built anew.
    if (std::ranges::none_of(OLDER, [&](const char* name) { return block.values().find(name); }))
        return;
    ParameterValue options(values::windows_run_options());
    // An option that the block lacks becomes null but keeps its type, instead of staying at the
    // default. With only a "timeout" of 30, for example, the result holds 30 there and null for
    // "as_admin", "sleep_time" and "sensitive_data".
    for (const char* name : OLDER)
        options.fields().set(name,
                             block.take_older(name).value_or(ParameterValue(options[name].type(), nullptr)));
    block.set("config", std::move(options));
}

// clang-format off
BlockTypeBuilder windows_block(const char* module, const char* class_name, const char* name, const char* action,
                               const Arguments& arguments, const ParameterTable& own)
{
    // "config" is added first, so it precedes the block's own parameters in the table.
    return BlockTypeBuilder(base_block(), module, class_name, name)
        .menu(ActionMenuPath::FILES).offered_at(ActionMenuTarget::ALL).icon(ActionIcons::FILE)
        .robots(ActionRobotAvailability::DESKTOP | ActionRobotAvailability::RDP)
        .parameters(ParameterTable().add("config", "Config", values::windows_run_options()).advanced().add(own))
        .completed_by(mend_options)
        .steps([action, arguments](const Block& block) -> Steps {
            // This function outlives the call that makes it, so it holds its own copy of
            // `arguments`. Of `action` it copies just the pointer, so the name must be a literal
            // or other text that lives as long.
            std::vector<Term::Argument> given;
            // Each pair holds the argument's name in the action, then the parameter of the block
            // that fills it, as in {"source_path", "source_file"}. Pairs with an empty name must
            // come first, since Python takes no positional argument after a named one.
            for (const auto& [argument, parameter] : arguments)
                given.emplace_back(argument, block[parameter].term());
            given.emplace_back("config", block["config"].term());
            // The first call makes the action from its arguments, the second lets it act on the
            // robot.
            return {imported("tarvik.actions.windows_run", action).call(std::move(given)).call({the_robot()})};
        });
}

}

std::vector<const BlockType*> file_blocks()
{
    // These two tables are shared: `directory` by opening and creating a folder, `from_to` by
    // copying and moving a file.
    static const ParameterTable directory = ParameterTable()
        .add("path_to_directory", "Path to directory", values::text()).variable().folder();
    static const ParameterTable from_to = ParameterTable()
        .add("source_file", "Source file", values::text()).variable().file()
        .add("destination_directory", "Destination directory", values::text()).variable().folder();

    static const BlockType open = windows_block(MODULE, "OpenFolderAction", "Open Folder",
            "WinRunOpenExplorer", {{"", "path_to_directory"}}, directory)
        .info({{"Dir", "path_to_directory", 50}});
    static const BlockType copy = windows_block(MODULE, "CopyFileAction", "Copy File", "WinRunCopyFile",
            {{"source_path", "source_file"}, {"destination_path", "destination_directory"},
             {"recursive", "recursive"}, {"force", "force"}},
            ParameterTable(from_to)
                .add("recursive", "Recursive", values::boolean()).by_default(false)
                .add("force", "Force", values::boolean()).by_default(false))
        .info({{"Source", "source_file", 50}, {"Dest", "destination_directory", 50}});
    // The path goes by position and "recursive" by name, in this order. An empty path is reported
    // through `needs`.
    static const BlockType remove = windows_block(MODULE, "RemoveFileAction", "Remove File",
            "WinRunRemoveFile", {{"", "path_to_file"}, {"recursive", "recursive"}},
            ParameterTable()
                .add("path_to_file", "Path to file", values::text()).variable().file()
                .add("recursive", "Recursive", values::boolean()).by_default(false))
        .needs({{"path_to_file", "There is no path of what to remove."}})
        .info({{"File", "path_to_file", 50}});
    static const BlockType move = windows_block(MODULE, "MoveFileAction", "Move File", "WinRunMoveFile",
            {{"source_path", "source_file"}, {"destination_path", "destination_directory"}}, from_to)
        .info({{"Source", "source_file", 50}, {"Dest", "destination_directory", 50}});
    static const BlockType create = windows_block(MODULE, "CreateDirectoryAction", "Create Directory",
            "WinRunCreateDirectory", {{"", "path_to_directory"}}, directory)
        .info({{"Dir", "path_to_directory", 50}});
    // Differs from the others in its module, "other" instead of MODULE, and in its menu, which is
    // set again after the one from `windows_block`.
    static const BlockType close_windows = windows_block("other", "CloseAllWindowsAction", "Close All Windows",
            "WinRunCloseAllOpenWindows", {{"force", "force"}},
            ParameterTable().add("force", "Force", values::boolean()).by_default(false))
        .menu(ActionMenuPath::START_PROCESS);

    return {&open, &copy, &remove, &move, &create, &close_windows};
}
// clang-format on

}
