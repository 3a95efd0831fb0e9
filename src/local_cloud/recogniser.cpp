#include "local_cloud/recogniser.h"

#include "local_cloud/boxes.h"
#include "local_cloud/controls.h"
#include "local_cloud/icons.h"
#include "local_cloud/signs.h"
#include "local_cloud/small_controls.h"
#include "local_cloud/words.h"
#include "tarvik/base/text.h"

#include <algorithm>
#include <opencv2/core/utility.hpp>

namespace tarvik::local_cloud {
namespace {

void mark_ink_inside(const std::vector<Finding>& findings, const Ink& ink, std::vector<bool>& taken)
{
    for (const Finding& finding : findings)
        for (std::size_t i = 0; i < taken.size(); ++i)
            if (contains(grown(finding.box, 1), ink.blots[i].box))
                taken[i] = true;
}

// Icons and odd patches are read as some letter too, but without confidence or as one of another look.
bool is_text(const Reading& reading, const std::vector<PlacedLetter>& letters, const cv::Mat& drawn,
             const GlyphBook& book)
{
    constexpr int FEW = 16;                 // so many icons stand side by side
    constexpr int LEAST_ICON = 14;          // pixels; small letters look like many others
    constexpr double CLEAREST_ICONS = 97.5; // underlined letters look like no others, but are read clearly
    std::size_t count = letters.size();
    bool is_clear = reading.confidence() >= 75 || reading.clearness() >= 96;
    bool spread = drawn.cols > int(count) * drawn.rows; // like the icons of a toolbar
    if (count == 0 || (spread && !is_clear))
        return false;
    if (count > 1 && count <= FEW && reading.confidence() < 94 && reading.clearness() < CLEAREST_ICONS &&
        drawn.rows >= LEAST_ICON && std::ranges::max(likenesses(letters, drawn, book)) < GlyphBook::ALIKE)
        return false;
    if (count > 2 && is_clear)
        return true;
    if (drawn.cols > 5 * drawn.rows / 2)
        return count > 2 ? reading.clearness() >= 92 : reading.confidence() >= 60;
    double icon = book.icon(drawn).score;
    if (count == 1) {
        char32_t letter = to_code_points(reading.text()).front();
        // Digits are read more surely than others, also when the badge that they stand on is seen with them.
        bool is_sure_digit = letter >= '0' && letter <= '9' && reading.confidence() >= 95 && icon < 0.8;
        return is_sure_digit || book.letter(drawn, letter) > std::max(0.75, icon);
    }
    return (reading.confidence() >= 80 && icon < 0.8) ||
           std::ranges::min(likenesses(letters, drawn, book)) >= GlyphBook::ALIKE;
}

// None when the line is no text.
std::vector<Finding> words_on(const cv::Mat& picture, const FlatAreas& flat, const Ink& ink,
                              const TextLine& line, const LinePicture& line_picture, const Reading& reading,
                              const GlyphBook& book)
{
    cv::Mat mask = mask_of(line, ink);
    cv::Mat drawn = drawing(picture, flat, line.box, line.ground) & mask;
    std::vector<PlacedLetter> letters = place_letters(reading, line_picture, line, mask);
    if (!is_text(reading, letters, drawn, book))
        return {};
    tell_digits_from_letters(letters, drawn, book);
    return words_of(letters, line);
}

}

const GlyphBook& Recogniser::book()
{
    std::call_once(book_written_, [this] { book_.emplace(); });
    return *book_;
}

Recognition Recogniser::recognise(const cv::Mat& picture, std::optional<Language> language)
{
    constexpr int LEAST_SIDE = 5; // of the smallest letter
    if (std::min(picture.cols, picture.rows) < LEAST_SIDE)
        return {};
    FlatAreas flat = find_flat_areas(picture);
    Ink ink = find_ink(flat);
    std::vector<Shape> shapes = find_shapes(flat, ink);
    std::vector<Frame> frames = find_frames(picture);
    std::vector<bool> taken = ink_of_borders(ink, shapes);
    mark_borders(frames, ink, taken);
    double scale = display_scale(find_text_lines(ink, taken));
    std::vector<Finding> small = find_small_controls(picture, ink, shapes, frames, book(), scale);
    mark_ink_inside(small, ink, taken);

    std::vector<TextLine> lines = find_text_lines(ink, taken);
    std::vector<LinePicture> pictures;
    std::vector<cv::Mat> images;
    for (const TextLine& line : lines) {
        pictures.push_back(line_picture(picture, flat, line));
        images.push_back(pictures.back().image);
    }
    std::vector<Reading> readings = reader_.read(images, language);

    std::vector<std::vector<Finding>> words(lines.size());
    cv::parallel_for_(cv::Range(0, static_cast<int>(lines.size())), [&](const cv::Range& range) {
        for (int i = range.start; i < range.end; ++i)
            words[i] = words_on(picture, flat, ink, lines[i], pictures[i], readings[i], book());
    });

    Recognition found;
    for (std::size_t i = 0; i < lines.size(); ++i) {
        if (words[i].empty())
            continue;
        for (int blot : lines[i].blots)
            taken[blot] = true;
        found.words.insert(found.words.end(), words[i].begin(), words[i].end());
    }
    std::vector<Finding> signs = find_signs(picture, flat, ink, taken, shapes, book(), scale);
    found.words.insert(found.words.end(), signs.begin(), signs.end());
    mark_ink_inside(signs, ink, taken);
    std::vector<Finding> icons = find_icons(picture, flat, ink, taken, small, book(), scale);
    found.controls = find_controls(frames, ink, found.words, icons, small, scale);
    found.controls.insert(found.controls.end(), small.begin(), small.end());
    found.controls.insert(found.controls.end(), icons.begin(), icons.end());
    return found;
}

std::vector<Finding> Recogniser::name_icons(const cv::Mat& picture, const std::vector<cv::Rect>& boxes)
{
    FlatAreas flat = find_flat_areas(picture);
    std::vector<Finding> icons;
    for (const cv::Rect& box : boxes)
        icons.push_back(name_icon(picture, flat, box, book()));
    return icons;
}

}
