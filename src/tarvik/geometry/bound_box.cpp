/*
 * Makes, compares, digests and merges boxes. Building a box draws a random identifier, which
 * equality, hash and comparable dump leave out, so boxes with the same content count as equal. The
 * digest is one chain: model_dump_comparable gives the values, they become JSON with sorted keys,
 * and sha1_hash digests that text. Merging builds a new box around many, while aligning only evens
 * out tops and bottoms.
 */
#include "tarvik/geometry/bound_box.h"

#include "tarvik/base/digest.h"
#include "tarvik/base/text.h"
#include "tarvik/geometry/reading_order.h"
#include "tarvik/text/normalize.h"

#include <algorithm>
#include <charconv>
#include <cstring>
#include <fmt/format.h>
#include <random>

namespace tarvik {

BoxIdentifier BoxIdentifier::random()
{
    // Each thread seeds its own generator once, on its first call, so drawing numbers needs no
    // lock.
    thread_local std::mt19937_64 numbers = [] {
        auto bytes = random_bytes(32);
        std::seed_seq seed(bytes.begin(), bytes.end());
        return std::mt19937_64(seed);
    }();
    BoxIdentifier identifier;
    std::uint64_t halves[] = {numbers(), numbers()};
    std::memcpy(identifier.bytes.data(), halves, sizeof halves);
    // The upper half of byte 6 becomes 4 for the version and the top two bits of byte 8 become 10
    // for the variant: 0xAB in byte 6 turns into 0x4B.
    identifier.bytes[6] = (identifier.bytes[6] & 0x0F) | 0x40;
    identifier.bytes[8] = (identifier.bytes[8] & 0x3F) | 0x80;
    return identifier;
}

std::string BoxIdentifier::text() const
{
    std::string text = to_hex(bytes);
    // Inserting from the back keeps the smaller positions valid, since a hyphen shifts only what
    // follows it.
    for (std::size_t at : {20, 16, 12, 8})
        text.insert(at, "-");
    return text;
}

BoxIdentifier BoxIdentifier::from_text(std::string_view text)
{
    std::string digits = replace_all(std::string(text), "-", "");
    // Cutting or padding to 32 characters keeps the loop below inside the string, whatever the
    // length of the input.
    digits.resize(32);
    BoxIdentifier identifier;
    for (std::size_t i = 0; i < identifier.bytes.size(); ++i)
        std::from_chars(&digits[2 * i], &digits[2 * i] + 2, identifier.bytes[i], 16);
    // The results of from_chars go unchecked, so writing the bytes back is the whole check: 'zz'
    // leaves a byte at 0 and returns as '00', and misplaced hyphens differ as well.
    if (identifier.text() != text)
        throw ValueError(fmt::format("'{}' is no identifier of a box.", text));
    return identifier;
}

BoundBox::BoundBox(int x_min, int y_min, int x_max, int y_max, TarvikCoreElementLabels label, double score)
    : Area(x_min, y_min, x_max, y_max), label(label), score(score)
{
    // Put as a negation so that NaN, for which both comparisons are false, is refused too.
    if (!(score >= 0.0 && score <= 1.0))
        throw ValidationError("BoundBox",
                              {{"score", fmt::format("must lie between 0 and 1, not {}", score)}});
}

BoundBox BoundBox::from_points(const Point& p1, const Point& p2, TarvikCoreElementLabels label)
{
    return from_area(Area::from_points(p1, p2), label);
}

BoundBox BoundBox::from_area(const Area& area, TarvikCoreElementLabels label)
{
    return {area.x_min, area.y_min, area.x_max, area.y_max, label};
}

std::string BoundBox::normalized_text() const
{
    return normalize_string(text);
}

std::string BoundBox::regex_normalized_text() const
{
    return normalize_string_for_regex(normalized_text());
}

std::string BoundBox::regex_normalized_unicode_text() const
{
    return normalize_string_for_regex(text);
}

std::optional<bool> BoundBox::checkbox_state() const
{
    if (icon_info && icon_info->category == IconCategory::CHECK)
        return true;
    if (icon_info && icon_info->category == IconCategory::SQUARE)
        return false;
    return std::nullopt;
}

ValueMap BoundBox::model_dump_comparable() const
{
    ValueList inner;
    for (const BoundBox& box : text_boxes)
        inner.push_back(box.model_dump_comparable());
    // A key added, dropped or renamed here changes the result of sha1_hash, and caches on disk no
    // longer find their entries.
    return {{"x_min", x_min},
            {"y_min", y_min},
            {"x_max", x_max},
            {"y_max", y_max},
            {"label", enum_text(label)},
            {"text", text},
            {"text_type", text_type},
            {"text_boxes", std::move(inner)}};
}

std::string BoundBox::model_dump_json_comparable() const
{
    return to_json(model_dump_comparable(), {.ascii = true, .sort_keys = true});
}

std::string BoundBox::sha1_hash() const
{
    return sha1_hex(model_dump_json_comparable());
}

BoundBox BoundBox::translate(int dx, int dy) const
{
    BoundBox moved = *this;
    static_cast<Area&>(moved) = Area::translate(dx, dy);
    return moved;
}

bool operator==(const BoundBox& a, const BoundBox& b)
{
    // Without the casts to Area this operator would call itself without end. Comparing text_boxes
    // does come back here, one level deeper.
    return static_cast<const Area&>(a) == static_cast<const Area&>(b) && a.label == b.label &&
           a.text == b.text && a.text_type == b.text_type && a.text_boxes == b.text_boxes;
}

BoundBox merge_bboxes(const std::vector<BoundBox>& boxes, const MergeOptions& options)
{
    if (boxes.empty())
        throw ValueError("No boxes to merge");
    const BoundBox& first = boxes.front();
    BoundBox merged(first.x_min, first.y_min, first.x_max, first.y_max);
    for (const BoundBox& box : boxes) {
        merged.x_min = std::min(merged.x_min, box.x_min);
        merged.y_min = std::min(merged.y_min, box.y_min);
        merged.x_max = std::max(merged.x_max, box.x_max);
        merged.y_max = std::max(merged.y_max, box.y_max);
    }
    if (!options.text_boxes) {
        merged.label = options.label.value_or(first.label);
        merged.score = first.score;
        return merged;
    }

    merged.label = options.label.value_or(TarvikCoreElementLabels::TEXT_ELEMENT);
    merged.text_type = BBoxExtraConstants::TEXT_TYPE_LINE;
    // Comparing addresses finds the first element even when a later box equals it. The text
    // follows the given order, while the word boxes are sorted below.
    for (const BoundBox& box : boxes)
        merged.text += (&box == &first ? "" : " ") + box.text;
    std::vector<BoundBox> words = boxes;
    words.insert(words.end(), options.additional_text_boxes.begin(), options.additional_text_boxes.end());
    merged.text_boxes = in_reading_order(std::move(words));
    return merged;
}

std::vector<BoundBox> align_y_coordinates(std::vector<BoundBox> boxes, int ignore_threshold)
{
    if (boxes.empty())
        return boxes;
    auto [highest, lowest] = std::ranges::minmax(boxes, {}, &BoundBox::y_min);
    int top = highest.y_min, bottom = std::ranges::max(boxes, {}, &BoundBox::y_max).y_max;
    // Tops at 100 and 125 are still aligned under the default threshold of 25; with 126 the boxes
    // come back unchanged.
    if (lowest.y_min - top > ignore_threshold)
        return boxes;
    for (BoundBox& box : boxes) {
        box.y_min = top;
        box.y_max = bottom;
    }
    return boxes;
}

}

std::size_t std::hash<tarvik::BoundBox>::operator()(const tarvik::BoundBox& box) const noexcept
{
    // text_type is left out, which the rule for hashes allows: equal boxes still hash alike, and
    // operator== separates the rest.
    std::size_t hash = std::hash<tarvik::Area>()(box) * 31 + static_cast<std::size_t>(box.label);
    hash = hash * 31 + std::hash<std::string>()(box.text);
    for (const tarvik::BoundBox& inner : box.text_boxes)
        hash = hash * 31 + (*this)(inner);
    return hash;
}
