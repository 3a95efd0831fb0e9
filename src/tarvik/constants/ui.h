#pragma once

#include "tarvik/record/cumulative.h"

#include <string_view>

namespace tarvik {

// The label that every box carries.
#define TARVIK_ELEMENT_LABELS(X)                                                                             \
    X(DEFAULT, "n/a")                                                                                        \
    X(SUB_IMAGE, "sub-image")                                                                                \
    X(WINDOW, "window")                                                                                      \
    X(ENCLOSING_AREA, "enclosing-area")                                                                      \
    X(WORKING_AREA, "working-area")                                                                          \
    X(SCREEN_MASK, "screen-mask")                                                                            \
    X(EMPTY_SPACE, "empty-space")                                                                            \
    X(CUSTOM_BOX, "custom-box")                                                                              \
    X(AREA_TYPE_BOX, "area-type-box")                                                                        \
    X(LINE, "line")                                                                                          \
    X(TEXT_ELEMENT, "text")                                                                                  \
    X(BUTTON_ELEMENT, "button")                                                                              \
    X(ICON_ELEMENT, "icon")                                                                                  \
    X(TEXT_AREA_ELEMENT, "textarea")                                                                         \
    X(INPUT_ELEMENT, "input")                                                                                \
    X(CHECK_BOX_ELEMENT, "checkbox")                                                                         \
    X(RADIO_BUTTON_ELEMENT, "radiobutton")                                                                   \
    X(TOGGLE_ELEMENT, "toggle")
TARVIK_TEXT_ENUMERATION(TarvikCoreElementLabels, TARVIK_ELEMENT_LABELS)

// What the recognition server tells apart.
#define TARVIK_UI_ELEMENT_TYPES(X)                                                                           \
    X(TEXT_ELEMENT, "text")                                                                                  \
    X(PREDICT_ELEMENT, "element") /* any kind */                                                             \
    X(BUTTON_ELEMENT, "button")                                                                              \
    X(ICON_ELEMENT, "icon")                                                                                  \
    X(TEXT_AREA_ELEMENT, "textarea")                                                                         \
    X(INPUT_ELEMENT, "input")                                                                                \
    X(CHECK_BOX_ELEMENT, "checkbox")                                                                         \
    X(RADIO_BUTTON_ELEMENT, "radiobutton")                                                                   \
    X(TOGGLE_ELEMENT, "toggle")                                                                              \
    X(SUB_IMAGE_ELEMENT, "sub-image")                                                                        \
    X(EMPTY_SPACE, "empty-space")
TARVIK_ENUMERATION(UIElementType, TARVIK_UI_ELEMENT_TYPES)

#define TARVIK_SEARCH_OBJECT_TYPES(X)                                                                        \
    X(TEXT_ELEMENT, "text")                                                                                  \
    X(BUTTON_ELEMENT, "button")                                                                              \
    X(ICON_ELEMENT, "icon")                                                                                  \
    X(TEXT_AREA_ELEMENT, "textarea")                                                                         \
    X(INPUT_ELEMENT, "input")                                                                                \
    X(CHECK_BOX_ELEMENT, "checkbox")                                                                         \
    X(RADIO_BUTTON_ELEMENT, "radiobutton")                                                                   \
    X(TOGGLE_ELEMENT, "toggle")                                                                              \
    X(SUB_IMAGE_ELEMENT, "sub-image")                                                                        \
    X(OR_ELEMENT, "or")                                                                                      \
    X(AND_ELEMENT, "and")                                                                                    \
    X(ON_THE_LEFT_ELEMENT, "on-the-left")                                                                    \
    X(ON_THE_RIGHT_ELEMENT, "on-the-right")                                                                  \
    X(ABOVE_ELEMENT, "above")                                                                                \
    X(BELOW_ELEMENT, "below")                                                                                \
    X(NUMBER_ELEMENT, "number")                                                                              \
    X(CUSTOM_BOX_ELEMENT, "custom-box")                                                                      \
    X(CUSTOM_OBJECT, "custom-object")                                                                        \
    X(BOUNDARY_OBJECT, "boundary-object")                                                                    \
    X(CLOSEST_ELEMENT, "closest")                                                                            \
    X(LARGEST_SIZE_ELEMENT, "largest-size")
TARVIK_ENUMERATION(SearchObjectType, TARVIK_SEARCH_OBJECT_TYPES)

#define TARVIK_ACTIVE_ELEMENT_TYPES(X) X(WORKING_AREA, "working-area") X(SCREEN_MASK, "mask")
TARVIK_ENUMERATION(ActiveElementType, TARVIK_ACTIVE_ELEMENT_TYPES)

// How a searched text is compared with the texts of a screen: one comparison method, at most one of
// EXCLUSIVE and GLOBAL, and any of the rest.
#define TARVIK_FIND_METHODS(X)                                                                               \
    X(AUTO, 1)    /* the user's strategies in turn, or the built-in ones */                                  \
    X(DYNAMIC, 2) /* alone as with EQUAL */                                                                  \
    X(EQUAL, 4)                                                                                              \
    X(SUBSTRING, 8)                                                                                          \
    X(SIMILAR, 16)                                                                                           \
    X(REGEX, 32)                                                                                             \
    X(CASE_SENSITIVE, 64)                                                                                    \
    X(EXCLUSIVE, 128) /* the element's first text must be its best match */                                  \
    X(GLOBAL, 256)    /* every text with the best score counts, not only the first */                        \
    X(USER_NORMALIZATION, 512)                                                                               \
    X(CASE_INSENSITIVE, 1024) /* deprecated; without effect */
TARVIK_CUMULATIVE_FLAG(FindMethod, TARVIK_FIND_METHODS)

bool is_valid(FindMethod method);

#define TARVIK_LAYOUT_ANCHORS(X) X(LEFT) X(RIGHT) X(MIDDLE) X(TOP) X(BOTTOM) X(BOTH)
TARVIK_ENUMERATION(LayoutAnchor, TARVIK_LAYOUT_ANCHORS)

#define TARVIK_LAYOUT_COMPARISON_MODES(X)                                                                    \
    X(WHOLE, "COMPARISON_WHOLE") /* the whole box lies beyond the reference */                               \
    X(CENTER, "COMPARISON_CENTER")                                                                           \
    X(EXTREME, "COMPARISON_EXTREME") /* the edges on the compared side; for distances the facing edges */
TARVIK_ENUMERATION(LayoutComparisonMode, TARVIK_LAYOUT_COMPARISON_MODES)

#define TARVIK_LAYOUT_POSITIONS(X) X(IS_ABOVE, 0) X(IS_BELOW, 1) X(IS_RIGHT_OF, 2) X(IS_LEFT_OF, 3)
TARVIK_ENUMERATION(LayoutPositions, TARVIK_LAYOUT_POSITIONS)

#define TARVIK_SCROLL_OPTIONS(X)                                                                             \
    X(MOUSE_UP, "up") X(MOUSE_DOWN, "down") X(PAGE_UP, "page_up") X(PAGE_DOWN, "page_down")
TARVIK_ENUMERATION(ScrollOption, TARVIK_SCROLL_OPTIONS)

// Which edge of a reference box bounds a side of a working area: MIN is its top or left one.
#define TARVIK_WORKING_AREA_LIMITS(X) X(MIN, "min") X(MAX, "max")
TARVIK_ENUMERATION(WorkingAreaLimit, TARVIK_WORKING_AREA_LIMITS)

// What happens to the area between two boundaries: a side moves to the edge of the screen, or a boundary
// is left out of the area.
#define TARVIK_BOUNDARY_TYPES(X)                                                                             \
    X(DEFAULT, 1)                                                                                            \
    X(RIGHT_EDGE, 2)                                                                                         \
    X(TOP_EDGE, 4)                                                                                           \
    X(BOTTOM_EDGE, 8)                                                                                        \
    X(LEFT_EDGE, 16)                                                                                         \
    X(EXCLUDE_FIRST_WIDTH, 32)                                                                               \
    X(EXCLUDE_FIRST_HEIGHT, 64)                                                                              \
    X(EXCLUDE_SECOND_WIDTH, 128)                                                                             \
    X(EXCLUDE_SECOND_HEIGHT, 256)                                                                            \
    X(TOP_LEFT_CORNER, TOP_EDGE | LEFT_EDGE)                                                                 \
    X(TOP_RIGHT_CORNER, TOP_EDGE | RIGHT_EDGE)                                                               \
    X(BOTTOM_LEFT_CORNER, BOTTOM_EDGE | LEFT_EDGE)                                                           \
    X(BOTTOM_RIGHT_CORNER, BOTTOM_EDGE | RIGHT_EDGE)                                                         \
    X(BOTH_WIDTH, LEFT_EDGE | RIGHT_EDGE)                                                                    \
    X(BOTH_HEIGHT, TOP_EDGE | BOTTOM_EDGE)                                                                   \
    X(EXCLUDE_FIRST, EXCLUDE_FIRST_HEIGHT | EXCLUDE_FIRST_WIDTH)                                             \
    X(EXCLUDE_SECOND, EXCLUDE_SECOND_HEIGHT | EXCLUDE_SECOND_WIDTH)                                          \
    X(EXCLUDE_BOTH_WIDTH, EXCLUDE_FIRST_WIDTH | EXCLUDE_SECOND_WIDTH)                                        \
    X(EXCLUDE_BOTH_HEIGHT, EXCLUDE_FIRST_HEIGHT | EXCLUDE_SECOND_HEIGHT)                                     \
    X(EXCLUDE_BOTH, EXCLUDE_BOTH_WIDTH | EXCLUDE_BOTH_HEIGHT)
TARVIK_CUMULATIVE_FLAG(BoundaryType, TARVIK_BOUNDARY_TYPES)

// False when a side is moved and its boundary left out at once; then throws ValueError when asked to.
bool is_valid(BoundaryType type, bool raise_exception = false);

// The former name of BoundaryType: gives the member of that name, with a warning.
BoundaryType deprecated_working_area_method(std::string_view member);

// Keys and values of a box's extra data.
struct BBoxExtraConstants
{
    static constexpr std::string_view TEXT_VALUE_KEY = "text";
    static constexpr std::string_view TEXT_NORMALIZED_VALUE_KEY = "normalized_text";
    static constexpr std::string_view TEXT_REGEX_NORMALIZED_VALUE_KEY = "normalized_text_for_regex";
    static constexpr std::string_view TEXT_REGEX_NORMALIZED_UNICODE_VALUE_KEY =
        "normalized_text_for_regex_unicode";
    static constexpr std::string_view TEXT_TYPE_KEY = "type";
    static constexpr std::string_view TEXT_BOXES_KEY = "boxes";
    static constexpr std::string_view TEXT_TYPE_CHAR = "char";
    static constexpr std::string_view TEXT_TYPE_WORD = "word";
    static constexpr std::string_view TEXT_TYPE_LINE = "line";
    static constexpr std::string_view NON_COMPARABLE_KEY = "non-comparable";
    static constexpr std::string_view REGEX_MATCH_KEY = "regex_match";
    static constexpr std::string_view OR_INDEX_KEY = "or_index";
    static constexpr std::string_view EDGE_ORIENTATION_KEY = "orientation";
    static constexpr std::string_view EDGE_ORIENTATION_HORIZONTAL = "h";
    static constexpr std::string_view EDGE_ORIENTATION_VERTICAL = "v";
    static constexpr std::string_view DOCUMENT_ITEM_COLUMN = "document_item_column";
    static constexpr std::string_view PAGE_LINE_TYPE = "page_line";
};

// Extra data that takes no part in comparing boxes.
inline constexpr std::string_view BBoxExtraNonComparableKeys[] = {
    BBoxExtraConstants::REGEX_MATCH_KEY,
    BBoxExtraConstants::OR_INDEX_KEY,
    BBoxExtraConstants::TEXT_NORMALIZED_VALUE_KEY,
    BBoxExtraConstants::TEXT_REGEX_NORMALIZED_VALUE_KEY,
    BBoxExtraConstants::TEXT_REGEX_NORMALIZED_UNICODE_VALUE_KEY,
    BBoxExtraConstants::DOCUMENT_ITEM_COLUMN,
    BBoxExtraConstants::PAGE_LINE_TYPE,
};

}
