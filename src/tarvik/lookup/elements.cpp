#include "tarvik/lookup/elements.h"

#include "tarvik/base/exceptions.h"
#include "tarvik/base/printed.h"
#include "tarvik/geometry/hidden_texts.h"
#include "tarvik/logging/shown_secrets.h"
#include "tarvik/lookup/free_space.h"
#include "tarvik/lookup/text_pattern.h"
#include "tarvik/recognition/told_controls.h"
#include "tarvik/text/normalize.h"

#include <algorithm>

namespace tarvik {

namespace {

using Boxes = std::vector<BoundBox>;

constexpr const char* RULES = "|14"; // counts up when the same search begins to give other boxes

template <class Search>
Boxes remembered(const CacheContextPtr& context, const Screen& screen, Search search)
{
    if (auto known = context->find())
        return *std::move(known);
    Boxes boxes = search();
    const std::vector<Area> secrets = logging::secret_places(screen); // the cache outlives the run
    if (secrets.empty() || without_texts(boxes, secrets) == boxes)
        context->save(boxes);
    return boxes;
}

void attach_regex_matches(Boxes& boxes, const std::string& regex)
{
    TextPattern pattern(regex);
    for (BoundBox& box : boxes) {
        auto match = pattern.search(box.text);
        box.regex_match = match ? std::make_shared<const RegexMatch>(*std::move(match)) : nullptr;
    }
}

// Tabs and the buttons of a bar may stand so close that they are read as one line. The gaps between them are
// still wider than the blanks of a text.
bool stands_apart(const BoundBox& found, const UIGroup& group)
{
    std::vector<Area> row;
    for (const BoundBox& box : group.text_boxes())
        if (box.text_type == BBoxExtraConstants::TEXT_TYPE_WORD && box.y_min < found.center_point().y &&
            found.center_point().y < box.y_max)
            row.push_back(box);
    std::ranges::sort(row, {}, &Area::x_min);

    constexpr double LEAST_GAP = 0.6, USUAL_BLANK = 0.5; // in heights of a line
    std::optional<int> nearest;
    std::vector<int> blanks;
    for (std::size_t i = 1; i < row.size(); ++i) {
        const int gap = row[i].x_min - row[i - 1].x_max;
        if (row[i].x_min == found.x_min || row[i - 1].x_max == found.x_max)
            nearest = std::min(nearest.value_or(gap), gap);
        else
            blanks.push_back(gap);
    }
    const auto middle = blanks.begin() + static_cast<std::ptrdiff_t>(blanks.size() / 2);
    std::ranges::nth_element(blanks, middle);
    const double usual = USUAL_BLANK * found.height(),
                 blank = blanks.empty() ? usual : std::min<double>(*middle, usual);
    return nearest && *nearest >= LEAST_GAP * found.height() && 2 * *nearest >= 3 * blank;
}

// What an icon or a check box must be beyond its label.
bool fits(const BoundBox& box, const InternalElement& element)
{
    if (auto* icon = dynamic_cast<const Icon*>(&element); icon && icon->category)
        return box.icon_info && box.icon_info->category == *icon->category;
    if (auto* check_box = dynamic_cast<const CheckBox*>(&element); check_box && check_box->is_checked)
        return box.checkbox_state() == check_box->is_checked;
    return true;
}

}

ElementSearch::ElementSearch(std::shared_ptr<RecognitionService> recognition,
                             std::shared_ptr<BaseCacheService> cache,
                             std::shared_ptr<const SearchTextService> text_search,
                             std::shared_ptr<const SubImageSearchService> sub_image_search,
                             const UserConfig& user_config)
    : recognition_(std::move(recognition)), cache_(std::move(cache)), text_search_(std::move(text_search)),
      sub_image_search_(std::move(sub_image_search)), user_config_(user_config)
{
}

Boxes ElementSearch::find_by_text(const Screen& screen, const InternalElement& element,
                                  const WorkingAreaSettings& area) const
{
    auto search = [&] { return search_text(screen, element, area); };
    // Nobody knows what a user's function does next time.
    if (has(element.find_method, FindMethod::USER_NORMALIZATION) && user_config_.text_normalization())
        return search();
    return remembered(cache_->create_text_search_context(screen, element, area.working_area,
                                                         group_for(screen, element, area)),
                      screen, search);
}

// The cache's data group with whatever else changes the result of a text search.
std::string ElementSearch::group_for(const Screen& screen, const InternalElement& element,
                                     const WorkingAreaSettings& area) const
{
    std::string group = cache_data_group + RULES;
    if (element.ui_element_type != UIElementType::TEXT_ELEMENT)
        if (const Boxes told = recognition_->told_controls(screen); !told.empty())
            group += "|told=" + merge_bboxes(told).sha1_hash();
    if (area.box_to_filter)
        group += "|without=" + area.box_to_filter->sha1_hash();
    if (std::string symbols = added_unidecode_symbols(); !symbols.empty())
        group += "|symbols=" + symbols;
    if (auto threshold = user_config_.text_similarity_threshold())
        group += "|threshold=" + printed(*threshold);
    if (has(element.find_method, FindMethod::AUTO))
        for (FindMethod method : user_config_.text_find_strategy())
            group += "|" + printed(method);
    return group;
}

Boxes ElementSearch::search_text(const Screen& screen, const InternalElement& element,
                                 const WorkingAreaSettings& area) const
{
    auto groups = recognition_->get_element_predictions(screen, element.ui_element_type, area);
    if (element.ui_element_type != UIElementType::PREDICT_ELEMENT)
        std::erase_if(groups,
                      [&](const UIGroupPtr& group) { return group->type() != element.ui_element_type; });

    Boxes boxes;
    if (element.text.empty()) {
        for (const UIGroupPtr& group : groups)
            boxes.push_back(group->bbox());
    } else {
        for (const TextMatch& match : text_search_->find_element(element.text, groups, element.find_method))
            for (BoundBox& box : match.group->get_bound_box_with_text(match.scores, element.find_method)) {
                const bool is_apart = match.likeness == Likeness::part && stands_apart(box, *match.group);
                note_likeness(box, is_apart ? Likeness::whole : match.likeness, match.group->whole_texts());
                boxes.push_back(std::move(box));
            }
        if (!boxes.empty() && has(element.find_method, FindMethod::REGEX))
            attach_regex_matches(boxes, element.text);
    }
    std::erase_if(boxes, [&](const BoundBox& box) { return !fits(box, element); });
    return boxes;
}

Boxes ElementSearch::find_by_image(const Screen& screen, const Image& element,
                                   const WorkingAreaSettings& area) const
{
    // The places on the whole screen are kept, so they serve every working area.
    auto context = cache_->create_image_search_context(screen, element, {}, cache_data_group + RULES);
    auto search = [&] {
        try {
            return sub_image_search_->find_k_best_matches_of_subimage(screen, element.image,
                                                                      element.matching_threshold);
        } catch (const ImageError& error) {
            throw ImageError(element.text_form() + ": " + error.message());
        }
    };
    return filter_boxes_by_working_area(remembered(context, screen, search), area);
}

bool ElementSearch::is_in_open_list(const Screen& screen, const Area& box) const
{
    return is_in_told_list(box, recognition_->told_controls(screen));
}

Tilt ElementSearch::tilt(const Screen& screen) const
{
    return recognition_->tilt(screen);
}

bool ElementSearch::is_label_told(const Screen& screen, const Area& field) const
{
    return std::ranges::any_of(recognition_->told_controls(screen), [&](const BoundBox& control) {
        return !control.text_boxes.empty() && holds_most_of(field, control);
    });
}

Boxes ElementSearch::labels_of_hidden_fields(const Screen& screen) const
{
    Boxes labels = recognition_->told_controls(screen);
    std::erase_if(labels,
                  [](const BoundBox& box) { return box.label != TarvikCoreElementLabels::TEXT_ELEMENT; });
    return labels;
}

BoundBox ElementSearch::find_free_space(const Screen& screen, const Boxes& masks,
                                        const std::optional<BoundBox>& working_area, int lod,
                                        int margin) const
{
    auto context = cache_->create_search_context(screen, UIElementType::EMPTY_SPACE, working_area,
                                                 cache_data_group, {printed(lod), printed(margin)});
    return remembered(
               context, screen,
               [&] {
                   auto data = recognition_->get_raw_data(screen, true, true).data;
                   Boxes occupied = masks;
                   occupied.insert(occupied.end(), data->ocr_data.begin(), data->ocr_data.end());
                   occupied.insert(occupied.end(), data->ouir_data.begin(), data->ouir_data.end());
                   FreeSpaceGrid grid(occupied, working_area, {screen.width(), screen.height()}, lod, margin);
                   return Boxes{grid.pick(margin)};
               })
        .at(0);
}

int ElementSearch::count(const Screen& screen, const std::optional<std::vector<UIElementType>>& types,
                         const std::vector<std::string>& exclude_texts) const
{
    // Icons count only when they are asked for.
    bool with_icons = types && std::ranges::find(*types, UIElementType::ICON_ELEMENT) != types->end();
    auto groups = recognition_->get_element_predictions(screen, with_icons ? UIElementType::ICON_ELEMENT
                                                                           : UIElementType::PREDICT_ELEMENT);
    std::ranges::copy(recognition_->get_element_predictions(screen, UIElementType::TEXT_ELEMENT),
                      std::back_inserter(groups));
    if (types)
        std::erase_if(groups, [&](const UIGroupPtr& group) {
            return std::ranges::find(*types, group->type()) == types->end();
        });

    std::vector<UIGroupPtr> excluded;
    for (const std::string& text : exclude_texts)
        for (const TextMatch& match :
             text_search_->find_by_substring({text, normalize_string(text), groups, true}))
            excluded.push_back(match.group);
    return static_cast<int>(std::ranges::count_if(groups, [&](const UIGroupPtr& group) {
        return std::ranges::find(excluded, group) == excluded.end();
    }));
}

}
