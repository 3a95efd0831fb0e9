/*
 * Describes a search for a text or an image by a list of details that tells it from other
 * searches, and hands that list to create_search_context, which each kind of service supplies.
 * Both ways end in add_conditions, which appends the options that were set. The null service
 * ignores the details and gives a context that remembers nothing.
 */
#include "tarvik/cache/cache_service.h"

#include "tarvik/base/printed.h"
#include "tarvik/search/options.h"
#include "tarvik/text/normalize.h"

#include <fmt/format.h>

#include <set>

namespace tarvik {

namespace {

// Whatever else was asked for makes it another search. Some options stand in the key in a form of their own,
// others only choose among the boxes that were found.
void add_conditions(ValueList& details, const SearchObject& object, ValueMap conditions = {})
{
    static const std::set<std::string_view> ELSEWHERE{"label",  "regex",         "find_method",
                                                      "strict", "element_index", "matching_threshold"};
    // An option that is set to its default counts as not set, so both ways of writing the same
    // search give the same details. A condition that came in with the call wins over an option of
    // the same name.
    for_each_option(object, [&](const auto& option, const auto& value) {
        if (!option.is_default(value) && !ELSEWHERE.contains(option.name) &&
            !conditions.contains(option.name))
            conditions.set(option.name, printed(std::optional(value)));
    });
    // Without conditions no empty map is added; the list just ends earlier.
    if (!conditions.empty())
        details.push_back(std::move(conditions));
}

}

CacheContextPtr BaseCacheService::create_text_search_context(const Screen& source_image,
                                                             const InternalElement& element,
                                                             const std::optional<BoundBox>& working_area,
                                                             const std::string& data_group)
{
    // Patterns stay as they are: `a.b` and `a . b` find different texts.
    std::string text =
        has(element.find_method, FindMethod::REGEX) ? element.text : normalize_string(element.text);
    ValueList details{
        fmt::format("{}-{}", printed(element.find_method), static_cast<int>(element.find_method)), text,
        element.text.empty()}; // any text, or one of which nothing is left to compare
    // The extra information goes in whole, whether or not it equals a default. add_conditions
    // works on its own copy, so the element stays as it is.
    add_conditions(details, element, element.extra_info);
    return create_search_context(source_image, element.ui_element_type, working_area, data_group, details);
}

CacheContextPtr BaseCacheService::create_image_search_context(const Screen& source_image,
                                                              const Image& element,
                                                              const std::optional<BoundBox>& working_area,
                                                              const std::string& data_group)
{
    // The threshold is written here even at its default, which is why add_conditions passes over
    // it.
    ValueList details{element.image.sha1(), element.matching_threshold};
    add_conditions(details, element);
    return create_search_context(source_image, UIElementType::SUB_IMAGE_ELEMENT, working_area, data_group,
                                 details);
}

namespace {

class NullCacheServiceSearchContext : public BaseCacheServiceSearchContext
{
    // Nothing instead of an empty list, which would say that a search had been made and found no
    // box.
    std::optional<std::vector<BoundBox>> find() override { return {}; }
    void save(const std::vector<BoundBox>&) override {}
};

}

CacheContextPtr NullCacheService::create_search_context(const Screen&, UIElementType,
                                                        const std::optional<BoundBox>&, const std::string&,
                                                        const ValueList&)
{
    // A real object and not a null pointer, so callers can use find and save without a case of
    // their own for the cache that is switched off.
    return std::make_unique<NullCacheServiceSearchContext>();
}

}
