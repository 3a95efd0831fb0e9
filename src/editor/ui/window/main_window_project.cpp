/*
 * Leads the window from one project to the next, and saves and exports them. Before a project is
 * left, may_leave_project asks about unsaved changes; read_project then loads in a task and
 * replaces the open project only on success, after which lost work is offered and begin_work asks
 * for secrets. Saving under a new id copies the secrets first and writes the project when that is
 * done, so a step that has to wait is kept in when_copied_ and repeated then. Opened scenarios get
 * a fresh tree model, shared by the tree, the diagram and the text view.
 */
#include "editor/core/blocks/families.h"
#include "editor/core/log/editor_log.h"
#include "editor/core/project/scenario_files.h"
#include "editor/core/session/profile_store.h"
#include "editor/core/settings/run_settings.h"
#include "editor/core/settings/storage.h"
#include "editor/core/texts/dates.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/diagram/diagram_view_widget.h"
#include "editor/ui/dialogs/exception_dialog.h"
#include "editor/ui/dialogs/scenario_settings_dialog.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/support/questions.h"
#include "editor/ui/window/main_window.h"
#include "tarvik/base/files.h"

#include <QClipboard>
#include <QDir>

namespace tarvik::editor {

namespace {

constexpr const char *LAST_PROJECT = "last_project_path",
                     *PROJECT_FILES = "JSON files (*.json);;All files(*)",
                     *SCRIPTS = "Python files (*.py);;All files(*)";

Logger& logger()
{
    return get_editor_logger("main");
}

// The robot with which a scenario runs by itself.
RobotType scheduled_robot(const std::optional<ScheduleSettings>& schedule, const ProfileStore& profiles)
{
    // No schedule, no profile in it, or a name that the store doesn't find all end in NONE, the
    // same as a profile that can't be loaded.
    try {
        const auto file =
            schedule && schedule->run_profile ? profiles.find(*schedule->run_profile) : std::nullopt;
        return file ? robot_type(profiles.load(*file)) : RobotType::NONE;
    } catch (const Error&) { // the profile can't be read, or is another machine's
        return RobotType::NONE;
    }
}

// Where dialogs for files begin. One that can't be made must not keep the user from saving elsewhere.
std::filesystem::path projects_folder(const GeneralConfig& config)
{
    std::filesystem::path folder = config.default_projects_location;
    if (folder.empty())
        folder = default_projects_folder();
    // With an error code the call doesn't throw, and a folder that exists already is no failure.
    // Otherwise the home folder is the fallback, after a warning in the log.
    std::error_code failure;
    create_directories(folder, failure);
    if (!failure)
        return folder;
    logger().warning("The folder for projects '" + folder.string() + "' can't be made: " + failure.message());
    return QDir::homePath().toStdString();
}

// Which project it is of, and when it was last changed.
QString describe(const RecoveryFile& work)
{
    const auto& file = work.project().file;
    return (file ? QString::fromStdString(file->string()) : T("MainWindow", "Untitled")) + ", " +
           format_datetime(time_of_change(work.path()));
}

}

// The project of the last time, and what was not saved of any.
void MainWindow::load_default_scenario()
{
    // Passed to read_project for both outcomes, so the lost work is offered whether or not the
    // last project could be read. When there is none to read, it runs directly.
    const auto go_on = [this] {
        offer_lost_work(
            {.title = T("MainWindow", "Restore previous session"),
             .text =
                 T("MainWindow",
                   "We found a file with unsaved changes from your last session. Do you want to restore it?"),
             .preferred = QMessageBox::Yes},
            project_manager_.lost_work());
    };
    const Path last = settings_.value(LAST_PROJECT).toString().toStdString();
    // This overload of exists() returns false instead of throwing, for example when a drive can't
    // be reached.
    std::error_code is_out_of_reach;
    if (!last.empty() && std::filesystem::exists(last, is_out_of_reach))
        return read_project(last, go_on, go_on);
    if (!last.empty())
        logger().warning("The last project '" + last.string() + "' is no longer there.");
    go_on();
}

// One after the other, until the user takes one. The others wait for the next start.
void MainWindow::offer_lost_work(Question question, const std::vector<ProjectManager::LostWork>& all)
{
    // Allows an answer besides Yes and No, by which a piece of work is neither restored nor
    // refused.
    question.can_wait = true;
    for (const ProjectManager::LostWork& work : all) {
        Question about_this = question;
        about_this.text += "\n\n" + describe(*work);
        // Yes restores this work and ends the loop, No refuses it, and any other answer leaves it
        // alone. After the last two the next one is offered.
        const auto answer = questions().ask(this, about_this);
        if (answer == QMessageBox::Yes)
            return restore(work);
        if (answer == QMessageBox::No)
            project_manager_.refuse(work);
    }
    // Reached when nothing was taken, and at once for an empty list. restore() calls begin_work
    // itself, hence the return above.
    begin_work();
}

// With what its file holds now, if it is still there, as the state before.
void MainWindow::restore(const ProjectManager::LostWork& work)
{
    // Holds its own copy of the work, because reading the project may end long after this function
    // has returned.
    const auto go_on = [this, work] {
        guarded([&] { // it may be damaged
            project_manager_.restore(work);
            begin_work();
        });
    };
    const std::optional<Path>& file = work->project().file;
    std::error_code is_out_of_reach;
    // The file is read first only if the open project is not the one the work belongs to. If
    // reading fails, go_on still follows, so the unsaved work isn't lost along with its file.
    if (file && !work->is_of(project_manager_.mark()) && std::filesystem::exists(*file, is_out_of_reach))
        read_project(*file, go_on, go_on);
    else
        go_on();
}

// The last step on the way to a project: now it wants its secrets and a robot.
void MainWindow::begin_work()
{
    // The secrets may arrive when the window is already closing, and then no dialog should appear.
    secrets_.when_read([this] {
        if (!is_closing_)
            ask_for_missing_secrets();
    });
}

void MainWindow::open_file_dialog()
{
    const Path folder = projects_folder(config_.data().general);
    const auto file =
        questions().file_to_open(this, {.title = "Open File", .proposal = folder, .filter = PROJECT_FILES});
    if (!file)
        return;
    open_scenario(*file);
    config_.add_recent_file(file->string());
}

void MainWindow::open_scenario(const Path& file)
{
    // A refusal can mean that the user cancelled or that secrets are still being copied.
    // retry_when_copied keeps the step only in the second case, and the whole function then runs
    // again, including the check for unsaved changes.
    if (!may_leave_project(T("MainWindow", "Save changes"),
                           T("MainWindow", "The project has unsaved changes. Do you want to save them?")))
        return retry_when_copied([this, file] { open_scenario(file); });
    read_project(file, [this, file] {
        // Runs after the project was opened, so a file that can't be read doesn't become the last
        // project.
        settings_.setValue(LAST_PROJECT, QString::fromStdString(file.string()));
        std::vector<ProjectManager::LostWork> lost = project_manager_.lost_work();
        // Work of other projects is dropped from the list here, since the question speaks of a
        // backup for the project just opened. It stays in store for the next start.
        std::erase_if(lost, [this](const auto& work) { return !work->may_be_of(project_manager_.mark()); });
        offer_lost_work(
            {.title = T("MainWindow", "Backup File Found"),
             .text = T("MainWindow", "Do you want to load the backup file?"),
             .preferred = QMessageBox::Yes,
             .tool_tips = {{QMessageBox::Yes, T("MainWindow", "Load the backup and restore unsaved changes")},
                           {QMessageBox::No, T("MainWindow", "Start with the last saved version")}}},
            lost);
    });
}

// A large one takes its time, and its folder may be on a server. The open project stays when it can't be
// read; `otherwise` follows when the user has seen why.
void MainWindow::read_project(const Path& file, std::function<void()> then, std::function<void()> otherwise)
{
    // The file's path is copied into the task. The project is handed over by move, and `then` runs
    // when the manager already holds it.
    reading_project_.run([file] { return Project::from_file(file); },
                         [this, then](Project project) {
                             project_manager_.remove_recovery(); // only now: the open one might have stayed
                             project_manager_.open(std::move(project));
                             then();
                         },
                         [this, otherwise](std::exception_ptr failure) {
                             update_controls();
                             process_exception(failure);
                             // The error dialog doesn't block, so `otherwise` is tied to its end.
                             // Going on at once would put the next question on top of the message.
                             if (auto* shown = findChild<ExceptionDialog*>(); shown && otherwise)
                                 on(shown, &QDialog::finished, this, otherwise);
                         });
    update_controls();
}

void MainWindow::create_empty_project()
{
    if (!may_leave_project(T("MainWindow", "Question"), T("MainWindow", "Do you want to save changes?")))
        return retry_when_copied([this] { create_empty_project(); });
    // By now the changes were saved or given up, or there were none, so the recovery file has
    // served its purpose.
    project_manager_.remove_recovery();
    project_manager_.new_project();
    prompt_open_robot();
}

// True means that the project may be left right now. False stands for a cancelled question, a save
// that didn't take place, and one that still waits for its secrets.
bool MainWindow::may_leave_project(const QString& title, const QString& text)
{
    if (!project().unsaved_changes)
        return true;
    switch (questions().ask(this, {.title = title,
                                   .text = text,
                                   .buttons = QMessageBox::Save | QMessageBox::Discard | QMessageBox::Cancel,
                                   .preferred = QMessageBox::Save})) {
    case QMessageBox::Save:
        return save_file();
    case QMessageBox::Discard: // whoever asks removes the recovery file once the project is left
        return true;
    default:
        return false;
    }
}

void MainWindow::retry_when_copied(std::function<void()> step)
{
    // One step at most can wait. When nothing is being copied, an older step is dropped too, so a
    // cancelled question can't lead to a switch of projects later.
    when_copied_ = secrets_.is_copying() ? std::move(step) : nullptr;
}

bool MainWindow::save_file()
{
    // A project without a file is asked for a path first; giving none counts as not saved.
    const auto file = project().file ? project().file : ask_save_path();
    if (!file || !may_replace_file())
        return false;
    // A project whose vault belongs to another gets a new id, even though it goes to the same
    // file.
    save_scenario(*file, project().has_vault_of_another);
    return !secrets_.is_copying(); // whoever wants to leave the project has to wait for that
}

bool MainWindow::may_replace_file()
{
    // Empty when nobody else has changed the file, and then it is replaced without a question.
    const std::optional<DateTime> time = project_manager_.changed_elsewhere();
    if (!time)
        return true;
    const QString text =
        T("MainWindow",
          "Another editor or program has changed the file '{}' since you opened or saved it here, the last "
          "time on {}.\n\nDo you want to replace that version by yours, or keep both and save yours under "
          "another name?");
    // SaveAll merely lends its id to the third button, whose meaning comes from the label given
    // here.
    const auto answer = questions().ask(
        this, {.title = T("MainWindow", "File changed"),
               .text = fill(text, {project().file->string(), format_datetime(time)}),
               .buttons = QMessageBox::Save | QMessageBox::SaveAll | QMessageBox::Cancel,
               .preferred = QMessageBox::Cancel,
               .labels = {{QMessageBox::Save, T("MainWindow", "Replace")},
                          {QMessageBox::SaveAll, T("MainWindow", "Save under another name...")}},
               .icon = QMessageBox::Warning});
    if (answer == QMessageBox::SaveAll)
        save_as_file(); // goes on in the background, so whoever wants to leave the project has to wait
    // False also after saving under another name: save_as_file has taken over, and true would make
    // save_file write to the old path as well.
    return answer == QMessageBox::Save;
}

// The result tells whether a path was chosen, not whether the project is written already.
bool MainWindow::save_as_file()
{
    const auto file = ask_save_path();
    if (file)
        save_scenario(*file, true);
    return file.has_value();
}

std::optional<MainWindow::Path> MainWindow::ask_save_path()
{
    const Path proposal =
        project().file ? *project().file : untitled_file(projects_folder(config_.data().general));
    return questions().file_to_save(this, {.title = T("FileSelector", "Save File"),
                                           .proposal = proposal,
                                           .filter = PROJECT_FILES,
                                           .suffix = "json"});
}

void MainWindow::save_scenario(const Path& file, bool new_id)
{
    logger().info("Saving scenario to " + file.string());
    // Absent options are filled in before saving, so that later changes of the defaults don't
    // alter this scenario. With the default "de_DE", an absent name is stored as "de_DE", while an
    // empty one stays empty.
    ScenarioOptions& options = project_manager_.scenario().settings;
    if (!options.locale_name) // an empty one shall change with the system
        options.locale_name = default_scenario_or_system_locale();
    if (!options.locale_formats)
        options.locale_formats = config_.data().general.default_scenario_formats;
    // Captures the path by value, since it may run after this function has returned. Both branches
    // call it after the project was saved.
    const auto remember = [this, file] {
        settings_.setValue(LAST_PROJECT, QString::fromStdString(file.string()));
        config_.add_recent_file(file.string());
    };
    if (!new_id) {
        project_manager_.save_project(file);
        return remember();
    }
    // The project is written once the secrets have been copied, so its file doesn't name an id
    // that still lacks them. They are read again afterwards, as the project now goes by the new
    // id.
    secrets_.copy(
        [this, file, remember](const std::string& id) {
            project_manager_.save_project_as(file, id);
            secrets_.read();
            remember();
            // The member is emptied before the step runs, because the step may itself ask to wait
            // and set it anew. Clearing it afterwards would erase that.
            if (const auto step = std::exchange(when_copied_, nullptr))
                step();
        },
        [this](std::exception_ptr failure) {
            // The waiting step is forgotten: the project was not saved, so it must not be left.
            when_copied_ = nullptr;
            update_controls();
            process_exception(failure);
        });
    update_controls();
}

std::string MainWindow::default_scenario_or_system_locale() const
{
    const std::string& chosen = config_.data().general.default_scenario_locale;
    return chosen.empty() ? languages_.current_locale().name().toStdString() : chosen;
}

void MainWindow::save_python_generated_code_to_file()
{
    const Path folder = projects_folder(config_.data().general);
    const auto file =
        file_to_write(this, {.title = T("FileSelector", "Save File"),
                             .proposal = folder / generate_export_filename(project().name, "py"),
                             .filter = SCRIPTS,
                             .suffix = "py"});
    if (!file)
        return;
    logger().info("Saving generated code to " + file->string());
    // The script arrives later through the callback, so the lambda keeps its own copy of the path.
    export_scenario([file = *file](const std::string& script) { write_file(file, script); });
}

void MainWindow::save_python_generated_code_to_clipboard()
{
    export_scenario([](const std::string& script) {
        QGuiApplication::clipboard()->setText(QString::fromStdString(script));
    });
}

ScriptVault MainWindow::script_vault() const
{
    return {project().scenario.id, project().scenario.vault_entries};
}

void MainWindow::export_scenario(std::function<void(const std::string&)> take)
{
    // The task works on copies, the tree of blocks included, so the user can go on editing while
    // the code is made. The session's robot is looked up here as well, before the task begins.
    exporting_.run(
        [root = project().scenario.root->copy(true),
         settings = run_settings(project().scenario.settings, config_.data().general,
                                 default_scenario_or_system_locale()),
         vault = script_vault(),
         robot = session_.had_robot() ? std::optional(robot_type(session_.profile())) : std::nullopt,
         schedule = project().scenario.schedule, profiles = ProfileStore(storage().profiles, credentials_)] {
            // The type of the session's robot comes first. The schedule's profile is consulted
            // only without one, and inside the task, since that means loading it from the store.
            return generate_code(*root, settings, vault,
                                 availability_for(robot ? *robot : scheduled_robot(schedule, profiles)));
        },
        take);
}

// After another project was opened, and after each undone step.
void MainWindow::on_project_update_scenario()
{
    // The old model must live until the views have the new one, as they hold plain pointers. That
    // is why command_tree_view_model_ is replaced only after both set_model calls; the text view
    // takes its model from that member and so comes last.
    auto model = std::make_unique<CommandTreeViewModel>(project().scenario.root);
    on(model.get(), &CommandTreeViewModel::model_changed, &project_manager_, &ProjectManager::notify_changes);
    commands_widget->set_model(model.get());
    diagram_view_->set_model(model.get());
    // Has to follow set_model, since a new model brings a new selection model and a connection to
    // the former one would report nothing for this tree.
    on(commands_widget->treeView->selectionModel(), &QItemSelectionModel::currentChanged, diagram_view_,
       [this](const QModelIndex& row) {
           // Without a current row the diagram is given null instead of a block.
           diagram_view_->highlight_action(row.isValid() ? block_at(row)->shared_from_this() : nullptr);
       });
    command_tree_view_model_ = std::move(model);
    show_scenario_in_words();
}

void MainWindow::open_scenario_settings()
{
    QStringList profiles;
    for (const std::string& name : ProfileStore(storage().profiles, credentials_).names())
        profiles.append(QString::fromStdString(name));
    const GeneralConfig& general = config_.data().general;
    // The dialog is shown with open(), which returns at once, so it lives on the heap and deletes
    // itself when closed.
    auto* dialog =
        new ScenarioSettingsDialog(project().scenario, profiles,
                                   {general.default_scenario_locale, general.default_scenario_formats}, this);
    dialog->setAttribute(Qt::WA_DeleteOnClose);
    on(dialog, &ScenarioSettingsDialog::save_settings, this, [this](const ScenarioSettingsChange& change) {
        // Fetched when the user saves, not when the dialog opens, so no reference to the scenario
        // has to outlast this function.
        Scenario& scenario = project_manager_.scenario();
        // A part that is absent from the change keeps its stored value. The manager is told once,
        // after both parts are in place.
        if (change.schedule)
            scenario.schedule = change.schedule;
        if (change.settings)
            scenario.settings = *change.settings;
        project_manager_.notify_changes();
    });
    dialog->open();
}

}
