/*
 * Builds the search objects that describe an element by its place relative to another, and writes
 * them as text. The constructors of the concrete kinds fix the element type and pass the rest down
 * to PositionalSearchObject. Above and Below go through AboveOrBelowBase, which checks the
 * alignment flags and derives same_alignment from them.
 */
#include "tarvik/search/positional.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/printed.h"
#include "tarvik/search/forms.h"

#include <fmt/format.h>

namespace tarvik {

using enum SearchObjectType;

bool is_valid(TableAnchor anchor)
{
    using enum TableAnchor;
    // DISTANCE and THRESHOLD are masked out as mere additions. LEFT | DISTANCE is 9, leaves 1 and
    // is valid; LEFT | RIGHT leaves two flags and DISTANCE alone leaves none, so both are invalid.
    return flag_count(anchor & (LEFT | RIGHT | MIDDLE | NONE)) == 1;
}

PositionalSearchObject::PositionalSearchObject(SearchObjectType type, SearchTarget object_to_find,
                                               SearchTarget reference, bool same_alignment,
                                               std::optional<int> element_index)
    : SearchObject(type), object_to_find(std::move(object_to_find)), reference(std::move(reference)),
      same_alignment(same_alignment), element_index(element_index)
{
}

std::string PositionalSearchObject::text_form() const
{
    // Leaves out same_alignment, so two objects that differ just there look alike here although
    // they are not equal.
    return fmt::format("<{} F: {}, R: {}{}/>", kind_name(), object_to_find.text_form(), reference.text_form(),
                       index_form(element_index));
}

std::string PositionalSearchObject::debug_form() const
{
    // Shows same_alignment but not the element index. The parts appear in their text form even
    // here.
    return fmt::format("<{} ({}) ref: {}, obj_to_find: {}/>", kind_name(), printed(same_alignment),
                       reference.text_form(), object_to_find.text_form());
}

OnTheLeft::OnTheLeft(SearchTarget object_to_find, SearchTarget reference, bool same_row,
                     std::optional<int> element_index)
    : PositionalSearchObject(ON_THE_LEFT_ELEMENT, std::move(object_to_find), std::move(reference), same_row,
                             element_index)
{
}

OnTheRight::OnTheRight(SearchTarget object_to_find, SearchTarget reference, bool same_row,
                       std::optional<int> element_index)
    : PositionalSearchObject(ON_THE_RIGHT_ELEMENT, std::move(object_to_find), std::move(reference), same_row,
                             element_index)
{
}

// Index 0 asks for one result, where nothing would mean all. The text form therefore ends with "
// [0]".
ClosestElement::ClosestElement(SearchTarget object_to_find, SearchTarget reference)
    : PositionalSearchObject(CLOSEST_ELEMENT, std::move(object_to_find), std::move(reference), true, 0)
{
}

// same_alignment follows from the flags: true for LEFT, false for NONE | DISTANCE. The base is
// built before the check in the body, but a throw there still leaves no object behind.
AboveOrBelowBase::AboveOrBelowBase(SearchObjectType type, SearchTarget object_to_find, SearchTarget reference,
                                   TableAnchor column_alignment, std::optional<int> element_index)
    : PositionalSearchObject(type, std::move(object_to_find), std::move(reference),
                             !has(column_alignment, TableAnchor::NONE), element_index),
      column_alignment(column_alignment)
{
    if (!is_valid(column_alignment))
        throw ValueError("Invalid combination of TableAnchor flag was specified.");
}

std::shared_ptr<const AboveOrBelowBase> AboveOrBelowBase::copy(std::optional<SearchTarget> object_to_find,
                                                               std::optional<SearchTarget> reference,
                                                               std::optional<TableAnchor> column_alignment,
                                                               std::optional<int> element_index) const
{
    // The kind is known at run time, while make_shared needs it as a type, so a type_identity
    // carries it in. The members need this-> because the parameters hide them. An omitted index is
    // passed on as nothing, which already means all results and so cannot also mean "keep the old
    // one".
    auto make = [&]<class Kind>(std::type_identity<Kind>) -> std::shared_ptr<const AboveOrBelowBase> {
        return std::make_shared<const Kind>(object_to_find.value_or(this->object_to_find),
                                            reference.value_or(this->reference),
                                            column_alignment.value_or(this->column_alignment), element_index);
    };
    // Whatever is not ABOVE_ELEMENT becomes a Below. The new object passes through the
    // constructor, so an invalid alignment throws ValueError here too.
    return element_type == ABOVE_ELEMENT ? make(std::type_identity<Above>())
                                         : make(std::type_identity<Below>());
}

Above::Above(SearchTarget object_to_find, SearchTarget reference, TableAnchor column_alignment,
             std::optional<int> element_index)
    : AboveOrBelowBase(ABOVE_ELEMENT, std::move(object_to_find), std::move(reference), column_alignment,
                       element_index)
{
}

Below::Below(SearchTarget object_to_find, SearchTarget reference, TableAnchor column_alignment,
             std::optional<int> element_index)
    : AboveOrBelowBase(BELOW_ELEMENT, std::move(object_to_find), std::move(reference), column_alignment,
                       element_index)
{
}

}
