#include "tarvik/powershell/windows_run.h"

#include "tarvik/base/files.h"
#include "tarvik/base/text.h"
#include "tarvik/powershell/quote.h"
#include "tarvik/powershell/shell_commands.h"
#include "tarvik/powershell/windows_path.h"
#include "tarvik/robot/actions/desktop.h"
#include "tarvik/robot/actions/remote_session.h"
#include "tarvik/robot/service_factory.h"
#include "tarvik/run/global_context.h"
#include "tarvik/runner/runner_manager_base.h"

#include <fmt/format.h>

namespace tarvik {

namespace {

bool is_desktop(ServiceFactory& services)
{
    return std::holds_alternative<DesktopDeviceSpecs>(services.runner_manager()->specs());
}

std::string name_of_specs(ServiceFactory& services)
{
    return std::visit([](const auto& specs) { return type_name(typeid(specs)); },
                      services.runner_manager()->specs());
}

}

std::string powershell_line(const std::string& command)
{
    return "powershell /c " + windows_argument(command);
}

bool is_remote_desktop(ServiceFactory& services)
{
    return device_type(services.runner_manager()->specs()) == DeviceConstants::RDP;
}

void run_in_dialog(ServiceFactory& services, const std::string& command, const ConfigWinRunActions& config)
{
    std::string line = powershell_line(command);
    if (std::size_t length = to_code_points(line).size();
        length > ShellCommands::MAX_CMD_LENGTH && !config.ignore_length_limit.value_or(false))
        throw RuntimeError(
            fmt::format("Maximum length ([{}/{}] characters) of powershell command exceeded. Give "
                        "the action a script_name: then it runs from a file.",
                        length, ShellCommands::MAX_CMD_LENGTH));
    StartProcessUsingWindowsRun start{.name = line, .windows_language = config.windows_language};
    start.timeout = config.timeout.value_or(start.timeout);
    start.as_admin = config.as_admin.value_or(start.as_admin);
    start.use_likely_area = config.use_likely_area.value_or(start.use_likely_area);
    start.sleep_time = config.sleep_time.value_or(start.sleep_time);
    start.sensitive_data = config.sensitive_data.value_or(start.sensitive_data);
    start(services);
}

int run_as_process(ServiceFactory& services, const std::string& command, const ConfigWinRunActions& config)
{
    if (!is_desktop(services))
        throw TypeError("Cannot execute commands using subprocess module by " + name_of_specs(services));
    bool is_secret = config.sensitive_data.value_or(false);
    std::vector<MaybeSecret> arguments{"/c", is_secret ? MaybeSecret(Secret(command)) : MaybeSecret(command)};
    for (const std::string& argument : config.process_args.value_or(std::vector<std::string>()))
        arguments.push_back(argument);
    return StartProcess{
        .name = "powershell", .args = arguments, .keep_alive = config.keep_alive.value_or(false)}(services);
}

std::string command_as_script(ServiceFactory& services, const std::string& command,
                              const std::string& script_name)
{
    if (is_desktop(services)) {
        std::filesystem::path folder = services.global_context()->tmp_folders().unique_folder();
        return command_from_a_script(folder, folder.string(), command, script_name);
    }
    if (!is_remote_desktop(services))
        throw TypeError("Device specs must be either RDPDeviceSpecsV2 or DesktopDeviceSpecs, got " +
                        name_of_specs(services));
    auto shared = GetLocalSharedFolder{}(services);
    if (!shared)
        throw FileExistsError("Cannot access share_folder as it was not initialized in the robot");
    return command_from_a_script(*shared, GetRemoteSharedFolder{}(services), command, script_name);
}

std::string command_from_a_script(const std::filesystem::path& local_folder, const std::string& remote_folder,
                                  const std::string& command, std::string script_name)
{
    if (!script_name.ends_with(".ps1"))
        script_name += ".ps1";
    write_file(local_folder / script_name, command);
    return "Get-Content -Encoding \"UTF8\" \"" +
           powershell_literal((WindowsPath(remote_folder) / script_name).text()) + "\" | Invoke-Expression";
}

TARVIK_PLAIN_RECORD(ConfigWinRunActions, timeout, as_admin, use_likely_area, sleep_time, sensitive_data,
                    windows_language, ignore_length_limit, keep_alive, process_args)

}
