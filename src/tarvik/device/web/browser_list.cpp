#include "tarvik/device/web/browser_list.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/text.h"
#include "tarvik/device/web/page_scripts.h"
#include "tarvik/image/encoding.h"
#include "tarvik/image/pixels.h"

#include <algorithm>
#include <opencv2/imgproc.hpp>

namespace tarvik {

namespace {

const std::string FIELD =
    std::string(page_scripts::FOCUSED) + page_scripts::OPEN_FIELD + "const field = openField();";

const std::string PLACE_OF_FIELD = FIELD + page_scripts::MIDDLE_OF + R"(
    if (!field)
        return null;
    const [x, y] = middleOf(field), {offsetWidth: width, offsetHeight: height} = field;
    return [x - width / 2, y - height / 2, x + width / 2, y + height / 2];)";

// Recognition may have misread the text. It has to tell the entry only where its place does not: rows may
// differ in height, and long lists show only some of them.
const std::string FIND_ENTRY = FIELD + R"(
    const [text, down, height] = arguments;
    if (!field)
        return 'The list has closed.';
    if (field.localName != 'select')
        return 'What the browser shows for this field takes no click, so it was closed. ' +
               (field.type == 'color' ? 'Set the colour with a script.' : 'Type the value into the field.');
    const rows = [...field.querySelectorAll('option, optgroup, hr')].filter(one => getComputedStyle(one).display != 'none');
    const isEntry = one => one?.localName == 'option', sizes = rows.map(one => parseFloat(getComputedStyle(one).fontSize));
    const areEven = rows.every(isEntry) && new Set(sizes).size == 1 && height > 1.2 * sizes[0] * rows.length;
    const there = areEven ? rows[Math.floor(down / height * rows.length)] : null;

    const plain = words => words.normalize('NFKD').replace(/[^\p{L}\d]/gu, '').toLowerCase() || words.replace(/\s/g, '');
    const wanted = plain(text), nameOf = one => plain(one.label ?? '');
    const meant = !wanted ? [] : [one => nameOf(one) == wanted, one => nameOf(one).startsWith(wanted), one => nameOf(one).includes(wanted)]
        .map(isMeant => rows.filter(isMeant)).find(found => found.length) ?? [];
    const entry = meant.length == 1 ? meant[0] : !meant.length || meant.includes(there) ? there : null;
    if (!isEntry(entry))
        return meant.length > 1 ? `The list has several entries '${text}'. Type the whole entry into the field.`
                            : `The list has no entry '${text}'.`;
    if (entry.matches(':disabled'))
        return `The entry '${entry.label}' of the list is disabled.`;
    document[Symbol.for('tarvik.entry')] = entry;
    return '';)";

const std::string CLOSE = FIELD + page_scripts::CLOSE_ENTRIES + R"(
    return field ? closeEntries(field.ownerDocument.defaultView, true) : '';)";

const std::string TAKE_ENTRY = std::string(page_scripts::TAKE_ENTRY) + R"(
    const KEY = Symbol.for('tarvik.entry'), entry = document[KEY];
    delete document[KEY];
    if (entry?.isConnected && !entry.selected)
        takeEntry(entry);)";

}

// Only one of the two pictures shows it. Meanwhile other parts of the page may move, too.
std::optional<Area> BrowserList::place()
{
    const Value field = session_.run_script(PLACE_OF_FIELD);
    if (!field.is_list())
        return {};
    const auto picture = [&](bool with_list) {
        const Value answer = session_.run_devtools("Page.captureScreenshot",
                                                   {{"optimizeForSpeed", true}, {"fromSurface", with_list}});
        return answer.is_map() ? decode_image(from_base64(answer["data"].as_text())) : cv::Mat();
    };
    const cv::Mat whole = picture(true), page = picture(false);
    if (whole.empty() || whole.size() != page.size())
        return {};
    constexpr int NEAR = 8; // pixels
    const PageView view = session_.view();
    const double scale = view.width / whole.cols;
    const auto pixel = [&](std::size_t side, double begin) {
        return static_cast<int>((field.as_list().at(side).as_number() - begin) / scale);
    };
    const cv::Rect around(cv::Point(pixel(0, view.left) - NEAR, pixel(1, view.top) - NEAR),
                          cv::Point(pixel(2, view.left) + NEAR, pixel(3, view.top) + NEAR));
    // What lies behind may have the same colour and width, so that only the texts differ. Some entries have
    // none.
    cv::Mat differing = differing_pixels(whole, page);
    cv::morphologyEx(differing, differing, cv::MORPH_CLOSE, cv::Mat::ones(2 * around.height, 1, CV_8U));
    std::vector<cv::Rect> parts = connected_parts(differing);
    std::erase_if(parts, [&](const cv::Rect& part) { return (part & around).empty(); });
    if (parts.empty())
        return {};
    const cv::Rect list = *std::ranges::max_element(parts, {}, &cv::Rect::area);
    const Point corner = page_point({list.x, list.y}, whole.cols, view),
                end = page_point({list.br().x, list.br().y}, whole.cols, view);
    return Area(corner.x, corner.y, end.x, end.y);
}

void BrowserList::choose(const std::string& text, const Area& list, const Point& place)
{
    const std::string fault =
        session_.run_script(FIND_ENTRY, {text, place.y - list.y_min, list.height()}).as_text();
    close();
    if (!fault.empty())
        throw RuntimeError(fault);
    session_.run_script(TAKE_ENTRY);
}

void BrowserList::close()
{
    const std::string key = session_.run_script(CLOSE).as_text();
    if (!key.empty())
        session_.perform(InputActions().strike(key));
}

}
