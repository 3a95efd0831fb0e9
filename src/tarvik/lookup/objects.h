#pragma once

#include "tarvik/lookup/object_tree.h"

namespace tarvik {

// Who answers the parts of a search.
struct SearchServices
{
    std::shared_ptr<RecognitionService> recognition;
    std::shared_ptr<const BaseWorkingArea> working_area;
    std::shared_ptr<BaseCacheService> cache;
    std::shared_ptr<const SearchTextService> text_search;
    std::shared_ptr<const SubImageSearchService> sub_image_search;
    std::shared_ptr<const PositionalSearchObjectService> positional;
    // On the target's present screen; nothing = only the picture is known.
    StandingOf standing_of = {};
    std::function<std::vector<BoundBox>()> shown_controls = {};
};

// Finds search objects on a screen that it is given: it takes no screenshots.
class SearchObjectService : public BaseService
{
public:
    SearchObjectService(std::string robot_id, SearchServices services,
                        const UserConfig& user_config = get_user_config());

    // The boxes of each object on the target's present screen, the one that is meant first; none where it was
    // not found. Throws TooManyElementsError when one object gives several boxes and only one is allowed. A
    // part that is missing, or an element index without element, is an IgnorableSearchObjectError, or counts
    // as not found when these errors are ignored.
    std::vector<std::vector<BoundBox>>
    process_list_search_objects(const Screen& screen, const std::vector<SearchTarget>& objects,
                                bool allow_many_boxes = false, bool ignore_search_object_exceptions = false);

    // The same of one object on any screen, in the order in which element indexes count.
    std::vector<BoundBox> process_search_object(const Screen& screen, const SearchTarget& object,
                                                bool allow_many_boxes = false,
                                                bool ignore_search_object_exceptions = false);

    // In no order and without regard to the element's index.
    std::vector<BoundBox> find_elements_by_text(const Screen& screen, const InternalElement& element);
    std::vector<BoundBox> find_elements_by_image(const Screen& screen, const Image& element);

    // Recognised elements and texts, without those that carry any of the texts.
    int get_number_of_elements_on_screen(const Screen& screen,
                                         const std::optional<std::vector<UIElementType>>& element_types = {},
                                         const std::vector<std::string>& exclude_texts = {});

    // A place that neither a text nor an element nor a mask covers. Throws RuntimeError when there is none.
    std::vector<BoundBox> find_non_occupied_space(const Screen& stable_screen,
                                                  const std::vector<BoundBox>& masks, int lod = 5,
                                                  int margin = 3);

    StandIns stand_ins = StandIns::texts;

    // Keeps the results of other sources of texts apart in the search cache.
    const std::string& cache_data_group() const { return elements_.cache_data_group; }
    void set_cache_data_group(std::string group) { elements_.cache_data_group = std::move(group); }

private:
    std::vector<BoundBox> find(const Screen& screen, const SearchTarget& object, bool allow_many_boxes,
                               bool ignore_search_object_exceptions, const StandingOf& standing_of);

    const std::shared_ptr<const BaseWorkingArea> working_area_;
    const std::shared_ptr<const PositionalSearchObjectService> positional_;
    const StandingOf standing_of_;
    const std::function<std::vector<BoundBox>()> shown_controls_;
    const std::shared_ptr<RecognitionService> recognition_;
    ElementSearch elements_;
};

}
