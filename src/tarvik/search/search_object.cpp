/*
 * Lets a SearchTarget answer alike whether it holds a search object, an area or a box. A box also
 * counts as an area, so methods that treat boxes differently must ask for the box first.
 */
#include "tarvik/search/search_object.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/text.h"
#include "tarvik/base/type_name.h"

namespace tarvik {

std::string SearchObject::kind_name() const
{
    // typeid of *this yields the derived class, so kinds need not pass their name.
    return type_name(typeid(*this));
}

SearchTarget::SearchTarget(SearchObjectPtr object) : content_(std::move(object))
{
    // The methods below dereference object() unchecked and rely on this test.
    if (!std::get<SearchObjectPtr>(content_))
        throw TypeError("Expected a search object, an area or a box, got None");
}

SearchObjectPtr SearchTarget::object() const
{
    auto* object = std::get_if<SearchObjectPtr>(&content_);
    return object ? *object : nullptr;
}

const Area* SearchTarget::area() const
{
    // get_if matches the exact alternative, so asking for Area would miss a box.
    if (auto* box = std::get_if<BoundBox>(&content_))
        return box;
    return std::get_if<Area>(&content_);
}

std::string SearchTarget::text_form() const
{
    if (auto* box = std::get_if<BoundBox>(&content_))
        return box->text_form();
    return area() ? area()->text_form() : object()->text_form();
}

std::string SearchTarget::debug_form() const
{
    if (auto* box = std::get_if<BoundBox>(&content_))
        return box->debug_form();
    return area() ? area()->text_form() : object()->debug_form();
}

bool SearchTarget::operator==(const SearchTarget& other) const
{
    auto* box = std::get_if<BoundBox>(&content_);
    auto* other_box = std::get_if<BoundBox>(&other.content_);
    // Two boxes compare as boxes, a box and an area by their rectangles. An area and a search
    // object are unequal.
    if (box && other_box)
        return *box == *other_box;
    if (area() && other.area())
        return *area() == *other.area();
    return !area() && !other.area() && *object() == *other.object();
}

std::size_t SearchTarget::hash() const
{
    // A box hashes as its area because it can equal a plain area, and equal targets need equal
    // hashes.
    return area() ? std::hash<Area>()(*area()) : object()->hash();
}

std::string joined_forms(const std::vector<SearchTarget>& targets, std::string_view separator,
                         std::string (SearchTarget::*form)() const)
{
    std::vector<std::string> forms;
    for (const SearchTarget& target : targets)
        forms.push_back((target.*form)());
    return join(forms, separator);
}

}
