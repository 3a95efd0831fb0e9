/*
 * Turns boxes into records and back, and accepts the forms in which they were stored earlier. The
 * record type lists the fields, their ranges and which of them are not compared; read_former_forms
 * first rewrites an older mapping to today's names, so the fields need to know one form only. Two
 * codecs handle the identifier and the regex match. The deprecated copy takes the same path: it
 * writes the box, lays the changes over its fields and reads the result.
 */
#include "tarvik/base/host.h"
#include "tarvik/base/text.h"
#include "tarvik/constants/utils.h"
#include "tarvik/geometry/bound_box.h"
#include "tarvik/text/regex.h"

#include <fmt/format.h>

namespace tarvik {

template <>
struct CodecOf<BoxIdentifier> final : TypedCodec<BoxIdentifier>
{
    // Text that is no identifier raises the ValueError of from_text; it is not collected among the
    // problems.
    void read(const Value& input, BoxIdentifier& member, Problems&) const override
    {
        member = BoxIdentifier::from_text(input.as_text());
    }
    Value write(const BoxIdentifier& member, const WriteStyle&) const override { return member.text(); }
    std::string type_text() const override { return "the identifier of a box"; }
};

// Written as the searched text and the pattern; reading searches again.
template <>
struct CodecOf<std::shared_ptr<const RegexMatch>> final : ContainerCodec<std::shared_ptr<const RegexMatch>>
{
    using Match = std::shared_ptr<const RegexMatch>;

    void read(const Value& input, Match& member, Problems& problems) const override
    {
        // Cleared first, so that null, a wrong type, a bad pattern and a pattern without a match
        // all leave the member empty. Only the wrong type and the bad pattern are reported.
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
    Value write(const Match& member, const WriteStyle& style) const override
    {
        if (member && style.objects)
            return Opaque{member, &typeid(RegexMatch)};
        return member ? Value(ValueMap{{"string", member->text()}, {"pattern", member->pattern()}}) : Value();
    }
    // Compares the written forms, because separate searches give different pointers for the same
    // match.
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

// The order of the table decides when two names lead to one field: with 'type' as 'word' and
// 'text_type' as 'line', the later entry wins and gives 'line'. A nested mapping is taken last and
// overrides both.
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

using Legacy = SerializationConstants::BBox;
constexpr std::pair<std::string_view, std::string_view> LEGACY_COORDINATES[] = {
    {"x_min", Legacy::xmin}, {"y_min", Legacy::ymin}, {"x_max", Legacy::xmax}, {"y_max", Legacy::ymax}};

// Sets just the coordinates it finds; when the group is absent or no mapping, the fields stay as
// they are.
void take_legacy_coordinates(const ValueMap& legacy, ValueMap& fields)
{
    const Value* group = legacy.find(Legacy::group);
    for (auto [name, old_name] : LEGACY_COORDINATES)
        if (const Value* value = group && group->is_map() ? group->as_map().find(old_name) : nullptr)
            fields.set(name, *value);
}

// Tells three forms apart. A mapping with the legacy identifier is rebuilt from its coordinates,
// label, score and extra data, and its identifier is not carried over. If only the extra data
// holds known fields, these are lifted to the top level. Otherwise the input stays untouched.
void read_former_forms(Value& input, Problems& problems)
{
    if (!input.is_map())
        return;
    const ValueMap& given = input.as_map();
    ValueMap fields;
    if (const Value* extra = given.find(Legacy::extra))
        take_extra(*extra, fields);
    if (given.contains(Legacy::identifier)) {
        take_legacy_coordinates(given, fields);
        for (std::string_view name : {Legacy::label, Legacy::score}) {
            if (const Value* value = given.find(name))
                fields.set(name, *value);
            else
                problems.add(std::string(name) + " is missing");
        }
        take_extra(input[BBoxExtraConstants::NON_COMPARABLE_KEY], fields);
    } else if (fields.empty()) {
        return;
    } else {
        // Set after the extra data, so that a value given at the top level wins.
        for (const auto& [name, value] : given)
            fields.set(name, value);
    }
    // Has to come last, because given refers to the mapping inside input.
    input = std::move(fields);
}

void to_icon_category(Value& input, Problems&)
{
    if (!input.is_text())
        return;
    Value category = ascii_upper(input.as_text());
    // Text is looked up in upper case, 'square' as 'SQUARE', and an unknown name becomes UNKNOWN,
    // so it does not make reading fail.
    bool is_known = enum_type(IconCategory{}).with_value(category) != nullptr;
    input = is_known ? category : enum_value(IconCategory::UNKNOWN);
}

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

// Besides the area, the stored fields left to compare are label, text, text_type and text_boxes,
// the same as in operator== and model_dump_comparable. Change all three together.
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
        .field("extra_data", &BoundBox::extra_data).not_compared().not_written()
        .sent_along("identifier", &BoundBox::identifier)
        .computed("normalized_text", &BoundBox::normalized_text)
        .computed("regex_normalized_text", &BoundBox::regex_normalized_text)
        .computed("regex_normalized_unicode_text", &BoundBox::regex_normalized_unicode_text)
        .before(read_former_forms);
    // clang-format on
    return type;
}

BoundBox BoundBox::copy(const ValueMap& changes) const
{
    warn_deprecated("The method 'copy' will be removed. Use a 'CustomBox' search object or 'model_copy' with "
                    "'update' instead.");
    ValueMap fields = to_value(*this).as_map();
    for (const auto& [name, value] : changes) {
        // Entries of 'extra' are laid over the fields one by one, nulls included, while a null at
        // the top level means no change.
        if (name == Value("extra") && value.is_map())
            for (const auto& [field, content] : value.as_map())
                fields.set(field, content);
        else if (!value.is_null())
            fields.set(name, value);
    }
    return from_value<BoundBox>(fields);
}

ValueList convert_old_boxes_format(const ValueList& boxes)
{
    ValueList converted;
    for (const Value& box : boxes) {
        if (box.is_null())
            continue;
        // The old names stay in the box and the coordinates are added beside them; entries that
        // are no mapping pass through.
        converted.push_back(box);
        if (box.is_map() && box.as_map().contains(Legacy::identifier))
            take_legacy_coordinates(box.as_map(), converted.back().as_map());
    }
    return converted;
}

}
