#pragma once

#include "tarvik/robot/arguments.h"
#include "tarvik/robot/service_factory.h"

namespace tarvik {

// Throws a RuntimeError where the field doesn't show the text, by a picture from before the click there and
// the present one. A field of one line has to show all of it; nobody reads secrets, and in a text area any
// new text counts. Where `former` shows what the field held when the keys came, the text has to stand behind
// that.
void check_typed_place(ServiceFactory& services, const Screen& before, const BoundBox& field,
                       const SearchTarget& target, const MaybeSecret& text, const Screen& former);

// Throws where the field has made another text of it behind an Enter or Tab, as one for dates does with what
// is none, and one for numbers with what is too much. It may be empty then, or gone.
void check_entered_place(ServiceFactory& services, const Screen& before, const Screen& typed,
                         const BoundBox& field, const SearchTarget& target, const std::string& text,
                         const Screen& former);

// Whether the program has put a text into the empty field while the robot clicked there, as the name of a
// bank behind its number.
bool is_filled_by_click(ServiceFactory& services, const Screen& before, const Screen& now,
                        const BoundBox& field);

// What a field of one line shows on that screen.
std::string text_in(ServiceFactory& services, const Screen& screen, const BoundBox& field);

// Whether the text cursor blinks there.
bool has_text_cursor(ServiceFactory& services, const BoundBox& field);

// Throws where the field was cleared and can't be: where it can't be changed, its text stays there, and
// marked.
void check_cleared_place(ServiceFactory& services, const Screen& before, const BoundBox& field,
                         const SearchTarget& target);

}
