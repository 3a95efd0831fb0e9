/*
 * Finds the tax date and the due date with the help of dates that are already known. The tax date
 * is sought by its position next to the invoice date and due date, then by its keyword. The due
 * date is counted from the invoice date by a number of days, taken from the payment term or from
 * text near a keyword. Searches work on the current page, so a page is set before each of them.
 */
#include "tarvik/geometry/distance.h"
#include "tarvik/invoice/manual/finders.h"
#include "tarvik/invoice/utils.h"
#include "tarvik/text/date_text.h"
#include "tarvik/text/regex.h"

#include <algorithm>
#include <charconv>
#include <set>

namespace tarvik {

namespace {

using DateField = InvoiceField<Date>;

constexpr int MAX_DAYS = 3650;  // nobody waits longer for money
constexpr int SAME_COLUMN = 20; // pixels
const char* const MASK_GROUP = "__date_mask";

DateField date_field(const PageSearch& pages, const std::optional<BoundBox>& box, int page)
{
    if (!box)
        return {};
    // A pattern with groups holds the date in its first one, with other text around it; otherwise
    // the whole text is the date.
    bool has_group = box->regex_match && box->regex_match->group_count() > 0;
    auto time = convert_to_datetime(has_group ? group_1(*box) : box->text, {enum_text(pages.language())});
    return time ? DateField{time->date(), *box, page} : DateField();
}

// The whole text must be a number: "14" after 20 January gives 3 February, while "14 d", an empty
// text, an overflowing number or more than MAX_DAYS gives nothing.
std::optional<Date> days_after(const Date& date, std::string_view days)
{
    int count = 0;
    auto [end, error] = std::from_chars(days.data(), days.data() + days.size(), count);
    if (days.empty() || error != std::errc() || end != days.data() + days.size() || count > MAX_DAYS)
        return {};
    DateTime start({.year = date.year, .month = date.month, .day = date.day});
    return (start + std::chrono::hours(24) * count).date();
}

// The third date in the area that the other two span.
std::optional<BoundBox> between_dates(const PageSearch& pages, const BoundBox& one, const BoundBox& other)
{
    // With the two known dates hidden, the pattern can match just a further one. The area reaches
    // 10 beyond their common box on each side.
    auto hidden = pages.hiding({one, other}, MASK_GROUP);
    BoundBox both = merge_bboxes({one, other});
    SettingScope area = pages.within({both.x_min - 10, both.y_min - 10, both.x_max + 10, both.y_max + 10});
    Boxes found = pages.all({any_pattern(regex_keywords::DATE)});
    // Several candidates leave it open which one is meant, so none is taken and the caller tries
    // the column instead.
    if (found.size() > 1)
        logger_of_finder("TaxDateFinder").warning("found multiple tax-dates inside working area");
    return found.size() == 1 ? std::optional(found[0]) : std::nullopt;
}

// The third date in their column.
std::optional<BoundBox> above_or_below_dates(const PageSearch& pages, const BoundBox& one,
                                             const BoundBox& other)
{
    // Dates whose centres lie 20 or more apart sideways don't form a column.
    if (std::abs(one.center_point().x - other.center_point().x) >= SAME_COLUMN)
        return {};
    BoundBox both = merge_bboxes({one, other});
    auto hidden = pages.hiding({both}, MASK_GROUP);
    SearchTarget date = any_pattern(regex_keywords::DATE);
    TableAnchor column = TableAnchor::LEFT | TableAnchor::THRESHOLD;
    Boxes found = pages.all({Above(date, both, column, 0), Below(date, both, column, 0)});
    // Of the dates above and below, the one closest to the middle of the pair wins. An empty list
    // gives the end iterator, handled below.
    auto nearest = std::ranges::min_element(found, {}, [&](const BoundBox& box) {
        return calculate_distance(box.center_point(), both.center_point());
    });
    return nearest == found.end() ? std::nullopt : std::optional(*nearest);
}

DateField tax_date_beside_others(const PageSearch& pages, const DateField& invoice_date,
                                 const DateField& due_date)
{
    int page = invoice_date.page_index;
    // Positions can be compared on one page only, and a negative index means that the page is
    // unknown.
    if (!invoice_date.bound_box || !due_date.bound_box || page < 0 || page != due_date.page_index)
        return {};
    pages.set_page(page);
    const BoundBox &one = *invoice_date.bound_box, &other = *due_date.bound_box;
    DateField found = date_field(pages, between_dates(pages, one, other), page);
    // The column is also tried when a date was found between the others but could not be read.
    return found ? found : date_field(pages, above_or_below_dates(pages, one, other), page);
}

DateField tax_date_by_keyword(const PageSearch& pages, const DateField& invoice_date,
                              const DateField& due_date)
{
    // Takes the earlier page of the two. If one is unknown, the other is used: -1 and 2 give 2,
    // while 0 and 1 give 0.
    int page = std::min(invoice_date.page_index, due_date.page_index);
    if (page < 0)
        page = std::max(invoice_date.page_index, due_date.page_index);
    if (page < 0 || pages.keywords().tax_date.empty())
        return {};
    pages.set_page(page);
    auto keyword = one_box(pages.all({first_keyword(pages.keywords().tax_date)}));
    if (!keyword)
        return {};
    SearchTarget date = PageSearch::right_or_below(any_pattern(regex_keywords::DATE), *keyword,
                                                   TableAnchor::LEFT | TableAnchor::DISTANCE);
    return date_field(pages, one_box(pages.all({date})), page);
}

// "30 days", "net 15"
std::optional<Date> due_date_of_term(const std::string& term, const Date& invoice_date)
{
    static const Regex DAYS(R"((?i)(\d+) day|net (\d+))");
    // One of the groups is set, depending on which wording matched: "30 days" fills the first,
    // "Net 15" the second.
    auto match = DAYS.search(term);
    return match ? days_after(invoice_date, match->group(1) ? *match->group(1) : *match->group(2))
                 : std::nullopt;
}

// "Splatnost: 14 dní" beside or below one of the keywords.
Boxes terms_near_keywords(const PageSearch& pages)
{
    SearchTarget term = any_pattern(convert_regex_to_case_insensitive(pages.keywords().due_date_regex));
    std::vector<SearchTarget> keywords;
    for (const std::string& keyword : pages.keywords().due_date)
        keywords.emplace_back(RegexText(keyword));
    for (const BoundBox& keyword : pages.all_if_any(keywords)) {
        // The first place runs from the keyword to the right edge of the page at the keyword's
        // height. The second covers the keyword and what is below it, 50 wider and 100 deeper. The
        // first place with a hit ends the search, so a term beside a keyword is preferred to one
        // below it.
        Area beside(keyword.x_min, keyword.y_min, std::max(pages.page_width(), keyword.x_max), keyword.y_max);
        Area below(keyword.x_min, keyword.y_min, keyword.x_max + 50, keyword.y_max + 100);
        for (const Area& place : {beside, below}) {
            SettingScope area = pages.within(place);
            if (Boxes found = pages.all_if_any({term}); !found.empty())
                return found;
        }
    }
    return {};
}

DateField due_date_by_keyword(const PageSearch& pages, const Date& invoice_date)
{
    if (pages.keywords().due_date.empty() || pages.keywords().due_date_regex.empty())
        return {};
    pages.set_page(0);
    Boxes terms = terms_near_keywords(pages);
    // A set, so that repeated terms agree: "14" and "1 4" count as one number, while "14" and "30"
    // contradict each other and give no date.
    std::set<std::string> counts;
    for (const BoundBox& term : terms)
        counts.insert(without_spaces(group_1(term)));
    auto date = counts.size() == 1 ? days_after(invoice_date, *counts.begin()) : std::nullopt;
    // One distinct number implies at least one term, so the first can be taken for the position.
    return date ? DateField{date, terms[0], 0} : DateField();
}

}

DateField find_tax_date(const PageSearch& pages, const InvoiceData& invoice)
{
    return pages.run("TaxDateFinder", [&] {
        DateField found = tax_date_beside_others(pages, invoice.invoice_date, invoice.due_date);
        return found ? found : tax_date_by_keyword(pages, invoice.invoice_date, invoice.due_date);
    });
}

DateField find_due_date(const PageSearch& pages, const InvoiceData& invoice)
{
    // The return type is spelled out because it can't be deduced from the braces that are
    // returned.
    return pages.run("DueDateFinder", [&]() -> DateField {
        if (!invoice.invoice_date)
            return {};
        // A date from the payment term carries no position on a page, unlike one found by keyword.
        if (auto date = due_date_of_term(text_of(invoice.payment_term), *invoice.invoice_date.value))
            return {date};
        return due_date_by_keyword(pages, *invoice.invoice_date.value);
    });
}

}
