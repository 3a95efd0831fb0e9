#pragma once

#include "ui_main_window.h"

#include "editor/core/archive/run_archive.h"
#include "editor/core/archive/runs_table.h"
#include "editor/core/assistant/records.h"
#include "editor/core/project/project_manager.h"
#include "editor/core/project/scheduler.h"
#include "editor/core/python/variables.h"
#include "editor/core/run/action_events.h"
#include "editor/core/run/action_executor.h"
#include "editor/core/session/remote_input.h"
#include "editor/core/settings/app_config.h"
#include "editor/core/texts/language_manager.h"
#include "editor/core/tree/command_tree.h"
#include "editor/core/vault/vault_manager.h"
#include "editor/ui/screen/screen_scene.h"
#include "editor/ui/support/background.h"
#include "editor/ui/support/questions.h"
#include "editor/ui/tree/tree_view_expand_manager.h"
#include "editor/ui/variables/variable_model.h"
#include "editor/ui/widgets/event_filters.h"
#include "editor/ui/window/robot_session.h"
#include "editor/ui/window/run_saver.h"
#include "editor/ui/window/shell_state.h"

#include <QConcatenateTablesProxyModel>
#include <QMainWindow>
#include <QSettings>
#include <QTemporaryDir>

#include <atomic>

namespace tarvik::editor {

class ActionEditWizard;
class DiagramViewWidget;
class EnvironmentToggleAction;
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
    void show_failure(const QString& error, const QString& trace);

    // main_window_project.cpp: files, recovery, settings of a scenario
    void load_default_scenario();
    bool save_file();
    bool save_as_file();
    void save_scenario(const Path& file, bool new_id);
    std::optional<Path> ask_save_path();
    void open_file_dialog();
    void open_scenario(const Path& file);
    void read_project(const Path& file, std::function<void()> then, std::function<void()> otherwise = {});
    void create_empty_project();
    bool may_leave_project(const QString& title, const QString& text);
    void offer_recovery(const Question& question);
    void save_python_generated_code_to_file();
    void save_python_generated_code_to_clipboard();
    void export_scenario(std::function<void(const std::string&)> take);
    void on_project_update_scenario();
    std::string default_scenario_or_system_locale() const;
    void open_scenario_settings();

    // main_window_vault.cpp: the secrets of the project
    void load_project_vault(const std::shared_ptr<VaultManager>& former = {});
    void open_vault();
    void ask_for_missing_secrets();

    // main_window_appearance.cpp: theme and icons
    void show_edit_configuration_dialog();
    void on_config_change(int changes);
    void set_up_icons();
    void show_icon_of_no_robot();
    void apply_theme();
    void reload_toolbar_icon_visibility();

    // main_window_variables.cpp
    void update_default_variables(bool clear);
    void clear_notifications();
    void preview_report();
    void set_variable(const QString& path, const PyRef& value);
    void delete_variable(const QString& name);
    void loop_over(const QString& path);
    void announce_variables();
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

    // main_window_prompt.cpp: the scenario in words
    void connect_prompt();
    void show_scenario_in_words();
    void store_descriptions(const Descriptions& descriptions);
    void lock_blocks(bool locked);
    void prompt_for_blocks(const std::vector<BlockPtr>& blocks);

    // main_window_run.cpp
    void start_execution() { run_scenario(false); }
    bool run_scenario(bool is_scheduled); // whether there is anything to run
    void on_action_event_execute(const ExecuteEventData& event);
    void leave_keys_to_robot();
    void stop_execution();
    void stop_execution_forced();
    void execution_request_interaction(int request, const QString& what, const Value& values);
    void execution_handle_finished();

    // main_window_runs.cpp: what is kept of past runs
    void set_up_runs();
    void update_folder_run_model();
    void open_run(const RunDataStorage& run);
    void open_external_log(std::optional<Path> log);
    void offer_folder_of_run(QPoint place);
    void set_names_of_runs();
    void begin_run_log(bool is_scheduled);
    void save_run_log();
    MetricsStorage take_metrics();

    // main_window_schedule.cpp: scenarios that run by themselves
    void switch_schedule_mode(bool is_on);
    bool may_run_by_itself();
    bool is_left_alone() const;
    void start_scheduled_run(const Path& file, const std::string& id);
    void run_scheduled_when_ready();
    bool end_scheduled_run(ScenarioRunStatus status); // whether there was one

    // main_window_session.cpp: the robot
    void open_create_robot_dialog();
    void prompt_open_robot();
    bool close_robot_session_ask(); // whether it ends
    void on_session_changed();
    void on_session_failed(std::exception_ptr failure);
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

    VariableDict variable_data_;
    VariableModel variable_model_;
    std::atomic<bool> variables_changed_ = false; // and not shown yet
    Background reading_notifications_;
    EnvironmentToggleAction* environment_toggle_widget_ = nullptr;
    DiagramViewWidget* diagram_view_ = nullptr;
    ScenarioPromptWidget* prompt_tab_ = nullptr;
    bool is_rewriting_ = false; // the user, there, and the blocks don't follow yet

    // By the ids of the scenarios that were open: a run that still ends may ask a former one.
    std::map<std::string, std::shared_ptr<VaultManager>> vaults_;
    std::shared_ptr<VaultManager> vault_manager_; // of the open one
    std::vector<std::string> vault_keys_;         // each of them is a variable
    Background loading_vault_;
    bool is_vault_read_ = false;
    bool asks_for_secrets_ = false; // as soon as it is

    ProjectManager project_manager_;
    std::unique_ptr<CommandTreeViewModel> command_tree_view_model_;
    Background reading_project_, exporting_, loading_item_;
    ActionEditWizard* wizard_ = nullptr; // while it holds a block

    const std::shared_ptr<ScreenshotModel> screenshot_model_;
    const std::shared_ptr<ScreenElementListModel> element_list_model_;
    ScreenViewScene screen_frame_scene_;
    KeyPressFilter* key_filter_;
    MousePressFilter* mouse_filter_;
    std::shared_ptr<RemoteInput> remote_input_; // while the user controls the robot
    bool is_button_held_ = false;               // on the robot's screen
    Background detecting_;

    RobotSession session_;
    Background reading_shared_folder_;
    QTemporaryDir temporary_directory_;
    std::unique_ptr<ActionExecutor> executor_;               // while blocks run
    bool is_released_ = false;                               // the user ended the run by force
    std::optional<std::pair<QString, QString>> run_failure_; // summary and details

    struct RecordedRun // of a whole scenario
    {
        BlockPtr root; // that runs; by its end another project may be open
        ScenarioRunStorage storage;
    };
    std::optional<RecordedRun> run_storage_;
    FolderRunDataModel folder_run_data_model_;
    ScheduledRunDataModel scheduled_runs_model_;
    QConcatenateTablesProxyModel all_runs_model_;
    RunDataProxyModel run_data_proxy_model_;
    RunSaver run_saver_;

    SchedulerTask* scheduler_task_ = nullptr; // while scenarios run by themselves
    struct ScheduledRun
    {
        std::string id;
        Path project_file;
    };
    std::optional<ScheduledRun> scheduled_run_; // whose robot is being connected
    bool ends_session_ = false;                 // the run that is under way

    bool is_closing_ = false, has_ended_ = false;
};

}
