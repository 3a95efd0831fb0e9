#pragma once

#include "ui_commands_widget.h"

#include "editor/core/run/action_events.h"
#include "editor/core/session/profile.h"
#include "editor/core/tree/command_filter.h"
#include "editor/ui/tree/tree_view_expand_manager.h"

#include <QTimer>
#include <QWidget>

#include <exception>

namespace tarvik::editor {

class ActionsMenu;

// The scenario's blocks below the buttons that add, run and search them. It runs nothing itself: whoever owns
// it hears what the user wants, and tells it what happens.
class CommandsWidget : public QWidget, public Ui_CommandsWidget
{
    Q_OBJECT

public:
    explicit CommandsWidget(QWidget* parent = nullptr);

    void set_model(CommandTreeViewModel* model); // null: no scenario is open
    void set_robot_type(RobotType type);         // NONE: no robot is connected

    // While it is locked, nobody can change the scenario: during a run, and while a dialog holds a block.
    void set_running(bool locked);
    void set_state_started(); // a run, which can be stopped from now on
    void set_state_finished();
    void stop(); // the run; when that takes too long, once more ends it by force

Q_SIGNALS:
    void action_event_signal(const ActionEvent& event);
    void exception_occurred(std::exception_ptr failure);
    void run(); // the whole scenario
    void stopped();
    void force_stopped();
    void open_settings(); // of the scenario

protected:
    void changeEvent(QEvent* event) override;

private:
    enum class Run
    {
        NONE,
        STARTED,
        STOPPING,
    };

    // Where the user is in the tree: blocks, by their ids.
    struct Position
    {
        std::string first, current;
    };
    Position position() const;
    void return_to(const Position& position);
    TreeViewExpandManager opened_rows() const;
    void update_buttons();
    void fill_add_menu();
    void filter(const QString& text);
    void toggle_search(bool shown);

    CommandTreeProxyModel proxy_;
    ActionsMenu* const actions_menu_;
    RobotType robot_type_ = RobotType::NONE;
    bool is_locked_ = false;
    Run run_ = Run::NONE;

    QTimer reading_;                         // the texts that can be searched
    std::vector<std::string> opened_before_; // the blocks that were open when the search began
    QPersistentModelIndex last_current_;     // in the whole tree

    Position before_reset_; // of the tree's model
    std::vector<std::string> opened_before_reset_;
};

}
