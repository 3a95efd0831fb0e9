#include "tarvik/geometry/bound_box.h"

#include "tarvik/base/digest.h"
#include "tarvik/base/host.h"
#include "tarvik/base/text.h"
#include "tarvik/geometry/reading_order.h"
#include "tarvik/text/normalize.h"
#include "tarvik/text/regex.h"

#include <algorithm>
#include <charconv>
#include <cstring>
#include <fmt/format.h>
#include <random>

namespace tarvik {

// Written as the searched text and the pattern; reading searches again.
template <>
struct CodecOf<std::shared_ptr<const RegexMatch>> final : ContainerCodec<std::shared_ptr<const RegexMatch>>
{
    using Match = std::shared_ptr<const RegexMatch>;

    void read(const Value& input, Match& member, Problems& problems) const override
    {
        member.reset();
        if (input.is_null())
            return;
        const Value &text = input["string"], &pattern = input["pattern"];
        if (!text.is_text() || !pattern.is_text())
            return problems.expected(type_text(), input);
        try {
            if (auto found = Regex(pattern.as_text()).search(text.as_text()))
                member = std::make_shared<const RegexMatch>(std::move(*found));
        } catch (const RegexError& error) {
            problems.add(error.message());
        }
    }
    Value write(const Match& member, const WriteStyle&) const override
    {
        return member ? Value(ValueMap{{"string", member->text()}, {"pattern", member->pattern()}}) : Value();
    }
    bool equal(const Match& a, const Match& b) const override { return write(a, {}) == write(b, {}); }
    std::string type_text() const override
    {
        return "nothing or a mapping with the texts 'string' and 'pattern'";
    }
};

namespace {

// Names that the extra data of a box had in its former form.
constexpr std::pair<std::string_view, std::string_view> EXTRA_FIELDS[] = {
    {"text", "text"},         {"type", "text_type"},        {"text_type", "text_type"},
    {"boxes", "text_boxes"},  {"text_boxes", "text_boxes"}, {"regex_match", "regex_match"},
    {"or_index", "or_index"}, {"icon_info", "icon_info"},
};

void take_extra(const Value& extra, ValueMap& fields)
{
    for (auto [key, field] : EXTRA_FIELDS) {
        const Value* value = extra.is_map() ? extra.as_map().find(key) : nullptr;
        if (!value)
            continue;
        if (field == "text_boxes" && !value->is_list())
            throw TypeError(
                fmt::format("Expected list, got {} for the inner boxes of a box.", value->type_name()));
        fields.set(field, *value);
    }
    if (const Value& inner = extra[BBoxExtraConstants::NON_COMPARABLE_KEY]; inner.is_map())
        take_extra(inner, fields);
}

constexpr std::string_view LEGACY_MARK = "##BoundBox##";
constexpr std::pair<std::string_view, std::string_view> LEGACY_COORDINATES[] = {
    {"x_min", "xmin"}, {"y_min", "ymin"}, {"x_max", "xmax"}, {"y_max", "ymax"}};

void take_legacy_coordinates(const ValueMap& legacy, ValueMap& fields)
{
    const Value* group = legacy.find("box");
    for (auto [name, old_name] : LEGACY_COORDINATES)
        if (const Value* value = group && group->is_map() ? group->as_map().find(old_name) : nullptr)
            fields.set(name, *value);
}

void read_former_forms(Value& input, Problems& problems)
{
    if (!input.is_map())
        return;
    const ValueMap& given = input.as_map();
    ValueMap fields;
    if (const Value* extra = given.find("extra"))
        take_extra(*extra, fields);
    if (given.contains(LEGACY_MARK)) {
        take_legacy_coordinates(given, fields);
        for (std::string_view name : {"label", "score"}) {
            if (const Value* value = given.find(name))
                fields.set(name, *value);
            else
                problems.add(std::string(name) + " is missing");
        }
        take_extra(input[BBoxExtraConstants::NON_COMPARABLE_KEY], fields);
    } else if (fields.empty()) {
        return;
    } else {
        for (const auto& [name, value] : given)
            fields.set(name, value);
    }
    input = std::move(fields);
}

void to_icon_category(Value& input, Problems&)
{
    if (input.is_text() && !enum_type(IconCategory{}).with_value(input = ascii_upper(input.as_text())))
        input = enum_value(IconCategory::UNKNOWN);
}

class BoxFormatter
{
public:
    explicit BoxFormatter(std::string_view specification)
    {
        std::string depth;
        for (char c : specification) {
            if (c == 'p')
                pretty_ = true;
            else if (c == 'd')
                detailed_ = true;
            else
                depth += c;
        }
        auto [end, error] = std::from_chars(depth.data(), depth.data() + depth.size(), depth_);
        if (error != std::errc() || end != depth.data() + depth.size())
            depth_ = 0;
    }

