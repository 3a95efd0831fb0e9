/*
 * Qt style sheets as compile-time string constants, ready to be handed to a widget as they are.
 * Neighbouring literals are joined by the compiler into one string, and the two helper macros live
 * only as long as the constants built with them. Some sheets are whole rules with a selector, such
 * as QLabel, and reach only widgets of that class; others are bare declarations, which hold for
 * the widget that gets them and pass on to its children. Colours written as palette(...) follow
 * the application's palette, while hex and rgba colours are the same in a light and a dark theme.
 */
#pragma once

// Style sheets that several views share. They name roles of the palette for what follows the theme; where
// they give a background of their own, they give the colour of its text too.
namespace tarvik::editor {

// clang-format off
// Thin scroll bars without buttons, to be put behind a widget's own style.
inline constexpr const char* STYLE_SCROLLBAR =
    "QScrollBar { background: transparent; }"
    "QScrollBar:vertical { width: 8px; margin: 2px 0; }"
    "QScrollBar:horizontal { height: 8px; margin: 0 2px; }"
    "QScrollBar::handle { background: palette(mid); border-radius: 4px; }"
    "QScrollBar::handle:vertical { min-height: 24px; }"
    "QScrollBar::handle:horizontal { min-width: 24px; }"
    "QScrollBar::handle:hover { background: palette(placeholder-text); }"
    "QScrollBar::add-line, QScrollBar::sub-line { width: 0; height: 0; }"
    "QScrollBar::add-page, QScrollBar::sub-page { background: transparent; }";

// A button that looks like a link.
inline constexpr const char* STYLE_PREVIEW_LINK =
    "color: #5a9fd4; font-size: 11px; text-align: left; padding: 0; margin: 0; border: none;";

// The suggestions below an expression, and what explains a function above it.
inline constexpr const char
    *STYLE_POPUP_TABS =
        "QTabWidget::pane { border: 1px solid palette(mid); background: palette(base); }"
        "QTabBar::tab { background: palette(window); border: 1px solid palette(mid); padding: 6px 12px; margin-right: 2px;"
        " border-top-left-radius: 4px; border-top-right-radius: 4px; color: palette(text); }"
        "QTabBar::tab:selected { background: palette(base); border-bottom-color: palette(base); color: palette(text); font-weight: bold; }"
        "QListView { border: none; background: palette(base); color: palette(text); font-size: 12px; }"
        "QListView::item { padding: 4px; border-bottom: 1px solid palette(mid); }",
    *STYLE_VARIABLE_HINT =
        "QLabel { background: palette(base); color: palette(text); border: 1px solid palette(mid); border-radius: 4px; padding: 6px;"
        " font-family: 'Segoe UI', Roboto, sans-serif; font-size: 12px; }";

// What follows belongs to the views of the AI service.
#define BANNER(tint) "background: rgba(" tint "); color: palette(text); font-size: 11px; border-radius: 4px; padding: 3px 8px;"
// The tint has to be a string literal, as it is joined to its neighbours: "239, 68, 68, 16%"
// becomes "background: rgba(239, 68, 68, 16%);". The low opacity lets the background behind show
// through, so the palette's text colour still stands out in both themes.
inline constexpr const char
    *STYLE_BANNER_ERROR = BANNER("239, 68, 68, 16%"),
    *STYLE_BANNER_TREE_DIRTY = BANNER("234, 179, 8, 20%"),
    *STYLE_BANNER_TEXT_DIRTY = BANNER("59, 130, 246, 16%"),
    *STYLE_BANNER_LOADING = BANNER("128, 128, 128, 14%"),
    *STYLE_BANNER_PREVIEW = BANNER("34, 197, 94, 16%");
#undef BANNER

// The first of these sets a size alone and leaves the colour to the palette. The debug panel has a
// fixed dark background, so its text colour is fixed as well: one from the palette would be dark
// on dark in a light theme.
inline constexpr const char
    *STYLE_TOOLBAR_SMALL = "font-size: 11px;",
    *STYLE_TOOLBAR_LABEL = "color: palette(text); font-size: 11px;",
    *STYLE_DEBUG_PANEL = "QPlainTextEdit { background: #0f172a; color: #94a3b8; font-family: monospace; font-size: 10px; border: none; }";

// Dark in both themes, hence the fixed text colour. The margin runs top, right, bottom, left: 2,
// 8, 4 and 8 pixels.
inline constexpr const char
    *STYLE_CODE_BLOCK =
        "QPlainTextEdit { background: #1e293b; color: #e2e8f0; font-family: 'Consolas', 'Courier New', monospace; font-size: 11px;"
        " border: 1px solid #334155; border-radius: 4px; padding: 6px; margin: 2px 8px 4px 8px; }";

// ACCENT is a bare colour, not a sheet. The same blue is spelt out again in the literals around
// it, since they cannot refer to it: #3b82f6 is rgba(59, 130, 246), as 0x3b is 59, 0x82 is 130 and
// 0xf6 is 246. Whoever changes it has to change those and the focus borders too.
inline constexpr const char
    *ACCENT = "#3b82f6",
    *STYLE_ADD_BUTTON =
        "QToolButton { background: rgba(59, 130, 246, 12%); border: 1px solid rgba(59, 130, 246, 45%); border-radius: 8px;"
        " color: #3b82f6; font-size: 18px; font-weight: bold; }"
        "QToolButton:hover { background: rgba(59, 130, 246, 24%); }",
    *STYLE_GENERATING =
        "QLabel { background: rgba(251, 191, 36, 14%); color: palette(text); border: 1px solid rgba(251, 191, 36, 60%);"
        " border-radius: 6px; padding: 3px 10px;"
        " font-size: 11px; font-weight: 600; }";

// The invalid sheet is complete in itself, as setting a style sheet replaces the one before.
// Border width, radius and padding are the same in both, so the text does not move when one takes
// the place of the other. It has no rule for the focus, so the border stays red while the user
// types.
inline constexpr const char
    *STYLE_EMPTY_STATE_MSG = "color: palette(text); font-size: 14px; font-weight: 600; padding: 28px 16px 12px 16px;",
    *STYLE_SLOT_INPUT_MULTILINE =
        "QPlainTextEdit { background: palette(base); color: palette(text); border: 1px solid palette(mid); border-radius: 8px;"
        " padding: 0 8px; font-size: 13px; }"
        "QPlainTextEdit:focus { border-color: #3b82f6; }",
    *STYLE_SLOT_INPUT_MULTILINE_INVALID =
        "QPlainTextEdit { background: rgba(239, 68, 68, 8%); color: palette(text); border: 1px solid #ef4444; border-radius: 8px;"
        " padding: 0 8px; font-size: 13px; }";

// The size is a string literal again. Border and background are reset because bare declarations
// are inherited: a title inside a widget with STYLE_INSPECTOR_HEADER_BORDER would otherwise draw
// that line under itself too.
#define INSPECTOR_TITLE(size) "color: palette(text); font-weight: 600; font-size: " size "; border: none; background: transparent;"
// Where two rules fit equally well the later one wins, so :disabled has to stay behind :hover.
inline constexpr const char
    *STYLE_INSPECTOR_PANEL = "ActionDescriptionsPanel { background: palette(base); border-left: 1px solid palette(mid); }",
    *STYLE_INSPECTOR_HEADER_BORDER = "border-bottom: 1px solid palette(mid);",
    *STYLE_INSPECTOR_HEADER_TITLE = INSPECTOR_TITLE("11px"),
    *STYLE_INSPECTOR_SECTION_TITLE = INSPECTOR_TITLE("12px"),
    *STYLE_INSPECTOR_SECTION_LABEL = INSPECTOR_TITLE("10px"),
    *STYLE_INSPECTOR_SYNC_BTN =
        "QPushButton { font-size: 9px; color: palette(text); background: rgba(128, 128, 128, 12%);"
        " border: 1px solid palette(mid); border-radius: 3px; padding: 0 6px; }"
        "QPushButton:hover { background: rgba(128, 128, 128, 22%); }"
        "QPushButton:disabled { color: palette(mid); background: transparent; }",
    *STYLE_INSPECTOR_HIGH_EDIT =
        "QPlainTextEdit { background: palette(base); color: palette(text); border: 1px solid palette(mid); border-radius: 4px;"
        " font-size: 12px; padding: 6px 8px; selection-background-color: palette(highlight); }"
        "QPlainTextEdit:focus { border-color: #3b82f6; }",
    *STYLE_INSPECTOR_LOW_EDIT =
        "QPlainTextEdit { background: rgba(128, 128, 128, 8%); color: palette(text); border: 1px solid palette(mid); border-radius: 4px;"
        " font-size: 11px; font-family: 'Consolas', 'Courier New', monospace; padding: 6px 8px; }";
#undef INSPECTOR_TITLE
// clang-format on

}
