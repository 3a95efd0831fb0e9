/*
 * Declares a tree view that displays variables, copies and shows them itself, and asks for every
 * change to them by a signal, so its owner decides what is done.
 */
#pragma once

#include "editor/core/python/variables.h"
#include "editor/ui/support/background.h"

#include <QTreeView>

class QMenu;

namespace tarvik::editor {

// The variables of a run with their values, which can be copied from here and pasted.
class VariableTreeView : public QTreeView
{
    Q_OBJECT

public:
    explicit VariableTreeView(QWidget* parent = nullptr);

    void set_read_only(bool is_read_only) { is_read_only_ = is_read_only; }
    void copy_all_variables();
    void paste_variables();

Q_SIGNALS:
    void clear_triggered(const QString& name);
    void loop_over_requested(const QString& path);
    // Emitted once for each variable that could be read from the pasted text.
    void paste_variables_requested(const QString& name, const PyRef& value);

protected:
    bool event(QEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void contextMenuEvent(QContextMenuEvent* event) override;

private:
    void fill_menu(QMenu& menu, const QModelIndex& clicked);
    void copy_variables(const QModelIndexList& rows);
    void copy_value(const QModelIndex& row);
    void show_full_value(const QModelIndex& row);
    void take(const ReadVariables& pasted);

    // Looked at when the menu is filled and again on pasting, since the keyboard gets there
    // without the menu.
    bool is_read_only_ = false;
    Background copying_{this}, pasting_{this}, showing_{this};
};

}
