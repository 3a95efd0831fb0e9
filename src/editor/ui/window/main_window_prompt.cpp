// The scenario in words, in step with the tree of blocks and with what the project stores.
#include "editor/core/texts/translation.h"
#include "editor/ui/assistant/scenario_prompt_widget.h"
#include "editor/ui/assistant/scoped_prompt_dialog.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/window/main_window.h"

namespace tarvik::editor {

namespace {

std::vector<std::string> ids_of(const QModelIndexList& rows)
{
    std::vector<std::string> ids;
    for (const QModelIndex& row : rows)
        ids.push_back(block_at(row)->unique_id());
    return ids;
}

}

void MainWindow::connect_prompt()
{
    CommandsTreeView* tree = commands_widget->treeView;
    on(prompt_tab_, &ScenarioPromptWidget::prompt_text_changed, this, [this](const QString& text) {
        auto& prompt = project_manager_.scenario().settings.scenario_prompt;
        prompt = text.isEmpty() ? std::nullopt : std::optional(text.toStdString());
    });
    on(prompt_tab_, &ScenarioPromptWidget::descriptions_updated, this, &MainWindow::store_descriptions);
    on(prompt_tab_, &ScenarioPromptWidget::text_edited, &project_manager_, &ProjectManager::notify_changes);
    on(prompt_tab_, &ScenarioPromptWidget::tree_edit_locked, this, &MainWindow::lock_blocks);
    on(prompt_tab_, &ScenarioPromptWidget::action_focused, this, [this, tree](const std::string& uid) {
        if (const BlockPtr block = project().scenario.root->find_unique_id(uid))
            tree->select(*block);
    });
    on(prompt_tab_, &ScenarioPromptWidget::action_event_signal, this, &MainWindow::on_action_event);
    on(prompt_tab_, &ScenarioPromptWidget::run_all_requested, this, &MainWindow::start_execution);
    on(prompt_tab_, &ScenarioPromptWidget::stop_requested, commands_widget, &CommandsWidget::stop);
    // A copy of a project has blocks with the same ids, but what was open for the former one is none of its.
    on(&project_manager_, &ProjectManager::opened, prompt_tab_,
       [this] { prompt_tab_->set_action_model(nullptr); });
    on(tree, &CommandsTreeView::ai_prompt_triggered, this, &MainWindow::prompt_for_blocks);

    const auto tell_whether_active = [this] {
        prompt_tab_->set_tab_active(left_tabs_upper->currentWidget() == prompt_tab_);
    };
    on(left_tabs_upper, &QTabWidget::currentChanged, this, tell_whether_active);
    tell_whether_active();
}

// Whenever the tree has another model, and with it another selection.
void MainWindow::show_scenario_in_words()
{
    const ScenarioOptions& stored = project().scenario.settings;
    const auto all = [](const Mapping<ActionDescription>& stored) {
        return Descriptions(stored.begin(), stored.end());
    };
    prompt_tab_->set_variables(variables_.mapping());
    prompt_tab_->set_action_model(command_tree_view_model_.get(), all(stored.ai_descriptions),
                                  all(stored.ai_before_edits));
    const QItemSelectionModel* selection = commands_widget->treeView->selectionModel();
    on(selection, &QItemSelectionModel::selectionChanged, prompt_tab_,
       [this, selection] { prompt_tab_->highlight_actions(ids_of(selection->selectedRows())); });
}

// Nothing that anybody would have to save or undo: the AI service describes blocks by itself. What the user
// writes there is told as a change right after this.
void MainWindow::store_descriptions(const Descriptions& descriptions, const Descriptions& before_edits)
{
    const auto store = [](const Descriptions& all, Mapping<ActionDescription>& stored) {
        stored = {};
        for (const auto& [uid, description] : all)
            stored[uid] = description;
    };
    ScenarioOptions& settings = project_manager_.scenario().settings;
    store(descriptions, settings.ai_descriptions);
    store(before_edits, settings.ai_before_edits);
    QMetaObject::invokeMethod(&project_manager_, &ProjectManager::join_changes, Qt::QueuedConnection);
}

// The user has edited descriptions that the blocks don't follow yet.
void MainWindow::lock_blocks(bool locked)
{
    is_rewriting_ = locked;
    commands_widget->setToolTip(
        locked ? T("MainWindow", "First apply or discard what you changed in the tab \"AI text\".") : "");
    update_controls();
}

void MainWindow::prompt_for_blocks(const std::vector<BlockPtr>& blocks)
{
    if (!session_.service() || blocks.empty())
        return;
    auto* dialog = new ScopedAIPromptDialog(
        blocks, session_.cloud_client(),
        {.robot_type = session_.service()->robot_type(), .variables = variables_.mapping()}, this);
    dialog->setAttribute(Qt::WA_DeleteOnClose);
    on(dialog, &ScopedAIPromptDialog::preview_requested, this,
       [this](const ActionOperationsResponse& proposal) {
           left_tabs_upper->setCurrentWidget(prompt_tab_);
           prompt_tab_->show_scoped_preview(proposal);
       });
    dialog->open();
}

}
