#pragma once

#include <QKeyEvent>

namespace tarvik::editor {

// A field with nothing to undo leaves the keys for it to the window, which undoes a step of the scenario. For
// whoever sees the field's events before it: true when the field shall not have this one.
inline bool leaves_undo_to_window(QEvent& event, bool can_undo, bool can_redo)
{
    if (event.type() != QEvent::ShortcutOverride)
        return false;
    const auto& key = static_cast<const QKeyEvent&>(event);
    if ((can_undo || !key.matches(QKeySequence::Undo)) && (can_redo || !key.matches(QKeySequence::Redo)))
        return false;
    event.ignore();
    return true;
}

}
