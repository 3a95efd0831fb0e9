/*
 * Keeps one table of short explanations for the arguments of robot operations and looks them up by
 * the argument's name. The name alone is the key, without the operation it belongs to, so a text
 * has to hold wherever that argument occurs. The table is constant and private to this source
 * file; argument_doc is the way in and hands out copies. It is built when the program starts, in
 * no fixed order relative to the globals of other source files, so argument_doc must not be called
 * from the initialiser of such a global.
 */
#include "tarvik/robot/argument_docs.h"

#include <unordered_map>

namespace tarvik {

namespace {

// Keys and texts are views of string literals, which live as long as the program; a view of a
// string put together at run time would dangle. A key may occur once: the map keeps a single entry
// for equal keys and reports no error, so look through all the groups before adding a name.
// Neighbouring literals are joined without a gap, which is why the pieces of `wait` end in a
// space. Some texts state rules that code carries out, such as 0 for `max_width`, which cell_range
// treats as no limit, and both have to change together.
const std::unordered_map<std::string_view, std::string_view> DOCS{
    // What to find
    {"elements", "search objects, areas or boxes, in this order"},
    {"element", "a search object, an area or a box"},
    {"search_object", "a search object, an area or a box"},
    {"screen", "a picture in place of the robot's own screen: an array in blue-green-red order"},
    {"ignore_exception",
     "gives None also when what it depends on is missing, such as the reference of OnTheRight"},
    {"exception_to_raise",
     "an exception, or a type of exceptions, to raise in place of the search's own error"},
    {"assert_not", "expects the opposite"},
    {"text_elements", "whether to read the texts"},
    {"ui_elements", "whether to recognise buttons, inputs and other controls"},
    {"types", "one kind of element or a list of them; None = any kind"},
    {"exclude_texts", "elements that carry one of these texts do not count"},
    {"enable", "False accepts what was found without a second look at the screen"},

    // Input
    {"offset_x", "pixels to the right of the element's centre"},
    {"offset_y", "pixels below the element's centre"},
    {"hold_button", "keeps the button down until release()"},
    {"move_away", "moves the pointer to a free place afterwards"},
    {"skip_waiting", "deprecated: the opposite of wait"},
    {"wait", "as it is, waits until the target has dealt with the input; True = until the screen has changed "
             "and settled; "
             "a number = just so many seconds; False = not"},
    {"start", "where the drag starts"},
    {"end", "where the drag ends"},
    {"text_to_type", "a text or a Secret; line breaks, tabs and backspaces press their keys"},
    {"sensitive_data", "keeps the text out of every log"},
    {"sleep_time", "seconds to rest after each step"},
    {"per_char_sleep_time", "presses the keys one at a time, also where the text would be pasted, with so "
                            "many seconds between them"},
    {"key", "one key, such as tarvik.key.ENTER"},
    {"keys", "the keys as one chain, such as tarvik.key.LEFT_CONTROL.KEY_C"},
    {"scroll_n_times", "steps of the wheel"},
    {"left_padding", "pixels to include on the left of the element; -5 stays inside a field"},
    {"right_padding", "pixels to include on the right of the element; -5 stays inside a field"},
    {"value", "the text, or a Secret that no log shows"},

    // Waiting and scrolling
    {"timeout", "seconds to wait at most"},
    {"ignore_timeout_exception", "goes on without an error when the time has run out"},
    {"scroll_function", "how to scroll: a scroll option or a function without arguments"},
    {"scroll_speed",
     "steps of the wheel for each scroll; fewer for a low list, so that nothing is passed over"},
    {"max_scrolls", "gives up after so many scrolls"},
    {"wait_between_scrolls", "seconds to wait for the elements after each scroll"},
    {"time_to_stability", "seconds without a change after which the screen has settled"},
    {"fps_limit", "pictures taken in a second, 5 to 60"},

    // Checks
    {"container", "the element around the others"},
    {"strict", "touching edges do not count"},
    {"height", "pixels"},
    {"width", "pixels"},
    {"tolerance", "how far an element may be off"},
    {"expected_ratio", "width divided by height"},
    {"anchor", "the edges or centres that line up, such as tarvik.layout_anchor.LEFT"},
    {"number_of_rows", "how many rows there are"},
    {"number_of_columns", "how many columns there are"},
    {"max_delta_x", "pixels that may lie between the elements from left to right"},
    {"max_delta_y", "pixels that may lie between the elements from top to bottom"},
    {"reference", "the element to compare with"},
    {"direction_type",
     "where the element lies, seen from the reference, such as tarvik.layout_positions.IS_BELOW"},
    {"comparison_mode", "whether whole elements, their centres or their far edges are compared"},
    {"first_element", "a search object, an area or a box"},
    {"second_element", "a search object, an area or a box"},
    {"expected_color", "the tarvik.Color to look for"},
    {"threshold", "how far each channel may be off; None = not at all"},

    // Working areas and masks
    {"area", "a search object, an area or a box; None = the whole screen"},
    {"check_stability_outside", "the screen has settled only when nothing moves outside the area either"},
    {"row_area", "an element in the row"},
    {"col_area", "an element in the column"},
    {"max_width", "pixels; 0 = as wide as the cell"},
    {"max_height", "pixels; 0 = as high as the cell"},
    {"first_area", "a search object, an area or a box"},
    {"second_area", "a search object, an area or a box"},
    {"extra_areas", "further ones"},
    {"checkpoint_name", "the name of the kept screen"},
    {"use_full_screen", "the whole screen, not only the working area"},
    {"overwrite", "replaces a checkpoint of the same name"},
    {"limit_element", "the element whose edges bound the area"},
    {"top", "the edge that becomes the top, tarvik.working_area_limit.MIN or MAX; None = it stays"},
    {"bottom", "the edge that becomes the bottom, tarvik.working_area_limit.MIN or MAX; None = it stays"},
    {"left", "the edge that becomes the left side, tarvik.working_area_limit.MIN or MAX; None = it stays"},
    {"right", "the edge that becomes the right side, tarvik.working_area_limit.MIN or MAX; None = it stays"},
    {"mask", "the search object, area or box to cover"},
    {"color", "what to paint over it"},
    {"mask_group", "the name under which the mask can be cleared"},
    {"mask_groups", "one name or a list of names; empty = the masks without a group"},
    {"to_top", "covers everything above too"},
    {"to_right", "covers everything on the right too"},
    {"to_bottom", "covers everything below too"},
    {"to_left", "covers everything on the left too"},
    {"include_object", "covers the element itself"},
    {"size_pixels", "the height or width of the task bar"},
    {"position", "the side of the screen with the task bar: top, bottom, left or right"},
    {"masks", "one mask or a list of them"},
    {"working_area", "where to search from now on"},
    {"add_masks_gradually", "searches each masked element with the masks before it in place"},

    // Snapshots of the log
    {"number_of_images_to_emit", "the newest ones; None = all"},
    {"number_of_images", "the newest ones; None = all"},
    {"save_locally", "writes the file into the run's log folder"},
    {"upload", "sends the file to the log server"},
    {"include_files", "paths of further files"},

    // Programs, displays and browsers
    {"name", "the program's path or name"},
    {"args", "its arguments"},
    {"keep_alive", "leaves it open when the robot closes"},
    {"ppid", "what start_process() gave"},
    {"display_id", "the number of the display, from 1; 0 = all together"},
    {"url", "the address, with its scheme"},
    {"tab_id", "the position of the tab, from 0"},
    {"script", "JavaScript for the current page"},
    {"local_path", "a file or folder inside the shared folder; None = the folder itself"},
    {"as_admin", "starts it as administrator"},
    {"use_likely_area", "looks for the Run window only where Windows opens it"},
    {"windows_language", "\"en\", \"cs\" or \"de\"; None = any of them"},
    {"file_path", "the file or folder"},
    {"folder_path", "where to save the files"},
    {"paste", "pastes them there"},
    {"copy", "copies the marked files first"},
    {"blocking", "waits until all are there"},

    // Making a robot
    {"pause", "starts it paused"},
    {"global_context", "None = the one of the process"},
    {"headless", "runs the browser without a window"},
    {"resolution", "width and height of a headless browser's window; the page is a little lower"},
    {"scale_factor", "the scale of the page in a headless browser"},
    {"additional_args", "further arguments of the browser"},
    {"page_load_strategy", "when a page counts as loaded: normal, eager or none"},
    {"webdriver_path", "the browser's driver; None = found by itself"},
    {"webdriver_type", "chrome, firefox, edge or safari"},
    {"web_driver", "a running session"},
    {"server", "an RDPDeviceSpecsV2.Connection, or a ConnectionFile of the same"},
    {"shared_folder", "a folder of this machine for the remote one"},
    {"gateway", "the Connection to a gateway"},
    {"enable_auto_reconnect", "comes back after a lost connection"},
    {"enable_unicode", "types characters that the remote keyboard has not"},
    {"options", "further options of FreeRDP"},
    {"remote_address", "the remote machine"},
    {"username", "the account on it"},
    {"password", "its password"},
    {"domain", "its domain; \".\" = none"},
    {"port", "None = the usual one"},
    {"auto_reconnect", "comes back after a lost connection"},
    {"env_variable_name",
     "the environment variable with the description, such as {\"robot_type\": \"web\", \"headless\": true}"},
    {"robot_type", "\"desktop\", \"web\" or \"rdp\""},
    {"robot_data", "the arguments of that robot's function"},
};

}

// Matches the whole name, including its case: "to_top" gives "covers everything above too", while
// "To_top" gives an empty string. A name without an entry is no error, neither when compiling nor
// when running. When an argument is renamed, its key in DOCS therefore has to be renamed with it,
// or its explanation disappears without notice. Callers that print the text should be ready for an
// empty one. The call changes nothing and keeps no state between calls.
std::string argument_doc(std::string_view name)
{
    // The lookup compares characters, not addresses, so `name` may point into any buffer and has
    // to stay valid only during this call. Because the keys are views as well, no temporary string
    // is made for the search. `find` suits a constant table: `operator[]` would have to insert
    // missing names and doesn't compile here, and `at` would throw for them.
    auto found = DOCS.find(name);
    // The end of the map has no entry to read, so it is tested first. Both results are spelled out
    // as std::string because a view doesn't turn into a string implicitly. The caller owns the
    // copy and may change or keep it without touching the table.
    return found == DOCS.end() ? std::string() : std::string(found->second);
}

}
