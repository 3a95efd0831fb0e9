/*
 * Turns the name of a theme into a palette for the whole application, and tells code that paints
 * by itself which colours go with it. Nothing here remembers the chosen theme: apply_color_scheme
 * sets the application's palette, and current_theme reads that palette back and judges by its
 * brightness. The palette is thus the only state the two share, and a desktop that turns dark is
 * noticed without further calls. An event filter on the application watches for such changes and
 * has the widgets polished again. Both functions need a QApplication.
 */
#include "editor/ui/look/theme.h"

#include <QApplication>
#include <QEvent>
#include <QPalette>
#include <QPointer>
#include <QStyle>
#include <QWidget>

#include <utility>
#include <vector>

namespace tarvik::editor {

namespace {

// Whatever is not DARK gets the light colours, SYSTEM included. Callers may keep the reference, as
// both themes are static and never change.
const Theme& theme(StyleTheme name)
{
    // Eight digits are read by Qt as #AARRGGBB, with the opacity first: #77ac94ea has an opacity
    // of 0x77, which is 119 of 255 or about 47%.
    static const Theme LIGHT{
        .name = StyleTheme::LIGHT,
        .bg = "#FFFFFF",
        .border = "#000000",
        .text_primary = "#000000",
        .text_secondary = "#000000",
        .text_tertiary = "#000000",
        .selected_bg = "#7274B5",
        .selected_text = "#FFFFFF",
        .selected_text_secondary = "#FFFFFF",
        .selected_text_tertiary = "#FFFFFF",
        .icon_default = "#000000",
        .icon_selected = "#FFFFFF",
        .disabled_text = "#888888",
        .disabled_border = "#888888",
        .link = "#3F51B5",
        .progress = "blue",
        .success = "green",
        .failure = "red",
        .flow_blocks = "#77ac94ea",
        .tool_blocks = "#77a2d36e",
        .robot_blocks = "#776eb5f9",
        .other_blocks = "#7790a4ae",
        .code_style_name = "default",
    };
    static const Theme DARK{
        .name = StyleTheme::DARK,
        .bg = "#333333",
        .border = "#A0A0A0",
        .text_primary = "#F0F0F0",
        .text_secondary = "#E0E0E0",
        .text_tertiary = "#C0C0C0",
        .selected_bg = "#332383",
        .selected_text = "#F0F0F0",
        .selected_text_secondary = "#E0E0E0",
        .selected_text_tertiary = "#C0C0C0",
        .icon_default = "#F0F0F0",
        .icon_selected = "#F0F0F0",
        .disabled_text = "#777777",
        .disabled_border = "#888888",
        .link = "#9FA8FF",
        .progress = "#8ab4f8",
        .success = "#81c995",
        .failure = "#f28b82",
        .flow_blocks = "#77472699",
        .tool_blocks = "#77629926",
        .robot_blocks = "#77266299",
        .other_blocks = "#7790a4ae",
        .code_style_name = "pycharm-dark",
    };
    return name == StyleTheme::DARK ? DARK : LIGHT;
}

QPalette palette_of(const Theme& theme, const QColor& window, const QColor& button, const QColor& lines)
{
    // This constructor works out all roles from the two colours. The lines below replace those
    // that the theme sets itself, so they have to come after it.
    QPalette palette(button, window);
    // Setting a role without a group sets it for all groups, so the disabled colour must come
    // second or it would be overwritten.
    for (auto role : {QPalette::WindowText, QPalette::Text, QPalette::ButtonText, QPalette::ToolTipText}) {
        palette.setColor(role, theme.text_primary);
        palette.setColor(QPalette::Disabled, role, theme.disabled_text);
    }
    palette.setColor(QPalette::PlaceholderText, theme.disabled_text);
    palette.setColor(QPalette::Base, theme.bg);
    palette.setColor(QPalette::AlternateBase, button);
    palette.setColor(QPalette::ToolTipBase, theme.bg);
    palette.setColor(QPalette::Highlight, theme.selected_bg);
    palette.setColor(QPalette::HighlightedText, theme.selected_text);
    palette.setColor(QPalette::Disabled, QPalette::Highlight, theme.disabled_border);
    // The shared style sheets take their frames and scroll bar handles from palette(mid), so this
    // colour decides how those look.
    palette.setColor(QPalette::Mid, lines);
    palette.setColor(QPalette::Link, theme.link);
    palette.setColor(QPalette::LinkVisited, theme.link);
    return palette;
}

// Style sheets read the palette when a widget is polished, and not again.
class PolishesAnew final : public QObject
{
public:
    using QObject::QObject;

private:
    // Each window tells of the change. Once all of them have the new palette, one round is enough.
    bool eventFilter(QObject*, QEvent* event) override
    {
        // The flag is touched only for a palette change, as && stops before it otherwise. With
        // three windows the first event queues polish(), and the other two find the flag set and
        // queue nothing.
        if (event->type() == QEvent::ApplicationPaletteChange && !std::exchange(is_due_, true))
            QMetaObject::invokeMethod(this, &PolishesAnew::polish, Qt::QueuedConnection);
        // The event goes on to its receiver; this filter only listens.
        return false;
    }

