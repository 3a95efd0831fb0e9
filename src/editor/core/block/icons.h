/*
 * Pairs each icon that a block type can carry with its Qt resource path, in one list that
 * TARVIK_TEXT_ENUMERATION turns into ActionIcons. Block types name a member, as the placeholder
 * for lost blocks does with WARNING, and BlockTypeBuilder::icon stores it in the type's
 * decoration, so no path is repeated where a block is defined. The menus do not go through this
 * list: menu_place writes its paths out again. Some pictures are therefore named in both places,
 * such as key-cap.svg and branch.svg, and replacing one here leaves the menu's picture as it was.
 */
#pragma once

#include "tarvik/record/enumeration.h"

namespace tarvik::editor {

// The icons of blocks; the values are resources.
#define EDITOR_BLOCK_ICONS(X)                                                                                \
    X(NONE, "")                                                                                              \
    X(TYPE_TEXT, ":/icons/type.svg")                                                                         \
    X(CLEAR, ":/icons/rubber.svg")                                                                           \
    X(BRANCH, ":/icons/branch.svg")                                                                          \
    X(KEY, ":/icons/key-cap.svg")                                                                            \
    X(SCAN, ":/icons/scan.svg")                                                                              \
    X(FORMULA, ":/icons/math-formula.svg")                                                                   \
    X(SLEEP, ":/icons/sleep.svg")                                                                            \
    X(INFO_CIRCLE, ":/icons/info-circle.svg")                                                                \
    X(TEXT_NUMBER, ":/icons/text-number-format.svg")                                                         \
    X(CURLY_BRACES, ":/icons/brackets-curly.svg")                                                            \
    X(MOUSE, ":/icons/mouse-no-button.svg")                                                                  \
    X(LEFT_MOUSE, ":/icons/mouse-left-button.svg")                                                           \
    X(RIGHT_MOUSE, ":/icons/mouse-right-button.svg")                                                         \
    X(BROWSER, ":/icons/chrome.svg")                                                                         \
    X(SCROLL, ":/icons/mouse-scroll.svg")                                                                    \
    X(PYTHON, ":/icons/python.svg")                                                                          \
    X(LOOP, ":/icons/repeat-alt.svg")                                                                        \
    X(START_PROCESS, ":/icons/cmd-interface.svg")                                                            \
    X(CLIPBOARD_GET, ":/icons/clipboard-get.svg")                                                            \
    X(CLIPBOARD_SET, ":/icons/clipboard-set.svg")                                                            \
    X(MESSAGE_ADD, ":/icons/message-square-plus.svg")                                                        \
    X(MESSAGE_SEND, ":/icons/message-square-arrow-up.svg")                                                   \
    X(FILE, ":/icons/file-zipper.svg")                                                                       \
    X(SQL, ":/icons/sql.svg")                                                                                \
    X(SLACK_ICON, ":/icons/slack.svg")                                                                       \
    X(TEAMS_ICON, ":/icons/teams.svg")                                                                       \
    X(EMAIL_READ, ":/icons/email_read.svg")                                                                  \
    X(EMAIL_SEND, ":/icons/email_send.svg")                                                                  \
    X(EMAIL, ":/icons/email.svg")                                                                            \
    X(EMAIL_DELETE, ":/icons/email_delete.svg")                                                              \
    X(EMAIL_MOVE, ":/icons/email_move.svg")                                                                  \
    X(MERGE, ":/icons/merge.svg")                                                                            \
    X(IMAGE, ":/icons/image-square.svg")                                                                     \
    X(PDF, ":/icons/pdf-file.svg")                                                                           \
    X(INPUT, ":/icons/input.svg")                                                                            \
    X(WARNING, ":/icons/warning.svg")                                                                        \
    X(IMPORT, ":/icons/import-1.svg")                                                                        \
    X(AI_PROMPT, ":/icons/ai.svg")                                                                           \
    X(DRAG, ":/icons/cursor-drag-drop.svg")
// The list is handed over by its name, and the macro applies an X of its own to each row, so the
// rows work only while each has exactly a name and a text. A new row needs the backslash at its
// end, except for the last one, or the list ends early. The member name is what C++ code uses:
// after renaming FILE, for instance, the type of "Load CSV File" no longer compiles. The path is
// only text to the compiler, so a misspelt one still builds. Copy file names exactly, since some
// use hyphens, as message-square-plus.svg does, and others underscores, as email_read.svg does.
TARVIK_TEXT_ENUMERATION(ActionIcons, EDITOR_BLOCK_ICONS)

}
