/*
 * Shows the variables and lets the user copy, inspect and paste them from a context menu or the
 * keyboard. Names and values are taken from the rows first and then handed to a background job,
 * whose result goes to the clipboard, a dialog or take(), so no job touches an index of the model.
 * Deleting, looping and pasting leave as signals for others to carry out.
 */
#include "editor/ui/variables/variable_tree_view.h"

#include "editor/core/python/evaluator.h"
#include "editor/core/resources/resource_paths.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/expression/preview_dialog.h"
#include "editor/ui/look/styles.h"
#include "editor/ui/look/tinted_icons.h"
#include "editor/ui/support/questions.h"
#include "editor/ui/support/row_order.h"
#include "editor/ui/variables/variable_delegate.h"
#include "editor/ui/variables/variable_model.h"

#include <QClipboard>
#include <QContextMenuEvent>
#include <QGuiApplication>
#include <QHeaderView>
#include <QMenu>
#include <QScrollBar>

namespace tarvik::editor {

namespace {

// Every run has them.
bool is_persistent(const QString& name)
{
    return QStringList{"CONSTANTS", "TARVIK_NOTIFICATIONS", "TARVIK_REPORT_START_TIME", "TARVIK_DEBUG"}
        .contains(name);
}

void put_on_clipboard(const std::string& text)
{
    QGuiApplication::clipboard()->setText(QString::fromStdString(text));
}

PyRef value_of(const QModelIndex& row)
{
    return row.data(VALUE).value<PyRef>();
}

}

VariableTreeView::VariableTreeView(QWidget* parent) : QTreeView(parent)
{
    setItemDelegate(new VariableDelegate(this));
    setHeaderHidden(true);
    // Holds because the delegate's height depends on the font alone; the view can measure one row
    // for all.
    setUniformRowHeights(true);
    setSelectionMode(ExtendedSelection);
    for (QScrollBar* bar : {horizontalScrollBar(), verticalScrollBar()})
        bar->setStyleSheet(STYLE_SCROLLBAR);
    // Though hidden, the header still sets the width of the one column. Sized to the contents, it
    // lets long rows be scrolled instead of cut.
    header()->setStretchLastSection(false);
    header()->setSectionResizeMode(QHeaderView::ResizeToContents);
    header()->setResizeContentsPrecision(0); // only to what can be seen
}

void VariableTreeView::contextMenuEvent(QContextMenuEvent* event)
{
    guarded([&] {
        // popup() returns at once, so the menu must outlive this method; it deletes itself when
        // closed.
        auto* menu = new QMenu(this);
        menu->setAttribute(Qt::WA_DeleteOnClose);
        fill_menu(*menu, indexAt(event->pos()));
        menu->popup(event->globalPos());
    });
}

// Hides entries that don't fit the selection and grays out those that the read-only state, the
// clipboard or the kind of row rules out.
void VariableTreeView::fill_menu(QMenu& menu, const QModelIndex& clicked)
{
    const QModelIndexList selected = selectedIndexes();
    const bool is_one = selected.size() == 1;
    // The handlers run later, when a read may have moved or removed rows. A persistent index
    // follows its row or turns invalid, where a plain one could point to a deleted node.
    const QPersistentModelIndex row = is_one ? selected.front() : QModelIndex();
    const bool is_clicked = is_one && row == clicked;
    // Stays empty unless the one selected row is also the one clicked, which hides the entries
    // that need a path.
    const QString path = is_clicked ? row.data(PATH).toString() : QString();
    const bool is_variable = is_clicked && !row.parent().isValid();
    // Only a cheap hint that there are assignments to paste; the parsing is left to
    // paste_variables.
    const bool has_pasted = QGuiApplication::clipboard()->text().contains('=');

    const auto add = [&](bool shown, bool enabled, const char* text, QLatin1StringView icon, auto handler) {
        if (!shown)
            return;
        QAction* entry = menu.addAction(get_themed_icon(icon), T("VariableTreeView", text));
        entry->setEnabled(enabled);
        on(entry, &QAction::triggered, this, handler);
    };
    using namespace Rc_IconsPaths;
    // clang-format off
    add(is_one, !is_read_only_ && is_variable && !is_persistent(path), "Delete", RUBBER,
        [this, name = row.data(KEY).toString()] { Q_EMIT clear_triggered(name); });
    add(!path.isEmpty() && row.data(IS_ITERABLE).toBool(), !is_read_only_, "Loop Over", REPEAT,
        [this, path] { Q_EMIT loop_over_requested(path); });
    add(!path.isEmpty(), true, "Copy Path", CLIPBOARD_SET, [path] { put_on_clipboard(path.toStdString()); });
    add(is_one, true, "Copy Value", COPY, [this, row] { copy_value(row); });
    add(is_one, true, "Show Value", ZOOM_IN, [this, row] { show_full_value(row); });
    add(!selected.isEmpty(), true, "Copy Variable", COPY, [this] { copy_variables(selectedIndexes()); });
    add(true, !is_read_only_ && has_pasted, "Paste Variable", PASTE, [this] { paste_variables(); });
    // clang-format on
}

void VariableTreeView::copy_all_variables()
{
    QModelIndexList rows;
    // Without a model the list stays empty, and copy_variables leaves the clipboard as it was.
    for (int row = 0; model() && row < model()->rowCount(); ++row)
        rows << model()->index(row, 0);
    copy_variables(rows);
}

void VariableTreeView::copy_variables(const QModelIndexList& rows)
{
    if (rows.isEmpty())
        return;
    NamedValues variables;
    // The order of a selection depends on how it was made, so the rows are sorted first. A nested
    // row goes in under its own key, not its path.
    for (const QModelIndex& row : from_top_to_bottom(rows))
        variables.emplace_back(row.data(KEY).toString().toStdString(), value_of(row));
    copying_.run([variables] { return variables_text(variables); }, put_on_clipboard);
}

void VariableTreeView::copy_value(const QModelIndex& row)
{
    copying_.run([value = value_of(row)] { return PyRef::imported("builtins", "repr").call({value}).text(); },
                 put_on_clipboard);
}

void VariableTreeView::show_full_value(const QModelIndex& row)
{
    // The name is taken now, because the row may be gone when the text is ready.
    showing_.run([value = value_of(row)] { return full_text(value); },
                 [this, name = row.data(KEY).toString()](const std::string& text) {
                     auto* dialog = new VariablePreviewDialog(name, QString::fromStdString(text), this);
                     dialog->setAttribute(Qt::WA_DeleteOnClose);
                     dialog->open();
                 });
}

void VariableTreeView::paste_variables()
{
    const std::string text = QGuiApplication::clipboard()->text().toStdString();
    if (!is_read_only_ && !text.empty())
        pasting_.run([text] { return read_variables_text(text); },
                     [this](const ReadVariables& pasted) { take(pasted); });
}

void VariableTreeView::take(const ReadVariables& pasted)
{
    // What could be read is requested even if other names failed; those are listed together in one
    // message.
    for (const auto& [name, value] : pasted.values)
        Q_EMIT paste_variables_requested(QString::fromStdString(name), value);
    if (pasted.failed.empty())
        return;
    QStringList names;
    for (const std::string& name : pasted.failed)
        names << "  • " + QString::fromStdString(name);
    tell(this, T("VariableTreeView", "Paste Variable"),
         fill(T("VariableTreeView", "Could not paste the following variables "
                                    "(unsupported types):\n{names}"),
              {{"names", names.join('\n')}}),
         QMessageBox::Warning);
}

// While the tree has the focus, the window's own Copy and Paste keep still.
bool VariableTreeView::event(QEvent* event)
{
    if (event->type() == QEvent::ShortcutOverride) {
        auto* key = static_cast<QKeyEvent*>(event);
        if (key->matches(QKeySequence::Copy) || key->matches(QKeySequence::Paste)) {
            // An accepted override makes Qt send the key on to keyPressEvent instead of firing the
            // shortcut.
            event->accept();
            return true;
        }
    }
    return QTreeView::event(event);
}

void VariableTreeView::keyPressEvent(QKeyEvent* event)
{
    // Caught before the base class, whose own Copy would take only the text of the current row.
    if (event->matches(QKeySequence::Copy))
        copy_variables(selectedIndexes());
    else if (event->matches(QKeySequence::Paste))
        paste_variables();
    else
        QTreeView::keyPressEvent(event);
}

}

#include "moc_variable_tree_view.cpp"
