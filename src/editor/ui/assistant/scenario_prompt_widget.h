#pragma once

#include "ui_scenario_prompt_widget.h"

#include <QWidget>

#ifndef Q_MOC_RUN // which stumbles over concepts
#include "editor/core/assistant/records.h"
#include "editor/core/python/reference.h"
#include "editor/core/run/action_events.h"
#include "editor/core/session/profile.h"
#include "editor/core/tree/command_tree.h"

#include <QPointer>
#endif

namespace tarvik {
class CloudClient;
}
class BlockEditor;

// The scenario in words. What the user changes here, the AI service turns into changes of the blocks; what
// changes in the blocks, it describes anew. All changes of blocks go through their model, so that the other
// views and the project hear of them there, and one step back undoes all that came with one answer.
class ScenarioPromptWidget : public QWidget, private Ui_ScenarioPromptWidget
{
    Q_OBJECT

public:
    explicit ScenarioPromptWidget(QWidget* parent = nullptr);

    // Null: no robot is connected, so that nothing can be asked.
    void set_cloud_client(std::shared_ptr<tarvik::CloudClient> client);
    void set_robot_type(tarvik::editor::RobotType type);
    void set_variables(const tarvik::editor::PyRef& variables); // VariableDict::mapping()

    // Each time that another tree of blocks is shown, also after an undone step, with what is stored of its
    // descriptions. Null: none.
    void set_action_model(tarvik::editor::CommandTreeViewModel* model,
                          const tarvik::editor::Descriptions& descriptions = {});

    void set_tab_active(bool active);                             // builds nothing that nobody sees
    void set_running(bool locked);                                // as in CommandsWidget
    void highlight_actions(const std::vector<std::string>& uids); // what is selected in the other views
    void show_scoped_preview(tarvik::editor::ActionOperationsResponse proposal); // to be applied or discarded

Q_SIGNALS:
    void prompt_text_changed(const QString& text); // the whole scenario in words
    void descriptions_updated(const tarvik::editor::Descriptions& descriptions); // all, to be stored with it
    void action_focused(const std::string& uid); // to be selected elsewhere too
    // While the user edits descriptions, the blocks shall not change in other views.
    void tree_edit_locked(bool locked);
    void action_event_signal(const tarvik::editor::ActionEvent& event); // edit a block, run some
    void run_all_requested();

private:
    QPointer<tarvik::editor::CommandTreeViewModel> model_;
    std::shared_ptr<tarvik::CloudClient> client_;
    tarvik::editor::RobotType robot_type_ = tarvik::editor::RobotType::NONE;
    tarvik::editor::PyRef variables_;
    tarvik::editor::Descriptions descriptions_;
    BlockEditor* const cards_;
};
