#pragma once

#include "tarvik/robot/arguments.h"
#include "tarvik/robot/service_factory.h"

namespace tarvik {

// Tells by two pictures whether a text has got into its field: one from before the click there, one from
// after the keys. Throws a RuntimeError where the text shows elsewhere, or nowhere. Any other change in the
// field counts as the text, and only a field that has none is read: a failure without a reason costs as much
// trust as a text in the wrong place. The program gets so many seconds to show the text before that. Where
// `former` shows what the field held when the keys came, the text must have got whole behind that.
void check_typed_place(ServiceFactory& services, const Screen& before, const BoundBox& field,
                       const SearchTarget& target, const MaybeSecret& text, const Screen& former,
                       double time_to_show = 0);

// Whether the program has put a text into the empty field while the robot clicked there, as the name of a
// bank behind its number.
bool is_filled_by_click(ServiceFactory& services, const Screen& before, const Screen& now,
                        const BoundBox& field);

// Whether the text cursor blinks there.
bool has_text_cursor(ServiceFactory& services, const BoundBox& field);

// Whether the field shows this number, to the sign before its decimals, at the latest after a moment.
bool shows_number(ServiceFactory& services, const BoundBox& field, const std::string& number);

// The same for signs without a letter or digit, which nobody can read for sure, behind what the field held.
// Throws where the field looks as before, such as a full one.
void check_added_signs(ServiceFactory& services, const Screen& before, const BoundBox& field,
                       const SearchTarget& target, const MaybeSecret& text);

// The same for a field that was cleared: where it can't be changed, its text stays there, and marked.
void check_cleared_place(ServiceFactory& services, const Screen& before, const BoundBox& field,
                         const SearchTarget& target);

}
