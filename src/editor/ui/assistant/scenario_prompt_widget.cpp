#include "editor/ui/assistant/scenario_prompt_widget.h"

#include "editor/ui/assistant/block_editor.h"

using namespace tarvik;
using namespace tarvik::editor;

ScenarioPromptWidget::ScenarioPromptWidget(QWidget* parent) : QWidget(parent), cards_(new BlockEditor)
{
    setupUi(this);
    inner_splitter->insertWidget(0, cards_);
    for (QWidget* unused : std::initializer_list<QWidget*>{editor, diff_viewer, descriptions_panel,
                                                           generate_button, regenerate_button, accept_button,
                                                           cancel_button, selection_label, message_label})
        unused->hide();
    cards_->set_read_only(true);
}

void ScenarioPromptWidget::set_cloud_client(std::shared_ptr<CloudClient> client)
{
    client_ = std::move(client);
}

void ScenarioPromptWidget::set_robot_type(RobotType type)
{
    robot_type_ = type;
}

void ScenarioPromptWidget::set_variables(const PyRef& variables)
{
    variables_ = variables;
}

void ScenarioPromptWidget::set_action_model(CommandTreeViewModel* model, const Descriptions& descriptions)
{
    model_ = model;
    descriptions_ = descriptions;
    cards_->rebuild(model ? model->root()->children() : std::vector<BlockPtr>(),
                    {.descriptions = descriptions_});
}

void ScenarioPromptWidget::set_tab_active(bool) {}

void ScenarioPromptWidget::set_running(bool) {}

void ScenarioPromptWidget::highlight_actions(const std::vector<std::string>& uids)
{
    cards_->highlight_actions({uids.begin(), uids.end()}, uids.empty() ? std::string() : uids.front());
}

void ScenarioPromptWidget::show_scoped_preview(ActionOperationsResponse) {}

#include "moc_scenario_prompt_widget.cpp"
