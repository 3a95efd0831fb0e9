#pragma once

#include "tarvik/record/cumulative.h"
#include "tarvik/search/search_object.h"

#include <memory>
#include <optional>

namespace tarvik {

// How elements above or below a reference line up with it, as the cells of a table's column do.
#define TARVIK_TABLE_ANCHORS(X)                                                                              \
    X(LEFT, 1)       /* the left edges */                                                                    \
    X(RIGHT, 2)      /* the right edges */                                                                   \
    X(MIDDLE, 4)     /* the centres */                                                                       \
    X(DISTANCE, 8)   /* counts the straight distance, and follows the column from box to box */              \
    X(THRESHOLD, 16) /* keeps only what is nearer than 1 % of the screen's width */                          \
    X(NONE, 32)      /* not at all */
TARVIK_CUMULATIVE_FLAG(TableAnchor, TARVIK_TABLE_ANCHORS)
bool is_valid(TableAnchor anchor); // exactly one of LEFT, RIGHT, MIDDLE and NONE

// An element by its place relative to another one.
struct PositionalSearchObject : SearchObject
{
    SearchTarget object_to_find;
    SearchTarget reference;
    bool same_alignment;              // only what stands in the row or column of the reference
    std::optional<int> element_index; // nothing = all

    std::string text_form() const override; // <OnTheRight F: <Text 'Edit' .../>, R: <Text 'File' .../>/>
    std::string debug_form() const override;
    TARVIK_EQUAL_BY(PositionalSearchObject, element_type, object_to_find, reference, same_alignment,
                    element_index)

protected:
    PositionalSearchObject(SearchObjectType type, SearchTarget object_to_find, SearchTarget reference,
                           bool same_alignment, std::optional<int> element_index);
};

struct OnTheLeft : PositionalSearchObject
{
    OnTheLeft(SearchTarget object_to_find, SearchTarget reference, bool same_row = true,
              std::optional<int> element_index = {});
};

struct OnTheRight : PositionalSearchObject
{
    OnTheRight(SearchTarget object_to_find, SearchTarget reference, bool same_row = true,
               std::optional<int> element_index = {});
};

struct ClosestElement : PositionalSearchObject
{
    ClosestElement(SearchTarget object_to_find, SearchTarget reference);
};

struct AboveOrBelowBase : PositionalSearchObject
{
    TableAnchor column_alignment;

    // The same kind with other parts. The element index does not come along, it must be given again.
    std::shared_ptr<const AboveOrBelowBase> copy(std::optional<SearchTarget> object_to_find = {},
                                                 std::optional<SearchTarget> reference = {},
                                                 std::optional<TableAnchor> column_alignment = {},
                                                 std::optional<int> element_index = {}) const;

    TARVIK_EQUAL_BY(AboveOrBelowBase, element_type, object_to_find, reference, column_alignment,
                    element_index)

protected:
    // Throws ValueError for an invalid alignment.
    AboveOrBelowBase(SearchObjectType type, SearchTarget object_to_find, SearchTarget reference,
                     TableAnchor column_alignment, std::optional<int> element_index);
};

struct Above : AboveOrBelowBase
{
    Above(SearchTarget object_to_find, SearchTarget reference,
          TableAnchor column_alignment = TableAnchor::LEFT, std::optional<int> element_index = {});
};

struct Below : AboveOrBelowBase
{
    Below(SearchTarget object_to_find, SearchTarget reference,
          TableAnchor column_alignment = TableAnchor::LEFT, std::optional<int> element_index = {});
};

}
