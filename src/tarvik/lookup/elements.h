#pragma once

#include "tarvik/cache/cache_service.h"
#include "tarvik/lookup/sub_image.h"
#include "tarvik/lookup/texts.h"
#include "tarvik/recognition/recognition_service.h"

namespace tarvik {

// Finds single elements and free places on a screen. Each answer is kept in the search cache, so that the
// same question about the same screen costs neither recognition nor matching.
class ElementSearch
{
public:
    ElementSearch(std::shared_ptr<RecognitionService> recognition, std::shared_ptr<BaseCacheService> cache,
                  std::shared_ptr<const SearchTextService> text_search,
                  std::shared_ptr<const SubImageSearchService> sub_image_search,
                  const UserConfig& user_config);

    std::string cache_data_group; // tells results apart whose texts come from elsewhere than recognition

    // In no order and without regard to the element's index. Only what is recognised as such an element.
    std::vector<BoundBox> find_by_text(const Screen& screen, const InternalElement& element,
                                       const WorkingAreaSettings& area) const;
    std::vector<BoundBox> find_by_image(const Screen& screen, const Image& element,
                                        const WorkingAreaSettings& area) const;

    Tilt tilt(const Screen& screen) const; // of a scanned page

    // Of fields that are out of view, as the target tells.
    std::vector<BoundBox> labels_of_hidden_fields(const Screen& screen) const;
    bool is_in_open_list(const Screen& screen, const Area& box) const; // as far as the target tells
    bool is_label_told(const Screen& screen, const Area& field) const; // by the target

    BoundBox find_free_space(const Screen& screen, const std::vector<BoundBox>& masks,
                             const std::optional<BoundBox>& working_area, int lod, int margin) const;
    int count(const Screen& screen, const std::optional<std::vector<UIElementType>>& types,
              const std::vector<std::string>& exclude_texts) const;

private:
    std::vector<BoundBox> search_text(const Screen& screen, const InternalElement& element,
                                      const WorkingAreaSettings& area) const;
    std::string group_for(const Screen& screen, const InternalElement& element,
                          const WorkingAreaSettings& area) const;

    std::shared_ptr<RecognitionService> recognition_;
    std::shared_ptr<BaseCacheService> cache_;
    std::shared_ptr<const SearchTextService> text_search_;
    std::shared_ptr<const SubImageSearchService> sub_image_search_;
    const UserConfig& user_config_;
};

}
