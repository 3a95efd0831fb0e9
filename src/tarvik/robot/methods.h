/*
 * Holds the lists from which the methods of the robot classes and their tables are expanded, so
 * that a name, its action and its help text are written once. A list takes the name of a macro and
 * applies it to each entry. TARVIK_DEFINE_METHOD uses the name and the action,
 * TARVIK_DESCRIBE_METHOD the name and all that follows the action. The streaming_url entry has a
 * further argument after its help text, so a macro that is passed in must end in "..." to accept
 * every entry. The order of a list is also the order of its table.
 */
#pragma once

#include "tarvik/robot/actions/areas_and_masks.h"
#include "tarvik/robot/actions/checks.h"
#include "tarvik/robot/actions/clipboard.h"
#include "tarvik/robot/actions/clipboard_files.h"
#include "tarvik/robot/actions/desktop.h"
#include "tarvik/robot/actions/find.h"
#include "tarvik/robot/actions/keyboard.h"
#include "tarvik/robot/actions/log_buffer.h"
#include "tarvik/robot/actions/masks.h"
#include "tarvik/robot/actions/mouse.h"
#include "tarvik/robot/actions/remote_session.h"
#include "tarvik/robot/actions/run_dialog.h"
#include "tarvik/robot/actions/screens.h"
#include "tarvik/robot/actions/scroll_search.h"
#include "tarvik/robot/actions/stream.h"
#include "tarvik/robot/actions/typing.h"
#include "tarvik/robot/actions/waits.h"
#include "tarvik/robot/actions/web.h"
#include "tarvik/robot/actions/working_area.h"

// What each kind of robot can do. The methods of the C++ classes, the Python classes with their help texts
// and the editor's calls follow from these lists: METHOD(name, action, "what it does"). The arguments and
// their defaults are the members of the action, what each argument means stands in argument_docs.cpp.
// clang-format off

