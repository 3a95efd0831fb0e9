#pragma once

#include <QTreeView>

#ifndef Q_MOC_RUN // which stumbles over concepts
#include "editor/core/run/action_events.h"
#include "editor/core/session/profile.h"
#include "editor/core/tree/command_tree.h"

#include <exception>
#endif

class ActionsMenu;

// The scenario's blocks as a tree, in which they are arranged, copied, run and edited. It shows a
// CommandTreeViewModel, as it is or through a CommandTreeProxyModel.
class CommandsTreeView : public QTreeView
{
    Q_OBJECT

public:
    explicit CommandsTreeView(QWidget* parent = nullptr);

    bool is_read_only() const { return is_read_only_; }
    void set_read_only(bool read_only);
    void set_robot_type(tarvik::editor::RobotType type); // NONE: no robot is there to run blocks
    void set_ai_prompt_enabled(bool enabled) { is_ai_prompt_enabled_ = enabled; }

Q_SIGNALS:
    void action_event_signal(const tarvik::editor::ActionEvent& event);
    void exception_occurred(std::exception_ptr failure);
    void ai_prompt_triggered(const std::vector<tarvik::editor::BlockPtr>& blocks); // AI shall change these

private:
    ActionsMenu* const actions_menu_;
    bool is_read_only_ = false;
    bool is_ai_prompt_enabled_ = false;
};
