#pragma once

#include "tarvik/powershell/windows_path.h"
#include "tarvik/robot/robots.h"

#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace tarvik {

// How the Run dialog is worked; nothing = as the robot does by itself.
struct WindowsRunOptions
{
    std::optional<int> timeout;
    std::optional<bool> as_admin, use_likely_area;
    std::optional<int> sleep_time;
};

// The Windows machine that commands go to.
class WindowsMachine
{
public:
    virtual ~WindowsMachine() = default;
    virtual void start_process(const std::string& command_line) = 0; // through the Run dialog
    virtual std::optional<std::filesystem::path> local_shared_folder() = 0;
    virtual std::string remote_shared_folder(const std::optional<std::filesystem::path>& local_path) = 0;
};

std::shared_ptr<WindowsMachine> machine_of(std::shared_ptr<RDPRobot> robot, WindowsRunOptions options = {});

// Commands that start together, as one line in the Run dialog of a remote desktop:
//
//   ShellCommands(machine_of(robot)).stop_process({"notepad"}).remove_file({"C:/Temp/*"}).execute();
//
class ShellCommands
{
public:
    static constexpr std::size_t MAX_CMD_LENGTH = 260; // the dialog cuts what is longer

    explicit ShellCommands(std::shared_ptr<WindowsMachine> machine, bool ignore_length_limit = false)
        : machine_(std::move(machine)), ignore_length_limit_(ignore_length_limit)
    {
    }

    // Each throws RuntimeError, and adds nothing, where the line gets too long. Paths come in parts.
    using Parts = std::vector<std::string>;
    ShellCommands& open_explorer(const Parts& path);
    ShellCommands& remove_file(const Parts& path, bool recursive = false);
    ShellCommands& stop_process(const Parts& names, bool force = true, bool restart_explorer = false);
    ShellCommands& close_all_open_windows(bool force = true);
    ShellCommands& create_directory(const Parts& path, bool open = false);
    ShellCommands& move_file(const WindowsPath& source, const WindowsPath& destination,
                             bool create_output_directory = false, bool force = false);
    ShellCommands& copy_file(const WindowsPath& source, const WindowsPath& destination,
                             bool recursive = false, bool force = false);
    ShellCommands& copy_file_into_clipboard(const WindowsPath& file);
    ShellCommands& paste_file_from_clipboard(const WindowsPath& destination,
                                             bool create_destination_directory = false);
    // Leaves the script in the shared folder.
    ShellCommands& create_and_copy_powershell_script(const std::string& content,
                                                     const std::string& script_name);

    std::string command() const; // the line for the dialog; empty without any command
    void clean_commands() { commands_.clear(); }
    std::string
    get_shared_folder_path(const std::optional<std::filesystem::path>& local_path = {}) const; // deprecated

    // Both forget the commands when they have started.
    void execute();
    void execute_as_powershell_script(const std::string& script_name); // for any length

private:
    ShellCommands& add(std::string command);
    std::string write_script(const std::string& content, std::string script_name) const;
    bool has_commands() const; // says so in the log when there are none

    const std::shared_ptr<WindowsMachine> machine_;
    const bool ignore_length_limit_;
    std::vector<std::string> commands_;
};

}
