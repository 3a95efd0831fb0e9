#include "editor/core/project/project_manager.h"

#include "editor/core/stored/document_file.h"
#include "editor/core/values/secret_store.h"
#include "tarvik/base/drafts.h"
#include "tarvik/base/files.h"

#include <QCryptographicHash>

namespace tarvik::editor {

namespace {

std::string digest(const std::string& content)
{
    return QCryptographicHash::hash(content, QCryptographicHash::Sha256).toStdString();
}

}

Project Project::from_file(const std::filesystem::path& file)
{
    const NewSecrets secrets;
    const std::string content = read_document(file);
    Scenario scenario = scenario_of(file, content);
    return {.name = file.stem().string(),
            .file = file,
            .scenario = std::move(scenario),
            .new_secrets = secrets.all(),
            .known_content = digest(content)};
}

ProjectManager::ProjectManager(std::filesystem::path recovery_folder, std::function<TreeLook()> look)
    : recovery_folder_(std::move(recovery_folder)), look_(std::move(look))
{
    open({});
}

void ProjectManager::open(Project project)
{
    project_ = std::move(project);
    take_recovery_file();
    saved_text_ = to_text(project_.scenario);
    history_.set({saved_text_, {}});
    Q_EMIT opened();
    Q_EMIT scenario_changed();
    Q_EMIT update_state();
}

void ProjectManager::load_project(const std::filesystem::path& file)
{
    open(Project::from_file(file));
}

void ProjectManager::save_to(const std::filesystem::path& file, const Scenario& scenario,
                             const HiddenTexts& in_clear)
{
    const std::string content = to_text(scenario, in_clear);
    write_file(file, content);
    remove_old_drafts(file);
    // Only now is everything safe without it.
    remove_recovery();
    if (project_.file != file) {
        project_.file = file;
        take_recovery_file();
        remove_recovery(); // of what stood in the file before
    }
    project_.name = file.stem().string();
    project_.unsaved_changes = false;
    project_.known_content = digest(content);
    saved_text_ = in_clear.empty() ? content : to_text(scenario);
}

void ProjectManager::save_project(const std::optional<std::filesystem::path>& file)
{
    const std::optional<std::filesystem::path> target = file ? file : project_.file;
    if (!target)
        throw FileNotFoundError("Provided project file does not exist.");
    save_to(*target, project_.scenario, project_.new_secrets);
    Q_EMIT update_state();
    Q_EMIT saved();
}

void ProjectManager::save_project_as(const std::filesystem::path& file, const std::string& new_id)
{
    Scenario copy = project_.scenario;
    copy.id = new_id;
    save_to(file, copy, {});
    project_.scenario.id = copy.id;
    project_.new_secrets.clear();
    Q_EMIT update_state();
    Q_EMIT saved();
}

void ProjectManager::notify_changes()
{
    project_.unsaved_changes = true;
    std::string text = to_text(project_.scenario);
    const bool is_new = text != history_.current().text;
    Snapshot present{std::move(text), look_ ? look_() : TreeLook()};
    if (is_new)
        history_.add(std::move(present));
    else
        history_.replace(std::move(present)); // the cursor may have moved
    Q_EMIT update_state();
    if (is_new)
        write_recovery();
}

void ProjectManager::join_changes()
{
    std::string text = to_text(project_.scenario);
    if (saved_text_ == history_.current().text)
        saved_text_ = text;
    history_.replace({std::move(text), history_.current().look});
}

std::optional<DateTime> ProjectManager::changed_elsewhere() const
{
    std::error_code is_gone;
    if (!project_.file || !std::filesystem::exists(*project_.file, is_gone) ||
        digest(read_document(*project_.file)) == project_.known_content)
        return {};
    const auto time = std::chrono::file_clock::to_sys(std::filesystem::last_write_time(*project_.file));
    return DateTime::from_unix(std::chrono::duration_cast<Duration>(time.time_since_epoch())).in_local_zone();
}

void ProjectManager::history_back()
{
    history_.back();
    show_present_state();
}

void ProjectManager::history_forward()
{
    history_.forward();
    show_present_state();
}

void ProjectManager::show_present_state()
{
    const Snapshot present = history_.current();
    Scenario scenario = scenario_from(present.text, false);
    const bool has_other_id = scenario.id != project_.scenario.id; // from before "Save as"
    scenario.id = project_.scenario.id;
    project_.scenario = std::move(scenario);
    project_.unsaved_changes = (has_other_id ? to_text(project_.scenario) : present.text) != saved_text_;
    Q_EMIT scenario_changed();
    Q_EMIT update_state();
    Q_EMIT look_requested(present.look);
    write_recovery();
}

// Comes last, because it throws when the disk is full, and the change stands all the same.
void ProjectManager::write_recovery() const
{
    const std::string text = project_.new_secrets.empty() ? history_.current().text
                                                          : to_text(project_.scenario, project_.new_secrets);
    write_file(recovery_file_->path(), text, FileAccess::owner_only, FileSync::later);
}

// The former one is given up first: it may be the same.
void ProjectManager::take_recovery_file()
{
    recovery_file_.reset();
    recovery_file_.emplace(recovery_folder_, project_.file);
}

bool ProjectManager::recovery_exists() const
{
    return std::filesystem::exists(recovery_file_->path());
}

void ProjectManager::reload_from_recovery()
{
    if (!recovery_exists())
        return;
    {
        const NewSecrets secrets;
        project_.scenario = load_scenario(recovery_file_->path());
        project_.new_secrets.insert(secrets.all().begin(), secrets.all().end());
    }
    history_.add({to_text(project_.scenario), {}});
    project_.unsaved_changes = true;
    Q_EMIT scenario_changed();
    Q_EMIT update_state();
}

void ProjectManager::remove_recovery()
{
    remove_path(recovery_file_->path());
    remove_old_drafts(recovery_file_->path());
}

}
