#include "editor/core/project/project_manager.h"

#include "editor/core/values/secret_store.h"
#include "tarvik/base/files.h"

#include <QCryptographicHash>

namespace tarvik::editor {

namespace {

constexpr const char* WITHOUT_FILE = "\nuntitled"; // no path has a line break at its start

}

Project Project::from_file(const std::filesystem::path& file)
{
    const NewSecrets secrets;
    Scenario scenario = load_scenario(file);
    return {.name = file.stem().string(),
            .file = file,
            .scenario = std::move(scenario),
            .new_secrets = secrets.all()};
}

ProjectManager::ProjectManager(std::filesystem::path recovery_folder, std::function<Ids()> expanded)
    : recovery_folder_(std::move(recovery_folder)), expanded_(std::move(expanded))
{
    open({});
}

void ProjectManager::open(Project project)
{
    project_ = std::move(project);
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

void ProjectManager::save_to(const std::filesystem::path& file, const Scenario& scenario)
{
    std::string text = to_text(scenario);
    write_file(file, text);
    // Only now is everything safe without it.
    remove_recovery();
    project_.file = file;
    remove_recovery(); // of what stood in the file before
    project_.name = file.stem().string();
    project_.unsaved_changes = false;
    saved_text_ = std::move(text);
}

void ProjectManager::save_project(const std::optional<std::filesystem::path>& file)
{
    const std::optional<std::filesystem::path> target = file ? file : project_.file;
    if (!target)
        throw FileNotFoundError("Provided project file does not exist.");
    save_to(*target, project_.scenario);
    Q_EMIT update_state();
}

void ProjectManager::save_project_as(const std::filesystem::path& file, const std::string& new_id)
{
    Scenario copy = project_.scenario;
    copy.id = new_id;
    save_to(file, copy);
    project_.scenario.id = copy.id;
    Q_EMIT update_state();
}

void ProjectManager::notify_changes()
{
    project_.unsaved_changes = true;
    std::string text = to_text(project_.scenario);
    const bool is_new = text != history_.current().text;
    if (is_new)
        history_.add({std::move(text), expanded_ ? expanded_() : Ids()});
    Q_EMIT update_state();
    if (is_new)
        write_recovery();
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
    Q_EMIT expand_requested(present.expanded);
    write_recovery();
}

// Comes last, because it throws when the disk is full, and the change stands all the same.
void ProjectManager::write_recovery() const
{
    write_file(recovery_file(), history_.current().text, FileAccess::owner_only, FileSync::later);
}

std::filesystem::path ProjectManager::recovery_file() const
{
    std::string path = project_.file ? project_.file->string() : WITHOUT_FILE;
    QByteArray digest = QCryptographicHash::hash(QByteArray::fromStdString(path), QCryptographicHash::Sha256);
    QByteArray name = digest.toBase64(QByteArray::Base64UrlEncoding | QByteArray::OmitTrailingEquals);
    return recovery_folder_ / ("." + name.toStdString() + ".bak");
}

bool ProjectManager::recovery_exists() const
{
    return std::filesystem::exists(recovery_file());
}

void ProjectManager::reload_from_recovery()
{
    if (!recovery_exists())
        return;
    project_.scenario = load_scenario(recovery_file());
    history_.add({to_text(project_.scenario), {}});
    project_.unsaved_changes = true;
    Q_EMIT scenario_changed();
    Q_EMIT update_state();
}

void ProjectManager::remove_recovery()
{
    remove_path(recovery_file());
}

}
