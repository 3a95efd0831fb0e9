#include "support/fake_robot.h"
#include "support/message_of.h"
#include "support/recording_handler.h"
#include "support/temporary_folder.h"
#include "tarvik/base/errors.h"
#include "tarvik/base/files.h"
#include "tarvik/powershell/commands.h"
#include "tarvik/powershell/shell_commands.h"
#include "tarvik/powershell/windows_run.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

using testing::ElementsAre;
using Factory = PowerShellCommandsFactory;
using Parts = ShellCommands::Parts;

TEST(WindowsPath, ReadsBothSlashes)
{
    const std::vector<std::pair<WindowsPath, std::string>> cases{
        {"c:/Users//me/./x/", R"(c:\Users\me\x)"},
        {"c:", "c:"},
        {"C:/", R"(C:\)"},
        {R"(a\..\b)", R"(a\..\b)"},
        {"", "."},
        {"//server/share", R"(\\server\share\)"},
        {R"(\\server\share\a/)", R"(\\server\share\a)"},
        {WindowsPath(Parts{"c:/", "Users", "me"}), R"(c:\Users\me)"},
        {WindowsPath(Parts{"c:/a", "d:", "b"}), "d:b"},
        {WindowsPath(Parts{"c:/a", "/b"}), R"(c:\b)"},
        {WindowsPath("//server/share") / "a.ps1", R"(\\server\share\a.ps1)"},
    };
    for (const auto& [path, text] : cases)
        EXPECT_EQ(path.text(), text);
}

TEST(PowerShellCommands, AreWrittenForTheRunDialog)
{
    const std::vector<std::pair<std::string, std::string>> cases{
        {Factory::open_explorer("c:/Users/me"), R"(explorer "c:\Users\me")"},
        {Factory::remove_file("C:/Users/me/Documents/*", true),
         R"(Remove-Item C:\Users\me\Documents\* -Recurse)"},
        {Factory::stop_process_cmd("notepad", true), "Get-Process notepad | Stop-Process -Force"},
        {Factory::create_directory("c:/new"),
         R"(If(-not (Test-Path c:\new)) {New-Item c:\new -itemtype directory})"},
        {Factory::move_file("c:/a/f.pdf", "c:/b", true, true),
         R"(If(-not (Test-Path c:\b)) {New-Item c:\b -itemtype directory};)"
         R"(Move-Item -Path "c:\a\f.pdf" -Destination "c:\b" -Force)"},
        {Factory::copy_file("c:/a/f.pdf", "c:/b/f.pdf", true, true),
         R"(Copy-Item -Path "c:\a\f.pdf" -Destination "c:\b\f.pdf" -Force -Recurse)"},
        {Factory::copy_clipboard_file("a"), R"(Set-Clipboard -Path "a")"},
        {Factory::paste_clipboard_file("a"),
         R"(Get-Clipboard -Format FileDropList | Copy-Item -Destination "a")"},
        {Factory::invoke_powershell_script(R"(\\tsclient\share\s.ps1)"),
         R"(Get-Content -Encoding "UTF8" "\\tsclient\share\s.ps1" | Invoke-Expression)"},
        {convert_command(R"(explorer "c:\Users\me")"), R"(powershell /c "explorer \"c:\Users\me\"")"},
        {convert_command(R"(explorer \"c:\Users\me\")"), R"(powershell /c "explorer \"c:\Users\me\"")"},
    };
    for (const auto& [command, text] : cases)
        EXPECT_EQ(command, text);
    EXPECT_EQ(convert_command(Factory::close_all_windows(true)).size(), 217u);
    EXPECT_EQ(convert_command(Factory::close_all_windows(false)).size(), 210u);
}

TEST(PowerShellCommands, LetNoNameBecomeACommand)
{
    const std::vector<std::pair<std::string, std::string>> cases{
        {Factory::remove_file("c:/My files/*.pdf", false), R"(Remove-Item "c:\My files\*.pdf")"},
        {Factory::remove_file("a,b;del", false), R"(Remove-Item "a,b;del")"},
        {Factory::remove_file("-Recurse", false), R"(Remove-Item "-Recurse")"},
        {Factory::remove_file("$env:TEMP/Účet", false), R"(Remove-Item $env:TEMP\Účet)"},
        {Factory::create_directory("a $(calc)"),
         R"_(If(-not (Test-Path "a `$(calc)")) {New-Item "a `$(calc)" -itemtype directory})_"},
        {Factory::open_explorer("a\u201D;calc;`\""), "explorer \"a`\u201D;calc;```\"\""},
        {Factory::stop_process_cmd("notepad, my app", false),
         R"(Get-Process notepad,"my app" | Stop-Process)"},
    };
    for (const auto& [command, text] : cases)
        EXPECT_EQ(command, text);
    EXPECT_THROW(Factory::stop_process_cmd(" ", true), ValueError);
}

