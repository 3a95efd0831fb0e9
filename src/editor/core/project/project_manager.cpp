/*
 * Holds the open project and leads changes through the same stages: the scenario is changed in
 * place, notify_changes turns it into text, a new text becomes a step in the history and then goes
 * into a recovery file. After an undo, comparing the text with saved_text_ tells whether anything
 * is unsaved. Saving writes the project's file first and removes the recovery file after.
 * restored_ and refused_ keep hold of work that an editor left behind; what happens to its files
 * depends on them and recovery_file_ together, so the order of the steps matters.
 */
#include "editor/core/project/project_manager.h"

#include "editor/core/log/editor_log.h"
#include "editor/core/project/scenario_files.h"
#include "editor/core/stored/document_file.h"
#include "editor/core/values/secret_store.h"
#include "tarvik/base/drafts.h"
#include "tarvik/base/files.h"

#include <QCryptographicHash>

namespace tarvik::editor {

namespace {

std::string digest(const std::string& content)
{
    return QCryptographicHash::hash(content, QCryptographicHash::Sha256).toHex().toStdString();
}

}

Project Project::from_file(const std::filesystem::path& file)
{
    const NewSecrets secrets;
    // Read once, so that the scenario and the digest come from the same content even if the file
    // changes meanwhile.
    const std::string content = read_document(file);
    Scenario scenario = scenario_of(file, content);
    return {.name = file.stem().string(),
            .file = file,
            .scenario = std::move(scenario),
            .new_secrets = secrets.all(),
            .known_content = digest(content),
            .file_identity = identity_of(file)};
}

ProjectManager::ProjectManager(std::filesystem::path recovery_folder, std::function<TreeLook()> look)
    : recovery_folder_(std::move(recovery_folder)), look_(std::move(look))
{
    open({});
}

void ProjectManager::open(Project project)
{
    project_ = std::move(project);
    recovery_file_.reset();
    restored_.reset();
    refused_.clear();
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
    // The mark from before the save, which keep_lost_work compares waiting work with. The
    // project's fields change after the write, so one that throws leaves them as they were.
    const ProjectMark before = mark();
    write_file(file, content);
    remove_old_drafts(file);
    // Only now is everything safe without it.
    remove_recovery();
    project_.file = file;
    project_.name = file.stem().string();
    project_.unsaved_changes = false;
    project_.known_content = digest(content);
    project_.file_identity = identity_of(file);
    // Without the texts in clear, because the history's texts, which it is compared with, are made
    // without them too.
    saved_text_ = in_clear.empty() ? content : to_text(scenario);
    keep_lost_work(before);
}

// What still waits for an answer belongs to the file that was saved before, whatever is saved now.
void ProjectManager::keep_lost_work(const ProjectMark& before)
{
    if (project_.file != before.file) {
        restored_.reset();
        refused_.clear();
        return;
    }
    // all_left skips what is locked, and so what this editor holds itself; that is why the refused
    // and the restored ones are added.
    std::vector<LostWork> waiting = RecoveryFile::all_left(recovery_folder_, before);
    waiting.insert(waiting.end(), refused_.begin(), refused_.end());
    if (restored_)
        waiting.push_back(restored_);
    for (const LostWork& work : waiting)
        try {
            if (work->is_surely_of(before))
                work->follow(mark());
        } catch (const std::exception& error) { // the project is saved all the same
            get_editor_logger("project").exception("Can't write " + work->path().string(), error);
        }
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
    // The project keeps its own id until the copy is written, so a failed save leaves it with its
    // vault.
    Scenario copy = project_.scenario;
    copy.id = new_id;
    save_to(file, copy, {});
    project_.scenario.id = copy.id;
    project_.new_secrets.clear();
    project_.has_vault_of_another = false;
    Q_EMIT update_state();
    Q_EMIT saved();
}

void ProjectManager::notify_changes()
{
    project_.unsaved_changes = true;
    std::string text = to_text(project_.scenario);
    const bool is_new = text != history_.current().text;
    Snapshot present{std::move(text), look_ ? look_() : TreeLook()};
    if (is_new) {
        history_.add(std::move(present));
        if (!recovery_file_ && restored_) // it was undone, and no step leads back to it
            refuse(std::exchange(restored_, nullptr));
    } else
        history_.replace(std::move(present)); // the cursor may have moved
    Q_EMIT update_state();
    if (is_new)
        write_recovery();
}

void ProjectManager::join_changes()
{
    std::string text = to_text(project_.scenario);
    // If the present state is the saved one, the saved text has to move with it. Otherwise an undo
    // that leads back here would show the project as unsaved.
    if (saved_text_ == history_.current().text)
        saved_text_ = text;
    history_.replace({std::move(text), history_.current().look});
}

std::optional<DateTime> ProjectManager::changed_elsewhere() const
{
    // Contents are compared, not times, so a file written again with the same content counts as
    // unchanged, and so does one that is gone. A known_content that restore has left empty matches
    // no digest and counts as changed.
    std::error_code is_gone;
    if (!project_.file || !std::filesystem::exists(*project_.file, is_gone) ||
        digest(read_document(*project_.file)) == project_.known_content)
        return {};
    return time_of_change(*project_.file);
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
    // A state from before "Save as" would differ from saved_text_ by its id alone, so its text is
    // made anew with the present id.
    project_.unsaved_changes = (has_other_id ? to_text(project_.scenario) : present.text) != saved_text_;
    Q_EMIT scenario_changed();
    Q_EMIT update_state();
    Q_EMIT look_requested(present.look);
    // With nothing unsaved the restored work was undone: null keeps write_recovery from deleting
    // its file, and a step forward takes it up again.
    if (restored_)
        recovery_file_ = project_.unsaved_changes ? restored_ : nullptr;
    write_recovery();
}

// Comes last, because it throws when the disk is full, and the change stands all the same.
void ProjectManager::write_recovery()
{
    if (!project_.unsaved_changes) // it was undone
        return remove_recovery();
    if (!recovery_file_ || !recovery_file_->is_held())
        recovery_file_ = std::make_shared<RecoveryFile>(recovery_folder_, project_.file);
    // Restored work keeps the mark it came with. Secrets that are not yet in the vault are written
    // along, or a crash would lose them.
    recovery_file_->write(restored_ ? restored_->project() : mark(),
                          project_.new_secrets.empty() ? history_.current().text
                                                       : to_text(project_.scenario, project_.new_secrets));
    // After the write, so that refused work stays on disk if that throws.
    for (const LostWork& work : std::exchange(refused_, {}))
        work->remove();
}

ProjectMark ProjectManager::mark() const
{
    return {project_.file, project_.scenario.id, project_.known_content, project_.file_identity};
}

std::vector<ProjectManager::LostWork> ProjectManager::lost_work()
{
    // This also lets go of their locks, with which all_left would skip them.
    refused_.clear(); // nothing was changed since, so it may be offered again
    return RecoveryFile::all_left(recovery_folder_, mark());
}

void ProjectManager::restore(const LostWork& work)
{
    HiddenTexts in_clear;
    Scenario scenario;
    {
        const NewSecrets secrets;
        scenario = work->read();
        in_clear = secrets.all();
    }
    // Others may have saved theirs since, or put another file there: then saving has to ask.
    const std::string known = work->is_surely_of(mark()) ? work->project().known_content : "";
    if (!work->is_of(mark()))
        open({.has_vault_of_another = work->project().file.has_value()});
    refused_.clear(); // in favour of this one, not for good
    // The id is taken over before join_changes, so that it goes into the state before the restored
    // one and is no step. The restored scenario then is a step, and can be undone.
    project_.scenario.id = scenario.id;
    join_changes();
    project_.scenario = std::move(scenario);
    project_.new_secrets.insert(in_clear.begin(), in_clear.end());
    project_.known_content = known;
    project_.unsaved_changes = true;
    recovery_file_ = work;
    // Work whose lock could not be had is not kept here; write_recovery then starts another file
    // for it.
    if (work->is_held())
        restored_ = work;
    history_.add({to_text(project_.scenario), {}});
    Q_EMIT scenario_changed();
    Q_EMIT update_state();
}

void ProjectManager::refuse(LostWork work)
{
    if (work->is_surely_of(mark()))
        refused_.push_back(std::move(work));
}

void ProjectManager::remove_recovery()
{
    // restored_ is cleared just along with a recovery file. Restored work that was undone is not
    // the recovery file at that time, and stays.
    if (const LostWork file = std::exchange(recovery_file_, nullptr)) {
        file->remove();
        restored_.reset();
    }
}

}
