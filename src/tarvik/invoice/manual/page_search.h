#pragma once

#include "tarvik/base/errors.h"
#include "tarvik/invoice/invoice_data.h"
#include "tarvik/invoice/manual/keywords.h"
#include "tarvik/logging/logger.h"
#include "tarvik/logging/scoped_setting.h"
#include "tarvik/pdf/pdf_robot.h"
#include "tarvik/search/errors.h"
#include "tarvik/search/objects.h"

#include <string>
#include <vector>

namespace tarvik {

using Boxes = std::vector<BoundBox>;

Logger& logger_of_finder(const std::string& name);

// How the finders of single fields search the pages: all of them with the same words for the same kinds of
// search. They work on the robot's current page.
class PageSearch
{
public:
    PageSearch(PDFRobot& robot, Language language);

    const SearchKeywords& keywords() const { return get_keywords_by_language(language_); }
    Language language() const { return language_; }
    PDFRobot& robot() const { return robot_; }
    void set_page(int index) const
    {
        robot_.set_page(index);
    } // throws ValueError for a page that no field has
    int page_width() const { return robot_.page(*robot_.current_page()).width(); }
    int page_height() const { return robot_.page(*robot_.current_page()).height(); }

    // Runs one finder on pages without masks and working areas. When its search fails, there is no result.
    template <class Finder>
    auto run(const std::string& name, Finder finder) const -> decltype(finder())
    {
        Logger& logger = logger_of_finder(name);
        logger.debug("Searching for " + name);
        SettingScope whole_page(robot_.clear_working_area_and_screen_masks());
        try {
            return finder();
        } catch (const SearchObjectError& error) {
            logger.warning("SearchObjectError while searching for " + name + ": " + error.what());
        } catch (const ValueError& error) {
            logger.exception("Error while searching for " + name, error);
        } catch (const TypeError& error) {
            logger.exception("Error while searching for " + name, error);
        } catch (const WorkingAreaError& error) { // the area lies outside the page
            logger.exception("Error while searching for " + name, error);
        }
        return {};
    }

    Boxes all(const std::vector<SearchTarget>& objects) const;        // a failure ends the finder
    Boxes all_if_any(const std::vector<SearchTarget>& objects) const; // a failure is no result
    // The first match right of a keyword, or else the first one below it.
    static SearchTarget right_or_below(const SearchTarget& object, const BoundBox& keyword,
                                       TableAnchor column_alignment = TableAnchor::LEFT);

    // Both are undone at the end of the block.
    SettingScope within(const Area& area) const; // cut at the edges of the page
    std::unique_ptr<SettingScope> hiding(const std::vector<Area>& places, const std::string& group) const;

private:
    Boxes search(const std::vector<SearchTarget>& objects, bool ignore_failures) const;

    PDFRobot& robot_;
    const Language language_;
};

std::optional<BoundBox> one_box(const Boxes& boxes); // throws ValueError for several

std::vector<SearchTarget> keyword_objects(const std::vector<std::string>& keywords);
// The first keyword of the list that is there.
SearchTarget first_keyword(const std::vector<std::string>& keywords, std::optional<int> element_index = 0);
// The first pattern of the list that matches.
SearchTarget any_pattern(const std::vector<std::string>& patterns, std::optional<int> element_index = {});

// What the first group of the pattern matched, with which the box was found. Throws ValueError without one.
std::string group_1(const BoundBox& box);
std::string without_spaces(const std::string& text);

// The place of each field that has a value.
std::vector<Area> places_of(const std::vector<InvoiceField<std::string>>& fields);

Boxes deduplicate_boxes(const Boxes& boxes);                // keeps the first of equal ones
Boxes deduplicate_boxes_by_regex_match(const Boxes& boxes); // keeps the last with a text, in reading order

}
