#pragma once

#include "editor/core/export/generation_context.h"
#include "editor/core/run/action_events.h"
#include "editor/core/session/profile.h"
#include "editor/core/tree/command_tree.h"
#include "editor/ui/support/background.h"

#include <QTreeView>

#include <exception>

class QMenu;

namespace tarvik::editor {

class ActionsMenu;
class TreeCommandStyledDelegate;

// The scenario's blocks as a tree, in which they are arranged, copied, run and edited. It shows a
// CommandTreeViewModel, as it is or through a CommandTreeProxyModel.
class CommandsTreeView : public QTreeView
{
    Q_OBJECT

public:
    explicit CommandsTreeView(QWidget* parent = nullptr);

    bool is_read_only() const { return is_read_only_; }
    void set_read_only(bool read_only);
    void set_robot_type(RobotType type); // NONE: no robot is there to run blocks
    void set_ai_prompt_enabled(bool enabled) { is_ai_prompt_enabled_ = enabled; }

    // Those that a search hides are closed, and stay so.
    bool is_open(const Block& block) const;
    void toggle(const Block& block);
    void reveal(const Block& block);   // opens what is around it and scrolls there
    void select(const Block& block);   // and reveals it
    const Block* failed_block() const; // the one to look at after the last run; null when none has failed

    // The selected loop, branch or section, while it waits for its first block.
    BlockPtr selected_empty_block() const;

    QRect visualRect(const QModelIndex& index) const override; // empty for a row that is out of sight

    // Tells where scripts find the secrets of the blocks.
    void set_vault_callback(std::function<ScriptVault()> vault) { vault_callback_ = std::move(vault); }

Q_SIGNALS:
    void action_event_signal(const ActionEvent& event);
    void exception_occurred(std::exception_ptr failure);
    void ai_prompt_triggered(const std::vector<BlockPtr>& blocks); // AI shall change these

protected:
    QRegion visualRegionForSelection(const QItemSelection&) const override;
    void dataChanged(const QModelIndex& first, const QModelIndex& last, const QList<int>& roles) override;
    void resizeEvent(QResizeEvent* event) override;
    void changeEvent(QEvent* event) override;
    void paintEvent(QPaintEvent* event) override;
    void contextMenuEvent(QContextMenuEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void startDrag(Qt::DropActions) override;
    void dragMoveEvent(QDragMoveEvent* event) override;
    void dragLeaveEvent(QDragLeaveEvent* event) override;
    void dropEvent(QDropEvent* event) override;
    void drawBranches(QPainter* painter, const QRect& place, const QModelIndex&) const override;

private:
    using Blocks = std::vector<BlockPtr>;

    CommandTreeViewModel* tree() const; // null while nothing is shown
    QModelIndex row_of(const Block& block) const;
    Blocks selected_blocks() const; // in the order in which they stand
    Blocks topmost_selected() const;
    bool refuses_imported(const Blocks& blocks); // with the reason, when one of them comes from another file
    bool has_chevron_at(const QPoint& place) const;
    bool toggle_at(const QMouseEvent& event);

    // Where blocks that are dropped land: in this one, at this row of the tree.
    struct DropPlace
    {
        QModelIndex around;
        int row;
        QRect mark; // a line between two rows or a frame around one, that shows it
    };
    std::optional<DropPlace> drop_place(const QPoint& pointer) const; // nothing where none are taken

    // commands_tree_menu.cpp
    void fill_menu(QMenu& menu, const QModelIndex& clicked);
    void add_states(QMenu& menu, bool enabled);
    void run_selected();
    void run_from_selected(bool to_end_of_scenario);
    void edit_block(const QModelIndex& target);
    void copy_selected_actions();
    void paste_actions(const QModelIndex& target);
    bool can_paste_actions() const;
    void delete_selected();
    bool can_delete_selected() const;
    void copy_as_python();

    TreeCommandStyledDelegate* const painter_;
    ActionsMenu* const actions_menu_;
    Background exporting_;
    std::function<ScriptVault()> vault_callback_ = [] { return ScriptVault(); };
    QPointer<QMenu> menu_; // while it is open
    std::optional<QPoint> dragged_to_;
    bool is_read_only_ = false;
    bool is_ai_prompt_enabled_ = false;
};

}
