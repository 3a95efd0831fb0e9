/*
 * Turns events about single blocks into changes of the tree. on_action_event is the gate, which
 * lets nothing through during a run or while a wizard is open. Blocks with parameters go through
 * open_wizard, which returns at once; the rest happens when the dialog finishes: the block takes
 * its new children, the caller's step inserts or refreshes it, imported blocks are reloaded, and
 * then it may run. The last functions record which rows are expanded and where the cursor is, and
 * put that back later.
 */
#include "editor/core/blocks/ai.h"
#include "editor/core/blocks/families.h"
#include "editor/core/log/editor_log.h"
#include "editor/core/python/evaluator.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/dialogs/action_edit_dialog.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/window/main_window.h"

namespace tarvik::editor {

namespace {

// Joins several lambdas into one object with an overloaded call operator, so that std::visit picks
// the handler by the type of the event. An event type that no handler accepts does not compile.
template <class... Handlers>
struct Overloaded : Handlers...
{
    using Handlers::operator()...;
};

bool is_loop(const Block& block)
{
    return block.is(for_each_block()) || block.is(while_block());
}

}

void MainWindow::on_action_event(const ActionEvent& event)
{
    if (run_.is_running())
        return get_editor_logger("main").warning("Cannot edit action while running");
    if (wizard_) { // a shortcut or the robot's screen still gives events
        wizard_->raise();
        return wizard_->activateWindow();
    }
    std::visit(Overloaded{[this](const CreateEventData& create) { on_action_event_create(create); },
                          [this](const EditEventData& edit) { on_action_event_edit(edit.action); },
                          [this](const DeleteEventData& remove) { on_action_remove(remove); },
                          [this](const ExecuteEventData& execute) { on_action_event_execute(execute); }},
               event);
}

void MainWindow::on_action_event_create(const CreateEventData& event)
{
    // The block is configured beforehand even if it has no parameters; such a block skips the
    // wizard and goes straight into the tree.
    const BlockPtr block = Block::create(*event.action_class);
    if (event.preconfigure)
        event.preconfigure(*block);
    if (block->type().parameters.empty())
        return insert_block(block);
    // The pointer to the event is used just during this call, which copies the event. The lambda
    // must not capture it, as the event may be gone when the dialog finishes; the shared block
    // stays alive.
    open_wizard(block, &event, [this, block] { insert_block(block); });
}

void MainWindow::on_action_event_edit(const BlockPtr& block)
{
    // The block is in the tree already, so nothing is inserted. What it kept from its former
    // settings is cleared before model_changed tells the listeners, among them the project
    // manager.
    open_wizard(block, nullptr, [this, block] {
        block->clear_state();
        Q_EMIT command_tree_view_model_->model_changed();
    });
}

// The window goes on meanwhile, but for the blocks. The dialog writes into the block when the user saves.
void MainWindow::open_wizard(const BlockPtr& block, const CreateEventData* event,
                             std::function<void()> accepted)
{
    const GeneralConfig& general = config_.data().general;
    const ScenarioOptions& options = project().scenario.settings;
    // A locale name that is absent or empty gives the default, while "de_DE" is passed on as it
    // is. The formats fall back only when they are absent.
    wizard_ = new ActionEditWizard(
        {.action_model = block,
         .create_event = event ? std::optional(*event) : std::nullopt,
         .tarvik_service = session_.service(),
         .cloud_client = session_.cloud_client(),
         .secrets = secrets_.vault(),
         .sc_model = screenshot_model_.get(),
         .variables = &variables_.all(),
         .locale_name = options.locale_name.value_or("").empty() ? default_scenario_or_system_locale()
                                                                 : *options.locale_name,
         .locale_formats = options.locale_formats.value_or(general.default_scenario_formats),
         .additional_options_visible = general.always_show_additional_options},
        this);
    wizard_->setAttribute(Qt::WA_DeleteOnClose);
    on(wizard_, &QDialog::finished, this, [this, block, accepted](int result) {
        // Asked before wizard_ is set to null in the next line. From then on on_action_event lets
        // events through again, which the run further down relies on.
        const bool run_after_save = result == QDialog::Accepted && wizard_->run_after_save();
        wizard_ = nullptr;
        update_controls();
        if (result != QDialog::Accepted)
            return;
        // Has to come before accepted(): a new block has no parent yet and takes its children
        // along when accepted() inserts it.
        take_over_new_actions(*block);
        accepted();
        reload_imported();
        // The service is looked up now and not when the dialog opened, since the window went on in
        // between.
        if (run_after_save && session_.service())
            on_action_event_execute({.action = {block}});
    });
    update_controls();
    wizard_->show();
}

// What the AI made while the user edited a prompt.
void MainWindow::take_over_new_actions(Block& prompt)
{
    std::optional<std::vector<BlockPtr>> actions = take_new_actions(prompt);
    if (!actions)
        return;
    if (!prompt.parent()) // it comes into the tree with them
        return prompt.insert_children(0, std::move(*actions));
    CommandTreeViewModel& tree = *command_tree_view_model_;
    const QModelIndex row = tree.index_of(prompt);
    // Replacing the children would take a cursor among them away, so its presence is noted first
    // and it is set again afterwards.
    const bool has_cursor = tree.find_cursor(row).isValid();
    tree.replace_children(row, std::move(*actions));
    if (has_cursor)
        tree.move_cursor_inside(row);
    commands_widget->treeView->reveal(*prompt.children().front());
}

void MainWindow::insert_block(const BlockPtr& block)
{
    // A cursor that is already set wins. Without one, a selected empty block gets it, so that the
    // new block lands inside.
    const BlockPtr waiting = commands_widget->treeView->selected_empty_block();
    if (waiting && !command_tree_view_model_->find_cursor().isValid())
        command_tree_view_model_->move_cursor_inside(command_tree_view_model_->index_of(*waiting));
    const QModelIndexList added = command_tree_view_model_->add_actions({block});
    commands_widget->treeView->reveal(*block);
    if (!block->children().empty()) // a condition comes with its branches, which the user wants to fill now
        commands_widget->treeView->reveal(*block->children().front());
    // The cursor moves into a new loop, so the next block the user adds becomes part of its body.
    if (!is_loop(*block))
        return;
    command_tree_view_model_->move_cursor_inside(added.first());
    commands_widget->treeView->reveal(*block->children().back()); // the cursor
    if (block->is(for_each_block()) && should_load_cycle_variable())
        load_first_item(*block);
}

bool MainWindow::should_load_cycle_variable()
{
    // ALWAYS gives true and the remaining fixed choice false, both without a question. When asked,
    // any answer but Yes counts as no.
    const AutoLoadVariableOptions choice = config_.data().general.auto_load_cycle_iterable;
    if (choice != AutoLoadVariableOptions::ASK)
        return choice == AutoLoadVariableOptions::ALWAYS;
    return questions().ask(
               this, {.title = T("MainWindow", "New loop"),
                      .text = T("MainWindow",
                                "Shall the loop's variable get the first item of the list now?\n\nThen you "
                                "can build and try what happens to each item. The list must be there "
                                "already, so run the blocks before the loop first.")}) == QMessageBox::Yes;
}

// So that the user can build what happens inside the loop. A collection may fetch its first item from a
// server.
void MainWindow::load_first_item(const Block& loop)
{
    // Both values are read before the task starts, so it doesn't need the block, whatever the user
    // does with it meanwhile.
    const Value collection = loop["iterable"].value(), variable = loop["iterator"].value();
    loading_item_.run(
        [variables = variables_.mapping(), collection, variable] {
            PyIteration items(evaluate(collection.as_text(), variables));
            // Takes one item and no more: for [3, 5] the variable becomes 3. An empty collection
            // leaves the variable as it was.
            if (PyRef first; items.next(first))
                variables.set_item(variable, first);
        },
        [] {},
        [](std::exception_ptr failure) { log_failure("The loop's variable stays as it is", failure); });
}

void MainWindow::on_action_remove(const DeleteEventData& event)
{
    // Without show_prompt the first operand is false, so no question appears and the block goes at
    // once.
    if (event.show_prompt &&
        questions().ask(this, {.title = T("MainWindow", "Remove action"),
                               .text = T("MainWindow", "Are you sure you want to remove this action?")}) !=
            QMessageBox::Yes)
        return;
    event.callback();
    reload_imported();
}

void MainWindow::reload_imported()
{
    // Reloading may collapse rows, so the expanded ones are noted before and opened again after.
    const std::vector<std::string> expanded = expanded_rows().get_actions_expanded_state();
    command_tree_view_model_->reload_imported();
    expanded_rows().restore_actions_expanded_state(expanded);
}

// Rows are recognized by the unique ids of their blocks, so the recorded state still fits another
// model whose blocks have the same ids.
TreeViewExpandManager MainWindow::expanded_rows() const
{
    return TreeViewExpandManager(*commands_widget->treeView,
                                 static_cast<int>(CommandTreeDataRoles::UNIQUE_ID));
}

TreeLook MainWindow::look_of_tree() const
{
    TreeLook look{.expanded = expanded_rows().get_actions_expanded_state(), .cursor = {}};
    // The cursor is stored as its parent's id and its row there: as third child of block "a" it
    // becomes "a" and 2. Without a cursor the field stays empty, and show_tree_as then sets none.
    if (const QModelIndex cursor = command_tree_view_model_->find_cursor(); cursor.isValid())
        look.cursor = {.around = block_at(cursor)->parent()->unique_id(), .row = cursor.row()};
    return look;
}

void MainWindow::show_tree_as(const TreeLook& look)
{
    expanded_rows().restore_actions_expanded_state(look.expanded);
    if (!look.cursor)
        return;
    CommandTreeViewModel& tree = *command_tree_view_model_;
    tree.restore_cursor(tree.find_unique_id(look.cursor->around), look.cursor->row); // else at the top level
}

}
