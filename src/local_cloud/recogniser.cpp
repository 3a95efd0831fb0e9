#include "local_cloud/recogniser.h"

#include "local_cloud/boxes.h"
#include "local_cloud/controls.h"
#include "local_cloud/small_controls.h"
#include "local_cloud/words.h"

namespace tarvik::local_cloud {
namespace {

void mark_ink_inside(const std::vector<Finding>& findings, const Ink& ink, std::vector<bool>& taken)
{
    for (const Finding& finding : findings)
        for (std::size_t i = 0; i < taken.size(); ++i)
            if (contains(grown(finding.box, 1), ink.blots[i].box))
                taken[i] = true;
}

// Icons and odd patches are read as some letter, but without confidence or as one that stands alone.
bool is_text(const Reading& reading)
{
    int letters = 0;
    for (const ReadWord& word : reading.words)
        letters += word.letters.size();
    return letters >= 3 ? reading.confidence() >= 40 : reading.confidence() >= 90;
}

}

Recognition Recogniser::recognise(const cv::Mat& picture, std::optional<Language> language)
{
    FlatAreas flat = find_flat_areas(picture);
    Ink ink = find_ink(flat);
    std::vector<Shape> shapes = find_shapes(flat, ink);
    std::vector<Finding> small = find_small_controls(picture, ink, shapes);
    std::vector<bool> taken = ink_of_borders(ink, shapes);
    mark_ink_inside(small, ink, taken);

    std::vector<TextLine> lines = find_text_lines(ink, taken);
    std::vector<LinePicture> pictures;
    std::vector<cv::Mat> images;
    for (const TextLine& line : lines) {
        pictures.push_back(line_picture(picture, flat, line));
        images.push_back(pictures.back().image);
    }
    std::vector<Reading> readings = reader_.read(images, language);

    Recognition found;
    for (std::size_t i = 0; i < lines.size(); ++i) {
        if (!is_text(readings[i]))
            continue;
        for (Finding& word : words_of(readings[i], pictures[i], lines[i], ink))
            found.words.push_back(std::move(word));
    }
    found.controls = find_controls(shapes, found.words, small);
    found.controls.insert(found.controls.end(), small.begin(), small.end());
    return found;
}

}
