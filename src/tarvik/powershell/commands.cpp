#include "tarvik/powershell/commands.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/text.h"
#include "tarvik/powershell/quote.h"

#include <fmt/format.h>

namespace tarvik {

namespace {

std::string quoted(const WindowsPath& path)
{
    return powershell_quoted(path.text());
}

const char* if_forced(bool force)
{
    return force ? " -Force" : "";
}

const char* if_recursive(bool recursive)
{
    return recursive ? " -Recurse" : "";
}

}

std::string convert_command(const std::string& command)
{
    std::string plain = replace_all(command, "\\\"", "\"");
    return "powershell /c \"" + replace_all(std::move(plain), "\"", "\\\"") + "\"";
}

std::string PowerShellCommandsFactory::open_explorer(const WindowsPath& path)
{
    return "explorer " + quoted(path);
}

std::string PowerShellCommandsFactory::remove_file(const WindowsPath& path, bool recursive)
{
    return "Remove-Item " + powershell_word(path.text()) + if_recursive(recursive);
}

std::string PowerShellCommandsFactory::stop_process_cmd(const std::string& process_names, bool force)
{
    std::vector<std::string> names;
    for (const std::string& name : split(process_names, ","))
        if (std::string trimmed = trim(name); !trimmed.empty())
            names.push_back(powershell_word(trimmed));
    if (names.empty())
        throw ValueError("No process name was given.");
    return "Get-Process " + join(names, ",") + " | Stop-Process" + if_forced(force);
}

std::string PowerShellCommandsFactory::close_all_windows(bool force)
{
    return fmt::format("$wnd = (New-Object -comObject Shell.Application).Windows(); "
                       "while($wnd.Count -ne 0) {{ $wnd | Foreach-Object {{$_.quit()}}}};"
                       "(Get-Process | Where-Object {{$_.MainWindowTitle -ne \\\"\\\"}} | Stop-Process{})",
                       if_forced(force));
}

std::string PowerShellCommandsFactory::create_directory(const WindowsPath& path)
{
    return fmt::format("If(-not (Test-Path {0})) {{New-Item {0} -itemtype directory}}",
                       powershell_word(path.text()));
}

std::string PowerShellCommandsFactory::move_file(const WindowsPath& source_path,
                                                 const WindowsPath& destination_path,
                                                 bool create_output_directory, bool force)
{
    std::string before = create_output_directory ? create_directory(destination_path) + ";" : "";
    return before + "Move-Item -Path " + quoted(source_path) + " -Destination " + quoted(destination_path) +
           if_forced(force);
}

std::string PowerShellCommandsFactory::copy_file(const WindowsPath& source_path,
                                                 const WindowsPath& destination_path, bool recursive,
                                                 bool force)
{
    return "Copy-Item -Path " + quoted(source_path) + " -Destination " + quoted(destination_path) +
           if_forced(force) + if_recursive(recursive);
}

std::string PowerShellCommandsFactory::copy_clipboard_file(const WindowsPath& file_path)
{
    return "Set-Clipboard -Path " + quoted(file_path);
}

std::string PowerShellCommandsFactory::paste_clipboard_file(const WindowsPath& destination_path,
                                                            bool create_destination_directory)
{
    std::string before = create_destination_directory ? create_directory(destination_path) + ";" : "";
    return before + "Get-Clipboard -Format FileDropList | Copy-Item -Destination " + quoted(destination_path);
}

std::string PowerShellCommandsFactory::invoke_powershell_script(const std::string& script_path)
{
    return "Get-Content -Encoding \"UTF8\" " + powershell_quoted(script_path) + " | Invoke-Expression";
}

}
