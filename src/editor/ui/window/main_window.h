#pragma once

#include "ui_main_window.h"

#include "editor/core/archive/runs_table.h"
#include "editor/core/assistant/records.h"
#include "editor/core/export/generation_context.h"
#include "editor/core/run/action_events.h"
#include "editor/core/session/remote_input.h"
#include "editor/core/settings/app_config.h"
#include "editor/core/texts/language_manager.h"
#include "editor/core/tree/command_tree.h"
#include "editor/ui/screen/screen_scene.h"
#include "editor/ui/support/background.h"
#include "editor/ui/support/questions.h"
#include "editor/ui/tree/tree_view_expand_manager.h"
#include "editor/ui/variables/variable_model.h"
#include "editor/ui/widgets/event_filters.h"
#include "editor/ui/window/auto_mode.h"
#include "editor/ui/window/scenario_variables.h"
#include "editor/ui/window/shell_state.h"

#include <QConcatenateTablesProxyModel>
#include <QMainWindow>
#include <QSettings>
#include <QTemporaryDir>

namespace tarvik::editor {

class ActionEditWizard;
class CreateRobotDialog;
class DiagramViewWidget;
class EnvironmentToggleAction;
class ExceptionDialog;
class ScenarioPromptWidget;

// The editor's window. It brings together the open project, the robot and the run; the work itself is done in
// the editor's core. Nothing in it waits for a robot, a server or a script.
class MainWindow : public QMainWindow, public Ui_MainWindow
{
    Q_OBJECT

public:
    MainWindow(LanguageManager& languages, QSettings& settings, std::shared_ptr<CredentialStore> credentials,
               RobotSession::Opener connect = TarvikService::open);
    ~MainWindow() override;

    void show_main_window(); // with the last project

    const Project& project() const { return project_manager_.project(); }
    bool has_ended() const { return has_ended_; }

Q_SIGNALS:
    // After the window has closed. Without has_ended, something of it hangs and ends only with the process.
    void services_stopped();

protected:
    void changeEvent(QEvent* event) override;
    void closeEvent(QCloseEvent* event) override;

private:
    using Path = std::filesystem::path;

    // main_window.cpp: what is in the window, and what it is connected with
    void set_up_tabs();
    void connect_actions();
    void connect_panels();
    void connect_diagram();
    void connect_screen();
    void load_shortcuts();

    // main_window_state.cpp: what the window shows of itself, and its end
    ShellState state() const;
    void update_controls();
    void update_window_title();
    void set_own_texts();
    void save_window_state();
    void restore_window_state();
    void close_main_tab(int index);
    bool handle_close_conditions();
    void on_close();
    void end_when_idle();
    void process_exception(std::exception_ptr failure);
    ExceptionDialog* show_failure(const QString& error, const QString& trace); // null where it is not shown

    // main_window_project.cpp: files, recovery, settings of a scenario
    void load_default_scenario();
    bool save_file();
    bool save_as_file();
    bool may_replace_file(); // which somebody else may have changed
    void save_scenario(const Path& file, bool new_id);
    std::optional<Path> ask_save_path();
    void open_file_dialog();
    void open_scenario(const Path& file);
    void read_project(const Path& file, std::function<void()> then, std::function<void()> otherwise = {});
    void create_empty_project();
    bool may_leave_project(const QString& title, const QString& text);
    // Tries a step again that has to wait until a copy of the project is saved, if one is being made.
    void retry_when_copied(std::function<void()> step);
    void offer_lost_work(Question question, const std::vector<ProjectManager::LostWork>& all);
    void restore(const ProjectManager::LostWork& work);
    void begin_work();
    void save_python_generated_code_to_file();
    void save_python_generated_code_to_clipboard();
    void export_scenario(std::function<void(const std::string&)> take);
    ScriptVault script_vault() const;
    void on_project_update_scenario();
    std::string default_scenario_or_system_locale() const;
    void open_scenario_settings();

    // main_window_vault.cpp: the secrets of the project
    void open_vault();
    void ask_for_missing_secrets();
    void ask_for_secrets_of_run(int request, const Value& missing);

    // main_window_appearance.cpp: theme and icons
    void show_edit_configuration_dialog();
    void on_config_change(int changes);
    void set_up_icons();
    void show_icon_of_no_robot();
    void apply_theme();
    void reload_toolbar_icon_visibility();

    // main_window_variables.cpp
    void connect_variables();
    void preview_report();
    void loop_over(const QString& path);
    void show_variables();

