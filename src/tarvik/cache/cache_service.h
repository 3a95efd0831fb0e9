#pragma once

#include "tarvik/search/elements.h"
#include "tarvik/search/image.h"
#include "tarvik/services/service.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace tarvik {

// What one search found on one screen, earlier in this run or in another one.
class BaseCacheServiceSearchContext
{
public:
    virtual ~BaseCacheServiceSearchContext() = default;

    // Nothing = it was not searched yet; an empty list = it was, and there is no such thing. Neither `find`
    // nor `save` ever makes a search fail.
    virtual std::optional<std::vector<BoundBox>> find() = 0;
    virtual void save(const std::vector<BoundBox>& boxes) = 0;
};

using CacheContextPtr = std::unique_ptr<BaseCacheServiceSearchContext>;

// Remembers searches. What tells one from the next is the screen, the kind of element, the working area and
// the data group (where the texts come from, and all else that changes a result), then what the kind needs.
class BaseCacheService : public BaseService
{
public:
    explicit BaseCacheService(std::string robot_id) : BaseService("services", std::move(robot_id)) {}

    virtual CacheContextPtr create_search_context(const Screen& source_image, UIElementType element_type,
                                                  const std::optional<BoundBox>& working_area,
                                                  const std::string& data_group,
                                                  const ValueList& additional_information = {}) = 0;

    CacheContextPtr create_text_search_context(const Screen& source_image, const InternalElement& element,
                                               const std::optional<BoundBox>& working_area,
                                               const std::string& data_group);
    CacheContextPtr create_image_search_context(const Screen& source_image, const Image& element,
                                                const std::optional<BoundBox>& working_area,
                                                const std::string& data_group);
};

// Remembers nothing.
class NullCacheService : public BaseCacheService
{
public:
    using BaseCacheService::BaseCacheService;

    CacheContextPtr create_search_context(const Screen& source_image, UIElementType element_type,
                                          const std::optional<BoundBox>& working_area,
                                          const std::string& data_group,
                                          const ValueList& additional_information = {}) override;
};

}
