#include "tarvik/cache/cache_service.h"

#include "tarvik/text/normalize.h"

#include <fmt/format.h>

namespace tarvik {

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
    if (!element.extra_info.empty())
        details.push_back(element.extra_info);
    return create_search_context(source_image, element.ui_element_type, working_area, data_group, details);
}

CacheContextPtr BaseCacheService::create_image_search_context(const Screen& source_image,
                                                              const Image& element,
                                                              const std::optional<BoundBox>& working_area,
                                                              const std::string& data_group)
{
    return create_search_context(source_image, UIElementType::SUB_IMAGE_ELEMENT, working_area, data_group,
                                 {element.image.sha1(), element.matching_threshold});
}

namespace {

class NullCacheServiceSearchContext : public BaseCacheServiceSearchContext
{
    std::optional<std::vector<BoundBox>> find() override { return {}; }
    void save(const std::vector<BoundBox>&) override {}
};

}

CacheContextPtr NullCacheService::create_search_context(const Screen&, UIElementType,
                                                        const std::optional<BoundBox>&, const std::string&,
                                                        const ValueList&)
{
    return std::make_unique<NullCacheServiceSearchContext>();
}

}
