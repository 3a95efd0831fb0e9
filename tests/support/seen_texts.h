/*
 * Compares the visible labels, buttons and tab bars inside a window with the size that their text
 * needs. The sizes must be settled by the layout before the check.
 */
#pragma once

#include <QAbstractButton>
#include <QLabel>
#include <QTabBar>

#include <gmock/gmock.h>

// What a widget needs so that all of its text is seen.
inline QSize wanted_size(const QWidget& widget)
{
    // An empty QSize() is -1 by -1, which every widget exceeds, so labels with scaled contents
    // pass. A wrapping label may have any width, but needs the height that its text takes at that
    // width.
    if (const auto* label = qobject_cast<const QLabel*>(&widget))
        return label->hasScaledContents() ? QSize()
               : label->wordWrap()        ? QSize(0, label->heightForWidth(label->width()))
                                          : label->sizeHint();
    if (qobject_cast<const QAbstractButton*>(&widget) || qobject_cast<const QTabBar*>(&widget))
        return widget.sizeHint();
    return {};
}

inline void expect_all_texts_seen(const QWidget& window)
{
    for (const QWidget* widget : window.findChildren<QWidget*>()) {
        // Hidden pages and their children are left out; the window itself needn't be on the
        // screen.
        if (!widget->isVisibleTo(&window))
            continue;
        const QSize size = wanted_size(*widget);
        EXPECT_GE(widget->width(), size.width()) << widget->objectName().toStdString() << " is cut off";
        EXPECT_GE(widget->height(), size.height()) << widget->objectName().toStdString() << " is cut off";
    }
}
