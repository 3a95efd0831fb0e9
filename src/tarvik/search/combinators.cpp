#include "tarvik/search/combinators.h"

namespace tarvik {

namespace {

template <class Kind>
Kind joined(const SearchObjectPtr& a, const SearchObjectPtr& b)
{
    std::vector<SearchTarget> objects;
    for (const SearchObjectPtr& side : {a, b}) {
        if (auto* same_kind = dynamic_cast<const Kind*>(side.get()))
            objects.insert(objects.end(), same_kind->objects.begin(), same_kind->objects.end());
        else
            objects.push_back(side);
    }
    return Kind(std::move(objects));
}

}

std::string Combination::text_form() const
{
    return "<" + kind_name() + " " + joined_forms(objects, ", ") + "/>";
}

std::string Combination::debug_form() const
{
    return "<" + kind_name() + " (" + joined_forms(objects, ", ", &SearchTarget::debug_form) + ")/>";
}

bool Combination::equals(const SearchObject& other) const
{
    auto* combination = dynamic_cast<const Combination*>(&other);
    return combination && element_type == other.element_type && objects == combination->objects;
}

std::size_t Combination::hash() const
{
    std::size_t hash = 0;
    for (const SearchTarget& object : objects)
        hash = hash * 31 + object.hash();
    return hash;
}

Or operator|(const SearchObjectPtr& a, const SearchObjectPtr& b)
{
    return joined<Or>(a, b);
}

And operator&(const SearchObjectPtr& a, const SearchObjectPtr& b)
{
    return joined<And>(a, b);
}

}
