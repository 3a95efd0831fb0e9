/*
 * Finds the slant of a scan by trial and moves its words so that their lines become level. Words
 * are first gathered into texts, then each slant tried is rated by how well the middles of the
 * texts fall into common rows. The texts point into the caller's vector, which must not grow or
 * shrink meanwhile.
 */
#include "local_cloud/slant.h"

#include <algorithm>
#include <cmath>
#include <map>

namespace tarvik::local_cloud {
namespace {

constexpr int STEPS = 25; // that are tried each way
constexpr double STEP = 0.0015;
constexpr int ROW = 5;           // pixels
constexpr double CLEARLY = 1.05; // so much better does a slant fit than none
constexpr int SAME_TEXT = 2;     // so close are the words of one, in heights

// Recognition gives all words of a text the height of the whole.
struct Text
{
    Area area;
    std::vector<BoundBox*> words;
};

std::vector<Text> texts_of(std::vector<BoundBox>& words)
{
    std::vector<Text> texts;
    for (BoundBox& word : words) {
        auto text = std::ranges::find_if(texts, [&](const Text& t) {
            return t.area.y_min == word.y_min && t.area.y_max == word.y_max &&
                   word.x_min - t.area.x_max < SAME_TEXT * word.height() &&
                   t.area.x_min - word.x_max < SAME_TEXT * word.height();
        });
        if (text == texts.end())
            text = texts.insert(texts.end(), Text{word, {}});
        text->area.x_min = std::min(text->area.x_min, word.x_min);
        text->area.x_max = std::max(text->area.x_max, word.x_max);
        text->words.push_back(&word);
    }
    return texts;
}

// Where lines are level, their texts share few rows.
double fit(const std::vector<Text>& texts, const Slant& slant)
{
    std::map<int, double> rows;
    for (const Text& text : texts) {
        // The weight is split between two neighbouring rows, so a small shift changes the fit only
        // a little. A middle of 12 gives 0.6 to row 2 and 0.4 to row 3.
        const int middle = slant.undone(text.area).center_point().y;
        const double share = static_cast<double>(middle % ROW) / ROW;
        rows[middle / ROW] += 1 - share;
        rows[middle / ROW + 1] += share;
    }
    double sum = 0;
    // Squares reward sharing: three texts wholly in one row give 9, in three rows only 3.
    for (const auto& [row, count] : rows)
        sum += count * count;
    return sum;
}

}

Area Slant::moved(const Area& area, double distance)
{
    const int pixels = static_cast<int>(std::lround(distance));
    return {area.x_min, area.y_min + pixels, area.x_max, area.y_max + pixels};
}

Slant make_level(std::vector<BoundBox>& words)
{
    const std::vector<Text> texts = texts_of(words);
    Slant best;
    // A slant must beat the unslanted fit by 5%, so small gains leave the words alone. The steps
    // reach 0.0375 each way, or 37.5 pixels over 1000.
    double best_fit = fit(texts, best) * CLEARLY;
    for (int step = -STEPS; step <= STEPS; ++step)
        if (const double found = fit(texts, {step * STEP}); found > best_fit) {
            best_fit = found;
            best = {step * STEP};
        }
    // All words of a text move by the same distance, taken at its centre, so they keep a common
    // height.
    for (const Text& text : texts)
        for (BoundBox* word : text.words)
            static_cast<Area&>(*word) = Slant::moved(*word, -best.down * text.area.center_point().x);
    return best;
}

}
