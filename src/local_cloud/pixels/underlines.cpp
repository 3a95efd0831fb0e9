/*
 * Takes underlines out of `drawn`, which holds one flag for each flat area, so that letters can be
 * told apart without them. One way looks for low, wide blots in finished ink with letters above
 * them; the two others work on the flat areas, for lines that may touch the letters. Those two
 * first clear their candidates in a copy of the flags and make new ink from it, which shows the
 * letters alone, and then clear in `drawn` only the candidates that the text above confirms. Ink
 * that the caller already has is not updated.
 */
#include "local_cloud/pixels/underlines.h"

#include "local_cloud/pixels/boxes.h"
#include "local_cloud/pixels/colours.h"
#include "local_cloud/pixels/groups.h"

#include <algorithm>
#include <map>
#include <tuple>

namespace tarvik::local_cloud {
namespace {

// Letters are measured against it too: what is lower than 6 pixels doesn't count as a letter above
// a line.
constexpr int GREATEST_UNDERLINE_HEIGHT = 6;
constexpr int GREATEST_GAP_IN_LINE = 12;

bool is_low_and_wide(const cv::Rect& line)
{
    constexpr int LEAST_WIDTH = 12;
    return line.width >= std::max(LEAST_WIDTH, 4 * line.height) && line.height <= GREATEST_UNDERLINE_HEIGHT;
}

// How many letters stand right above the line.
std::ptrdiff_t letters_above(const cv::Rect& line, const std::vector<Blot>& blots)
{
    constexpr int GREATEST_GAP = 5, OVERLAP = 2;
    return std::ranges::count_if(blots, [&](const Blot& blot) {
        // With its bottom at 100 and the line at 103, a blot has a gap of 3 and counts. The line
        // can't count itself: it is either too low for a letter or overlaps itself by more than 2
        // rows.
        int gap = line.y - bottom(blot.box);
        // All of the letter's width but one pixel must be above the line, so a neighbour that
        // merely reaches over its end isn't counted.
        return gap >= -OVERLAP && gap <= GREATEST_GAP && blot.box.height >= GREATEST_UNDERLINE_HEIGHT &&
               common_width(blot.box, line) >= blot.box.width - 1;
    });
}

// Labels hold the blot's number plus one, and testing them spares other blots in the same box. The
// flags belong to flat areas, so one pixel is enough to clear a whole area.
void erase(int blot, const FlatAreas& flat, const Ink& ink, std::vector<std::uint8_t>& drawn)
{
    const cv::Rect& box = ink.blots[blot].box;
    for (int y = box.y; y < bottom(box); ++y)
        for (int x = box.x; x < right(box); ++x)
            if (ink.labels.at<int>(y, x) == blot + 1)
                drawn[flat.at(x, y)] = false;
}

// A candidate put together from touching flat areas. Its box starts empty, so the union with the
// first area gives that area's box.
struct Wave
{
    cv::Rect box;
    cv::Vec3b colour; // the strongest in it
    int size = 0;     // in pixels
};

// With its soft edges, what shows through between its waves, and a pale border that it lies on. Letters that
// reach into it have other colours than those between the wave's and the ground's.
void erase_wave(const Wave& wave, const FlatAreas& flat, std::vector<std::uint8_t>& drawn)
{
    constexpr int PALE = 80, FAINT = 8, TOLERANCE = 48;
    // Without a ground there is nothing to blend the wave's colour with, so nothing is erased.
    const int ground = ground_of(flat, grown(wave.box, 2)).area;
    if (ground < 0)
        return;
    const cv::Vec3b bare = flat.areas[ground].colour;
    auto is_blend = [&](const cv::Vec3b& colour) {
        // Each channel may pass either end by 48: with 250 in the ground and 100 in the wave, 52
        // to 298 will do. The sums are made as int and don't wrap.
        for (int i = 0; i < 3; ++i) {
            auto [least, most] = std::minmax(bare[i], wave.colour[i]);
            if (colour[i] < least - TOLERANCE || colour[i] > most + TOLERANCE)
                return false;
        }
        return true;
    };
    // Cut to the picture, since the labels are read at each of these pixels.
    const cv::Rect around =
        cv::Rect(wave.box.x - 2, wave.box.y - 1, wave.box.width + 4, wave.box.height + 2) &
        cv::Rect({0, 0}, flat.labels.size());
    for (int y = around.y; y < bottom(around); ++y)
        for (int x = around.x; x < right(around); ++x) {
            const FlatArea& area = flat.areas[flat.at(x, y)];
            bool is_beyond = y < wave.box.y || y >= bottom(wave.box); // only its soft edges reach there
            bool is_pale = apart(area.colour, bare) < PALE;
            // An area higher than the wave stays, such as the upright stroke of a letter that
            // reaches into it. Above and below the wave a blend also needs some tint, or the grey
            // edges of letters would go too.
            if (area.box.height <= wave.box.height &&
                (is_beyond ? is_blend(area.colour) && tint(area.colour) >= FAINT
                           : is_blend(area.colour) || is_pale))
                drawn[flat.at(x, y)] = false;
        }
}

// The colour of a letter where it has no soft edges.
cv::Vec3b strongest_colour(const FlatAreas& flat, const Ink& ink, int blot)
{
    const cv::Rect& box = ink.blots[blot].box;
    const int ground = ground_of(flat, grown(box, 1)).area;
    const cv::Vec3b bare = ground < 0 ? cv::Vec3b() : flat.areas[ground].colour;
    // Soft edges lie nearer to the ground's colour and lose against the core of the stroke.
    // Without a ground, the distance is taken from black.
    cv::Vec3b strongest = bare;
    for (int y = box.y; y < bottom(box); ++y)
        for (int x = box.x; x < right(box); ++x)
            if (const cv::Vec3b& colour = flat.areas[flat.at(x, y)].colour;
                ink.labels.at<int>(y, x) == blot + 1 && apart(colour, bare) > apart(strongest, bare))
                strongest = colour;
    return strongest;
}

// Low and wide pieces of a strong colour that don't fill their box.
std::vector<Wave> find_waves(const FlatAreas& flat, std::vector<std::uint8_t> drawn)
{
    constexpr int STRONG = 64;
    Groups groups(drawn.size());
    const cv::Rect picture({0, 0}, flat.labels.size());
    // Four of the eight neighbours are enough: those at the left and above find this pixel when
    // their own turn comes.
    auto join_neighbours = [&](int area, cv::Point pixel) {
        for (cv::Point step : {cv::Point(1, 0), cv::Point(-1, 1), cv::Point(0, 1), cv::Point(1, 1)})
            if (cv::Point beside = pixel + step; picture.contains(beside))
                if (int other = flat.at(beside.x, beside.y); other != area && drawn[other])
                    groups.join(area, other);
    };
    // Narrows the function's own copy of the flags to low areas of strong colour. This must come
    // before the joining, or dark letters that touch a wave would become part of its piece.
    for (std::size_t i = 0; i < drawn.size(); ++i)
        drawn[i] &=
            flat.areas[i].box.height <= GREATEST_UNDERLINE_HEIGHT && tint(flat.areas[i].colour) >= STRONG;
    for (int i = 0; i < static_cast<int>(drawn.size()); ++i)
        if (const cv::Rect& box = flat.areas[i].box; drawn[i])
            for (int y = box.y; y < bottom(box); ++y)
                for (int x = box.x; x < right(box); ++x)
                    if (flat.at(x, y) == i)
                        join_neighbours(i, {x, y});

    std::map<int, Wave> pieces;
    for (int i = 0; i < static_cast<int>(drawn.size()); ++i) {
        if (!drawn[i])
            continue;
        Wave& piece = pieces[groups.of(i)];
        piece.box |= flat.areas[i].box;
        piece.size += flat.areas[i].size;
        if (tint(flat.areas[i].colour) > tint(piece.colour))
            piece.colour = flat.areas[i].colour;
    }
    std::vector<Wave> waves;
    // A piece one pixel high can't be wavy, and one that fills its box is a bar. In a box of 40 by
    // 3, at most 90 of the 120 pixels may be filled.
    for (const auto& [group, piece] : pieces)
        if (is_low_and_wide(piece.box) && piece.box.height > 1 && 4 * piece.size <= 3 * piece.box.area())
            waves.push_back(piece);
    return waves;
}

// One or several pieces of a straight line: browsers leave gaps around the letters that reach below it.
struct Line
{
    // Spans the gaps between the pieces as well.
    cv::Rect box;
    std::vector<int> pieces; // flat areas
};

std::vector<Line> find_straight_lines(const FlatAreas& flat, const std::vector<std::uint8_t>& drawn)
{
    constexpr int GREATEST_THICKNESS = 3, LEAST_PIECE = 2, ALIKE = 16;
    std::vector<int> pieces;
    for (int i = 0; i < static_cast<int>(drawn.size()); ++i) {
        const FlatArea& area = flat.areas[i];
        // A rule counts even if it isn't marked as drawn. The size must equal that of the box, so
        // only full rectangles pass: 20 by 2 needs 40 pixels.
        if ((drawn[i] || is_rule(area)) && area.box.height <= GREATEST_THICKNESS &&
            area.box.width >= std::max(LEAST_PIECE, area.box.height) && area.size == area.box.area())
            pieces.push_back(i);
    }
    // In this order the pieces of a line follow each other, so the next piece has to be compared
    // with the last line only.
    std::ranges::sort(pieces, {}, [&](int i) {
        const cv::Rect& box = flat.areas[i].box;
        return std::tuple(box.y, box.height, box.x);
    });
    std::vector<Line> lines;
    for (int i : pieces) {
        const cv::Rect& box = flat.areas[i].box;
        // A line that ends at 60 goes on with a piece at 72, but not with one at 73. The colour is
        // compared with the piece just before.
        const bool goes_on =
            !lines.empty() && lines.back().box.y == box.y && lines.back().box.height == box.height &&
            box.x - right(lines.back().box) <= GREATEST_GAP_IN_LINE &&
            apart(flat.areas[i].colour, flat.areas[lines.back().pieces.back()].colour) <= ALIKE;
        if (!goes_on)
            lines.emplace_back();
        lines.back().box |= box;
        lines.back().pieces.push_back(i);
    }
    return lines;
}

// Whether the line has a bare row above it and then a text that is lower than the line is long. The sides of
// a box would stand on it, and so does what belongs to a letter.
bool is_apart_below_text(const Line& line, const FlatAreas& flat, const std::vector<std::uint8_t>& drawn)
{
    constexpr int GREATEST_GAP = 5;
    // Looks above the pieces but not above the gaps, where letters reach down. At both ends of the
    // line it looks one pixel further, so that the side of a box is seen there.
    auto is_bare = [&](int y) {
        return std::ranges::none_of(line.pieces, [&](int piece) {
            const cv::Rect& box = flat.areas[piece].box;
            const int begin = box.x - (box.x == line.box.x),
                      end = right(box) + (right(box) == right(line.box));
            for (int x = std::max(0, begin); x < std::min(end, flat.labels.cols); ++x)
                if (drawn[flat.at(x, y)])
                    return true;
            return false;
        });
    };
    // Climbs to the lowest row of the text. It passes six bare rows at most; if the text is
    // farther up, the height below becomes 0 and the line is turned down.
    int foot = line.box.y - 1;
    while (foot >= 0 && foot >= line.box.y - 1 - GREATEST_GAP && is_bare(foot))
        --foot;
    int top = foot;
    // The width of the line bounds the climb, as a higher text fails the test below anyway.
    while (top >= 0 && foot - top <= line.box.width && !is_bare(top))
        --top;
    const int height = foot - top;
    int longest = 0;
    for (int piece : line.pieces)
        longest = std::max(longest, flat.areas[piece].box.width);
    // A text 20 high needs a line of at least 27 pixels, with one piece of 15 or more.
    return foot < line.box.y - 1 && height >= GREATEST_UNDERLINE_HEIGHT && 4 * height <= 3 * line.box.width &&
           4 * longest >= 3 * height;
}

}

void erase_straight_underlines(const FlatAreas& flat, std::vector<std::uint8_t>& drawn)
{
    const std::vector<Line> lines = find_straight_lines(flat, drawn);
    std::vector<std::uint8_t> rest = drawn;
    // Every candidate goes, even what may prove to be the feet of letters, so that a letter
    // standing on a line becomes a blot of its own.
    for (const Line& line : lines)
        for (int piece : line.pieces)
            rest[piece] = false;
    const std::vector<Blot> letters = blots_of(flat, rest).blots;
    for (const Line& line : lines) {
        // The feet of letters may lie in one line too, but none is below two of them.
        const bool joins_letters = std::ranges::any_of(
            line.pieces, [&](int piece) { return letters_above(flat.areas[piece].box, letters) >= 2; });
        // The size is judged with the gaps included, whereas the two letters must stand above a
        // single piece.
        if (!is_low_and_wide(line.box) || (!joins_letters && !is_apart_below_text(line, flat, drawn)))
            continue;
        for (int piece : line.pieces) {
            drawn[piece] = false;
            const cv::Rect& box = flat.areas[piece].box;
            for (int x : {box.x - 1, right(box)}) // its soft ends
                if (x >= 0 && x < flat.labels.cols)
                    if (const int end = flat.at(x, box.y);
                        flat.areas[end].box.height <= box.height && flat.areas[end].box.width == 1)
                        drawn[end] = false;
        }
    }
}

// The ink still contains the erased lines afterwards; true tells the caller that it no longer fits
// the flags.
bool erase_underlines(const FlatAreas& flat, const Ink& ink, std::vector<std::uint8_t>& drawn)
{
    constexpr int LEAST_LETTERS = 3;
    bool found = false;
    for (int i = 0; i < static_cast<int>(ink.blots.size()); ++i) {
        const cv::Rect& line = ink.blots[i].box;
        if (!is_low_and_wide(line) || letters_above(line, ink.blots) < LEAST_LETTERS)
            continue;
        found = true;
        erase(i, flat, ink, drawn);
    }
    return found;
}

void erase_waves(const FlatAreas& flat, std::vector<std::uint8_t>& drawn)
{
    constexpr int GREATEST_GAP = 5, OVERLAP = 2, ALIKE = 48;
    const std::vector<Wave> waves = find_waves(flat, drawn);
    if (waves.empty())
        return;
    std::vector<std::uint8_t> rest = drawn;
    for (const Wave& wave : waves)
        erase_wave(wave, flat, rest);
    const Ink ink = blots_of(flat, rest);
    for (const Wave& wave : waves) {
        int covered = 0;
        for (int i = 0; i < static_cast<int>(ink.blots.size()); ++i) {
            const cv::Rect& letter = ink.blots[i].box;
            // The letter must begin more than 2 rows above the wave and end at most 5 above it,
            // but it may also reach down through it.
            if (letter.height >= GREATEST_UNDERLINE_HEIGHT && letter.y < wave.box.y - OVERLAP &&
                wave.box.y - bottom(letter) <= GREATEST_GAP && common_width(letter, wave.box) > 0 &&
                apart(strongest_colour(flat, ink, i), wave.colour) > ALIKE) // the feet of letters are no wave
                covered += common_width(letter, wave.box);
        }
        // A wave 40 wide needs letters above it that add up to 20 pixels. Otherwise it stays in
        // the flags, though the copy was cleared.
        if (2 * covered >= wave.box.width)
            erase_wave(wave, flat, drawn);
    }
}

}
