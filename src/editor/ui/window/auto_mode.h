#pragma once

#include "editor/core/project/scheduler.h"
#include "editor/core/session/profile_store.h"
#include "editor/ui/window/project_secrets.h"
#include "editor/ui/window/robot_session.h"
#include "editor/ui/window/run_session.h"

namespace tarvik::editor {

// Lets scenarios run by themselves, each on a robot of its own. A run takes the place of the open project, so
// it waits while anything is unsaved, open or at work. What the project, the robot and the run tell, the
// window hears first.
class AutoMode final : public QObject
{
    Q_OBJECT

public:
    // What only the window can do.
    struct Window
    {
        std::function<bool()> is_left_alone; // no dialog waits for an answer that concerns the open project
        std::function<bool()> run_scenario;  // the open one; whether there is anything to run
    };

    AutoMode(ProjectManager& projects, ProjectSecrets& secrets, RobotSession& robot, RunSession& run,
             ProfileStore profiles, Window window, QObject* parent = nullptr);

    // With their schedules as they are saved at any time, and those of projects that are saved meanwhile.
    void start(const std::vector<std::string>& project_files);
    void stop(); // a run goes on to its end
    bool is_on() const { return scheduler_ != nullptr; }
    bool is_opening() const { return opening_.is_running(); } // the project of the next run
    bool is_at_work() const; // a run of its own is under way, or its robot is being connected
    std::vector<ScenarioRun> runs() const;

Q_SIGNALS:
    void changed();
    void takes_over(); // from whoever has gone, what still stands on the screen

private:
    struct Offer // that was taken
    {
        std::string id;
        std::filesystem::path project_file;
    };

    bool may_take_over() const;
    void open(const Offer& offer);
    void on_robot_changed();
    void begin_next();
    void on_run_ended(bool has_failed);
    void end_run(ScenarioRunStatus status);

    ProjectManager& projects_;
    ProjectSecrets& secrets_;
    RobotSession& robot_;
    RunSession& run_;
    const ProfileStore profiles_;
    const Window window_;

    SchedulerTask* scheduler_ = nullptr; // a child, while Auto Mode is on
    Background opening_{this}, planning_{this};
    std::optional<Offer> next_; // whose robot is being connected
    bool closes_robot_ = false; // when the run that is under way has ended
};

}
