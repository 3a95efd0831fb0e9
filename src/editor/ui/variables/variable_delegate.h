#pragma once

#include <QStyledItemDelegate>

namespace tarvik::editor {

// Paints a variable in one line: its icon, its name, {what it is}, and its value.
class VariableDelegate : public QStyledItemDelegate
{
public:
    using QStyledItemDelegate::QStyledItemDelegate;

    void paint(QPainter* painter, const QStyleOptionViewItem& option,
               const QModelIndex& index) const override;
    QSize sizeHint(const QStyleOptionViewItem& option, const QModelIndex& index) const override;
};

}
