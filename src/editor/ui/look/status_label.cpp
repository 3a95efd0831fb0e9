/*
 * A label whose colours follow both its state and the current theme. Setting a state picks one of
 * the ready style sheets; a palette change picks again, so the theme must be switched before that
 * event arrives. Showing a text also sets the visibility and, where needed, makes the window
 * taller.
 */
#include "editor/ui/look/status_label.h"

#include "editor/ui/look/theme.h"

#include <QEvent>
#include <QLayout>

namespace tarvik::editor {

// clang-format off
#define STATUS_LABEL(background, border, color) \
    "QLabel { font-size: 11px; padding: 2px 4px; border-radius: 3px; background: " background "; border: 1px solid " border "; color: " color "; }"
// The state is the index into the table, so the rows must keep the order of StatusLabelStyleState.
// The sheets are literals, so the pointer stays valid.
const char* style_sheet(StatusLabelStyleState state)
{
    struct Looks { const char *light, *dark; };
    static constexpr Looks looks[] = {
        {STATUS_LABEL("#f0f0f0", "#d0d0d0", "#333333"), STATUS_LABEL("#333336", "#5c5c62", "#d6d6da")},
        {STATUS_LABEL("#ffebee", "#ff5722", "#721c24"), STATUS_LABEL("#3d2523", "#a3452b", "#f2b8ae")},
        {STATUS_LABEL("#fff3cd", "#ffc107", "#856404"), STATUS_LABEL("#38311c", "#8a6d1a", "#f0d58a")},
        {STATUS_LABEL("#e8f5e8", "#4caf50", "#2e7d32"), STATUS_LABEL("#203327", "#3c7a43", "#a5d6a7")},
    };
    const Looks& found = looks[static_cast<int>(state)];
    return current_theme().name == StyleTheme::DARK ? found.dark : found.light;
}
// clang-format on

StatusLabel::StatusLabel(QWidget* parent, StatusLabelStyleState state) : QLabel(parent)
{
    // Messages may contain angle brackets, which must not be taken for markup.
    setTextFormat(Qt::PlainText);
    setWordWrap(true);
    set_state(state);
    hide();
}

void StatusLabel::set_state(StatusLabelStyleState state)
{
    // Stored before the sheet is set, since the nested palette event reads it.
    state_ = state;
    if (styleSheet() != style_sheet(state)) // which changes the palette, and so would come here again
        setStyleSheet(style_sheet(state));
}

// Leaves the state as it is: after a failure, the error colours stay until set_state is called.
void StatusLabel::show_text(const QString& text)
{
    setText(text);
    setVisible(!text.isEmpty());
    make_room();
}

// Windows don't grow by themselves for lines that break, but let others cover them.
void StatusLabel::make_room()
{
    QLayout* layout = window()->layout();
    if (!isVisible() || !layout || !layout->hasHeightForWidth())
        return;
    // Brings the layout up to date with the new text before it is measured.
    layout->activate();
    const int needed = layout->totalMinimumHeightForWidth(window()->width());
    // Only ever grows the window; a shorter text doesn't shrink it again.
    if (needed > window()->height())
        window()->resize(window()->width(), needed);
}

// The pointer must not be null. What doesn't derive from std::exception passes on to the caller.
void StatusLabel::show_failure(std::exception_ptr failure)
{
    try {
        std::rethrow_exception(failure);
    } catch (const std::exception& error) {
        set_state(StatusLabelStyleState::ERROR);
        show_text(QString::fromUtf8(error.what()));
    }
}

void StatusLabel::changeEvent(QEvent* event)
{
    if (event->type() == QEvent::PaletteChange)
        set_state(state_);
    QLabel::changeEvent(event);
}

}

#include "moc_status_label.cpp"
