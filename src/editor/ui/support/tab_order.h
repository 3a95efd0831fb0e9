#pragma once

#include <QWidget>

namespace tarvik::editor {

// The tab key leads to widgets in the order in which they were made. Those that are made later than what
// stands behind them must be put into their place.
inline void continue_tab_order(QWidget* before, const QList<QWidget*>& added)
{
    for (QWidget* one : added) {
        QList<QWidget*> all = one->findChildren<QWidget*>();
        all.prepend(one);
        for (QWidget* widget : all)
            if (widget->focusPolicy() & Qt::TabFocus && !widget->focusProxy()) {
                QWidget::setTabOrder(before, widget);
                before = widget;
            }
    }
}

}
