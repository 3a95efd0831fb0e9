/*
 * Ties the names scripts use to the members of the search objects, and walks over them. An
 * overload of options_of gives the options of a kind as a tuple, picked by the type of a pointer
 * that is not read. One for_each_option visits the options of a kind known at compile time; the
 * other finds the kind of an object at run time and adds the member's value.
 */
#pragma once

#include "tarvik/search/objects.h"

#include <optional>
#include <string>
#include <tuple>
#include <type_traits>

// What scripts can say of each kind of search object, in the order of its constructor. From this table follow
// the constructors and attributes in Python, the key of the search cache, and the fields of the editor with
// all that it does to them.
namespace tarvik {

// M is the type of the member and Given the type scripts pass. They differ where a value has to be
// converted on its way in, as with the category of an Icon.
template <class Owner, class M, class Given = M>
struct SearchOption
{
    const char* name;      // as scripts give it
    const char* attribute; // as they read it
    M Owner::*member;
    std::optional<Given> default_value; // nothing: that of its type; without one, it must be given

    // type_identity_t keeps the default out of template deduction. Given then falls back to M, and
    // a plain true or 0.85 converts to it.
    SearchOption(const char* name, const char* attribute, M Owner::*member,
                 std::optional<std::type_identity_t<Given>> default_value = {})
        : name(name), attribute(attribute), member(member), default_value(std::move(default_value))
    {
    }

