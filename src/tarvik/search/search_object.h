#pragma once

#include "tarvik/constants/ui.h"
#include "tarvik/geometry/bound_box.h"

#include <concepts>
#include <functional>
#include <memory>
#include <string>
#include <tuple>
#include <type_traits>
#include <variant>
#include <vector>

namespace tarvik {

// What to find on a screen: a text, a button with a label, an element right of another. It searches nothing
// itself. Nobody changes one after it was built, so enclosing objects and threads share it.
struct SearchObject
{
    explicit SearchObject(SearchObjectType element_type) : element_type(element_type) {}
    virtual ~SearchObject() = default;

    SearchObjectType element_type;

    virtual std::string text_form() const = 0; // <Button 'OK' FindMethod.AUTO/>; logs and errors name it so
    virtual std::string debug_form() const { return text_form(); }

    // Most kinds compare what they look for; the others equal only the very same object.
    virtual bool equals(const SearchObject& other) const { return this == &other; }
    virtual std::size_t hash() const { return std::hash<const void*>()(this); }

    friend bool operator==(const SearchObject& a, const SearchObject& b) { return a.equals(b); }

protected:
    SearchObject(const SearchObject&) = default;
    SearchObject& operator=(const SearchObject&) = default;

    std::string kind_name() const;
};

// Makes the objects of a class equal when these members are.
#define TARVIK_EQUAL_BY(Class, ...)                                                                          \
    auto looked_for() const                                                                                  \
    {                                                                                                        \
        return std::tie(__VA_ARGS__);                                                                        \
    }                                                                                                        \
    bool equals(const SearchObject& other) const override                                                    \
    {                                                                                                        \
        auto* twin = dynamic_cast<const Class*>(&other);                                                     \
        return twin && looked_for() == twin->looked_for();                                                   \
    }                                                                                                        \
    std::size_t hash() const override                                                                        \
    {                                                                                                        \
        return hash_of(looked_for());                                                                        \
    }

template <class... T>
std::size_t hash_of(const std::tuple<T...>& values)
{
    std::size_t hash = 0;
    auto add = [&]<class V>(const V& value) { hash = hash * 31 + std::hash<V>()(value); };
    std::apply([&](const auto&... value) { (add(value), ...); }, values);
    return hash;
}

using SearchObjectPtr = std::shared_ptr<const SearchObject>;

// A search object or, in its place, an area or a box, which stands for exactly that rectangle. A search
// object may be given as a value: OnTheRight(Input(), Text("Name")).
class SearchTarget
{
public:
    using Content = std::variant<SearchObjectPtr, BoundBox, Area>;

    SearchTarget(SearchObjectPtr object); // throws TypeError when there is none
    SearchTarget(BoundBox box) : content_(std::move(box)) {}
    SearchTarget(Area area) : content_(area) {}
    template <std::derived_from<SearchObject> T>
    SearchTarget(std::shared_ptr<T> object) : SearchTarget(SearchObjectPtr(std::move(object)))
    {
    }
    template <std::derived_from<SearchObject> T>
    SearchTarget(T object) : content_(std::make_shared<const T>(std::move(object)))
    {
    }

    const Content& content() const { return content_; }
    SearchObjectPtr object() const; // null for an area
    const Area* area() const;       // a box too; null for a search object

    std::string text_form() const;
    std::string debug_form() const;
    bool operator==(const SearchTarget& other) const;
    std::size_t hash() const;

private:
    Content content_;
};

std::string joined_forms(const std::vector<SearchTarget>& targets, std::string_view separator,
                         std::string (SearchTarget::*form)() const = &SearchTarget::text_form);

}

template <>
struct std::hash<tarvik::SearchTarget>
{
    std::size_t operator()(const tarvik::SearchTarget& target) const { return target.hash(); }
};
