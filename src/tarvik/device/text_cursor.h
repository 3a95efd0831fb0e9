#pragma once

#include "tarvik/constants/keys.h"
#include "tarvik/device/added_text.h"
#include "tarvik/geometry/bound_box.h"
#include "tarvik/image/screen.h"

#include <functional>
#include <optional>

namespace tarvik {

bool is_text_field(const BoundBox& element); // as it was recognised

// A click into what shall get a text, on a target that can only be looked at.
struct ClickForText
{
    BoundBox element;
    Point place;   // of the click
    Screen before; // the click
    std::function<Screen()> look;
    std::function<bool()> is_busy = [] { return false; };    // the target, with the click
    std::function<bool()> takes_keys = [] { return false; }; // whatever the pictures show
};

// What a click has brought into a field. Where a mask tells which letters it takes, the cursor covers the
// next one.
enum class FoundCursor
{
    none, // or marked text, or a list
    line,
    on_clicked_letter,
    on_other_letter,
};

// The keys that lead behind the text of a field, if any are needed. In a field with a mask, End would lead
// behind all that it can hold.
std::optional<KeyChain> keys_to_end(FoundCursor cursor, const AddedText& text);

// Returns once the text cursor stands in the element, or something has opened there. Throws a RuntimeError
// where the click has not brought it there, as into a field that is disabled or read-only: the keys would go
// to whatever had the focus before. What isn't known as a field may take keys in its own way, so only a
// cursor that blinks elsewhere counts against it.
FoundCursor wait_for_text_cursor(const ClickForText& click);

// Whether a text cursor blinks anywhere on the screen, and so in what has the focus.
bool has_blinking_cursor(const std::function<Screen()>& look);

// Whether one has come, gone or moved between the pictures, with nothing else around it.
bool has_changed_cursor(const Screen& before, const Screen& now);

// Whether anything has changed but a frame, as the first key may draw it around what has the focus.
bool has_more_than_frame(const Screen& before, const Screen& now);

// Whether more has changed between the pictures than a text cursor that blinks or the frame of the focus.
bool has_new_text(const Screen& before, const Screen& now);

// The same in a field, where the text cursor may have moved.
bool has_other_text(const Screen& before, const Screen& now, const BoundBox& field);

// Whether anything is to be read in a field, its hint included.
bool holds_text(const Screen& screen, const BoundBox& field);

// Whether the text of a field is marked now, and was not before.
bool has_marked_text(const Screen& before, const Screen& now, const BoundBox& field);

}