// Every robot.
#define TARVIK_BASE_ROBOT_METHODS(METHOD)                                                                    \
    METHOD(get, GetElements,                                                                                 \
           "Finds elements: one box, a list of boxes, or None when there is none; for several elements a "   \
           "list for each.")                                                                                 \
    METHOD(get_by_scroll, GetElementsByScroll, "Scrolls until all elements are on the screen.")              \
    METHOD(disable_cross_validation, DisableCrossValidation,                                                 \
           "Accepts what is found at once, even while the screen moves. Use it in a with block.")            \
    METHOD(get_raw_elements, GetRawElements, "All texts and all elements of the screen, as two lists.")      \
    METHOD(see, SeeElements, "Finds elements and raises an error when one is missing.")                      \
    METHOD(see_any_element, SeeAnyElement, "Whether there is anything on the screen.")                       \
                                                                                                             \
    METHOD(get_display_info, GetDisplayInfo, "The screen as an area, from (0, 0) to its size.")              \
    METHOD(get_stable_screen, GetStableScreen, "The screen, as soon as it has settled.")                     \
    METHOD(get_current_screen, GetCurrentScreen, "The screen as it is at this moment.")                      \
    METHOD(set_animation_timeout, SetAnimationTimeout,                                                       \
           "How long to wait for a screen to change and settle before going on with it as it is; None = "    \
           "without limit. Until this is called, a wait fails after 300 seconds.")                           \
    METHOD(get_animation_timeout, GetAnimationTimeout, "Seconds to wait for a screen to settle; None = no limit.") \
    METHOD(set_screen_stability_time, SetScreenStabilityTime,                                                \
           "How long nothing may change until a screen counts as settled.")                                  \
    METHOD(get_screen_stability_time, GetScreenStabilityTime,                                                \
           "Seconds without a change after which a screen counts as settled.")                               \
    METHOD(set_target_fps, SetTargetFPS, "How many pictures of the screen to take in a second.")             \
    METHOD(get_target_fps, GetTargetFPS, "How many pictures of the screen are taken in a second.")           \
    METHOD(get_video_stream_connector, GetVideoStreamConnector, "A receiver of the live stream, not yet started.") \
    METHOD(set_as_stream_source, SetAsStreamSource, "Shows this robot's screen to the viewers of the live stream.") \
    METHOD(streaming_url, GetStreamingUrl, "The address of the live stream; None while streaming is off.", true) \
                                                                                                             \
    METHOD(emit_image_logger_buffer, EmitImageLoggerBuffer,                                                  \
           "Takes the newest pictures out of the log's memory into a ZIP file; None when there are none.")   \
    METHOD(create_gif_from_buffer, CreateGif,                                                                \
           "Takes the newest pictures out of the log's memory into an animated GIF; None when there are none.") \
                                                                                                             \
    METHOD(check_are_inside, CheckAreInside, "Checks that elements lie inside another one.")                 \
    METHOD(check_are_similar_size, CheckAreSimilarSize, "Checks that elements are about as large as each other.") \
    METHOD(check_have_size, CheckHaveSize, "Checks how large each element is.")                              \
    METHOD(check_have_aspect_ratio, CheckHaveAspectRatio, "Checks the shape of each element.")               \
    METHOD(check_are_in_column, CheckAreInColumn, "Checks that elements line up one below the other.")       \
    METHOD(check_are_in_row, CheckAreInRow, "Checks that elements line up side by side.")                    \
    METHOD(check_are_in_columns, CheckAreInColumns, "Checks that elements stand in so many columns.")        \
    METHOD(check_are_in_rows, CheckAreInRows, "Checks that elements stand in so many rows.")                 \
    METHOD(check_are_in_grid, CheckAreInGrid, "Checks that elements stand in rows and columns.")             \
    METHOD(check_is_positioned, CheckIsPositioned, "Checks on which side of another element one lies.")      \
    METHOD(check_are_within_distance, CheckAreWithinDistance, "Checks that two elements are near each other.") \
    METHOD(check_are_intersecting, CheckAreIntersecting, "Checks that some of the elements overlap.")        \
    METHOD(check_elements_color, CheckElementsColor, "Checks the main colour of each element.")              \
    METHOD(see_color, CheckColor, "Checks that a colour is somewhere in the working area.")                  \
                                                                                                             \
    METHOD(set, SetWorkingAreaAndMask,                                                                       \
           "Covers elements and limits where searches look. Use it in a with block, or undo it with clean().") \
    METHOD(get_working_area, GetWorkingArea, "Where searches look; None = the whole screen.")                \
    METHOD(set_working_area, SetWorkingArea, "Deprecated: use set() with a WorkingArea.")                    \
    METHOD(set_working_area_by_grid, SetWorkingAreaByGrid, "Deprecated: use set() with a WorkingAreaByGrid.") \
    METHOD(set_working_area_as_intersection, SetWorkingAreaAsIntersection,                                   \
           "Deprecated: use set() with a WorkingAreaAsIntersection.")                                        \
    METHOD(add_working_area_checkpoint, AddWorkingAreaCheckpoint,                                            \
           "Keeps the screen, to find out later where something new has appeared.")                          \
    METHOD(set_working_area_by_checkpoint, SetWorkingAreaByCheckpoint,                                       \
           "Searches only where the screen has changed since the checkpoint.")                               \
    METHOD(limit_working_area, LimitWorkingArea, "Moves borders of the working area to edges of an element.") \
    METHOD(add_mask, AddMask, "Deprecated: use set() with a Mask.")                                          \
    METHOD(add_mask_by_display, AddMaskByDisplay, "Deprecated: use set() with a MaskByDisplay.")             \
    METHOD(add_mask_windows_taskbar, AddMaskWindowsTaskbar, "Deprecated: use set() with a MaskWindowsTaskbar.") \
    METHOD(clear_screen_masks, ClearScreenMasks, "Uncovers what was masked. In a with block only for that long.") \
    METHOD(clear_working_area_and_screen_masks, ClearWorkingAreaAndMasks,                                    \
           "Searches the whole screen without any mask. In a with block only for that long.")

// A list of its own although it has one entry, so that it can be passed to the same macros as the
// others. To add an entry, end the line before it with a backslash; the last line has none, or the
// line after it would become part of the macro. Don't put a // comment between entries: lines are
// joined before comments are removed, so it would swallow the rest of the list.
#define TARVIK_STATIC_ROBOT_METHODS(METHOD)                                                                  \
    METHOD(set_image, SetImage, "Makes a picture the robot's screen, until the next one.")

// Every robot on a live target.
#define TARVIK_DYNAMIC_ROBOT_METHODS(METHOD)                                                                 \
    METHOD(click, MouseClick, "Clicks one element after the other.")                                         \
    METHOD(release, MouseRelease, "Releases the left mouse button.")                                         \
    METHOD(double_click, MouseDoubleClick, "Double-clicks one element after the other.")                     \
    METHOD(right_click, MouseRightClick, "Clicks one element after the other with the right button.")        \
    METHOD(move, MouseMove, "Moves the pointer over one element after the other.")                           \
    METHOD(move_away, MouseMoveAway, "Moves the pointer to a place where nothing is.")                       \
    METHOD(drag, MouseDrag, "Drags one element onto another.")                                               \
    METHOD(clear_and_type, ClearAndType, "Replaces the text of an element, or with None of what has the focus.") \
    METHOD(clear_text, ClearText, "Deletes the text of an element, or with None of what has the focus.")     \
    METHOD(type_text, TypeText,                                                                              \
           "Types into an element, beside what it holds; type_text(\"text\") into what has the focus.")        \
    METHOD(key_press, KeyboardKeyPress, "Presses and releases one key.")                                     \
    METHOD(key_hold_down, KeyboardKeyDown, "Presses one key and keeps it down.")                             \
    METHOD(key_release, KeyboardKeyUp, "Releases a key that is held down.")                                  \
    METHOD(key_shortcut, KeyboardKeyShortcut,                                                                \
           "Presses the keys of a shortcut in order and releases them in reverse order.")                    \
    METHOD(scroll_up, ScrollUp, "Turns the mouse wheel up, where the pointer is.")                           \
    METHOD(scroll_down, ScrollDown, "Turns the mouse wheel down, where the pointer is.")                     \
    METHOD(wait_for, WaitForElements, "Waits until all elements are there and gives their boxes, as get().") \
    METHOD(wait_until_disappear, WaitUntilDisappear,                                                         \
           "Waits until none of the search objects is there any more. An area never disappears.")

