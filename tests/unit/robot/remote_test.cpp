#include "support/fake_robot.h"
#include "support/recording_handler.h"
#include "tarvik/base/files.h"
#include "tarvik/logging/image.h"
#include "tarvik/search/errors.h"
#include <fmt/format.h>
#include <gmock/gmock.h>

namespace tarvik {
namespace {

using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::ThrowsMessage;

struct RemoteRobot : FakeRobot<RDPRobot>
{
    explicit RemoteRobot(const RDPDeviceSpecsV2::SharedFolder& shared = {})
        : FakeRobot{std::make_shared<FakeServices>(std::vector{Scene().screen()},
                                                   RDPDeviceSpecsV2{.shared_folder = shared})}
    {
    }
};

// The desktop of a Windows machine: its Run dialog and the question after the administrator.
struct RemoteWindows : RemoteRobot
{
    const std::string title, label;
    std::string typed;
    std::vector<std::string> started; // "program", or "program (admin)" once that was confirmed
    std::vector<Screen> with_command; // where the typed command can be read
    bool closes = true;               // the dialog, at ENTER

    explicit RemoteWindows(std::string title = "Run", std::string label = "Open")
        : title(std::move(title)), label(std::move(label))
    {
        services->show(desktop());
        device().on_call = [this](const DeviceCall& call) {
            if (call.name == "type_text")
                type(call.argument<std::string>(1));
            else if (call.name == "hot_key" || call.name == "press_key")
                press(call.argument<KeyChain>(0));
        };
    }

private:
    Scene desktop() const { return Scene().text(900, 10, "Recycle"); }
    Scene dialog() const
    {
        Scene scene = desktop().text(20, 430, title).text(20, 480, label).button(100, 540, "OK");
        return typed.empty() ? scene : scene.text(120, 480, typed);
    }
    void type(const std::string& text)
    {
        typed += text;
        with_command.push_back(services->show(dialog()));
    }
    void press(const KeyChain& keys)
    {
        if (keys == BaseKey::LEFT_WINDOW + BaseKey::KEY_R) {
            services->show(dialog());
        } else if (keys == BaseKey::LEFT_CONTROL + BaseKey::LEFT_SHIFT + BaseKey::ENTER) {
            services->show(desktop().text(400, 100, "User Account Control").button(400, 200, "Yes"));
            typed += " (admin)";
        } else if (keys == BaseKey::ENTER && closes) {
            started.push_back(std::exchange(typed, {}));
            services->show(desktop());
        }
    }
};

TEST(WindowsRun, StartsPrograms)
{
    RemoteWindows windows;
    windows->start_process({.name = "notepad", .args = {{"a b", "c"}}, .sleep_time = 0});
    windows->start_process({.name = "regedit", .as_admin = true});
    EXPECT_THAT(windows.started, ElementsAre("notepad a b c", "regedit (admin)"));
    EXPECT_EQ(windows->get_working_area(), std::nullopt);
}

TEST(WindowsRun, KnowsItsLanguages)
{
    RemoteWindows windows("Ausführen", "Öffnen");
    windows->start_process({.name = "notepad"});
    windows->start_process({.name = "calc", .windows_language = WindowsLanguage::GERMAN});
    EXPECT_THAT(windows.started, ElementsAre("notepad", "calc"));
    EXPECT_THROW(windows->start_process({.name = "notepad", .windows_language = WindowsLanguage::CZECH}),
                 SearchObjectError);
    EXPECT_EQ(windows->get_working_area(), std::nullopt);
}

TEST(WindowsRun, TypesNothingThatWouldPressKeys)
{
    RemoteWindows windows;
    for (std::string name : {"", " ", "a\nb", "a\tb", "a\x7f"})
        EXPECT_THROW(windows->start_process({.name = name}), ValueError) << name;
    EXPECT_THROW(windows->start_process({.name = "cmd", .args = {{"/c\ndel"}}}), ValueError);
    EXPECT_THAT(windows.device().calls, IsEmpty());
}

TEST(WindowsRun, KeepsSecretCommandsOutOfTheLog)
{
    RecordingHandler log;
    for (bool closes : {true, false}) {
        RemoteWindows windows;
        windows.closes = closes;
        StartProcessUsingWindowsRun start{.name = "login", .args = {{Secret("hunter2")}}};
        try {
            windows->start_process(start);
            EXPECT_TRUE(closes);
            EXPECT_THAT(windows.started, ElementsAre("login hunter2"));
        } catch (const SearchObjectError& error) {
            EXPECT_FALSE(closes);
            EXPECT_TRUE(error.screen().empty());
        }
        ASSERT_THAT(windows.with_command, Not(IsEmpty()));
        for (const LogRecord& record : log.records()) {
            bool shows_command =
                record.image && std::ranges::count(windows.with_command, record.image->screen()) > 0;
            EXPECT_FALSE(shows_command) << record.message;
        }
    }
    EXPECT_THAT(log.messages(), Each(Not(HasSubstr("hunter2"))));
}

TEST(RemoteFiles, WaitUntilTheyAreThere)
{
    RemoteRobot robot;
    int questions = 0;
    robot.device().on_call = [&](const DeviceCall& call) {
        if (call.name == "get_clipboard_transfer_finished")
            robot.device().results[call.name] = ++questions > 3;
    };
    robot->transfer_files_to_guests_clipboard({.file_path = "/tmp/a", .paste = true, .blocking = true});
    EXPECT_THAT(robot.services->time.slept, ElementsAre(1, 2, 3));
    EXPECT_EQ(robot.device().calls[0].name, "transfer_files_to_guests_clipboard");
    EXPECT_EQ(robot.device().calls[1].argument<KeyChain>(0), BaseKey::LEFT_CONTROL + BaseKey::KEY_V);

    questions = -1000;
    robot.services->time.slept.clear();
    EXPECT_THROW(robot->wait_for_clipboard_file_transfer({.timeout = 0}), TimeoutError);
    EXPECT_THAT(robot.services->time.slept, IsEmpty());
    EXPECT_THROW(robot->transfer_files_to_guests_clipboard({.file_path = "/tmp/a", .blocking = true}),
                 ValueError);
}

TEST(RemoteFiles, ComeFromTheRemoteClipboard)
{
    RemoteRobot robot;
    robot.device().results["transfer_files_from_guests_clipboard"] = ValueList{"/tmp/here/a.txt"};
    EXPECT_THAT(robot->transfer_files_from_guests_clipboard({.folder_path = "/tmp/here", .copy = true}),
                ElementsAre("/tmp/here/a.txt"));
    EXPECT_THAT(robot.device().called(), ElementsAre("hot_key", "transfer_files_from_guests_clipboard"));
}

TEST(SharedFolder, HasItsPathOnBothSides)
{
    TemporaryFolder folder;
    const std::filesystem::path shared = folder.path() / "share", outside = folder.path() / "shared";
    std::filesystem::create_directories(shared / "in");
    std::filesystem::create_directories(outside);
    write_file(shared / "in/a b.txt", "");

    RemoteRobot named({shared.string() + "/", "work"}), unnamed({shared, {}});
    EXPECT_EQ(named->local_shared_folder(), shared / "");
    struct Case
    {
        std::optional<std::filesystem::path> local;
        std::string remote;
    };
    for (const Case& c : std::vector<Case>{
             {{}, R"(\\tsclient\work)"},
             {"in/a b.txt", R"(\\tsclient\work\in\a b.txt)"},
             {"in/../in", R"(\\tsclient\work\in)"},
             {shared, R"(\\tsclient\work)"},
             {shared / "in/a b.txt", R"(\\tsclient\work\in\a b.txt)"},
         })
        EXPECT_EQ(named->remote_shared_folder({.local_path = c.local}), c.remote);
    EXPECT_EQ(unnamed->remote_shared_folder({.local_path = "in"}), R"(\\tsclient\share\in)");

    EXPECT_THROW(named->remote_shared_folder({.local_path = "b.txt"}), FileNotFoundError);
    EXPECT_THROW(named->remote_shared_folder({.local_path = "../shared"}), FileNotFoundError);
    EXPECT_THROW(named->remote_shared_folder({.local_path = shared / "b.txt"}), FileNotFoundError);
    EXPECT_THROW(named->remote_shared_folder({.local_path = outside}), ValueError);

    RemoteRobot without;
    EXPECT_EQ(without->local_shared_folder(), std::nullopt);
    EXPECT_THAT(
        [&] { without->remote_shared_folder(); },
        ThrowsMessage<RuntimeError>("Cannot get shared folder path. Shared folder wasn't initialized."));
}

TEST(RemoteSession, IsReadyOnceItShowsTextsAndIcons)
{
    RemoteRobot robot;
    auto masked = [&](const Scene& scene) { // as it is with the strip over the task bar
        cv::Mat picture = robot.services->show(scene).image().clone();
        picture.rowRange(560, 600).setTo(0);
        return robot.services->know(scene, Screen(picture));
    };
    Screen empty = masked(Scene());
    EXPECT_THROW(robot->wait_until_ready({.timeout = 3}), SearchObjectError);
    Screen desktop = masked(Scene().text(100, 10, "Recycle").element(Scene::ICON_ELEMENT, 100, 40, 32, 32));
    robot.device().screens = {empty, empty, desktop};
    robot->wait_until_ready();
    EXPECT_THAT(robot.device().screens, ElementsAre(desktop));
    EXPECT_EQ(robot->get_current_screen(), desktop);
}

}
}
