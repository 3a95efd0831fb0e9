#pragma once

#include <QScreen>
#include <QScrollArea>
#include <QScrollBar>

namespace tarvik::editor {

// What a new window may take of its screen, so that its frame has room too.
inline QSize room_on_screen(const QWidget& window)
{
    return window.screen()->availableSize() * 0.9;
}

// Makes a window large enough for all that stands in its scroll area, as far as the screen has room for it.
inline void fit_content(QWidget& window, QScrollArea& area)
{
    area.setMinimumWidth(area.widget()->minimumSizeHint().width() +
                         area.verticalScrollBar()->sizeHint().width());
    const QSize hidden = (area.widget()->sizeHint() - area.sizeHint()).expandedTo({0, 0});
    window.resize((window.sizeHint() + hidden).boundedTo(room_on_screen(window)));
}

}
