/*
 * Turns a loosely typed Value into the C++ member types of records and back, for simple types,
 * enumerations and records. A read stores what fits or adds to the problems, and problems.strict
 * tells several of the reads to refuse conversions such as text to number. Whole numbers go
 * through integer_from, types with a text form mostly through read_or_parse. Records are read into
 * a fresh object that replaces the member once the problem count shows no growth. The writes
 * choose the form from the style: json asks for texts in place of dates, decimals and bytes, while
 * objects keeps records, enumeration members, paths and secrets as they are.
 */
#include "tarvik/record/codec.h"

#include "tarvik/base/number_text.h"
#include "tarvik/base/text.h"
#include "tarvik/record/record.h"

#include <cmath>
#include <limits>

namespace tarvik {

namespace {

// Gives nothing when the input does not fit, and leaves it to the caller to report that. With
// `strict` a real such as 3.0 or a text such as "42" is refused; otherwise both are converted,
// while 3.5 is still refused.
std::optional<std::int64_t> integer_from(const Value& input, bool strict)
{
    if (input.is(Value::Kind::integer))
        return input.as_integer();
    if (strict)
        return {};
    // NaN fails the first comparison because it differs from itself, and infinity fails the
    // second. The limit lies below 2^53, up to which a double holds whole numbers exactly, and it
    // keeps the cast within the range of int64.
    if (input.is(Value::Kind::real) && std::trunc(input.as_number()) == input.as_number() &&
        std::abs(input.as_number()) < 9e15)
        return static_cast<std::int64_t>(input.as_number());
    return input.is_text() ? number_from<std::int64_t>(trim(input.as_text())) : std::nullopt;
}

// The member as it stands in the value, or read from its text form by `parse`.
template <class T>
void read_or_parse(const Value& input, T& member, Problems& problems, const char* what,
                   T (*parse)(std::string_view))
{
    // A value that already holds a T needs no parsing, so it is taken in strict mode too.
    if (auto* ready = input.get_if<T>()) {
        member = *ready;
        return;
    }
    // Strictness is not looked at here: text is the regular form of these types, so it is parsed
    // in strict mode as well. In a variant that lists such a type before std::string, a text that
    // parses therefore goes to that type.
    if (!input.is_text())
        return problems.expected(what, input);
    // A parser reports bad text by throwing ValueError, which becomes a problem here; other
    // exceptions pass through. The member is assigned after the parser has returned, so a failure
    // leaves it unchanged.
    try {
        member = parse(input.as_text());
    } catch (const ValueError&) {
        problems.expected(what, input);
    }
}

}

void CodecOf<bool>::read(const Value& input, bool& member, Problems& problems) const
{
    if (input.is(Value::Kind::boolean)) {
        member = input.as_bool();
        return;
    }
    if (!problems.strict) {
        // Of the integers, 0 and 1 count as truth values; 2 falls through to the problem at the
        // end.
        if (input.is(Value::Kind::integer) && (input.as_integer() == 0 || input.as_integer() == 1)) {
            member = input.as_integer() == 1;
            return;
        }
        // Case does not matter, so "ON" is read as true. Input that is no text becomes an empty
        // word, which matches neither list.
        std::string word = input.is_text() ? ascii_lower(input.as_text()) : "";
        if (word == "true" || word == "yes" || word == "on" || word == "1") {
            member = true;
            return;
        }
        if (word == "false" || word == "no" || word == "off" || word == "0") {
            member = false;
            return;
        }
    }
    problems.expected("true or false", input);
}
Value CodecOf<bool>::write(const bool& member, const WriteStyle&) const
{
    return member;
}
std::string CodecOf<bool>::type_text() const
{
    return "true or false";
}

void CodecOf<std::int64_t>::read(const Value& input, std::int64_t& member, Problems& problems) const
{
    if (auto number = integer_from(input, problems.strict))
        member = *number;
    else
        problems.expected("an integer", input);
}
Value CodecOf<std::int64_t>::write(const std::int64_t& member, const WriteStyle&) const
{
    return member;
}
std::string CodecOf<std::int64_t>::type_text() const
{
    return "integer";
}

void CodecOf<int>::read(const Value& input, int& member, Problems& problems) const
{
    auto number = integer_from(input, problems.strict);
    // The range is checked before the cast, because narrowing would otherwise store a different
    // number. With an int of 32 bits, 3000000000 is reported and the member stays as it was.
    if (number && *number >= std::numeric_limits<int>::min() && *number <= std::numeric_limits<int>::max())
        member = static_cast<int>(*number);
    else
        problems.expected("an integer", input);
}
Value CodecOf<int>::write(const int& member, const WriteStyle&) const
{
    return member;
}
std::string CodecOf<int>::type_text() const
{
    return "integer";
}

void CodecOf<double>::read(const Value& input, double& member, Problems& problems) const
{
    // An integer is refused in strict mode so that a variant can tell the two apart: with double
    // listed before std::int64_t, the integer 3 still lands in the std::int64_t.
    if (input.is(Value::Kind::real) || (input.is(Value::Kind::integer) && !problems.strict)) {
        member = input.as_number();
        return;
    }
    // A Decimal is taken in strict mode too, and is rounded to what a double can hold.
    if (auto* decimal = input.get_if<Decimal>()) {
        member = decimal->to_double();
        return;
    }
    auto number =
        input.is_text() && !problems.strict ? number_from<double>(trim(input.as_text())) : std::nullopt;
    if (number)
        member = *number;
    else
        problems.expected("a number", input);
}
Value CodecOf<double>::write(const double& member, const WriteStyle&) const
{
    return member;
}
std::string CodecOf<double>::type_text() const
{
    return "number";
}

void CodecOf<std::string>::read(const Value& input, std::string& member, Problems& problems) const
{
    // Numbers are not turned into text, strict or not. This is why a variant of int and
    // std::string keeps the number 42 a number.
    if (input.is_text())
        member = input.as_text();
    else
        problems.expected("a text", input);
}
Value CodecOf<std::string>::write(const std::string& member, const WriteStyle&) const
{
    return member;
}
std::string CodecOf<std::string>::type_text() const
{
    return "text";
}

void CodecOf<Bytes>::read(const Value& input, Bytes& member, Problems& problems) const
{
    read_or_parse<Bytes>(input, member, problems, "bytes, or their Base64", from_base64);
}
Value CodecOf<Bytes>::write(const Bytes& member, const WriteStyle& style) const
{
    // JSON has no type for raw bytes, so they travel as Base64, which the read above decodes
    // again.
    return style.json ? Value(to_base64(member)) : Value(member);
}
std::string CodecOf<Bytes>::type_text() const
{
    return "bytes";
}

void CodecOf<std::filesystem::path>::read(const Value& input, std::filesystem::path& member,
                                          Problems& problems) const
{
    // An Opaque can hold an object of another type, so the type is compared first; the cast from
    // the void pointer is valid only after that.
    if (auto* path = input.get_if<Opaque>(); path && *path->type == typeid(std::filesystem::path))
        member = *static_cast<const std::filesystem::path*>(path->object.get());
    else if (input.is_text())
        member = input.as_text();
    else
        return problems.expected("a path", input);
    // A path that ends in a separator has no file name. The second condition spares the root "/"
    // and the empty path, which have no relative part to shorten.
    if (!member.has_filename() && member.has_relative_path())
        member = member.parent_path(); // "logs/" and "logs" are the same folder
}
Value CodecOf<std::filesystem::path>::write(const std::filesystem::path& member,
                                            const WriteStyle& style) const
{
    using Path = std::filesystem::path;
    if (!style.objects)
        return member.string();
    // The Opaque shares ownership of a copy, so it does not depend on how long the member lives.
    // Its two functions get void pointers and cast them back to Path, which must match the type
    // given beside them.
    return Opaque{std::make_shared<const Path>(member), &typeid(Path),
                  [](const void* path) { return printed(static_cast<const Path*>(path)->string()); },
                  [](const void* a, const void* b) {
                      return *static_cast<const Path*>(a) == *static_cast<const Path*>(b);
                  }};
}
std::string CodecOf<std::filesystem::path>::type_text() const
{
    return "path";
}

void CodecOf<Secret>::read(const Value& input, Secret& member, Problems& problems) const
{
    // The problem for other input is a fixed sentence. Unlike the calls of `expected` elsewhere,
    // it is not handed the input, so a value meant to be secret cannot get into the message from
    // here.
    if (input.is(Value::Kind::secret))
        member = input.as_secret();
    else if (input.is_text())
        member = Secret(input.as_text());
    else
        problems.add("must be a secret or a text");
}
Value CodecOf<Secret>::write(const Secret& member, const WriteStyle& style) const
{
    // The real secret goes out only with `objects`. Plain and JSON output both get the
    // placeholder, so leaving `json` off does not reveal it.
    return style.objects ? Value(member) : Value(Secret::SERIALIZER_PLACEHOLDER);
}
std::string CodecOf<Secret>::type_text() const
{
    return "secret";
}

void CodecOf<TimeZone>::read(const Value& input, TimeZone& member, Problems& problems) const
{
    // The lambda captures nothing, because read_or_parse takes a plain function pointer. Throwing
    // ValueError for an unknown name lets read_or_parse report it like a text that cannot be
    // parsed.
    read_or_parse<TimeZone>(input, member, problems, "the name of a time zone", [](std::string_view text) {
        if (!is_time_zone(std::string(text)))
            throw ValueError();
        return TimeZone{std::string(text)};
    });
}
Value CodecOf<TimeZone>::write(const TimeZone& member, const WriteStyle& style) const
{
    return style.json ? Value(member.name) : Value(member);
}
std::string CodecOf<TimeZone>::type_text() const
{
    return "time zone";
}

void CodecOf<Date>::read(const Value& input, Date& member, Problems& problems) const
{
    read_or_parse<Date>(input, member, problems, "a date", parse_date);
}
Value CodecOf<Date>::write(const Date& member, const WriteStyle& style) const
{
    return style.json ? Value(iso_text(member)) : Value(member);
}
std::string CodecOf<Date>::type_text() const
{
    return "date";
}

void CodecOf<DateTime>::read(const Value& input, DateTime& member, Problems& problems) const
{
    read_or_parse<DateTime>(input, member, problems, "a date with a time", parse_date_time);
}
Value CodecOf<DateTime>::write(const DateTime& member, const WriteStyle& style) const
{
    return style.json ? Value(iso_text(member)) : Value(member);
}
std::string CodecOf<DateTime>::type_text() const
{
    return "date and time";
}

void CodecOf<Duration>::read(const Value& input, Duration& member, Problems& problems) const
{
    // Outside strict mode a bare number counts as seconds, so 90 is a minute and a half. In strict
    // mode the number goes to read_or_parse, which refuses it as neither a Duration nor a text. An
    // empty result of duration_of is reported as a problem.
    if (!input.is_number() || problems.strict)
        read_or_parse<Duration>(input, member, problems, "a duration", parse_duration);
    else if (auto duration = duration_of(input.as_number()))
        member = *duration;
    else
        problems.expected("a duration in seconds", input);
}
Value CodecOf<Duration>::write(const Duration& member, const WriteStyle& style) const
{
    return style.json ? Value(iso_text(member)) : Value(member);
}
std::string CodecOf<Duration>::type_text() const
{
    return "duration";
}

void CodecOf<Decimal>::read(const Value& input, Decimal& member, Problems& problems) const
{
    // Numbers are taken in strict mode too, so a variant with Decimal before std::int64_t makes a
    // Decimal of the integer 3. NaN and infinity have no decimal form; they reach read_or_parse
    // and are refused there, being no text.
    if (input.is(Value::Kind::integer))
        member = Decimal(input.as_integer());
    else if (input.is(Value::Kind::real) && std::isfinite(input.as_number()))
        member = Decimal::from_double(input.as_number());
    else
        read_or_parse<Decimal>(input, member, problems, "a decimal number",
                               [](std::string_view text) { return Decimal(text); });
}
Value CodecOf<Decimal>::write(const Decimal& member, const WriteStyle& style) const
{
    // Written as text, because a reader of JSON may put numbers into a double, which cannot hold a
    // value such as 0.1 exactly.
    return style.json ? Value(member.text()) : Value(member);
}
std::string CodecOf<Decimal>::type_text() const
{
    return "decimal number";
}

void CodecOf<Value>::read(const Value& input, Value& member, Problems&) const
{
    // Nothing is refused, so in a variant the alternatives listed after Value are not reached.
    member = input;
}
Value CodecOf<Value>::write(const Value& member, const WriteStyle& style) const
{
    // A value that is itself a secret gets the same treatment as a Secret member.
    if (member.is(Value::Kind::secret) && !style.objects)
        return Secret::SERIALIZER_PLACEHOLDER;
    return member;
}
std::string CodecOf<Value>::type_text() const
{
    return "any value";
}

void CodecOf<ValueMap>::read(const Value& input, ValueMap& member, Problems& problems) const
{
    // The entries are taken over unread, with keys of whatever kind, whereas Mapping<T> insists on
    // text keys and reads each value through a codec.
    if (input.is_map())
        member = input.as_map();
    else
        problems.expected("a mapping", input);
}
Value CodecOf<ValueMap>::write(const ValueMap& member, const WriteStyle&) const
{
    // The style is not applied to what the map holds.
    return member;
}
std::string CodecOf<ValueMap>::type_text() const
{
    return "mapping";
}

void CodecOf<ValueList>::read(const Value& input, ValueList& member, Problems& problems) const
{
    if (input.is_list())
        member = input.as_list();
    else
        problems.expected("a list", input);
}
Value CodecOf<ValueList>::write(const ValueList& member, const WriteStyle&) const
{
    return member;
}
std::string CodecOf<ValueList>::type_text() const
{
    return "list";
}

void EnumCodec::read(const Value& input, void* member, Problems& problems) const
{
    // A ready member counts only if it belongs to this very EnumType object, since a position
    // means nothing in another table. Other input is looked up by value, and the distance from the
    // start of the table is the position: the third entry gives 2.
    if (auto* ready = input.get_if<AnyMember>(); ready && ready->type == &type_)
        *static_cast<int*>(member) = ready->position;
    else if (const EnumType::Member* found = type_.with_value(input))
        *static_cast<int*>(member) = static_cast<int>(found - type_.members.data());
    else
        problems.expected(type_text(), input);
}
Value EnumCodec::write(const void* member, const WriteStyle& style) const
{
    int position = *static_cast<const int*>(member);
    // The stored int is an index into the table of type_, so it must be the position of an
    // existing member.
    return style.objects ? Value(AnyMember{&type_, position}) : member_at(type_, position).value;
}
void EnumCodec::assign(void* to, const void* from) const
{
    *static_cast<int*>(to) = *static_cast<const int*>(from);
}
bool EnumCodec::equal(const void* a, const void* b) const
{
    return *static_cast<const int*>(a) == *static_cast<const int*>(b);
}

void RecordCodec::read(const Value& input, void* member, Problems& problems) const
{
    const RecordType& type = type_();
    // A ready record of the same type is copied into the member, so later changes to one do not
    // show in the other.
    if (auto* record = input.get_if<AnyRecord>(); record && record->type == &type) {
        type.assign(member, record->object.get());
        return;
    }
    // The input is read into a new record, so a half-read one does not reach the member. The count
    // is compared with its earlier value and not with zero, because the list may already hold
    // problems of other members.
    std::shared_ptr<void> fresh = type.create();
    auto before = problems.count();
    type.read(input, fresh.get(), problems);
    if (problems.count() == before)
        type.assign(member, fresh.get());
}
Value RecordCodec::write(const void* member, const WriteStyle& style) const
{
    const RecordType& type = type_();
    // The copy separates the result from the member, which may change or vanish afterwards.
    return style.objects ? Value(AnyRecord{&type, type.copy(member)}) : type.write(member, style);
}
void RecordCodec::assign(void* to, const void* from) const
{
    type_().assign(to, from);
}
bool RecordCodec::equal(const void* a, const void* b) const
{
    return type_().equal(a, b);
}
std::string RecordCodec::type_text() const
{
    return type_().name();
}

void SharedRecordCodec::read(const Value& input, void* member, Problems& problems) const
{
    const RecordType& type = type_();
    auto& shared = *static_cast<std::shared_ptr<void>*>(member);
    if (auto* record = input.get_if<AnyRecord>(); record && record->type == &type) {
        // Takes the pointer and not a copy, so both sides hold the same record from here on.
        shared = record->object;
        return;
    }
    if (input.is_null() && !shared) // which is allowed where a new record has none
        return;
    // On success the pointer is replaced and the old record is not written to, so its other owners
    // keep it unchanged.
    std::shared_ptr<void> fresh = type.create();
    auto before = problems.count();
    type.read(input, fresh.get(), problems);
    if (problems.count() == before)
        shared = std::move(fresh);
}
Value SharedRecordCodec::write(const void* member, const WriteStyle& style) const
{
    const auto& shared = *static_cast<const std::shared_ptr<void>*>(member);
    // An empty pointer is written as null, which the read accepts for a pointer that is still
    // empty.
    if (!shared)
        return {};
    // With `objects` the result shares the record with the member, where RecordCodec hands out a
    // copy.
    return style.objects ? Value(AnyRecord{&type_(), shared}) : type_().write(shared.get(), style);
}
void SharedRecordCodec::assign(void* to, const void* from) const
{
    *static_cast<std::shared_ptr<void>*>(to) = *static_cast<const std::shared_ptr<void>*>(from);
}
bool SharedRecordCodec::equal(const void* a, const void* b) const
{
    const auto& left = *static_cast<const std::shared_ptr<void>*>(a);
    const auto& right = *static_cast<const std::shared_ptr<void>*>(b);
    // The same record, or none on both sides, is equal without a look inside. Otherwise both must
    // exist before their contents are compared; one empty side makes them differ.
    return left == right || (left && right && type_().equal(left.get(), right.get()));
}
std::string SharedRecordCodec::type_text() const
{
    return type_().name();
}

}
