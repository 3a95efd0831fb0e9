#pragma once

#include "tarvik/powershell/windows_path.h"

#include <string>

namespace tarvik {

// The line for the Windows Run dialog that runs a PowerShell command. Quotes may be escaped already.
std::string convert_command(const std::string& command);

// PowerShell commands for files, processes and windows, to be joined by ";".
struct PowerShellCommandsFactory
{
    static std::string open_explorer(const WindowsPath& path);
    static std::string remove_file(const WindowsPath& path, bool recursive);           // wildcards work
    static std::string stop_process_cmd(const std::string& process_names, bool force); // separated by ","
    static std::string close_all_windows(bool force);
    static std::string create_directory(const WindowsPath& path);
    static std::string move_file(const WindowsPath& source_path, const WindowsPath& destination_path,
                                 bool create_output_directory = false, bool force = false);
    static std::string copy_file(const WindowsPath& source_path, const WindowsPath& destination_path,
                                 bool recursive = false, bool force = false);
    // The clipboard is that of the Windows machine.
    static std::string copy_clipboard_file(const WindowsPath& file_path);
    static std::string paste_clipboard_file(const WindowsPath& destination_path,
                                            bool create_destination_directory = false);
    static std::string invoke_powershell_script(const std::string& script_path);
};

}
