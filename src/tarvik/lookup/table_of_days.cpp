/*
 * Moves the found day of the shown month ahead of other found days in its calendar. Texts that
 * read as day numbers become nodes of a graph, and links join a day to its nearest neighbour on
 * the right and below when the numbers fit, so one connected set is one calendar. Its found days
 * are then compared by contrast and, where that is close, by the length of the run of numbers
 * around them. Links must exist before a table is gathered, and they are indices into the vector
 * of days, which must not be reordered afterwards.
 */
#include "tarvik/lookup/table_of_days.h"

#include "tarvik/geometry/reading_order.h"
#include "tarvik/image/pixels.h"

#include <algorithm>
#include <charconv>
#include <cstdlib>
#include <opencv2/core.hpp>

namespace tarvik {

namespace {

constexpr int WEEK = 7, SHORTEST_MONTH = 28, LONGEST_MONTH = 31;
constexpr std::size_t FEWEST_DAYS = 14; // in a table of them

struct Day
{
    int number = 0;
    Area place;
    std::vector<std::size_t> linked = {};     // those a day or a week before and after it
    std::vector<std::size_t> same_month = {}; // of them, those beside it
};

// Gives 0 for what is no day: "07" gives 7, while "32", "1st", "007" and an empty text give 0.
// "-5" passes as -5, so callers must test for more than 0.
int day_in(const std::string& text)
{
    int number = 0;
    const char* const end = text.data() + text.size();
    const auto [last, error] = std::from_chars(text.data(), end, number);
    return error == std::errc() && last == end && text.size() <= 2 && number <= LONGEST_MONTH ? number : 0;
}

bool covers(const Area& area, const Point& point)
{
    return area.x_min <= point.x && point.x < area.x_max && area.y_min <= point.y && point.y < area.y_max;
}

std::vector<Day> days_among(const std::vector<BoundBox>& texts)
{
    std::vector<Day> days;
    auto add = [&](const BoundBox& text) {
        const int number = day_in(text.text);
        // A text and the boxes nested in it may show the same number. The first one taken wins,
        // and later ones centred inside it are dropped.
        if (number > 0 && std::ranges::none_of(
                              days, [&](const Day& day) { return covers(day.place, text.center_point()); }))
            days.push_back({number, text});
    };
    for (const BoundBox& text : texts) {
        add(text);
        std::ranges::for_each(text.text_boxes, add);
    }
    return days;
}

// Perhaps in the next month.
bool is_later(int number, int first, int days)
{
    // `over` is 0 within a month and the length of the month across its end. A week after 10 comes
    // 17, which leaves 0; a week after 29 may come 5, since 29 + 7 - 5 = 31.
    const int over = first + days - number;
    return over == 0 || (over >= SHORTEST_MONTH && over <= LONGEST_MONTH);
}

// `way` tells how far another day lies behind this one, 0 when it doesn't.
template <class Way>
void link(std::vector<Day>& days, std::size_t from, int later, const Way& way)
{
    // `next == from` means that none was found yet. A day never links to itself, as its distance
    // to itself is 0.
    std::size_t next = from;
    for (std::size_t i = 0; i < days.size(); ++i)
        if (const int distance = way(days[i].place.center_point());
            distance > 0 && (next == from || distance < way(days[next].place.center_point())))
            next = i;
    // Only the nearest day is tried. If its number does not fit, no farther one is taken instead.
    if (next == from || !is_later(days[next].number, days[from].number, later))
        return;
    days[from].linked.push_back(next);
    days[next].linked.push_back(from);
    // A step from 31 to 1 joins the table but not the month, so contrast() does not mix days of
    // two months.
    if (later == 1 && days[next].number > days[from].number) {
        days[from].same_month.push_back(next);
        days[next].same_month.push_back(from);
    }
}

void link(std::vector<Day>& days)
{
    for (std::size_t i = 0; i < days.size(); ++i) {
        const Point centre = days[i].place.center_point();
        const int height = days[i].place.height();
        link(days, i, 1, [=](const Point& other) {
            return std::abs(other.y - centre.y) < height ? std::max(other.x - centre.x, 0) : 0;
        });
        link(days, i, WEEK, [=](const Point& other) {
            return std::abs(other.x - centre.x) < height ? std::max(other.y - centre.y, 0) : 0;
        });
    }
}

std::vector<std::size_t> table_around(std::size_t day, const std::vector<Day>& days)
{
    std::vector<std::size_t> table{day};
    // The table grows while it is walked, which is why this loop counts by index; an iterator
    // would not survive push_back.
    for (std::size_t i = 0; i < table.size(); ++i)
        for (std::size_t next : days[table[i]].linked)
            if (std::ranges::find(table, next) == table.end())
                table.push_back(next);
    return table;
}

// Of the text with its background, and of the days beside it: today and the chosen day have other colours.
double contrast(std::size_t day, const std::vector<Day>& days, const Screen& screen)
{
    // The spread of the colours over the day's area: pale digits on a light ground give less than
    // dark ones.
    auto own = [&](const Day& one) {
        cv::Scalar mean, deviation;
        cv::meanStdDev(crop_image(screen.image(), one.place), mean, deviation);
        return cv::norm(deviation);
    };
    double sum = own(days[day]);
    for (std::size_t beside : days[day].same_month)
        sum += own(days[beside]);
    return sum / static_cast<double>(1 + days[day].same_month.size());
}

// How many days of its month the table has.
std::size_t days_of_month(std::size_t day, const std::vector<std::size_t>& table,
                          const std::vector<Day>& days)
{
    std::vector<std::size_t> month;
    for (std::size_t next :
         in_reading_order(table, [&](std::size_t i) -> const Area& { return days[i].place; })) {
        // A falling number starts another month. In 30 31 1 2 ... 30 1 2 the first 30 stands in a
        // run of 2 days, the second in a run of 30.
        if (!month.empty() && days[next].number < days[month.back()].number) {
            if (std::ranges::find(month, day) != month.end())
                break;
            month.clear();
        }
        month.push_back(next);
    }
    return month.size();
}

}

std::vector<BoundBox> shown_month_first(std::vector<BoundBox> found, const std::vector<BoundBox>& texts,
                                        const Screen& screen)
{
    std::vector<Day> days;
    if (std::ranges::any_of(found, [](const BoundBox& box) { return day_in(box.text) > 0; }))
        days = days_among(texts);
    if (days.size() < FEWEST_DAYS)
        return found;
    link(days);
    auto day_at = [&](const BoundBox& box) {
        return std::ranges::find_if(days,
                                    [&](const Day& day) { return covers(day.place, box.center_point()); }) -
               days.begin();
    };
    for (auto first = found.begin(); first != found.end(); ++first) {
        const auto day = static_cast<std::size_t>(day_at(*first));
        if (day == days.size())
            continue;
        const std::vector<std::size_t> table = table_around(day, days);
        if (table.size() < FEWEST_DAYS)
            continue;
        // With contrasts 40 and 50 the first is paler, as 48 < 50. With 45 and 50 neither is
        // clearly paler, and the longer run of days decides.
        auto is_paler = [&](std::size_t one, std::size_t other) {
            constexpr double CLEARLY = 1.2;
            const double own = contrast(one, days, screen), others = contrast(other, days, screen);
            return CLEARLY * own < others ||
                   (own < CLEARLY * others &&
                    days_of_month(one, table, days) < days_of_month(other, table, days));
        };
        auto best = first;
        // A box that lies on no day gets the index days.size(), which no table holds, so it is
        // passed over.
        for (auto next = first + 1; next != found.end(); ++next)
            if (const auto other = static_cast<std::size_t>(day_at(*next));
                std::ranges::find(table, other) != table.end() &&
                is_paler(static_cast<std::size_t>(day_at(*best)), other))
                best = next;
        // Brings the best to the place of the first and shifts those between by one, so their
        // order stays.
        std::rotate(first, best, best + 1);
        break;
    }
    return found;
}

}
