#include "python/border/bind.h"
#include "python/border/scripts.h"

#include "tarvik/powershell/commands.h"
#include "tarvik/powershell/quote.h"
#include "tarvik/powershell/shell_commands.h"
#include "tarvik/powershell/windows_run.h"

namespace tarvik::python {

namespace {

// Text, or a path of any system.
std::string path_text(const py::handle& path)
{
    return py::cast<std::string>(py::str(path));
}

ShellCommands::Parts path_parts(const py::args& parts)
{
    ShellCommands::Parts texts;
    for (py::handle part : parts)
        texts.push_back(path_text(part));
    return texts;
}

// Calls the robot as a script would, so that a script may also give one of its own.
class ScriptsMachine final : public WindowsMachine
{
public:
    ScriptsMachine(py::object robot, py::dict options)
        : robot_(std::move(robot)), options_(std::move(options))
    {
    }

    void start_process(const std::string& command_line) override
    {
        in_script([&] { robot_.get().attr("start_process")(command_line, **py::dict(options_.get())); });
    }
    std::optional<std::filesystem::path> local_shared_folder() override
    {
        return in_script([&] {
            return py::cast<std::optional<std::filesystem::path>>(
                robot_.get().attr("device_specs").attr("shared_folder").attr("path"));
        });
    }
    std::string remote_shared_folder(const std::optional<std::filesystem::path>& local_path) override
    {
        return in_script([&] { return path_text(robot_.get().attr("remote_shared_folder")(local_path)); });
    }

private:
    Kept robot_, options_;
};

py::dict given(std::initializer_list<std::pair<const char*, py::object>> options)
{
    py::dict given;
    for (const auto& [name, value] : options)
        if (!value.is_none())
            given[name] = value;
    return given;
}

}

}

namespace pybind11::detail {

template <>
struct type_caster<tarvik::WindowsPath>
{
    PYBIND11_TYPE_CASTER(tarvik::WindowsPath, const_name("Union[str, PureWindowsPath]"));

    bool load(handle source, bool)
    {
        if (!isinstance<str>(source) && !hasattr(source, "__fspath__"))
            return false;
        value = tarvik::python::path_text(source);
        return true;
    }
};

}

