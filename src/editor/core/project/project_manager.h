#pragma once

#include "editor/core/project/history.h"
#include "editor/core/project/recovery_file.h"
#include "editor/core/project/scenario.h"

#include <QObject>

#include <functional>
#include <map>

namespace tarvik::editor {

struct Project
{
    std::string name = "Untitled";
    std::optional<std::filesystem::path> file; // nothing until it is first saved
    bool unsaved_changes = false;
    Scenario scenario;
    // That stood in the file, and belong into its vault. Until that has them, they stay there.
    HiddenTexts new_secrets = {};
    std::string known_content = {}; // of the file, as a digest: what was read or saved last
    std::string file_identity = {}; // of then
    // Lost work of a project whose file is elsewhere: they share a vault until this one is saved as a copy.
    bool has_vault_of_another = false;

    static Project from_file(const std::filesystem::path& file);
};

// How the tree of blocks looks, so that an undone step finds it as it was.
struct TreeLook
{
    struct Place
    {
        std::string around; // the id of a block
        int row = 0;
    };
    std::vector<std::string> expanded; // ids too
    std::optional<Place> cursor;       // where new blocks go
};

// The open project, with what can be undone, and a recovery file that holds the present state while it is not
// saved.
class ProjectManager final : public QObject
{
    Q_OBJECT

public:
    explicit ProjectManager(std::filesystem::path recovery_folder, std::function<TreeLook()> look = {});

    const Project& project() const { return project_; }
    ProjectMark mark() const;
    Scenario& scenario() { return project_.scenario; }          // call notify_changes after changing it
    void forget_new_secrets() { project_.new_secrets.clear(); } // once its vault has them

    void new_project() { open({}); }
    void open(Project project);
    void load_project(
        const std::filesystem::path& file); // throws and keeps the open project when it can't be read
    void save_project(const std::optional<std::filesystem::path>& file = {}); // else its own
    // A copy with an id, and so a vault, of its own. That must be filled before there is a file that needs
    // it.
    void save_project_as(const std::filesystem::path& file, const std::string& new_id = Scenario().id);
    void notify_changes();
    // What has changed since the last notify_changes is neither to be undone by itself nor to be saved.
    void join_changes();

    // When another editor or program changed the project's file, if it did so since it was read or saved
    // here.
    std::optional<DateTime> changed_elsewhere() const;

    void history_back();
    void history_forward();
    bool history_back_available() const { return history_.back_available(); }
    bool history_forward_available() const { return history_.forward_available(); }

    // What was not saved when an editor crashed, the latest first. While it is held here, no other editor is
    // offered it.
    using LostWork = std::shared_ptr<RecoveryFile>;
    std::vector<LostWork> lost_work();
    // Into its project where that is open, else as a project without a file. Unsaved, as it was.
    void restore(const LostWork& work);
    // The next change removes it, if it is surely of the open project. Else it stays, and is offered again.
    void refuse(LostWork work);
    void remove_recovery(); // of the open project, with what is not saved of it

Q_SIGNALS:
    void opened();                             // another project; then its scenario follows
    void scenario_changed();                   // another tree: whoever shows it begins anew
    void look_requested(const TreeLook& look); // after a step back or forward
    void update_state();                       // name, file, unsaved changes, what can be undone
    void saved();                              // into project().file

private:
    struct Snapshot
    {
        std::string text;
        TreeLook look;
    };

    void save_to(const std::filesystem::path& file, const Scenario& scenario, const HiddenTexts& in_clear);
    void show_present_state();
    void write_recovery();
    void keep_lost_work(const ProjectMark& before);

    const std::filesystem::path recovery_folder_;
    const std::function<TreeLook()> look_;
    Project project_;
    LostWork recovery_file_; // null while nothing was written
    LostWork restored_;      // until it is saved; while it is undone, it isn't the recovery file
    std::vector<LostWork> refused_;
    std::string saved_text_;
    HistoryBuffer<Snapshot> history_;
};

}
