#include "editor/ui/widgets/multi_combo_box.h"

#include "editor/ui/support/guarded.h"

#include <QAbstractItemView>
#include <QKeyEvent>
#include <QLineEdit>
#include <QStandardItemModel>

namespace tarvik::editor {

MultiComboBox::MultiComboBox(QWidget* parent) : QComboBox(parent)
{
    setEditable(true); // for the summary, which nobody edits
    lineEdit()->setReadOnly(true);
    lineEdit()->setFocusPolicy(Qt::NoFocus);
    lineEdit()->installEventFilter(this);
    view()->viewport()->installEventFilter(this);
    view()->installEventFilter(this);
    on(model(), &QAbstractItemModel::dataChanged, this, &MultiComboBox::update_text);
}

void MultiComboBox::addItem(const QString& text)
{
    auto* item = new QStandardItem(text);
    item->setFlags(Qt::ItemIsEnabled | Qt::ItemIsUserCheckable);
    item->setData(Qt::Unchecked, Qt::CheckStateRole);
    static_cast<QStandardItemModel*>(model())->appendRow(item);
    update_text();
}

bool MultiComboBox::itemChecked(int index) const
{
    return itemData(index, Qt::CheckStateRole) == Qt::Checked;
}

void MultiComboBox::setItemChecked(int index, bool is_checked)
{
    setItemData(index, is_checked ? Qt::Checked : Qt::Unchecked, Qt::CheckStateRole);
}

void MultiComboBox::update_text()
{
    QStringList ticked;
    for (int i = 0; i < count(); ++i)
        if (itemChecked(i))
            ticked.append(itemText(i));
    const QString all = ticked.join(", ");
    lineEdit()->setText(lineEdit()->fontMetrics().elidedText(all, Qt::ElideRight, lineEdit()->width() - 8));
    setToolTip(lineEdit()->text() == all ? QString() : all);
}

void MultiComboBox::hidePopup()
{
    QComboBox::hidePopup();
    closed_.start();
    update_text();
}

void MultiComboBox::resizeEvent(QResizeEvent* event)
{
    QComboBox::resizeEvent(event);
    update_text();
}

bool MultiComboBox::eventFilter(QObject* watched, QEvent* event)
{
    if (watched == lineEdit() && event->type() == QEvent::MouseButtonRelease) {
        // The press that closed the list must not open it again.
        if (!closed_.isValid() || closed_.elapsed() > 100)
            showPopup();
        return true;
    }
    QModelIndex toggled;
    if (watched == view()->viewport() && event->type() == QEvent::MouseButtonRelease)
        toggled = view()->indexAt(static_cast<QMouseEvent*>(event)->pos());
    else if (watched == view() && event->type() == QEvent::KeyPress &&
             static_cast<QKeyEvent*>(event)->key() == Qt::Key_Space)
        toggled = view()->currentIndex();
    else
        return QComboBox::eventFilter(watched, event);
    if (toggled.isValid())
        setItemChecked(toggled.row(), !itemChecked(toggled.row()));
    return true;
}

}

#include "moc_multi_combo_box.cpp"