    // main_window_edit.cpp: new, changed and deleted blocks
    void on_action_event(const ActionEvent& event);
    void on_action_event_create(const CreateEventData& event);
    void on_action_event_edit(const BlockPtr& block);
    void on_action_remove(const DeleteEventData& event);
    void open_wizard(const BlockPtr& block, const CreateEventData* event, std::function<void()> accepted);
    void take_over_new_actions(Block& prompt);
    void insert_block(const BlockPtr& block);
    void load_first_item(const Block& loop);
    bool should_load_cycle_variable();
    void reload_imported();
    TreeViewExpandManager expanded_rows() const; // of the tree of blocks
    TreeLook look_of_tree() const;
    void show_tree_as(const TreeLook& look); // after another tree has come

    // main_window_prompt.cpp: the scenario in words
    void connect_prompt();
    void show_scenario_in_words();
    void store_descriptions(const Descriptions& descriptions, const Descriptions& before_edits);
    void lock_blocks(bool locked);
    void prompt_for_blocks(const std::vector<BlockPtr>& blocks);

    // main_window_run.cpp
    void connect_run();
    void start_execution() { run_scenario(false); }
    bool run_scenario(bool is_scheduled); // whether there is anything to run
    void on_action_event_execute(const ExecuteEventData& event);
    void show_form(int request, const Value& fields);
    void on_run_ended(const std::optional<RunFailure>& failure);
    void show_failure_of_run(const RunFailure& failure);

    // main_window_runs.cpp: what is kept of past runs
    void set_up_runs();
    void update_folder_run_model();
    void open_run(const RunDataStorage& run, bool at_error = false);
    void open_wanted_log();
    void open_external_log(std::optional<Path> log);
    void offer_folder_of_run(QPoint place);
    void set_names_of_runs();

    // main_window_schedule.cpp: scenarios that run by themselves
    void connect_auto_mode();
    void switch_schedule_mode(bool is_on);
    bool may_run_by_itself();
    bool is_left_alone() const;

    // main_window_session.cpp: the robot
    void open_create_robot_dialog();
    void prompt_open_robot();
    void disconnect_robot();
    bool close_robot_session_ask(const QString& question); // whether it ends
    void on_session_changed();
    void on_session_not_opened(std::exception_ptr failure);
    void on_session_failed(std::exception_ptr failure);
    CreateRobotDialog& show_create_robot_dialog();
    void show_shared_folder(bool has_one);
    void set_robot_tab_name();

    // main_window_screen.cpp: its screen, what is found on it, and input for it
    void detect_elements();
    void clear_detection();
    void set_input_capture(bool enable);
    void on_mouse_press(Qt::MouseButton button, bool press, QPoint place);
    void on_mouse_move(QPoint place);
    std::optional<BoundBox> place_on_screen(QPoint place) const;

    LanguageManager& languages_;
    QSettings& settings_;
    const std::shared_ptr<CredentialStore> credentials_;
    AppConfig config_;

    ProjectManager project_manager_;
    ProjectSecrets secrets_;
    ScenarioVariables variables_;
    const std::shared_ptr<ScreenshotModel> screenshot_model_;
    std::unique_ptr<CommandTreeViewModel> command_tree_view_model_; // hears of blocks that run
    RobotSession session_;
    RunSession run_;
    AutoMode auto_mode_;

    VariableModel variable_model_;
    EnvironmentToggleAction* environment_toggle_widget_ = nullptr;
    DiagramViewWidget* diagram_view_ = nullptr;
    ScenarioPromptWidget* prompt_tab_ = nullptr;
    bool is_rewriting_ = false;          // the user, there, and the blocks don't follow yet
    ActionEditWizard* wizard_ = nullptr; // while it holds a block
    Background reading_project_{this}, exporting_{this}, loading_item_{this}, reading_notifications_{this};

    const std::shared_ptr<ScreenElementListModel> element_list_model_;
    ScreenViewScene screen_frame_scene_;
    KeyPressFilter* key_filter_;
    MousePressFilter* mouse_filter_;
    std::shared_ptr<RemoteInput> remote_input_; // while the user controls the robot
    bool is_button_held_ = false;               // on the robot's screen
    Background detecting_{this}, reading_shared_folder_{this};
    QTemporaryDir temporary_directory_;

    FolderRunDataModel folder_run_data_model_;
    ScheduledRunDataModel scheduled_runs_model_;
    QConcatenateTablesProxyModel all_runs_model_;
    RunDataProxyModel run_data_proxy_model_;
    std::optional<Path> wanted_log_; // that is opened as soon as it is written

    std::function<void()> when_copied_;
    bool is_closing_ = false, has_ended_ = false;
};

}