    std::string text(const BoundBox& box) const { return text(box, depth_, 0); }

private:
    std::string text(const BoundBox& box, int depth, int level) const
    {
        std::string text = "<BoundBox " + (detailed_ ? all_fields(box) : main_fields(box));
        if (depth == 0)
            return text + " .../>";
        if (box.text_boxes.empty())
            return text + "/>";
        for (const BoundBox& inner : box.text_boxes)
            text += "\n" + indent(level + 1) + this->text(inner, depth - 1, level + 1);
        return text + "\n" + indent(level) + "/>";
    }

    std::string indent(int level) const
    {
        return std::string(4 * static_cast<std::size_t>(pretty_ ? level : std::max(0, level - 1)), ' ');
    }

    static std::string all_fields(const BoundBox& box)
    {
        return fmt::format("x_min={} y_min={} x_max={} y_max={} label={} text={} text_type={}", box.x_min,
                           box.y_min, box.x_max, box.y_max, enum_text(box.label), box.text, box.text_type);
    }

    static std::string main_fields(const BoundBox& box)
    {
        return fmt::format("{} [{}, {}],[{}, {}] '{}'", ascii_upper(enum_text(box.label)), box.x_min,
                           box.y_min, box.x_max, box.y_max, box.text);
    }

    int depth_ = 0;
    bool pretty_ = false;
    bool detailed_ = false;
};

}

BoxIdentifier BoxIdentifier::random()
{
    thread_local std::mt19937_64 numbers = [] {
        auto bytes = random_bytes(32);
        std::seed_seq seed(bytes.begin(), bytes.end());
        return std::mt19937_64(seed);
    }();
    BoxIdentifier identifier;
    std::uint64_t halves[] = {numbers(), numbers()};
    std::memcpy(identifier.bytes.data(), halves, sizeof halves);
    identifier.bytes[6] = (identifier.bytes[6] & 0x0F) | 0x40;
    identifier.bytes[8] = (identifier.bytes[8] & 0x3F) | 0x80;
    return identifier;
}

std::string BoxIdentifier::text() const
{
    std::string text = to_hex(bytes);
    for (std::size_t at : {20, 16, 12, 8})
        text.insert(at, "-");
    return text;
}

BoxIdentifier BoxIdentifier::from_text(std::string_view text)
{
    std::string digits = replace_all(std::string(text), "-", "");
    digits.resize(32);
    BoxIdentifier identifier;
    for (std::size_t i = 0; i < identifier.bytes.size(); ++i)
        std::from_chars(&digits[2 * i], &digits[2 * i] + 2, identifier.bytes[i], 16);
    if (identifier.text() != text)
        throw ValueError(fmt::format("'{}' is no identifier of a box.", text));
    return identifier;
}

const RecordType& IconInfo::record_type()
{
    // clang-format off
    static const RecordType type = RecordBuilder<IconInfo>("IconInfo")
        .field("category", &IconInfo::category).convert(to_icon_category)
        .field("score", &IconInfo::score).min(0).max(1);
    // clang-format on
    return type;
}

BoundBox::BoundBox(int x_min, int y_min, int x_max, int y_max, TarvikCoreElementLabels label, double score)
    : Area(x_min, y_min, x_max, y_max), label(label), score(score)
{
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

BoundBox BoundBox::copy(const ValueMap& changes) const
{
    warn_deprecated("The method 'copy' will be removed. Use a 'CustomBox' search object or 'model_copy' with "
                    "'update' instead.");
    ValueMap fields = to_value(*this).as_map();
    for (const auto& [name, value] : changes) {
        if (name == Value("extra") && value.is_map())
            for (const auto& [field, content] : value.as_map())
                fields.set(field, content);
        else if (!value.is_null())
            fields.set(name, value);
    }
    return from_value<BoundBox>(fields);
}

std::string BoundBox::format(std::string_view specification) const
{
    return BoxFormatter(specification).text(*this);
}

const RecordType& BoundBox::record_type()
{
    // clang-format off
    static const RecordType type = RecordBuilder<BoundBox>("BoundBox")
        .base<Area>()
        .field("label", &BoundBox::label)
        .field("score", &BoundBox::score).min(0).max(1).not_compared()
        .field("text", &BoundBox::text)
        .field("text_type", &BoundBox::text_type)
        .field("text_boxes", &BoundBox::text_boxes)
        .field("regex_match", &BoundBox::regex_match).not_compared()
        .field("or_index", &BoundBox::or_index).not_compared()
        .field("icon_info", &BoundBox::icon_info).not_compared()
        .computed("normalized_text", &BoundBox::normalized_text)
        .computed("regex_normalized_text", &BoundBox::regex_normalized_text)
        .computed("regex_normalized_unicode_text", &BoundBox::regex_normalized_unicode_text)
        .before(read_former_forms);
    // clang-format on
    return type;
}

bool operator==(const BoundBox& a, const BoundBox& b)
{
    return static_cast<const Area&>(a) == static_cast<const Area&>(b) && a.label == b.label &&
           a.text == b.text && a.text_type == b.text_type && a.text_boxes == b.text_boxes;
}

Value to_transfer(const BoundBox& box)
{
    ValueMap fields = to_value(box).as_map();
    fields.set("identifier", box.identifier.text());
    fields.set("extra_data", box.extra_data);
    ValueList inner;
    for (const BoundBox& text_box : box.text_boxes)
        inner.push_back(to_transfer(text_box));
    fields.set("text_boxes", std::move(inner));
    return fields;
}

BoundBox from_transfer(const Value& value)
{
    auto box = from_value<BoundBox>(value);
    box.identifier = BoxIdentifier::from_text(value["identifier"].as_text());
    box.extra_data = value["extra_data"].as_map();
    for (std::size_t i = 0; i < box.text_boxes.size(); ++i)
        box.text_boxes[i] = from_transfer(value["text_boxes"].as_list()[i]);
    return box;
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
    if (lowest.y_min - top > ignore_threshold)
        return boxes;
    for (BoundBox& box : boxes) {
        box.y_min = top;
        box.y_max = bottom;
    }
    return boxes;
}

ValueList convert_old_boxes_format(const ValueList& boxes)
{
    ValueList converted;
    for (const Value& box : boxes) {
        if (box.is_null())
            continue;
        converted.push_back(box);
        if (box.is_map() && box.as_map().contains(LEGACY_MARK))
            take_legacy_coordinates(box.as_map(), converted.back().as_map());
    }
    return converted;
}

}

std::size_t std::hash<tarvik::BoundBox>::operator()(const tarvik::BoundBox& box) const noexcept
{
    std::size_t hash = std::hash<tarvik::Area>()(box) * 31 + static_cast<std::size_t>(box.label);
    hash = hash * 31 + std::hash<std::string>()(box.text);
    for (const tarvik::BoundBox& inner : box.text_boxes)
        hash = hash * 31 + (*this)(inner);
    return hash;
}
