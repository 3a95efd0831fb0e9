#pragma once

#include "ui_main_window.h"

#include <QMainWindow>
#include <QSettings>
#include <QTimer>

#ifndef Q_MOC_RUN // which stumbles over concepts
#include "editor/core/project/project_manager.h"
#include "editor/core/python/variables.h"
#include "editor/core/settings/app_config.h"
#include "editor/core/texts/language_manager.h"
#include "editor/core/tree/command_tree.h"
#include "editor/core/variables/variable_model.h"
#include "editor/core/vault/vault_manager.h"
#include "editor/ui/support/background.h"
#include "editor/ui/support/questions.h"
#include "editor/ui/window/shell_state.h"

#include <atomic>
#endif

class EnvironmentToggleAction;

// The editor's window. It brings together the open project, the robot and the run; the work itself is done in
// the editor's core. Nothing in it waits for a robot, a server or a script.
class MainWindow : public QMainWindow, public Ui_MainWindow
{
    Q_OBJECT

public:
    MainWindow(tarvik::editor::LanguageManager& languages, QSettings& settings,
               std::shared_ptr<tarvik::editor::CredentialStore> credentials);
    ~MainWindow() override;

    void show_main_window(); // with the last project

    const tarvik::editor::Project& project() const { return project_manager_.project(); }
    bool has_ended() const { return has_ended_; }

Q_SIGNALS:
    void services_stopped(); // after the window has closed; nothing of it works any more

protected:
    void changeEvent(QEvent* event) override;
    void closeEvent(QCloseEvent* event) override;

private:
    using Path = std::filesystem::path;

    // main_window.cpp: what is in the window, and what it is connected with
    void set_up_tabs();
    void connect_actions();
    void connect_panels();

    // main_window_state.cpp: what the window shows of itself, and its end
    tarvik::editor::ShellState state() const;
    void update_controls();
    void update_window_title();
    void save_window_state();
    void restore_window_state();
    void close_main_tab(int index);
    bool handle_close_conditions();
    void on_close();

    // main_window_project.cpp: files, recovery, vault
    void load_default_scenario();
    bool save_file();
    bool save_as_file();
    void save_scenario(const Path& file, bool new_id);
    Path get_file_dialog_prompt_path() const;
    std::optional<Path> ask_save_path();
    void open_file_dialog();
    void open_scenario(const Path& file);
    void read_project(const Path& file, std::function<void()> then);
    void create_empty_project();
    bool may_leave_project(const QString& title, const QString& text);
    void offer_recovery(const tarvik::editor::Question& question);
    void save_python_generated_code_to_file();
    void save_python_generated_code_to_clipboard();
    void export_scenario(std::function<void(const std::string&)> take);
    void on_project_update_scenario();
    void load_project_vault(const std::shared_ptr<tarvik::editor::VaultManager>& former = {});
    void remember_project(const Path& file);
    std::string default_scenario_or_system_locale() const;

    // main_window_appearance.cpp: theme, variables, small dialogs
    void on_config_change(int changes);
    void set_up_icons();
    void apply_theme();
    void reload_toolbar_icon_visibility();
    void update_default_variables(bool clear);
    void clear_notifications();
    void announce_variables();
    void show_variables();
    void process_exception(std::exception_ptr failure);

    tarvik::editor::LanguageManager& languages_;
    QSettings& settings_;
    const std::shared_ptr<tarvik::editor::CredentialStore> credentials_;
    tarvik::editor::AppConfig config_;

    tarvik::editor::VariableDict variable_data_;
    tarvik::editor::VariableModel variable_model_;
    std::atomic<bool> variables_changed_ = false; // and not shown yet
    EnvironmentToggleAction* environment_toggle_widget_ = nullptr;

    // By the ids of the scenarios that were open: a run that still ends may ask a former one.
    std::map<std::string, std::shared_ptr<tarvik::editor::VaultManager>> vaults_;
    std::shared_ptr<tarvik::editor::VaultManager> vault_manager_; // of the open one
    std::vector<std::string> vault_keys_;                         // each of them is a variable
    tarvik::editor::Background loading_vault_;

    tarvik::editor::ProjectManager project_manager_;
    std::unique_ptr<tarvik::editor::CommandTreeViewModel> command_tree_view_model_;
    tarvik::editor::Background reading_project_, exporting_;

    bool is_closing_ = false, has_ended_ = false;
};
