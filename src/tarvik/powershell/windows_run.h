#pragma once

#include "tarvik/robot/actions/run_dialog.h"

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

// How one PowerShell command gets to the Windows machine that a robot works on.
namespace tarvik {

// Nothing = as the step that uses it does by itself.
struct ConfigWinRunActions
{
    // Of the Run dialog:
    std::optional<int> timeout;
    std::optional<bool> as_admin, use_likely_area;
    std::optional<int> sleep_time;
    std::optional<bool> sensitive_data; // also hides the command of a process from the log
    std::optional<WindowsLanguage> windows_language;
    std::optional<bool> ignore_length_limit; // the dialog cuts what is longer
    // Of a process on this machine:
    std::optional<bool> keep_alive;
    std::optional<std::vector<std::string>> process_args;

    static const RecordType& record_type();
};

std::string powershell_line(const std::string& command); // powershell /c "..."

bool is_remote_desktop(ServiceFactory& services);
// Types the line into the Run dialog. RuntimeError for one that is too long for it.
void run_in_dialog(ServiceFactory& services, const std::string& command, const ConfigWinRunActions& config);
// Gives the process's number. TypeError for a robot that does not work on this machine.
int run_as_process(ServiceFactory& services, const std::string& command, const ConfigWinRunActions& config);

// Writes the command into a script that the machine can read, and gives the command that runs it. On this
// machine it stays until the global context closes, for PowerShell reads it later. FileExistsError for a
// remote desktop without a shared folder.
std::string command_as_script(ServiceFactory& services, const std::string& command,
                              const std::string& script_name);
std::string command_from_a_script(const std::filesystem::path& local_folder, const std::string& remote_folder,
                                  const std::string& command, std::string script_name);

}
