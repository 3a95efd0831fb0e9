#include "editor/core/block/base_blocks.h"
#include "editor/core/block/block.h"
#include "editor/core/blocks/families.h"
#include "editor/core/log/editor_log.h"
#include "editor/core/run/action_context.h"
#include "editor/core/texts/translation.h"
#include "editor/core/values/primitive.h"
#include "tarvik/base/exceptions.h"

namespace tarvik::editor {

namespace {

constexpr const char* MODULE = "other";

// Starts a program in the Run dialog of the remote machine.
Steps start_remotely(const Block& block, Term command)
{
    auto arguments = named(block, {"as_admin", "sensitive_data", "timeout", "sleep_time"});
    arguments.emplace(arguments.begin(), "name", std::move(command));
    return {robot("start_process").call(std::move(arguments))};
}

// One of the runtime's commands for files of the remote machine, which quotes its arguments.
Term remote_command(const char* command, std::vector<Term::Argument> arguments)
{
    const std::string module = "tarvik.modules.powershell.factory";
    return robot("start_process")
        .call({imported(module, "convert_command")
                   .call({imported(module, "PowerShellCommandsFactory")
                              .member(command)
                              .call(std::move(arguments))})});
}

Steps get_file(const Block& block)
{
    return {
        remote_command("copy_clipboard_file", {block["remote_path"].term()}),
        robot("transfer_files_from_guests_clipboard").call({{"folder_path", block["local_path"].term()}})};
}

std::string transfer_type(const Block& block)
{
    const ParameterValue& type = block["transfer_mode"];
    return type.content() && type.value().is_text() ? type.value().as_text() : std::string();
}

Steps transfer_file(const Block& block)
{
    const Term local = block["local_path"].term();
    const auto copy = [&](bool paste) {
        return robot("transfer_files_to_guests_clipboard").call({{"file_path", local}, {"paste", paste}});
    };
    const std::string type = transfer_type(block);
    if (type == "Clipboard-Only")
        return {copy(false)};
    if (type == "Clipboard") // into the folder that is in front then
        return {remote_command("open_explorer", {block["remote_path"].term()}), copy(true)};
    if (type != "Shared Folder")
        throw ValueError(T("RDPTransferToMachine", "Unknown transfer type!").toStdString());
    const Term shared = source("pathlib.PureWindowsPath")
                            .call({robot("remote_shared_folder").call(),
                                   source("pathlib.Path").call({local}).member("name")});
    return {imported("shutil", "copy").call({local, robot("local_shared_folder").call()}),
            remote_command("copy_file",
                           {{"source_path", shared}, {"destination_path", block["remote_path"].term()}})};
}

void can_transfer(const Block& block, ActionContext& context)
{
    constexpr const char* texts = "RDPTransferToMachine";
    const std::string type = transfer_type(block);
    const bool has_target = !context.is_blank(block["remote_path"]);
    if (type == "Clipboard-Only" && has_target)
        get_editor_logger("actions.RDPTransferToMachine")
            .warning("Remote path selected with clipboard only transfer type. Ignoring");
    if ((type == "Clipboard" || type == "Shared Folder") && !has_target)
        throw ValueError(T(texts, "No remote directory selected.").toStdString());
    if (type != "Shared Folder")
        return;
    if (!PyRef::imported("builtins", "hasattr")
             .call({context.robot(), Value("remote_shared_folder")})
             .truth())
        throw ValueError(T(texts, "Robot instance is not a RDP Robot!").toStdString());
    if (!context.evaluate(robot("remote_shared_folder").call()).truth())
        throw ValueError(T(texts, "Remote shared folder is not set!").toStdString());
    if (!context.evaluate(robot("local_shared_folder").call()).truth())
        throw ValueError(T(texts, "Local shared folder is not set!").toStdString());
}

// clang-format off
BlockTypeBuilder process_block(const char* class_name, const char* name, ActionRobotAvailability robots,
                               const ParameterTable& command)
{
    return BlockTypeBuilder(base_block(), MODULE, class_name, name)
        .menu(ActionMenuPath::START_PROCESS).offered_at(ActionMenuTarget::SIDEBAR).icon(ActionIcons::START_PROCESS)
        .robots(robots)
        .parameters(command);
}

ParameterTable run_dialog_options()
{
    return ParameterTable()
        .add("as_admin", "As Admin", values::boolean()).by_default(false).advanced()
        .add("sensitive_data", "Sensitive Data", values::boolean()).by_default(false).advanced()
        .add("timeout", "Timeout", values::integer()).by_default(15).advanced()
        .add("sleep_time", "Sleep Time", values::integer()).by_default(1).advanced();
}

BlockTypeBuilder remote_file_block(const char* class_name, const char* name)
{
    return BlockTypeBuilder(base_block(), MODULE, class_name, name)
        .menu(ActionMenuPath::FILES_RDP).offered_at(ActionMenuTarget::ALL).icon(ActionIcons::FILE);
}

}

std::vector<const BlockType*> remote_blocks()
{
    static const ParameterTable command = ParameterTable()
        .add("command", "Command", values::text()).variable().by_default("").placeholder("Example: notepad.exe test.txt");

    static const BlockType start = process_block("StartProcessDesktopAction", "[Desktop] Custom Command",
            ActionRobotAvailability::DESKTOP, command)
        .needs({{"command", "Command is empty!"}})
        .info({{"Command", "command", 50}}, "CustomCommandMixin")
        .steps([](const Block& block) -> Steps {
            return {source("subprocess.Popen").call({support("split_command").call({block["command"].term()})})};
        });

    static const BlockType start_remote = process_block("StartProcessRDPAction", "[RDP] Custom Command",
            ActionRobotAvailability::RDP, ParameterTable(command).add(run_dialog_options()))
        .needs({{"command", "Command is empty!"}})
        .info({{"Command", "command", 50}}, "CustomCommandMixin")
        .steps([](const Block& block) { return start_remotely(block, block["command"].term()); });

    static const BlockType open_url = process_block("RDPOpenUrl", "[RDP] Open URL", ActionRobotAvailability::RDP,
            ParameterTable()
                .add("url", "URL", values::text()).variable().by_default("https://example.com").widget("url")
                .add(run_dialog_options()))
        .menu(ActionMenuPath::TOOLS, 3)
        .info({{"URL", "url", 50}})
        .steps([](const Block& block) {
            return start_remotely(block, support("convert_to_url").call({block["url"].term()}));
        });

    static const BlockType get = remote_file_block("RDPGetFileFromMachine", "Get File From Remote Machine")
        .parameters(ParameterTable()
            .add("remote_path", "Remote File Path", values::text()).variable().placeholder("Example: /path/to/remote/file.txt")
            .add("local_path", "Local Destination Path", values::text()).variable().folder()
                .placeholder("Example: /my/local/folder"))
        .needs({{"local_path", "No local directory selected."}, {"remote_path", "No remote file selected."}})
        .steps(get_file);

    static const BlockType transfer = remote_file_block("RDPTransferToMachine", "Transfer File To Remote Machine")
        .parameters(ParameterTable()
            .add("local_path", "Local File Path", values::text()).variable().file()
                .placeholder("Example: /path/to/local/file.txt")
            .add("remote_path", "Remote Destination Path", values::text()).variable()
                .placeholder("Example: /my/remote/folder").group("$transfer-type->on_change")
            .add("transfer_mode", "Transfer Type", values::text()).widget("transfer-type")
                .tooltip("For shared folder method, shared folder must be enabled in robot settings in order to work."))
        .needs({{"local_path", "No local file selected."}})
        .checked_by(can_transfer)
        .steps(transfer_file);

    return {&start, &start_remote, &open_url, &get, &transfer};
}
// clang-format on

}
