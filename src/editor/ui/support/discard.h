#pragma once

#include <QWidget>

namespace tarvik::editor {

// Takes a widget out of its window at once, and ends it when none of its handlers can be at work any more.
inline void discard(QWidget* widget)
{
    if (!widget)
        return;
    if (QWidget* focused = widget->focusWidget())
        focused->clearFocus(); // else hiding it would give the focus to a neighbour, and scroll there
    widget->hide();
    widget->setParent(nullptr);
    widget->deleteLater();
}

}
