#pragma once

#include "editor/core/screen/screen_models.h"

#include <optional>

// What stands on a screen today may be another text tomorrow. The controls and their labels stay.
namespace tarvik::editor {

using ScreenElement = ScreenElementListModel::Element;

// Whether the text is all that stands in the control, as on a button, a drop-down or in a field.
bool is_text_of(const ScreenElementModel& text, const ScreenElementModel& control);

// Whether only a value names it: a text, or a field without a label of its own.
bool is_named_by_value(const ScreenElementModel& element, const std::vector<ScreenElement>& all);

// The text left of the element or right above it. Nothing when there is none.
ScreenElement label_beside(const ScreenElementModel& element, const std::vector<ScreenElement>& all);

// The two parts of a text such as "Balance 1250.50".
struct LabelledValue
{
    ScreenElement label, value;
    bool is_certain = false; // "Main Street 12" may as well be all value
};
std::optional<LabelledValue> label_within(const ScreenElementModel& text);

}
