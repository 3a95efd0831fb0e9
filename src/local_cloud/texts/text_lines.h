#pragma once

#include "local_cloud/pixels/boxes.h"
#include "local_cloud/pixels/groups.h"
#include "local_cloud/pixels/ink.h"

#include <map>
#include <vector>

namespace tarvik::local_cloud {

// Blots that stand side by side like the letters of a text. A row of a table gives one for each cell.
struct TextLine
{
    cv::Rect box;
    std::vector<int> blots;
    int ground = -1;
};

// Where the blots of the line are. An underline, a cursor or a frame may lie in its box too.
cv::Mat mask_of(const TextLine& line, const Ink& ink);

// What stands side by side: the letters, from left to right, of which `follows` tells whether a blot may
// stand behind another one. It is asked only for those that begin at most so far behind the other's end.
template <class Follows>
std::vector<TextLine> rows_of(const std::vector<int>& letters, const Ink& ink, int widest_gap,
                              Follows follows)
{
    Groups groups(ink.blots.size());
    for (std::size_t i = 0; i < letters.size(); ++i) {
        const Blot& a = ink.blots[letters[i]];
        for (std::size_t j = i + 1; j < letters.size(); ++j) {
            const Blot& b = ink.blots[letters[j]];
            if (b.box.x > right(a.box) + widest_gap)
                break;
            if (follows(a, b))
                groups.join(letters[i], letters[j]);
        }
    }
    std::map<int, TextLine> by_group;
    for (int letter : letters) {
        TextLine& row = by_group[groups.of(letter)];
        row.ground = ink.blots[letter].ground;
        row.box |= ink.blots[letter].box;
        row.blots.push_back(letter);
    }
    std::vector<TextLine> rows;
    for (auto& [group, row] : by_group)
        rows.push_back(std::move(row));
    return rows;
}

// `taken` marks blots that are known to be something else.
std::vector<TextLine> find_text_lines(const Ink& ink, const std::vector<bool>& taken);

}
