#pragma once

#include "tarvik/constants/icon_category.h"
#include "tarvik/constants/ui.h"
#include "tarvik/geometry/area.h"

#include <array>
#include <memory>
#include <string>
#include <vector>

namespace tarvik {

class RegexMatch;

// Tells the boxes of one run apart. A copy keeps it, a box that is built or read draws a new one.
struct BoxIdentifier
{
    std::array<std::uint8_t, 16> bytes{};

    static BoxIdentifier random(); // a UUID of version 4
    static BoxIdentifier from_text(std::string_view text);
    std::string text() const;
    bool operator==(const BoxIdentifier&) const = default;
};

struct IconInfo
{
    IconCategory category = IconCategory::UNKNOWN;
    double score = 0.0;

    static const RecordType& record_type();
};

// A rectangle on a screen with what was recognised there: the one result of every search. To change a
// box, copy it and set members; only building and reading check them.
struct BoundBox : Area
{
    BoxIdentifier identifier = BoxIdentifier::random();
    TarvikCoreElementLabels label = TarvikCoreElementLabels::DEFAULT;
    double score = 0.0;
    std::string text;
    std::string text_type;            // "char", "word" or "line", empty for what is no text
    std::vector<BoundBox> text_boxes; // the words or characters of a line
    std::shared_ptr<const RegexMatch> regex_match;
    int or_index = -1; // which alternative of an `Or` found the box
    std::optional<IconInfo> icon_info;
    ValueMap extra_data; // free notes; neither written nor compared

    BoundBox() = default;
    BoundBox(int x_min, int y_min, int x_max, int y_max,
             TarvikCoreElementLabels label = TarvikCoreElementLabels::DEFAULT, double score = 0.0);
    static BoundBox from_points(const Point& p1, const Point& p2,
                                TarvikCoreElementLabels label = TarvikCoreElementLabels::DEFAULT);
    static BoundBox from_area(const Area& area,
                              TarvikCoreElementLabels label = TarvikCoreElementLabels::AREA_TYPE_BOX);

    std::string normalized_text() const;
    std::string regex_normalized_text() const;
    std::string regex_normalized_unicode_text() const; // keeps accents
    std::optional<bool> checkbox_state() const;

    // What makes two boxes equal. Caches on disk are keyed by the hash of exactly this text.
    ValueMap model_dump_comparable() const;
    std::string model_dump_json_comparable() const;
    std::string sha1_hash() const;

    BoundBox translate(int dx, int dy) const;
    BoundBox copy(const ValueMap& changes) const; // deprecated

    // <BoundBox TEXT [10, 20],[30, 40] 'abc' .../>. The specification: a depth of word boxes (negative =
    // all), "p" for indented lines, "d" for all fields.
    std::string format(std::string_view specification) const;
    std::string text_form() const { return format(""); }
    std::string debug_form() const { return format("-1pd"); }

    static const RecordType& record_type(); // JSON as caches and logs hold it; reads the legacy form too
};

// Same rectangle, label, text, text type and word boxes.
bool operator==(const BoundBox& a, const BoundBox& b);

struct MergeOptions
{
    bool text_boxes = true;                      // makes a line of text out of words
    std::vector<BoundBox> additional_text_boxes; // joins the word boxes, not the text
    std::optional<TarvikCoreElementLabels> label;
};

// One box around all; throws ValueError when there are none.
BoundBox merge_bboxes(const std::vector<BoundBox>& boxes, const MergeOptions& options = {});

// Gives the boxes of one line the same top and bottom, unless their tops differ by more than the threshold.
std::vector<BoundBox> align_y_coordinates(std::vector<BoundBox> boxes, int ignore_threshold = 25);

// Adds the coordinates where readers look for them today, and drops nulls.
ValueList convert_old_boxes_format(const ValueList& boxes);

}

template <>
struct std::hash<tarvik::BoundBox>
{
    std::size_t operator()(const tarvik::BoundBox& box) const noexcept;
};
