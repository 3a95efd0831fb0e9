/*
 * Builds a complete main window around a fake robot and a scripted cloud, so that tests can work
 * the editor through its own signals, actions and buttons. The constructor returns once the run
 * button is enabled; after that a test queues replies, opens a project or a block's dialog, and
 * reads the outcome from the window's project. Since the window reacts through the event loop, the
 * helpers wait for a visible result before they hand back control.
 */
#pragma once

#include "editor/core/settings/storage.h"
#include "editor/ui/dialogs/action_edit_dialog.h"
#include "editor/ui/dialogs/create_robot_dialog.h"
#include "editor/ui/window/main_window.h"
#include "support/fake_robot.h"
#include "support/local_cloud.h"
#include "support/memory_credentials.h"
#include "support/python.h"
#include "support/widgets.h"

#include <future>
#include <gmock/gmock.h>

namespace tarvik::editor {

inline const std::string OPERATIONS = "/v1/llm/actions/operations",
                         DESCRIPTIONS = "/v1/llm/actions/descriptions", REFINE = "/v1/llm/prompts/refine",
                         EXPRESSIONS = "/v1/llm/expressions";

// The whole editor with a connected robot, and an AI service that answers from a script.
class ConnectedEditor : public testing::Test
{
protected:
    ConnectedEditor()
    {
        // Has to come before the lookups below, so that whatever follows XDG_CONFIG_HOME ends up
        // in the temporary folder and not in the user's own configuration.
        qputenv("XDG_CONFIG_HOME", folder.path().c_str());
        need_python();
        for (const auto& made : {storage().cache, storage().profiles})
            create_directories(made);
        robot.services->cloud = std::make_shared<CloudClient>(
            CloudClientOptions{server.url(), testing_support::LocalCloud::CLIENT_ID,
                               testing_support::LocalCloud::API_KEY, folder.path()});
        // The profile is ignored: whichever one is chosen, the connection leads to the same fake
        // robot.
        window = std::make_unique<MainWindow>(languages, settings, credentials, [this](const RunProfile&) {
            return std::make_shared<TarvikService>(robot.robot, RobotType::DESKTOP);
        });
        window->show_main_window();
        // The signal is emitted directly, which spares filling in the form. The dialog is then
        // dismissed by hand so it does not stay open over the window.
        Q_EMIT open_dialog<CreateRobotDialog>()->create_robot(DesktopProfile{.name = "here"});
        open_dialog<CreateRobotDialog>()->reject();
        EXPECT_TRUE(shows([&] { return window->commands_widget->run_button->isEnabled(); }));
    }

    void open_project(const Scenario& scenario)
    {
        const std::filesystem::path file = folder.path() / (scenario.id + ".json");
        save_scenario(file, scenario);
        // Queued before the action is triggered, as the file to open is asked for during the
        // trigger.
        answers.texts = {QString::fromStdString(file.string())};
        window->action_open->trigger();
        ASSERT_TRUE(shows([&] { return window->project().file == file; }));
    }
    const std::vector<BlockPtr>& blocks() { return window->project().scenario.root->children(); }

    template <class Dialog>
    Dialog* open_dialog()
    {
        // Stays null if no such dialog turns up while waiting.
        Dialog* found = nullptr;
        shows([&] { return (found = window->findChild<Dialog*>()) != nullptr; });
        return found;
    }
    // The dialog of a new block or of one that stands.
    ActionEditWizard& edit(const ActionEvent& event)
    {
        Q_EMIT window->commands_widget->action_event_signal(event);
        return *open_dialog<ActionEditWizard>();
    }
    void close_dialog(const char* button)
    {
        // Hidden buttons are skipped, as another page of the wizard may carry the same label. The
        // wait afterwards keeps a later open_dialog from finding the closing dialog again.
        for (QPushButton* one : open_dialog<ActionEditWizard>()->findChildren<QPushButton*>())
            if (one->text() == button && !one->isHidden())
                one->click();
        EXPECT_TRUE(shows([&] { return !window->findChild<ActionEditWizard*>(); }));
    }

    void answer(const std::string& path, const std::string& body)
    {
        server.answer({{"path", path}, {"body", parse_json(body)}});
    }

    // Members are built from top to bottom: the settings need the folder and the languages need
    // the settings. The window comes last, so it is destroyed before everything it refers to.
    const TemporaryFolder folder;
    testing_support::LocalCloud server;
    // Its time stands still in the thread that makes it.
    FakeRobot<> robot = std::async(std::launch::async, [] { return FakeRobot<>(); }).get();
    const std::shared_ptr<MemoryCredentials> credentials = std::make_shared<MemoryCredentials>();
    QSettings settings{QString::fromStdString((folder.path() / "settings.ini").string()),
                       QSettings::IniFormat};
    LanguageManager languages{settings};
    Answers answers;
    std::unique_ptr<MainWindow> window;
};

}