// The name of a method and its action are independent of each other: start_process stands for
// StartProcess here and for StartProcessUsingWindowsRun in the list for RDP, so the same call
// takes the arguments of another action there. The id that start_process gives is what
// terminate_process expects. The two clipboard entries use the same actions as those for RDP and
// differ only in their help texts, so a change to the members of GetClipboardText or
// SetClipboardText changes the arguments of both kinds of robots.
#define TARVIK_DESKTOP_ROBOT_METHODS(METHOD)                                                                 \
    METHOD(start_process, StartProcess, "Starts a program on this machine and gives its process id.")        \
    METHOD(terminate_process, TerminateProcess, "Ends a program that start_process() has started.")          \
    METHOD(switch_display, SwitchDisplay,                                                                    \
           "Shows another monitor to the robot. Use it in a with block, or undo it with clean().")           \
    METHOD(highlight_and_copy_text, HighlightAndCopyText,                                                    \
           "Marks a text with the mouse and copies it; gives an empty text when nothing could be marked.")   \
    METHOD(get_clipboard_text, GetClipboardText, "The text on the clipboard.")                               \
    METHOD(set_clipboard_text, SetClipboardText, "Puts a text on the clipboard.")

// With the macros of define_methods.h, the first entry becomes WebRobot::go_to_url(const GoToUrl&
// arguments), which returns run("go_to_url", arguments), and a line
// describe<&Self::go_to_url>("go_to_url", "Opens an address in the current tab.") in the table. A
// renamed entry therefore also changes the text that run() and the table receive. A name may stand
// only once in a list: the table takes the address of the method by its name alone, which would
// not tell two overloads apart.
#define TARVIK_WEB_ROBOT_METHODS(METHOD)                                                                     \
    METHOD(go_to_url, GoToUrl, "Opens an address in the current tab.")                                       \
    METHOD(get_current_url, GetCurrentUrl, "The address of the current tab.")                                \
    METHOD(go_to_url_in_new_tab, GoToUrlInNewTab, "Opens an address in a new tab, which becomes the current one.") \
    METHOD(switch_tab, SwitchTab, "Goes to another tab. Use it in a with block, or undo it with clean().")   \
    METHOD(close_tab, CloseTab, "Closes the current tab.")                                                   \
    METHOD(execute_script, ExecuteScript, "Runs JavaScript in the current page and gives what it returns.")

// Programs are started through the Run window here, and the list has no terminate_process to go
// with it, unlike the one for desktops. The order of calls matters for files:
// transfer_files_to_guests_clipboard comes first, then wait_for_clipboard_file_transfer, which
// waits until the other side has received them. local_shared_folder and remote_shared_folder name
// the same folder from the two sides, so a path from one is not meant for use on the other
// machine. Help texts may hold commas, since they are string literals; an action with a comma
// outside brackets would be split into two macro arguments.
#define TARVIK_RDP_ROBOT_METHODS(METHOD)                                                                     \
    METHOD(wait_until_ready, WaitUntilReady, "Waits until a fresh session shows its desktop.")               \
    METHOD(start_process, StartProcessUsingWindowsRun,                                                       \
           "Starts a program on the remote machine, through the Run window of Windows.")                     \
    METHOD(local_shared_folder, GetLocalSharedFolder,                                                        \
           "The folder of this machine that the remote one sees; None when there is none.")                  \
    METHOD(remote_shared_folder, GetRemoteSharedFolder,                                                      \
           "The shared folder, or a file in it, as the remote machine names it.")                            \
    METHOD(transfer_files_to_guests_clipboard, TransferFilesToGuestsClipboard,                               \
           "Copies a file or folder to the clipboard of the remote machine.")                                \
    METHOD(wait_for_clipboard_file_transfer, WaitForClipboardFileTransfer,                                   \
           "Waits until the remote machine has received all files.")                                         \
    METHOD(transfer_files_from_guests_clipboard, TransferFilesFromGuestsClipboard,                           \
           "Saves the files on the clipboard of the remote machine here and gives their paths.")             \
    METHOD(get_clipboard_text, GetClipboardText, "The text on the clipboard of the remote machine.")         \
    METHOD(set_clipboard_text, SetClipboardText, "Puts a text on the clipboard of the remote machine.")

// clang-format on
