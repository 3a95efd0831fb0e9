#pragma once

#include "editor/core/screen/screen_element.h"
#include "editor/core/session/tarvik_service.h"
#include "tarvik/search/search_object.h"

#include <functional>
#include <memory>

namespace tarvik::editor {

// An element of the kind that the label names, with the longest of the texts. Throws ValueError for a label
// that no search object stands for.
SearchTarget search_object_factory(TarvikCoreElementLabels label, const std::vector<std::string>& texts,
                                   std::optional<int> element_index = {});

enum class Preference
{
    DEFAULT = 1, // the element's kind and text
    IMAGE,       // what it looks like
    WITHOUT_TEXT // only its kind
};

// Turns an element that the user points at into a search object, and makes sure that it finds this element on
// the same screenshot, and no other.
class SearchObjectConvertor
{
public:
    SearchObjectConvertor(std::shared_ptr<TarvikService> session, Screen screenshot);

    // With a reference, by its place relative to that element. Throws ValueError "Object not found" when no
    // search leads to the element.
    SearchTarget operator()(const ScreenElementModel& element, const ScreenElementModel* reference = nullptr,
                            Preference preference = Preference::DEFAULT,
                            Preference reference_preference = Preference::DEFAULT) const;

private:
    // A search that gives several elements, or the one with the index.
    using Search = std::function<SearchTarget(std::optional<int> element_index)>;

    SearchTarget beside(const ScreenElementModel& element, const ScreenElementModel& reference,
                        Preference preference, Preference reference_preference) const;
    SearchTarget alone(const ScreenElementModel& element, Preference preference) const;
    Search search_for(const ScreenElementModel& element, Preference preference) const;
    // The first of the searches that gives this place, made to give no other; with `lasting` also where more
    // elements come to stand there.
    SearchTarget leading_to(const Area& place, const std::vector<Search>& searches,
                            bool lasting = false) const;

    const std::shared_ptr<TarvikService> session_;
    const Screen screenshot_;
};

}