    bool is_default(const M& value) const
    {
        // Without a stated default, M() counts: false for strict, but true for same_row, which
        // states it. Where the types differ, or M cannot be built from nothing as with
        // SearchTarget, the value is reported as not default.
        if constexpr (std::is_same_v<M, Given> && std::is_default_constructible_v<M>)
            return value == default_value.value_or(M());
        else
            return false;
    }
};

namespace search_options {

// label and regex are two script names for the same member, and both are read back as text.
inline const SearchOption label("label", "text", &InternalElement::text);
inline const SearchOption regex("regex", "text", &InternalElement::text);
inline const SearchOption find_method("find_method", "find_method", &InternalElement::find_method,
                                      FindMethod::AUTO);
inline const SearchOption strict("strict", "strict", &InternalElement::strict);
inline const SearchOption element_index("element_index", "element_index", &InternalElement::element_index);
inline const SearchOption is_checked("is_checked", "is_checked", &CheckBox::is_checked);
// The template arguments are spelled out because deduction would make Given the same as M, while
// scripts give a string here.
inline const SearchOption<Icon, std::optional<IconCategory>, std::optional<std::string>>
    category("category", "category", &Icon::category);

inline const SearchOption object_to_find("object_to_find", "object_to_find",
                                         &PositionalSearchObject::object_to_find);
inline const SearchOption reference("reference", "reference", &PositionalSearchObject::reference);
// Given as same_row but read as same_alignment, the member's name.
inline const SearchOption same_row("same_row", "same_alignment", &PositionalSearchObject::same_alignment,
                                   true);
inline const SearchOption column_alignment("column_alignment", "column_alignment",
                                           &AboveOrBelowBase::column_alignment, TableAnchor::LEFT);
// Scripts see the same name as for element_index above, but the member belongs to another class,
// so it needs an option of its own.
inline const SearchOption place("element_index", "element_index", &PositionalSearchObject::element_index);

}

inline auto options_of(const Text*)
{
    using namespace search_options;
    // The order in the tuple carries meaning, as it is that of the constructor's arguments.
    return std::tuple(label, find_method, element_index);
}

inline auto options_of(const RegexText*)
{
    using namespace search_options;
    // The index comes before find_method here, the other way round than for Text.
    return std::tuple(regex, element_index, find_method);
}

inline auto options_of(const Number*)
{
    return std::tuple(search_options::element_index);
}

// Serves the plain controls. CheckBox and Icon have overloads of their own, which add one more
// option at the end.
template <SearchObjectType TYPE, UIElementType UI_TYPE>
auto options_of(const Control<TYPE, UI_TYPE>*)
{
    using namespace search_options;
    return std::tuple(label, find_method, strict, element_index);
}

inline auto options_of(const CheckBox*)
{
    using namespace search_options;
    return std::tuple(label, find_method, strict, element_index, is_checked);
}

inline auto options_of(const Icon*)
{
    using namespace search_options;
    return std::tuple(label, find_method, strict, element_index, category);
}

inline auto options_of(const Image*) // behind the picture, which has many forms
{
    // 0.85 also stands in the constructors of Image. Change both together, or is_default judges by
    // another value than the constructors use.
    return std::tuple(
        SearchOption("matching_threshold", "matching_threshold", &Image::matching_threshold, 0.85),
        SearchOption("element_index", "element_index", &Image::element_index));
}

// Serves OnTheLeft and OnTheRight through their base. For the other positional kinds the overloads
// below are the closer match.
inline auto options_of(const PositionalSearchObject*)
{
    using namespace search_options;
    return std::tuple(object_to_find, reference, same_row, place);
}

inline auto options_of(const AboveOrBelowBase*)
{
    using namespace search_options;
    return std::tuple(object_to_find, reference, column_alignment, place);
}

inline auto options_of(const ClosestElement*)
{
    using namespace search_options;
    // No alignment or index: the constructor of ClosestElement fixes both.
    return std::tuple(object_to_find, reference);
}

inline auto options_of(const CustomBox*)
{
    return std::tuple(SearchOption("element", "element_to_find", &CustomBox::element_to_find),
                      SearchOption("x_min_offset", "x_min_offset", &CustomBox::x_min_offset),
                      SearchOption("y_min_offset", "y_min_offset", &CustomBox::y_min_offset),
                      SearchOption("x_max_offset", "x_max_offset", &CustomBox::x_max_offset),
                      SearchOption("y_max_offset", "y_max_offset", &CustomBox::y_max_offset));
}

inline auto options_of(const BaseLargestSize*)
{
    return std::tuple(SearchOption("object_to_find", "object_to_find", &BaseLargestSize::object_to_find),
                      SearchOption("tolerance", "tolerance", &BaseLargestSize::tolerance),
                      SearchOption("element_index", "element_index", &BaseLargestSize::element_index));
}

// Calls `visit(option)` for each option of a kind.
template <class Kind>
void for_each_option(auto visit)
{
    // The null pointer just selects the overload. The comma fold visits the options from left to
    // right.
    std::apply([&](const auto&... option) { (visit(option), ...); },
               options_of(static_cast<const Kind*>(nullptr)));
}

// Calls `visit(option, value)` for each option of an object, whatever its kind.
void for_each_option(const SearchObject& object, auto visit)
{
    // Returns whether the object is of this kind, which ends the search for the kind below.
    const auto is_a = [&]<class Kind>(std::type_identity<Kind>) {
        auto* kind = dynamic_cast<const Kind*>(&object);
        // The visitor gets values of many types, so it must be generic. The member may belong to a
        // base of Kind.
        if (kind)
            for_each_option<Kind>([&](const auto& option) { visit(option, kind->*option.member); });
        return kind != nullptr;
    };
    // The fold with || stops at the first kind that fits, so an object's options are not visited a
    // second time through its base.
    const auto is_any = [&]<class... Kind>(std::type_identity<Kind>... kind) { return (is_a(kind) || ...); };
    using std::type_identity;
    // Derived kinds must stand before their bases. With PositionalSearchObject ahead of
    // AboveOrBelowBase, an Above would show same_row instead of column_alignment. An object that
    // fits no kind gets no visit.
    is_any(type_identity<RegexText>(), type_identity<Text>(), type_identity<Number>(), type_identity<Input>(),
           type_identity<Button>(), type_identity<RadioButton>(), type_identity<Toggle>(),
           type_identity<TextArea>(), type_identity<CheckBox>(), type_identity<Icon>(),
           type_identity<Image>(), type_identity<AboveOrBelowBase>(), type_identity<ClosestElement>(),
           type_identity<PositionalSearchObject>(), type_identity<CustomBox>(),
           type_identity<BaseLargestSize>());
}

}
