#pragma once

#include "tarvik/search/search_object.h"

#include <vector>

namespace tarvik {

struct Combination : SearchObject
{
    std::vector<SearchTarget> objects;

    // <Or <Text 'Yes' FindMethod.AUTO/>, <Text 'OK' FindMethod.AUTO/>/>
    std::string text_form() const override;
    std::string debug_form() const override;
    bool equals(const SearchObject& other) const override;
    std::size_t hash() const override;

protected:
    Combination(SearchObjectType type, std::vector<SearchTarget> objects)
        : SearchObject(type), objects(std::move(objects))
    {
    }
};

// The first of its objects that is there.
struct Or : Combination
{
    explicit Or(std::vector<SearchTarget> objects)
        : Combination(SearchObjectType::OR_ELEMENT, std::move(objects))
    {
    }
};

// All of its objects; fails when one is missing.
struct And : Combination
{
    explicit And(std::vector<SearchTarget> objects)
        : Combination(SearchObjectType::AND_ELEMENT, std::move(objects))
    {
    }
};

// `a | b | c` is one Or of three. Areas enter a combination only through its constructor.
Or operator|(const SearchObjectPtr& a, const SearchObjectPtr& b);
And operator&(const SearchObjectPtr& a, const SearchObjectPtr& b);

template <std::derived_from<SearchObject> A, std::derived_from<SearchObject> B>
Or operator|(A a, B b)
{
    return SearchObjectPtr(std::make_shared<const A>(std::move(a))) | std::make_shared<const B>(std::move(b));
}

template <std::derived_from<SearchObject> A, std::derived_from<SearchObject> B>
And operator&(A a, B b)
{
    return SearchObjectPtr(std::make_shared<const A>(std::move(a))) & std::make_shared<const B>(std::move(b));
}

}
