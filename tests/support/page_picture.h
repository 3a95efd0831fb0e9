/*
 * Has Chromium draw a test page and returns the picture with the words and controls that the page
 * itself reports. A single run writes both the screenshot and the final DOM, so the two belong
 * together. The report is JSON in the DOM's "truth" element; its places are scaled to the pixels
 * of the picture.
 */
#pragma once

#include "support/support_folder.h"
#include "support/temporary_folder.h"
#include "tarvik/base/errors.h"
#include "tarvik/base/files.h"
#include "tarvik/base/text.h"
#include "tarvik/geometry/area.h"
#include "tarvik/image/encoding.h"
#include "tarvik/record/json.h"
#include "tarvik/record/record.h"

#include <cstdlib>
#include <fmt/format.h>
#include <opencv2/core/mat.hpp>
#include <optional>

namespace tarvik::testing_support {

// At least one of box and inside has to be there, since page_picture() falls back on inside
// without a check.
struct TrueWord
{
    std::string text;
    std::optional<std::vector<int>> box;    // left, top, right, bottom
    std::optional<std::vector<int>> inside; // of a field, where the browser tells no closer place

    static const RecordType& record_type()
    {
        static const RecordType type =
            RecordBuilder<TrueWord>("TrueWord").fields(TARVIK_MEMBERS(TrueWord, text, box, inside));
        return type;
    }
};

struct TrueControl
{
    std::string label;
    std::vector<int> box;
    std::optional<bool> checked;
    std::optional<std::string> category; // of an icon

    static const RecordType& record_type()
    {
        static const RecordType type =
            RecordBuilder<TrueControl>("TrueControl")
                .fields(TARVIK_MEMBERS(TrueControl, label, box, checked, category));
        return type;
    }
};

// A page of tests/support/pages as a browser shows it on 1920 x 1080 pixels, and what stands on it.
struct PagePicture
{
    cv::Mat picture;
    std::vector<TrueWord> words;
    std::vector<TrueControl> controls;

    static const RecordType& record_type()
    {
        // The picture is left out of the record, because it doesn't come from the page's JSON but
        // from the screenshot.
        static const RecordType type =
            RecordBuilder<PagePicture>("PagePicture").fields(TARVIK_MEMBERS(PagePicture, words, controls));
        return type;
    }
};

// With a scale, as a display with smaller pixels shows it.
inline PagePicture page_picture(const std::string& page, int scale = 1)
{
    TemporaryFolder folder;
    std::string file = support_folder() / "pages" / (page + ".html");
    // The profile lies in the temporary folder too, so no run sees the state of another. The
    // window keeps its size in page units: at scale 2 the screenshot has 3840 x 2160 pixels.
    std::string command =
        fmt::format("chromium --headless --no-sandbox --disable-gpu --hide-scrollbars "
                    "--user-data-dir={0}/profile --window-size=1920,1080 --force-device-scale-factor={2} "
                    "--screenshot={0}/page.png --dump-dom 'file://{1}' >{0}/page.dom 2>{0}/messages",
                    folder.path().string(), file, scale);
    if (std::system(command.c_str()) != 0)
        throw RuntimeError("The browser failed: " + read_file(folder.path() / "messages"));
    std::string dom = read_file(folder.path() / "page.dom"), mark = "id=\"truth\">";
    auto begin = dom.find(mark);
    if (begin == std::string::npos)
        throw RuntimeError(file + " does not include truth.js");
    begin += mark.size();
    // The JSON runs from behind the mark to the next closing script tag, so it must not contain
    // such a tag itself.
    auto page_picture = from_json<PagePicture>(dom.substr(begin, dom.find("</script>", begin) - begin));
    // The page reports its own units: at scale 2 a side at 100 lies at 200 in the picture.
    auto enlarge = [&](std::vector<int>& sides) {
        for (int& side : sides)
            side *= scale;
    };
    // Both branches name the stored vector and not a copy, so the word itself is changed.
    for (TrueWord& word : page_picture.words)
        enlarge(word.box ? *word.box : *word.inside);
    for (TrueControl& control : page_picture.controls)
        enlarge(control.box);
    // Decoded before the function ends, as the file goes with the folder.
    page_picture.picture = decode_image(as_bytes(read_file(folder.path() / "page.png")));
    return page_picture;
}

}
