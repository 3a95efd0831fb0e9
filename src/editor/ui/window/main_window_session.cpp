#include "editor/core/log/editor_log.h"
#include "editor/core/settings/storage.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/assistant/scenario_prompt_widget.h"
#include "editor/ui/dialogs/create_robot_dialog.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/window/main_window.h"

namespace tarvik::editor {

namespace {

QString kind_of(RobotType type)
{
    switch (type) {
    case RobotType::WEB:
        return T("MainWindow", "Web");
    case RobotType::RDP:
        return T("MainWindow", "RDP");
    case RobotType::DESKTOP:
        return T("MainWindow", "Desktop");
    default:
        return {};
    }
}

}

void MainWindow::open_create_robot_dialog()
{
    if (session_.state() == RobotSession::State::OPEN) {
        if (questions().ask(this, {.title = T("MainWindow", "Disconnect"),
                                   .text = T("MainWindow", "Robot is already running do you want to close it "
                                                           "and start a new one?"),
                                   .preferred = QMessageBox::No}) != QMessageBox::Yes)
            return;
        session_.close();
    }
    show_create_robot_dialog();
}

CreateRobotDialog& MainWindow::show_create_robot_dialog()
{
    auto* dialog = new CreateRobotDialog(ProfileStore(storage().profiles, credentials_), this);
    dialog->setAttribute(Qt::WA_DeleteOnClose);
    on(dialog, &CreateRobotDialog::create_robot, this, [this](const RunProfile& profile) {
        get_editor_logger("main").info("Creating robot: " + std::string(enum_text(robot_type(profile))));
        session_.open(profile);
    });
    dialog->open();
    return *dialog;
}

void MainWindow::prompt_open_robot()
{
    if (!session_.service())
        action_create_robot->trigger(); // which does nothing while it is disabled
}

void MainWindow::disconnect_robot()
{
    close_robot_session_ask(
        run_.is_running()
            ? T("MainWindow", "The robot is still working. Do you want to stop the run and disconnect?")
            : T("MainWindow", "Do you want to disconnect the robot?"));
}

bool MainWindow::close_robot_session_ask(const QString& question)
{
    if (session_.state() != RobotSession::State::OPEN) {
        session_.close();
        return true;
    }
    if (questions().ask(
            this, {.title = T("MainWindow", "Disconnect"), .text = question, .preferred = QMessageBox::No}) !=
        QMessageBox::Yes)
        return false;
    run_.stop_by_force();
    session_.close();
    return true;
}

void MainWindow::on_session_changed()
{
    using State = RobotSession::State;
    const State state = session_.state();
    const RobotType type = session_.service() ? session_.service()->robot_type() : RobotType::NONE;
    if (state == State::OPENING || state == State::OPEN)
        main_tab->setCurrentWidget(robot_tab);
    else {
        screen_frame->set_remote_control_state(false);
        set_input_capture(false);
        detecting_.drop();
        element_list_model_->clear();
        screen_frame_scene_.clear_screen();
    }
    show_shared_folder(type == RobotType::RDP && state == State::OPEN);
    robot_widget_stack->setCurrentWidget(state == State::OPEN ? robot_view_page : no_robot_page);
    commands_widget->set_robot_type(type);
    commands_widget->treeView->set_ai_prompt_enabled(session_.service() != nullptr);
    prompt_tab_->set_robot_type(type);
    prompt_tab_->set_cloud_client(session_.cloud_client());
    screen_frame_scene_.set_robot_type(type);
    set_own_texts();
    update_controls();
    if (is_closing_)
        end_when_idle();
}

// The dialog comes again with all that was typed, and says what is wrong with it.
void MainWindow::on_session_not_opened(std::exception_ptr failure)
{
    if (is_closing_ || auto_mode_.is_at_work())
        return on_session_failed(failure);
    log_failure("The robot could not be connected", failure);
    show_create_robot_dialog().show_again(session_.profile(), failure);
}

// Nobody is there to close a message about a scheduled run, which is tried again.
void MainWindow::on_session_failed(std::exception_ptr failure)
{
    if (auto_mode_.is_at_work())
        log_failure("The robot for the scheduled run of " + project().name + " failed", failure);
    else
        process_exception(failure);
}

// The robot knows it, also where it is one of its own making.
void MainWindow::show_shared_folder(bool has_one)
{
    if (!has_one) {
        reading_shared_folder_.drop();
        files_widget->set_shared_folder({});
        return;
    }
    reading_shared_folder_.run(
        [robot = session_.service()->create_runner_robot({})] {
            const PyRef folder = robot.attribute("local_shared_folder").call();
            return folder.is_none() ? std::optional<Path>() : folder.text();
        },
        [this](const std::optional<Path>& folder) { files_widget->set_shared_folder(folder); },
        [](std::exception_ptr) {}); // there is none
}

void MainWindow::set_robot_tab_name()
{
    QString kind, name;
    if (session_.service()) {
        kind = kind_of(robot_type(session_.profile()));
        name = QString::fromStdString(profile_name(session_.profile()));
    }
    if (name == "undefined") // that of a profile without a name
        name.clear();
    const int tab = main_tab->indexOf(robot_tab);
    const QString robot = T("MainWindow", "Robot");
    main_tab->setTabToolTip(
        tab,
        name.isEmpty() ? "" : fill(T("MainWindow", "Profile: {profile_name}"), {{"profile_name", name}}));
    main_tab->setTabText(tab, kind.isEmpty()   ? robot
                              : name.isEmpty() ? kind + " " + robot
                                               : kind + ": " + name);
}

}
