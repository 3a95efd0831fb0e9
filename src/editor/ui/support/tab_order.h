#pragma once

#include <QWidget>

// The tab key leads to widgets in the order in which they were made. Those that are made later than what
// stands behind them must be put into their place.
namespace tarvik::editor {

// With all inside of them. Returns the last one that the tab key stops at.
inline QWidget* continue_tab_order(QWidget* before, const QList<QWidget*>& added)
{
    for (QWidget* one : added) {
        QList<QWidget*> all = one->findChildren<QWidget*>();
        all.prepend(one);
        for (QWidget* widget : all)
            if (widget->focusPolicy() & Qt::TabFocus && !widget->focusProxy() &&
                widget->window() == before->window()) { // not what a choice opens
                QWidget::setTabOrder(before, widget);
                before = widget;
            }
    }
    return before;
}

inline void insert_into_tab_order(const QList<QWidget*>& added, QWidget* behind)
{
    QWidget::setTabOrder(continue_tab_order(behind, added), behind);
}

}
