#include "tarvik/powershell/shell_commands.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/files.h"
#include "tarvik/base/host.h"
#include "tarvik/base/text.h"
#include "tarvik/logging/logger.h"
#include "tarvik/powershell/commands.h"

#include <algorithm>
#include <fmt/format.h>

namespace tarvik {

namespace {

using Factory = PowerShellCommandsFactory;

class RobotsMachine final : public WindowsMachine
{
public:
    RobotsMachine(std::shared_ptr<RDPRobot> robot, WindowsRunOptions options)
        : robot_(std::move(robot)), options_(options)
    {
    }

    void start_process(const std::string& command_line) override
    {
        StartProcessUsingWindowsRun start{.name = command_line};
        start.timeout = options_.timeout.value_or(start.timeout);
        start.as_admin = options_.as_admin.value_or(start.as_admin);
        start.use_likely_area = options_.use_likely_area.value_or(start.use_likely_area);
        start.sleep_time = options_.sleep_time.value_or(start.sleep_time);
        robot_->start_process(start);
    }
    std::optional<std::filesystem::path> local_shared_folder() override
    {
        return robot_->local_shared_folder();
    }
    std::string remote_shared_folder(const std::optional<std::filesystem::path>& local_path) override
    {
        return robot_->remote_shared_folder({.local_path = local_path});
    }

private:
    const std::shared_ptr<RDPRobot> robot_;
    const WindowsRunOptions options_;
};

std::size_t length(const std::string& text)
{
    return to_code_points(text).size();
}

}

std::shared_ptr<WindowsMachine> machine_of(std::shared_ptr<RDPRobot> robot, WindowsRunOptions options)
{
    return std::make_shared<RobotsMachine>(std::move(robot), options);
}

std::string ShellCommands::command() const
{
    return commands_.empty() ? "" : convert_command(join(commands_, ";"));
}

ShellCommands& ShellCommands::add(std::string command)
{
    std::size_t total = length(this->command()) + length(convert_command(";" + command));
    if (!ignore_length_limit_ && total > MAX_CMD_LENGTH)
        throw RuntimeError(fmt::format("Maximum length ([{}/{}] characters) of powershell command exceeded.",
                                       total, MAX_CMD_LENGTH));
    commands_.push_back(std::move(command));
    return *this;
}

ShellCommands& ShellCommands::open_explorer(const Parts& path)
{
    return add(Factory::open_explorer(path));
}

ShellCommands& ShellCommands::remove_file(const Parts& path, bool recursive)
{
    return add(Factory::remove_file(path, recursive));
}

ShellCommands& ShellCommands::stop_process(const Parts& names, bool force, bool restart_explorer)
{
    Parts different;
    for (const std::string& name : names)
        if (std::ranges::find(different, name) == different.end())
            different.push_back(name);
    if (restart_explorer) // Windows starts its shell again
        different.push_back("explorer");
    return add(Factory::stop_process_cmd(join(different, ","), force));
}

ShellCommands& ShellCommands::close_all_open_windows(bool force)
{
    return add(Factory::close_all_windows(force));
}

ShellCommands& ShellCommands::create_directory(const Parts& path, bool open)
{
    add(Factory::create_directory(path));
    return open ? open_explorer(path) : *this;
}

ShellCommands& ShellCommands::move_file(const WindowsPath& source, const WindowsPath& destination,
                                        bool create_output_directory, bool force)
{
    return add(Factory::move_file(source, destination, create_output_directory, force));
}

ShellCommands& ShellCommands::copy_file(const WindowsPath& source, const WindowsPath& destination,
                                        bool recursive, bool force)
{
    return add(Factory::copy_file(source, destination, recursive, force));
}

ShellCommands& ShellCommands::copy_file_into_clipboard(const WindowsPath& file)
{
    return add(Factory::copy_clipboard_file(file));
}

ShellCommands& ShellCommands::paste_file_from_clipboard(const WindowsPath& destination,
                                                        bool create_destination_directory)
{
    return add(Factory::paste_clipboard_file(destination, create_destination_directory));
}

// Gives the command that runs it.
std::string ShellCommands::write_script(const std::string& content, std::string script_name) const
{
    auto folder = machine_->local_shared_folder();
    if (!folder)
        throw RuntimeError("Cannot access share_folder as it was not initialized in the robot");
    if (!script_name.ends_with(".ps1"))
        script_name += ".ps1";
    write_file(*folder / script_name, content);
    return Factory::invoke_powershell_script(
        (WindowsPath(machine_->remote_shared_folder({})) / script_name).text());
}

ShellCommands& ShellCommands::create_and_copy_powershell_script(const std::string& content,
                                                                const std::string& script_name)
{
    return add(write_script(content, script_name));
}

std::string
ShellCommands::get_shared_folder_path(const std::optional<std::filesystem::path>& local_path) const
{
    warn_deprecated(
        "get_shared_folder_path() is deprecated, use remote_shared_folder() from RDPRobot instead");
    return machine_->remote_shared_folder(local_path);
}

bool ShellCommands::has_commands() const
{
    if (commands_.empty())
        get_logger("modules.powershell.ShellCommands").warning("No commands to execute");
    return !commands_.empty();
}

void ShellCommands::execute()
{
    if (!has_commands())
        return;
    machine_->start_process(command());
    clean_commands();
}

void ShellCommands::execute_as_powershell_script(const std::string& script_name)
{
    if (!has_commands())
        return;
    std::string script =
        replace_all(join(commands_, "\n"), "\\\"", "\""); // no command line reads these quotes
    machine_->start_process(convert_command(write_script(script, script_name)));
    clean_commands();
}

}