    void polish()
    {
        // Cleared before the work, so a palette change that arrives during the loop queues another
        // round.
        is_due_ = false;
        const QWidgetList all = QApplication::allWidgets();
        // The list holds plain pointers. Copied into QPointers, they turn null when their widget
        // is destroyed, and the test below skips them.
        for (const QPointer<QWidget>& widget : std::vector<QPointer<QWidget>>(all.begin(), all.end()))
            if (widget) { // polishing may end others
                widget->style()->unpolish(widget);
                widget->style()->polish(widget);
                widget->update();
            }
    }

    bool is_due_ = false;
};

}

// Several menus share one colour, and a name without a case of its own gets that of the other
// blocks. The reference points into this theme.
const QColor& Theme::action_menu_color(ActionMenuName top_menu) const
{
    switch (top_menu) {
    case ActionMenuName::FLOW_CONTROL:
        return flow_blocks;
    case ActionMenuName::TOOLS:
    case ActionMenuName::AI:
        return tool_blocks;
    case ActionMenuName::KEYBOARD:
    case ActionMenuName::MOUSE:
    case ActionMenuName::WAIT:
    case ActionMenuName::SCREEN:
    case ActionMenuName::START_PROCESS:
    case ActionMenuName::EMAIL:
    case ActionMenuName::FILES:
        return robot_blocks;
    default:
        return other_blocks;
    }
}

namespace {

// The rest follows the desktop.
QPalette accents_on_desktop()
{
    // Takes back the palette set earlier, so that current_theme() below measures the desktop.
    // Without it, going from DARK to SYSTEM on a light desktop would still give the dark accents.
    QApplication::setPalette(QPalette());
    const Theme& theme = current_theme();
    // Starts with no role set. Only the four set below are fixed; the others are filled in from
    // the desktop and change with it.
    QPalette palette;
    palette.setColor(QPalette::Highlight, theme.selected_bg);
    palette.setColor(QPalette::HighlightedText, theme.selected_text);
    for (auto role : {QPalette::Link, QPalette::LinkVisited})
        palette.setColor(role, theme.link);
    return palette;
}

}

void apply_color_scheme(StyleTheme name)
{
    // The filter belongs to the application and is installed once, before the first palette is
    // set, so that it hears of that one too. When the application goes, the QPointer turns null.
    static QPointer<PolishesAnew> polisher;
    if (!polisher)
        qApp->installEventFilter(polisher = new PolishesAnew(qApp));
    switch (name) {
    case StyleTheme::SYSTEM:
        return QApplication::setPalette(accents_on_desktop());
    case StyleTheme::LIGHT:
        return QApplication::setPalette(palette_of(theme(name), "#F3F3F4", "#EAEAEC", "#B4B4B8"));
    case StyleTheme::DARK:
        return QApplication::setPalette(palette_of(theme(name), "#212123", "#3A3A3E", "#5C5C62"));
    }
}

const Theme& current_theme()
{
    // The value is the largest of red, green and blue. The dark theme has text of 240 (#F0F0F0) on
    // a window of 35 (#212123), so it counts as dark; the light one has 0 on 244. Equal values
    // count as light.
    const QPalette palette = QApplication::palette();
    const bool is_dark =
        palette.color(QPalette::WindowText).value() > palette.color(QPalette::Window).value();
    return theme(is_dark ? StyleTheme::DARK : StyleTheme::LIGHT);
}

}
