/*
 * Draws a calendar page of six weeks and checks which of several equal day numbers is put first.
 * July keeps the picture and the text boxes in step: it draws a cell and records its box in the
 * same pass, so a cell number is also an index into the texts.
 */
#include "tarvik/lookup/table_of_days.h"

#include <gtest/gtest.h>
#include <opencv2/imgproc.hpp>

namespace tarvik {
namespace {

struct Colours
{
    cv::Scalar background, shown, others;
};

// July 2026 from Monday to Sunday, with the last days of June and the first ones of August.
struct July
{
    std::vector<BoundBox> texts;
    Screen screen;

    // A chosen day of 0 matches no cell, so nothing is highlighted.
    explicit July(const Colours& colours, int chosen = 0)
    {
        cv::Mat picture(400, 400, CV_8UC3, colours.background);
        for (int cell = 0; cell < 42; ++cell) {
            // Cells 0 and 1 give 29 and 30, cells 2 to 32 give 1 to 31, and cells 33 to 41 give 1
            // to 9. So 1 to 9, 29 and 30 stand on the page twice.
            const int day = cell < 2 ? 29 + cell : cell < 33 ? cell - 1 : cell - 32;
            const bool is_shown = cell >= 2 && cell < 33, is_chosen = is_shown && day == chosen;
            const int x = 20 + 50 * (cell % 7), y = 40 + 50 * (cell / 7);
            BoundBox text(x, y, x + 20, y + 14, TarvikCoreElementLabels::TEXT_ELEMENT);
            text.text = std::to_string(day);
            if (is_chosen)
                cv::rectangle(picture, cv::Rect(x - 10, y - 10, 40, 34), {200, 120, 60}, cv::FILLED);
            // OpenCV takes the lower left corner of a text, hence the 12 pixels down into a box 14
            // high.
            cv::putText(picture, text.text, {x, y + 12}, cv::FONT_HERSHEY_PLAIN, 1,
                        is_chosen  ? cv::Scalar(255, 255, 255)
                        : is_shown ? colours.shown
                                   : colours.others);
            texts.push_back(std::move(text));
        }
        screen = Screen(picture);
    }

    Area first(int day) const // of those that a search finds
    {
        std::vector<BoundBox> found;
        for (const BoundBox& text : texts)
            if (text.text == std::to_string(day))
                found.push_back(text);
        // The candidates go in by cell order, so an unchanged order would answer 29 with the cell
        // of June. The day must be on the page, or front() has nothing to return.
        return shown_month_first(found, texts, screen).front();
    }
    Area at(int cell) const { return texts[static_cast<std::size_t>(cell)]; }
};

TEST(TableOfDays, TakesTheMonthThatIsShown)
{
    // With equal colours the neighbouring months look like the shown one, so colour cannot decide.
    const Colours light{{255, 255, 255}, {40, 40, 40}, {200, 200, 200}},
        dark{{30, 30, 30}, {240, 240, 240}, {90, 90, 90}}, equal{{255, 255, 255}, {40, 40, 40}, {40, 40, 40}};
    for (const Colours& colours : {light, dark, equal})
        for (int chosen : {0, 1, 29, 30}) {
            const July july(colours, chosen);
            EXPECT_EQ(july.first(29), july.at(30)) << chosen;
            EXPECT_EQ(july.first(1), july.at(2)) << chosen;
            EXPECT_EQ(july.first(9), july.at(10)) << chosen;
        }
}

TEST(TableOfDays, LeavesOtherNumbersInTheirOrder)
{
    July july({{255, 255, 255}, {40, 40, 40}, {200, 200, 200}});
    // The picture stays a calendar, but the numbers no longer count up: 1, 8, 15 and so on. The
    // first 31 texts hold every number once and the last 11 repeat some, such as 1 and 8, whose
    // earlier box must stay first.
    for (std::size_t i = 0; i < july.texts.size(); ++i)
        july.texts[i].text = std::to_string(i * 7 % 31 + 1);
    for (int number = 1; number < 12; ++number)
        EXPECT_EQ(july.first(number),
                  *std::ranges::find(july.texts, std::to_string(number), &BoundBox::text));
}

}
}
