/*
 * Builds a search for an element the user chose and tries it on the screenshot before giving it
 * out. search_for() picks what to look for: a picture, a fixed area, or a kind with its text. With
 * a reference, relative_searches() wraps that into searches beside it, after the reference itself
 * was resolved in the same way. leading_to() runs the candidates in order and returns the first
 * whose result covers the element's place, with an index where one is needed. The element's offset
 * box goes around the outcome last.
 */
#include "editor/core/screen/search_object_convertor.h"

#include "tarvik/lookup/objects.h"
#include "tarvik/robot/service_factory.h"
#include "tarvik/search/objects.h"

#include <algorithm>
#include <map>

namespace tarvik::editor {

namespace {

using Search = std::function<SearchTarget(std::optional<int> element_index)>;

// A text that was read together with its neighbours can be a few pixels higher.
constexpr double LEAST_COMMON_SHARE = 0.7;

template <class Element>
SearchTarget labelled(const std::string& text, std::optional<int> element_index)
{
    Element element(text);
    element.element_index = element_index;
    return element;
}

// Ranges that only touch do not overlap.
bool overlap(int min, int max, int other_min, int other_max)
{
    return max > other_min && other_max > min;
}

// Aligned with the reference, and if that does not lead there, anywhere on this side of it.
template <class Side, class Alignment>
std::vector<Search> on_side(const SearchTarget& object, const SearchTarget& reference, Alignment aligned,
                            Alignment anywhere)
{
    std::vector<Search> searches;
    // Each search copies what it needs, since it runs after this function has returned. The order
    // counts: leading_to() takes the first that succeeds, so the aligned one wins over the looser
    // one.
    for (Alignment alignment : {aligned, anywhere})
        searches.push_back([=](std::optional<int> element_index) -> SearchTarget {
            return Side(object, reference, alignment, element_index);
        });
    return searches;
}

std::vector<Search> relative_searches(const Area& place, const SearchTarget& object,
                                      const Area& reference_place, const SearchTarget& reference)
{
    bool in_column = overlap(place.x_min, place.x_max, reference_place.x_min, reference_place.x_max),
         in_row = overlap(place.y_min, place.y_max, reference_place.y_min, reference_place.y_max);
    // Left or right only if the two share rows but no columns. For x 0 to 50, y 10 to 30 against x
    // 60 to 100, y 15 to 35, the rows overlap and the columns don't, and 0 < 60 gives OnTheLeft.
    // Boxes that overlap both ways or not at all fall through to above or below, where an equal
    // y_min counts as below.
    if (in_row && !in_column)
        return place.x_min < reference_place.x_min ? on_side<OnTheLeft>(object, reference, true, false)
                                                   : on_side<OnTheRight>(object, reference, true, false);
    return place.y_min < reference_place.y_min
               ? on_side<Above>(object, reference, TableAnchor::LEFT, TableAnchor::NONE)
               : on_side<Below>(object, reference, TableAnchor::LEFT, TableAnchor::NONE);
}

SearchTarget in_offset_box(const SearchTarget& object, const OffsetBox& offset)
{
    return offset ? CustomBox(object, offset.left, offset.top, offset.right, offset.bottom) : object;
}

}

SearchTarget search_object_factory(TarvikCoreElementLabels label, const std::vector<std::string>& texts,
                                   std::optional<int> element_index)
{
    using enum TarvikCoreElementLabels;
    static const std::map<TarvikCoreElementLabels, SearchTarget (*)(const std::string&, std::optional<int>)>
        FACTORIES{
            {TEXT_ELEMENT, labelled<Text>},          {BUTTON_ELEMENT, labelled<Button>},
            {ICON_ELEMENT, labelled<Icon>},          {INPUT_ELEMENT, labelled<Input>},
            {CHECK_BOX_ELEMENT, labelled<CheckBox>}, {RADIO_BUTTON_ELEMENT, labelled<RadioButton>},
            {TOGGLE_ELEMENT, labelled<Toggle>},      {TEXT_AREA_ELEMENT, labelled<TextArea>},
        };
    auto factory = FACTORIES.find(label);
    if (factory == FACTORIES.end())
        throw ValueError("Unknown label: " + std::string(enum_text(label)));
    return factory->second(longest_text(texts), element_index);
}

SearchObjectConvertor::SearchObjectConvertor(std::shared_ptr<TarvikService> session, Screen screenshot)
    : session_(std::move(session)), screenshot_(std::move(screenshot))
{
}

SearchTarget SearchObjectConvertor::operator()(const ScreenElementModel& element,
                                               const ScreenElementModel* reference, Preference preference,
                                               Preference reference_preference) const
{
    // The offset box is put on after the search was checked, because leading_to() compares with
    // the element's own box.
    return in_offset_box(reference ? beside(element, *reference, preference, reference_preference)
                                   : alone(element, preference),
                         element.offset_box());
}

SearchTarget SearchObjectConvertor::beside(const ScreenElementModel& element,
                                           const ScreenElementModel& reference, Preference preference,
                                           Preference reference_preference) const
{
    // Passes no further reference, so this ends after one step. An anchor that can't be found
    // throws here, before the element is searched for.
    SearchTarget anchor = (*this)(reference, nullptr, reference_preference);
    return leading_to(element.bound_box(),
                      relative_searches(element.bound_box(), search_for(element, preference)({}),
                                        reference.bound_box(), anchor),
                      preference == Preference::WITHOUT_TEXT);
}

SearchTarget SearchObjectConvertor::alone(const ScreenElementModel& element, Preference preference) const
{
    return leading_to(element.bound_box(), {search_for(element, preference)});
}

SearchObjectConvertor::Search SearchObjectConvertor::search_for(const ScreenElementModel& element,
                                                                Preference preference) const
{
    const auto label = element.bound_box().label;
    const auto texts = preference == Preference::WITHOUT_TEXT ? std::vector<std::string>() : element.texts();
    const bool is_drawn = element.origin() == ScreenElementOrigin::USER,
               is_bare_icon = label == TarvikCoreElementLabels::ICON_ELEMENT && longest_text(texts).empty();
    // Comes before the check for drawn elements, so Preference::IMAGE gives a picture of a drawn
    // one too. The picture is cut once, and each call copies it to set its own index.
    if (preference == Preference::IMAGE || (is_bare_icon && !is_drawn))
        return [picture = Image(element.crop_box_from_image(screenshot_))](std::optional<int> element_index) {
            Image image = picture;
            image.element_index = element_index;
            return SearchTarget(image);
        };
    if (is_drawn) {
        const Area& box = element.bound_box();
        // A fixed area is a single place, so the index is ignored. The coordinates are copied,
        // because the search must not depend on the element's lifetime.
        return [area = Area(box.x_min, box.y_min, box.x_max, box.y_max)](auto) { return SearchTarget(area); };
    }
    return
        [=](std::optional<int> element_index) { return search_object_factory(label, texts, element_index); };
}

SearchTarget SearchObjectConvertor::leading_to(const Area& place, const std::vector<Search>& searches,
                                               bool lasting) const
{
    auto common_share = [&](const Area& box) { return place.iou(box); };
    const auto service = session_->robot()->ser_fact()->search_object_service();
    for (const Search& search : searches) {
        const SearchTarget object = search({});
        const std::vector<BoundBox> found = service->process_search_object(screenshot_, object, true, true);
        auto closest = std::ranges::max_element(found, {}, common_share);
        // An empty result goes on to the next search, as does a best box below 0.7. Of three boxes
        // with shares 0.1, 0.85 and 0 the second wins, and the search is built again with index 1,
        // its position in found. A single hit needs no index unless lasting asks for one, which
        // then is 0.
        if (closest != found.end() && common_share(*closest) >= LEAST_COMMON_SHARE)
            return found.size() == 1 && !lasting ? object : search(static_cast<int>(closest - found.begin()));
    }
    throw ValueError("Object not found");
}

}
