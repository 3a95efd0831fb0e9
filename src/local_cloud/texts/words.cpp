#include "local_cloud/texts/words.h"

#include "local_cloud/texts/letters.h"
#include "local_cloud/texts/look_alikes.h"
#include "local_cloud/texts/pitch.h"
#include "local_cloud/texts/points.h"
#include "tarvik/base/text.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <unicode/uchar.h>

namespace tarvik::local_cloud {

namespace {

// How far the letters of a word are apart.
int usual_gap(const std::vector<PlacedLetter>& letters)
{
    std::vector<int> gaps{1};
    for (std::size_t i = 1; i < letters.size(); ++i)
        if (!letters[i].after_space)
            gaps.push_back(letters[i].begin - letters[i - 1].end);
    auto middle = gaps.begin() + gaps.size() / 2;
    std::ranges::nth_element(gaps, middle);
    return *middle;
}

// The reader overlooks some blanks. They are as wide as those that it saw.
int least_blank(const std::vector<PlacedLetter>& letters, int line_height, int usual_gap)
{
    const int lower_limit = std::max({3, line_height / 4, usual_gap + 2});
    int least = std::max(lower_limit, 2 * line_height / 3);
    for (std::size_t i = 1; i < letters.size(); ++i)
        if (letters[i].after_space)
            least = std::min(least, std::max(lower_limit, letters[i].begin - letters[i - 1].end));
    return least;
}

// Digits stand equally far apart, and a 1 is narrower than the others.
int gap_between(const PlacedLetter& a, const PlacedLetter& b, int line_height)
{
    int gap = b.begin - a.end, spare = std::max(1, line_height / 6);
    if (u_isdigit(a.character) && u_isdigit(b.character))
        gap -= spare * ((a.character == U'1') + (b.character == U'1'));
    return gap;
}

// A fixed-pitch font leaves much room beside its narrow letters, which belongs to their words, and its blanks
// are as wide as letters. The words get the room that others have: only a blank shall part them.
void fill_cells(std::vector<PlacedLetter>& letters, double pitch)
{
    constexpr double BLANK = 0.6; // in widths of a letter
    for (std::size_t i = 1; i < letters.size(); ++i) {
        PlacedLetter &last = letters[i - 1], &next = letters[i];
        const double middle = (last.middle + next.middle) / 2,
                     cells = std::round((next.middle - last.middle) / pitch) - 1,
                     blank = std::max(0.0, cells - 1 + BLANK) * (cells > 0) * pitch;
        last.end = std::max(last.end, static_cast<int>(std::lround(middle - blank / 2)));
        next.begin =
            std::max(last.end, std::min(next.begin, static_cast<int>(std::lround(middle + blank / 2))));
    }
}

}

std::vector<Finding> words_of(const std::vector<Letter>& letters, const TextLine& line, const cv::Mat& drawn)
{
    std::vector<PlacedLetter> placed = place_letters(with_points(letters, drawn), drawn);
    tell_look_alikes_apart(placed, drawn);
    const int usual = usual_gap(placed), blank = least_blank(placed, line.box.height, usual),
              blank_before_unit = std::min(blank, std::max(3, 2 * usual + 1)); // where there is less room

    std::vector<PlacedLetter> cells = placed;
    if (const std::optional<double> pitch = pitch_of(letters))
        fill_cells(cells, *pitch);
    std::vector<Finding> words;
    const PlacedLetter* last = nullptr;
    for (std::size_t i = 0; i < placed.size(); ++i) {
        const PlacedLetter &letter = placed[i], &cell = cells[i];
        bool is_unit = last && u_isdigit(last->character) && last->character != U'1' && // which is narrow
                       u_isalpha(letter.character);
        bool continues = last && !letter.after_space && u_isalnum(letter.character) &&
                         u_isalnum(last->character) &&
                         letter.middle - last->middle <= 2 * line.box.height && // whatever is drawn between
                         gap_between(*last, letter, line.box.height) < (is_unit ? blank_before_unit : blank);
        if (!continues)
            words.push_back({.label = TarvikCoreElementLabels::TEXT_ELEMENT,
                             .box = {line.box.x + std::min(cell.begin, line.box.width - 1), line.box.y, 1,
                                     line.box.height}});
        Finding& word = words.back();
        append_utf8(word.text, letter.character);
        word.score = std::min(word.score, std::round(100 * letter.confidence) / 100);
        word.box.width = std::max(1, line.box.x + cell.end - word.box.x);
        last = &letter;
    }
    return words;
}

}