class NotingMachine final : public WindowsMachine
{
public:
    void start_process(const std::string& command_line) override
    {
        if (is_broken)
            throw RuntimeError("no dialog");
        started.push_back(command_line);
    }
    std::optional<std::filesystem::path> local_shared_folder() override { return shared; }
    std::string remote_shared_folder(const std::optional<std::filesystem::path>&) override
    {
        return R"(\\tsclient\share)";
    }

    std::vector<std::string> started;
    std::optional<std::filesystem::path> shared;
    bool is_broken = false;
};

TEST(ShellCommands, StartTogetherAndOnce)
{
    RecordingHandler log(get_logger("modules.powershell"));
    auto machine = std::make_shared<NotingMachine>();
    ShellCommands commands(machine);
    commands.remove_file({"C:/", "Users", "me/Documents/*"}).stop_process({"notepad", "notepad"});
    machine->is_broken = true;
    EXPECT_THROW(commands.execute(), RuntimeError);
    machine->is_broken = false;
    commands.execute();
    commands.execute();
    EXPECT_THAT(machine->started, ElementsAre(R"(powershell /c "Remove-Item C:\Users\me\Documents\*;)"
                                              R"(Get-Process notepad | Stop-Process -Force")"));
    EXPECT_THAT(log.messages(), ElementsAre("No commands to execute"));
    EXPECT_EQ(message_of<ValueError>([&] { commands.open_explorer({}); }), "No path supplied");
}

TEST(ShellCommands, RefuseWhatTheDialogWouldCut)
{
    ShellCommands commands(std::make_shared<NotingMachine>());
    std::string all = commands.close_all_open_windows().command();
    EXPECT_EQ(message_of<RuntimeError>([&] { commands.stop_process({"notepad"}); }),
              "Maximum length ([275/260] characters) of powershell command exceeded.");
    EXPECT_EQ(commands.command(), all);
    EXPECT_NO_THROW(ShellCommands(nullptr, true).close_all_open_windows().close_all_open_windows());
}

TEST(ShellCommands, RunFromAScriptWhereTheyAreLong)
{
    TemporaryFolder folder;
    auto machine = std::make_shared<NotingMachine>();
    ShellCommands commands(machine, true);
    commands.copy_file("a b", "c").close_all_open_windows();
    EXPECT_EQ(message_of<RuntimeError>([&] { commands.execute_as_powershell_script("night"); }),
              "Cannot access share_folder as it was not initialized in the robot");
    machine->shared = folder.path();
    commands.execute_as_powershell_script("night");
    EXPECT_EQ(commands.command(), "");
    EXPECT_THAT(
        machine->started,
        ElementsAre(R"(powershell /c "Get-Content -Encoding \"UTF8\" \"\\tsclient\share\night.ps1\" | )"
                    R"(Invoke-Expression")"));
    std::string script = read_file(folder.path() / "night.ps1");
    EXPECT_THAT(script, testing::StartsWith("Copy-Item -Path \"a b\" -Destination \"c\"\n$wnd = "));
    EXPECT_THAT(script, testing::HasSubstr(R"($_.MainWindowTitle -ne ""})"));
}

// As the C library of Windows does it.
std::vector<std::string> arguments_of(const std::string& line)
{
    std::vector<std::string> arguments{""};
    bool in_quotes = false;
    for (std::size_t i = 0; i < line.size(); ++i) {
        std::size_t backslashes = 0;
        for (; i < line.size() && line[i] == '\\'; ++i)
            ++backslashes;
        bool quote_follows = i < line.size() && line[i] == '"';
        arguments.back().append(quote_follows ? backslashes / 2 : backslashes, '\\');
        if (i == line.size())
            break;
        if (quote_follows && backslashes % 2 == 0)
            in_quotes = !in_quotes;
        else if (line[i] == ' ' && !in_quotes)
            arguments.emplace_back();
        else
            arguments.back() += line[i];
    }
    return arguments;
}

TEST(WindowsRun, RefusesALineThatTheDialogWouldCut)
{
    FakeServices services({Scene().screen()}, RDPDeviceSpecsV2{});
    EXPECT_TRUE(is_remote_desktop(services));
    EXPECT_THAT(message_of<RuntimeError>([&] { run_in_dialog(services, std::string(245, 'x'), {}); }),
                testing::HasSubstr("([261/260] characters)"));
    EXPECT_THROW(run_as_process(services, "x", {}), TypeError);
    EXPECT_THROW(command_as_script(services, "x", "night"), FileExistsError);
}

TEST(PowerShellLine, KeepsTheCommandAsItIs)
{
    EXPECT_EQ(powershell_line(R"(Copy-Item -Path "c:\path\file.pdf" -Force)"),
              R"(powershell /c "Copy-Item -Path \"c:\path\file.pdf\" -Force")");
    for (const char* command : {R"(explorer "c:\")", R"(a \\"b\" "" c\)", "x", R"(-ne "")"})
        EXPECT_THAT(arguments_of(powershell_line(command)), ElementsAre("powershell", "/c", command));
}

}
}
