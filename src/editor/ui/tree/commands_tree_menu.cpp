// What users can do with the blocks: the menu of the tree, and the work behind its entries.
#include "editor/core/export/generation_context.h"
#include "editor/core/run/blocks_to_run.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/look/state_icons.h"
#include "editor/ui/look/tinted_icons.h"
#include "editor/ui/menu/actions_menu.h"
#include "editor/ui/support/questions.h"
#include "editor/ui/tree/commands_tree_view.h"

#include <QApplication>
#include <QClipboard>
#include <QMenu>

#include <algorithm>

namespace tarvik::editor {

// The menu acts on the selection, or on the block that was clicked, the target.
void CommandsTreeView::fill_menu(QMenu& menu, const QModelIndex& clicked)
{
    CommandTreeViewModel& tree = *this->tree();
    const Blocks selected = selected_blocks();
    const auto all_selected = [&](auto is) {
        return std::ranges::all_of(selected, [&](const BlockPtr& block) { return is(*block); });
    };
    const auto is_own = [&](const Block& block) { return !tree.is_imported(block); };
    const bool any = !all_selected(is_cursor), one = any && selected.size() == 1;
    const bool changeable = any && all_selected([](const Block& block) { return block.type().is_editable; });
    const bool can_run = !is_read_only_ && actions_menu_->robot_type() != RobotType::NONE;
    const bool can_edit = !is_read_only_ && all_selected(is_own);

    const Block* block = block_at(clicked);
    const QPersistentModelIndex target = block ? tree.index_of(*block) : QModelIndex();
    const auto takes_blocks = [&](const Block& around) {
        return around.type().modify_children && is_own(around);
    };
    const bool has_beside = block && takes_blocks(*block->parent());
    const bool has_inside = block && takes_blocks(*block);

    const auto add = [&](bool shown, bool enabled, const QString& text, QLatin1StringView icon,
                         auto handler) {
        if (!shown)
            return;
        QAction* entry = menu.addAction(get_themed_icon(icon), text);
        entry->setEnabled(enabled);
        on(entry, &QAction::triggered, this, handler);
    };
    using namespace Rc_IconsPaths;
    // clang-format off
    add(any, can_run, T("CommandsTreeView", "Run"), DEBUG_START, [this] { run_selected(); });
    add(one, can_run, T("CommandsTreeView", "Run to end"), RUN_TO_END, [this] { run_from_selected(true); });
    add(one && selected.front()->parent() != tree.root().get(), can_run, T("CommandsTreeView", "Run to end of block"),
        RUN_END_OF_BLOCK, [this] { run_from_selected(false); });
    menu.addSeparator();
    if (changeable)
        add_states(menu, can_edit);
    add(one && changeable, !is_read_only_, T("CommandsTreeView", "Edit"), PENCIL, [this, target] { edit_block(target); });
    menu.addSeparator();
    add(changeable, true, T("CommandsTreeView", "Copy"), COPY, [this] { copy_selected_actions(); });
    add(can_edit, can_paste_actions(), T("CommandsTreeView", "Paste"), PASTE, [this, target] { paste_actions(target); });
    add(changeable, can_edit && has_beside, T("CommandsTreeView", "Duplicate"), DUPLICATE,
        [&tree, target] { tree.duplicate_index(target); });
    add(changeable, can_edit && can_delete_selected(), T("CommandsTreeView", "Delete"), DELETE,
        [this] { delete_selected(); });
    menu.addSeparator();
    add(any && has_beside, can_edit, T("CommandsTreeView", "Move cursor above"), TEXT_CURSOR_ABOVE,
        [&tree, target] { tree.move_cursor_relative(target); });
    add(any && has_beside, can_edit, T("CommandsTreeView", "Move cursor below"), TEXT_CURSOR_BELOW,
        [&tree, target] { tree.move_cursor_relative(target, 1); });
    add(any && has_inside, can_edit, T("CommandsTreeView", "Move cursor inside"), TEXT_CURSOR_INSIDE, [this, target] {
        this->tree()->move_cursor_inside(target);
        reveal(*block_at(this->tree()->find_cursor()));
    });
    add(tree.find_cursor().isValid(), can_edit, T("CommandsTreeView", "Reset cursor"), TEXT_CURSOR_RESET,
        [&tree] { tree.remove_cursor(); });
    menu.addSeparator();
    add(any, true, T("CommandsTreeView", "Copy as Python"), PYTHON, [this] { copy_as_python(); });
    add(any && block && is_import(*block), can_edit, T("CommandsTreeView", "Reload"), RELOAD,
        [&tree, target] { tree.reload_index(target); });
    add(any, is_ai_prompt_enabled_, T("CommandsTreeView", "AI Prompt..."), AI,
        [this] { Q_EMIT ai_prompt_triggered(selected_blocks()); });
    // clang-format on
    if (!block && can_edit)
        actions_menu_->init_menu(menu);
}

void CommandsTreeView::add_states(QMenu& menu, bool enabled)
{
    QMenu* states = menu.addMenu(get_themed_icon(Rc_IconsPaths::GEAR), T("CommandsTreeView", "Set State"));
    states->setEnabled(enabled);
    for (const auto& member : enum_type(EnableState()).members) {
        const auto state = enum_from<EnableState>(member.value);
        const QString text = T("EnableStateEnum", member.value.as_text().c_str());
        on(states->addAction(get_state_icon(enable_state_icon(state)), text), &QAction::triggered, this,
           [this, state] {
               tree()->set_enabled(selected_blocks(), state);
               viewport()->update(); // blocks inside a disabled one look disabled too
           });
    }
}

void CommandsTreeView::run_selected()
{
    Blocks blocks = topmost_selected();
    std::erase_if(blocks, [](const BlockPtr& block) { return is_cursor(*block); });
    std::ranges::stable_sort(blocks, {}, [](const BlockPtr& block) {
        int depth = 0;
        for (const Block* around = block->parent(); around; around = around->parent())
            ++depth;
        return std::pair(block->place(), depth); // and not in the order in which they were clicked
    });
    if (!blocks.empty())
        Q_EMIT action_event_signal(ExecuteEventData{.action = blocks, .force = true});
}

void CommandsTreeView::run_from_selected(bool to_end_of_scenario)
{
    if (const Blocks selected = selected_blocks(); selected.size() == 1)
        Q_EMIT action_event_signal(
            ExecuteEventData{.action = BlocksToRun::from(selected.front(), to_end_of_scenario)});
}

bool CommandsTreeView::refuses_imported(const Blocks& blocks)
{
    for (const BlockPtr& block : blocks)
        if (const Block* import = tree()->import_around(*block)) {
            tell(this, T("CommandsTreeView", "Imported block"),
                 fill(T("CommandsTreeView",
                        "This block comes from the project {}. Open that project to change "
                        "it there; this one then follows."),
                      {(*import)["file_path"].text()}),
                 QMessageBox::Information);
            return true;
        }
    return false;
}

void CommandsTreeView::edit_block(const QModelIndex& target)
{
    Block* block = block_at(target);
    if (block && !is_read_only_ && !is_cursor(*block) && block->type().is_editable &&
        !refuses_imported({block->shared_from_this()}))
        Q_EMIT action_event_signal(EditEventData{block->shared_from_this()});
}

void CommandsTreeView::copy_selected_actions()
{
    QModelIndexList rows;
    for (const BlockPtr& block : topmost_selected())
        if (!is_cursor(*block))
            rows.push_back(tree()->index_of(*block));
    if (!rows.empty())
        QApplication::clipboard()->setMimeData(tree()->mimeData(rows));
}

bool CommandsTreeView::can_paste_actions() const
{
    return tree()->canDropMimeData(QApplication::clipboard()->mimeData(), Qt::CopyAction, -1, 0, {});
}

// Behind the target, before the cursor, or at the end.
void CommandsTreeView::paste_actions(const QModelIndex& target)
{
    CommandTreeViewModel& tree = *this->tree();
    const QModelIndex parent = target.parent();
    const int row = !target.isValid()              ? tree.rowCount()
                    : is_cursor(*block_at(target)) ? target.row()
                                                   : target.row() + 1;
    const int before = tree.rowCount(parent);
    if (!tree.dropMimeData(QApplication::clipboard()->mimeData(), Qt::CopyAction, row, 0, parent))
        return;
    for (int last = row + tree.rowCount(parent) - before - 1; last >= row; --last)
        reveal(*block_at(tree.index(last, 0, parent))); // the first one in the end
}

bool CommandsTreeView::can_delete_selected() const
{
    const Blocks selected = selected_blocks();
    return !selected.empty() && std::ranges::all_of(selected, [this](const BlockPtr& block) {
        return block->parent()->type().modify_children && !tree()->is_imported(*block);
    });
}

void CommandsTreeView::delete_selected()
{
    const Blocks blocks = topmost_selected();
    if (is_read_only_ || blocks.empty() || refuses_imported(blocks))
        return;
    if (!can_delete_selected()) {
        tell(this, T("CommandsTreeView", "Delete action"),
             T("CommandsTreeView", "One or more selected actions are not deletable."), QMessageBox::Warning);
        return;
    }
    std::vector<QPersistentModelIndex> rows;
    for (const BlockPtr& block : blocks)
        rows.emplace_back(tree()->index_of(*block));
    Q_EMIT action_event_signal(DeleteEventData{[tree = QPointer(tree()), rows] {
        if (tree)
            tree->remove_indices({rows.begin(), rows.end()});
    }});
}

void CommandsTreeView::copy_as_python()
{
    Blocks copies;
    for (const BlockPtr& block : selected_blocks())
        copies.push_back(block->copy(true));
    exporting_.run(
        [copies, vault = vault_callback_()] { return generate_expressions(copies, vault); },
        [](const std::string& script) { QApplication::clipboard()->setText(QString::fromStdString(script)); },
        [this](std::exception_ptr failure) { Q_EMIT exception_occurred(failure); });
}

}