namespace tarvik::python {

namespace {

void bind_factory(py::module_& module)
{
    using Factory = PowerShellCommandsFactory;
    module.def("convert_command", &convert_command, py::arg("command"),
               "The line for the Windows Run dialog that runs a PowerShell command.");
    py::class_<Factory>(module, "PowerShellCommandsFactory",
                        "PowerShell commands for files, processes and windows; see convert_command.")
        .def_static("open_explorer", &Factory::open_explorer, py::arg("path"))
        .def_static("remove_file", &Factory::remove_file, py::arg("path"), py::arg("recursive"),
                    "Wildcards work.")
        .def_static("stop_process_cmd", &Factory::stop_process_cmd, py::arg("process_names"),
                    py::arg("force"), "Several names are separated by a comma.")
        .def_static("close_all_windows", &Factory::close_all_windows, py::arg("force"))
        .def_static("create_directory", &Factory::create_directory, py::arg("path"))
        .def_static("move_file", &Factory::move_file, py::arg("source_path"), py::arg("destination_path"),
                    py::arg("create_output_directory") = false, py::arg("force") = false)
        .def_static("copy_file", &Factory::copy_file, py::arg("source_path"), py::arg("destination_path"),
                    py::arg("recursive") = false, py::arg("force") = false)
        .def_static("copy_clipboard_file", &Factory::copy_clipboard_file, py::arg("file_path"),
                    "Puts the file on the clipboard of the Windows machine.")
        .def_static("paste_clipboard_file", &Factory::paste_clipboard_file, py::arg("destination_path"),
                    py::arg("create_destination_directory") = false)
        .def_static(
            "invoke_powershell_script",
            [](const py::object& script_path) {
                return Factory::invoke_powershell_script(path_text(script_path));
            },
            py::arg("script_path"));
}

// tarvik.actions.windows_run is made of these, since scripts derive from its classes.
void bind_windows_run(py::module_& module)
{
    bind_enumerations<WindowsLanguage>(module);
    bind_records<ConfigWinRunActions>(module);
    module.def("powershell_literal", &powershell_literal);
    module.def("powershell_literal_word", &powershell_literal_word);
    module.def("windows_path", [](const py::args& parts) { return WindowsPath(path_parts(parts)).text(); });
    module.def("is_remote_desktop", &is_remote_desktop, unlocked());
    module.def("run_in_dialog", &run_in_dialog, unlocked());
    module.def("run_as_process", &run_as_process, unlocked());
    module.def("command_as_script", &command_as_script, unlocked());
    module.def("command_from_a_script", &command_from_a_script, py::arg("local_folder"),
               py::arg("remote_folder"), py::arg("command"), py::arg("script_name"), unlocked(),
               "Writes the command into a script, and gives the command that runs it.");
}

void bind_shell_commands(py::module_& module)
{
    auto make = [](py::object robot, py::object timeout, py::object as_admin, py::object use_likely_area,
                   py::object sleep_time, bool ignore_length_limit) {
        auto options = given({{"timeout", timeout},
                              {"as_admin", as_admin},
                              {"use_likely_area", use_likely_area},
                              {"sleep_time", sleep_time}});
        return std::make_unique<ShellCommands>(std::make_shared<ScriptsMachine>(robot, options),
                                               ignore_length_limit);
    };
    using Paths = const py::args&;
    py::class_<ShellCommands>(module, "ShellCommands",
                              R"(Commands that start together in the Run dialog of a remote desktop.

    ShellCommands(robot).stop_process("notepad").remove_file("C:/Temp/*").execute())")
        .def(py::init(make), py::arg("rdp_robot").none(false), py::arg("timeout") = py::none(),
             py::arg("as_admin") = py::none(), py::arg("use_likely_area") = py::none(),
             py::arg("sleep_time") = py::none(), py::arg("ignore_length_limit") = false)
        .def_property_readonly("command", &ShellCommands::command, "The line that the dialog will get.")
        .def("clean_commands", &ShellCommands::clean_commands, "Forgets the commands.")
        .def("execute", &ShellCommands::execute, unlocked(), "Starts the commands.")
        .def("execute_as_powershell_script", &ShellCommands::execute_as_powershell_script,
             py::arg("script_name"), unlocked(),
             "Starts the commands from a script in the shared folder, where the line would be too long.")
        .def("get_shared_folder_path", &ShellCommands::get_shared_folder_path,
             py::arg("local_path") = py::none(), unlocked(),
             "Deprecated: use remote_shared_folder() of the robot.")
        .def(
            "open_explorer",
            [](ShellCommands & all, Paths path) -> auto& { return all.open_explorer(path_parts(path)); })
        .def(
            "remove_file", [](ShellCommands & all, Paths path, bool recursive) -> auto& {
                return all.remove_file(path_parts(path), recursive);
            },
            py::arg("recursive") = false)
        .def(
            "stop_process", [](ShellCommands & all, Paths names, bool force, bool restart_explorer) -> auto& {
                return all.stop_process(path_parts(names), force, restart_explorer);
            },
            py::arg("force") = true, py::arg("restart_explorer") = false)
        .def("close_all_open_windows", &ShellCommands::close_all_open_windows, py::arg("force") = true)
        .def(
            "create_directory", [](ShellCommands & all, Paths path, bool open) -> auto& {
                return all.create_directory(path_parts(path), open);
            },
            py::arg("open") = false)
        .def("move_file", &ShellCommands::move_file, py::arg("source_path"), py::arg("destination_path"),
             py::arg("create_output_directory") = false, py::arg("force") = false)
        .def("copy_file", &ShellCommands::copy_file, py::arg("source_path"), py::arg("destination_path"),
             py::arg("recursive") = false, py::arg("force") = false)
        .def("copy_file_into_clipboard", &ShellCommands::copy_file_into_clipboard, py::arg("file_path"))
        .def("paste_file_from_clipboard", &ShellCommands::paste_file_from_clipboard,
             py::arg("destination_path"), py::arg("create_destination_directory") = false)
        .def("create_and_copy_powershell_script", &ShellCommands::create_and_copy_powershell_script,
             py::arg("script_content"), py::arg("script_name"), unlocked(),
             "Adds a script of your own, which stays in the shared folder.")
        .attr("MAX_CMD_LENGTH") = ShellCommands::MAX_CMD_LENGTH;
}

}

}

PYBIND11_MODULE(_powershell, module)
{
    using namespace tarvik::python;

    module.doc() = "The compiled half of commands for Windows machines. Scripts import its names from "
                   "tarvik.modules.powershell.";
    py::module_::import("tarvik._core");
    bind_factory(module);
    bind_shell_commands(module);
    bind_windows_run(module);
    document(module);
}
