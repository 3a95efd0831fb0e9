/*
 * Converts between Python and SearchTarget, which holds a search object, a box or an area. load
 * tries the two records first and then a search object, and cast gives back whichever of the three
 * is inside.
 */
#pragma once

#include "python/border/records.h"

#include "tarvik/search/objects.h"

#include <optional>
#include <pybind11/pybind11.h>

namespace pybind11::detail {

// Search objects, boxes and areas are accepted wherever something is searched.
template <>
struct type_caster<tarvik::SearchTarget>
{
    static constexpr auto name = const_name("SearchObjectArea");
    template <class T>
    using cast_op_type = movable_cast_op_type<T>;
    operator tarvik::SearchTarget&() { return *value_; }
    operator tarvik::SearchTarget&&() && { return std::move(*value_); }
    operator tarvik::SearchTarget*() { return &*value_; }

    bool load(handle source, bool convert)
    {
        if (const tarvik::AnyRecord* record = tarvik::python::record_in(source)) {
            // Types are compared by address, so a record type derived from one of these is not
            // accepted.
            if (record->type == &tarvik::BoundBox::record_type())
                value_.emplace(*static_cast<const tarvik::BoundBox*>(record->object.get()));
            else if (record->type == &tarvik::Area::record_type())
                value_.emplace(*static_cast<const tarvik::Area*>(record->object.get()));
            // Another kind of record left the value empty and is refused here.
            return value_.has_value();
        }
        make_caster<std::shared_ptr<tarvik::SearchObject>> object;
        // None is refused first, because the caster of a shared pointer can take it as null.
        if (source.is_none() || !object.load(source, convert))
            return false;
        value_.emplace(tarvik::SearchObjectPtr(cast_op<std::shared_ptr<tarvik::SearchObject>>(object)));
        return true;
    }
    static handle cast(const tarvik::SearchTarget& target, return_value_policy policy, handle parent)
    {
        if (auto object = target.object())
            return make_caster<std::shared_ptr<tarvik::SearchObject>>::cast(
                std::const_pointer_cast<tarvik::SearchObject>(object), policy, parent);
        if (auto* box = std::get_if<tarvik::BoundBox>(&target.content()))
            return make_caster<tarvik::BoundBox>::cast(*box, policy, parent);
        return make_caster<tarvik::Area>::cast(*target.area(), policy, parent);
    }

private:
    // Empty until load succeeds; the operators above read it without a check.
    std::optional<tarvik::SearchTarget> value_;
};

}
