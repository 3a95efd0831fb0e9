/*
 * Carries out what a record's table describes, on records known only by a void pointer plus the
 * offset and codec of each field. Reading passes through the before hooks, the renaming of old
 * keys, each field's conversion, codec and rules, and last the after hooks. Mistakes gather in a
 * shared Problems, so a stage compares its count with an earlier one to see whether something new
 * went wrong. Changes to a living record go through the same field reading on a copy first, and
 * reach the record only if nothing was wrong.
 */
#include "tarvik/record/record.h"

#include "tarvik/base/host.h"
#include "tarvik/base/printed.h"
#include "tarvik/base/text.h"

#include <algorithm>

namespace tarvik {

namespace {

constexpr const char* MASK = "********";

const void* member_of(const void* record, const Field& field)
{
    return static_cast<const char*>(record) + field.offset;
}

void* member_of(void* record, const Field& field)
{
    return static_cast<char*>(record) + field.offset;
}

void rename_old_keys(ValueMap& input, const std::vector<RenamedKey>& renamed)
{
    for (const RenamedKey& key : renamed) {
        const Value* old = input.find(key.old_name);
        if (!old)
            continue;
        // The warning comes even when the new name is given too; then the new name's value wins.
        // The old key is removed either way, or refuse_unknown would complain about it.
        warn_deprecated(key.warning);
        if (!input.contains(key.name))
            input.set(key.name, *old);
        input.erase(key.old_name);
    }
}

// Computed fields are written with the record, so they may come back with it.
bool is_known(const RecordType& type, const Value& key)
{
    auto* name = key.get_if<std::string>();
    // Dereferences `name`, so it may run only behind the null check in the return statement; a key
    // that is not text is never known.
    auto answers = [&](const Field& field) {
        return *name == field.name || (!field.alias.empty() && *name == field.alias) ||
               std::ranges::find(field.also, *name) != field.also.end();
    };
    return name && (std::ranges::any_of(type.fields(), answers) ||
                    std::ranges::find(type.computed(), *name, &ComputedField::name) != type.computed().end());
}

// A number or the number inside an optional; nothing for everything else.
std::optional<double> number_in(const Codec& codec, const void* member)
{
    Value value = codec.write(member, {});
    if (auto* number = value.get_if<Decimal>())
        return number->to_double();
    // A count of 1500000 becomes 1.5, which is what a bound is compared with.
    if (auto* duration = value.get_if<Duration>())
        return static_cast<double>(duration->count()) / 1e6;
    return value.is_number() ? std::optional(value.as_number()) : std::nullopt;
}

}

const Field* RecordType::field(std::string_view name) const
{
    auto found = std::ranges::find(fields_, name, &Field::name);
    return found == fields_.end() ? nullptr : &*found;
}

const Value* RecordType::find_input(const ValueMap& input, const Field& field) const
{
    if (const Value* found = input.find(field.name))
        return found;
    if (!field.alias.empty())
        if (const Value* found = input.find(field.alias))
            return found;
    for (const std::string& name : field.also)
        if (const Value* found = input.find(name))
            return found;
    return nullptr;
}

void RecordType::read(const Value& input, void* record, Problems& problems) const
{
    // A finished record of this very type is copied whole; no hook, conversion or rule runs on it.
    if (auto* ready = input.get_if<AnyRecord>(); ready && ready->type == this)
        return assign(record, ready->object.get());
    if (before_.empty() && renamed_.empty())
        return read_fields(input, record, problems);

    // Hooks and renaming change the input, so they work on a copy; records without them skip that
    // cost above.
    Value current = input;
    // Other records may have left problems in the list already, so only a rise in the count stops
    // this one.
    auto before = problems.count();
    for (const auto& hook : before_)
        hook(current, problems);
    if (problems.count() != before)
        return;
    if (current.is_map())
        rename_old_keys(current.as_map(), renamed_);
    read_fields(current, record, problems);
}

void RecordType::read_fields(const Value& input, void* record, Problems& problems) const
{
    if (!input.is_map())
        return problems.expected("a mapping with the fields of " + name_, input);
    const ValueMap& map = input.as_map();
    auto before = problems.count();
    // A field that is absent and not required keeps what the record already holds, normally its
    // default.
    for (const Field& field : fields_) {
        if (const Value* value = find_input(map, field))
            read_field(field, *value, record, problems);
        else if (field.required) {
            Problems::Inside inside(problems, std::string_view(field.name));
            problems.add("is missing");
        }
    }
    if (problems.whole)
        for (const Field& field : sent_along_)
            field.codec->read(input[field.name], member_of(record, field), problems);
    if (unknown_refused_)
        for (const auto& [key, value] : map)
            if (!is_known(*this, key))
                problems.add("has no field " + tarvik::printed(key));
    // After hooks may rely on fields that were read and checked, so one new problem in this
    // record, even an unknown key, keeps them from running.
    if (problems.count() == before)
        for (const auto& hook : after_)
            hook(record, problems);
}

void RecordType::read_field(const Field& field, const Value& input, void* record, Problems& problems) const
{
    Problems::Inside inside(problems, std::string_view(field.name));
    // Once set, secrecy holds for everything nested below the field, even where an inner field is
    // not secret itself; the old state returns at the end.
    bool was_secret = std::exchange(problems.secret, problems.secret || field.secret);
    auto before = problems.count();
    Value converted;
    if (field.convert) {
        converted = input;
        field.convert(converted, problems);
    }
    // A failed conversion skips the codec, and either failure skips the rules, so rules see only
    // values that were read without a problem.
    if (problems.count() == before)
        field.codec->read(field.convert ? converted : input, member_of(record, field), problems);
    if (problems.count() == before)
        for (const auto& rule : field.rules)
            rule(member_of(record, field), problems);
    problems.secret = was_secret;
    mark_given(record, field);
}

Value RecordType::write(const void* record, const WriteStyle& style) const
{
    ValueMap map;
    WriteStyle own = style;
    // `own` goes down to the codecs, so a record that writes aliases passes that choice on to its
    // members.
    own.by_alias = style.by_alias || by_alias_;
    for (const Field& field : fields_) {
        if ((!field.written && !style.whole) || (style.only_given && !is_given(record, field)))
            continue;
        const std::string& name = own.by_alias && !field.alias.empty() ? field.alias : field.name;
        const void* member = member_of(record, field);
        if (style.mask_values && field.secret && !field.write)
            map.set(name, MASK);
        else
            map.set(name, field.write ? field.write(member, own) : field.codec->write(member, own));
    }
    if (style.whole) { // the receiver computes for itself
        for (const Field& field : sent_along_)
            map.set(field.name, field.codec->write(member_of(record, field), own));
        return map;
    }
    for (const ComputedField& field : computed_) {
        Value value = field.compute(record);
        // A computed path arrives as an opaque object; the path codec gives it the form that a
        // path field has.
        if (auto* path = value.get_if<Opaque>(); path && *path->type == typeid(std::filesystem::path))
            value = codec<std::filesystem::path>().write(path->object.get(), style);
        map.set(field.name, std::move(value));
    }
    return map;
}

bool RecordType::equal(const void* a, const void* b) const
{
    return std::ranges::all_of(fields_, [&](const Field& field) {
        return !field.compared || field.codec->equal(member_of(a, field), member_of(b, field));
    });
}

std::string RecordType::printed(const void* record) const
{
    std::string text;
    for (const Field& field : fields_) {
        text += (text.empty() ? "" : ", ") + field.name + "=";
        text += field.secret
                    ? "'" + std::string(MASK) + "'"
                    : tarvik::printed(field.codec->write(member_of(record, field), {.objects = true}));
    }
    return name_ + "(" + text + ")";
}

Value RecordType::get(const void* record, const Field& field, const WriteStyle& style) const
{
    return field.codec->write(member_of(record, field), style);
}

void RecordType::set(void* record, const Field& field, const Value& value) const
{
    if (immutable_)
        throw TypeError(name_ + " is immutable; make a new one in place of changing '" + field.name + "'.");
    update(record, {{field.name, value}});
}

void RecordType::update(void* record, const ValueMap& changes) const
{
    // All changes are tried on a copy, so a failed check leaves the record as it was. Fields are
    // found by their main name only; aliases, old keys and before hooks play no part here.
    std::shared_ptr<void> changed = copy(record);
    Problems problems;
    for (const auto& [name, value] : changes) {
        if (const Field* known = name.is_text() ? field(name.as_text()) : nullptr)
            read_field(*known, value, changed.get(), problems);
        else
            problems.add("has no field " + tarvik::printed(name));
    }
    if (problems.empty())
        for (const auto& hook : after_)
            hook(changed.get(), problems);
    if (!problems.empty())
        throw ValidationError(name_, problems.take());
    // After hooks may have altered fields that the changes do not name, so the whole copy is taken
    // over.
    if (!after_.empty())
        return assign(record, changed.get());
    // Only what changes: other threads may be counting in the other fields.
    for (const auto& change : changes) {
        // Cannot be null: an unknown name was reported above and has thrown.
        const Field& changed_field = *field(change.first.as_text());
        changed_field.codec->assign(member_of(record, changed_field),
                                    member_of(changed.get(), changed_field));
        mark_given(record, changed_field);
    }
}

void RecordType::mark_given(void* record, const Field& field) const
{
    // The bit is the field's position in fields_, so the third field sets bit 2. `field` must
    // therefore be an element of that vector, not a copy; from position 128 on, std::bitset::set
    // throws.
    if (given_offset_ >= 0)
        reinterpret_cast<RemembersGiven*>(static_cast<char*>(record) + given_offset_)
            ->given.set(static_cast<std::size_t>(&field - fields_.data()));
}

bool RecordType::is_given(const void* record, const Field& field) const
{
    // Records that keep no marks count every field as given, so only_given leaves nothing out for
    // them.
    if (given_offset_ < 0)
        return true;
    auto* given = reinterpret_cast<const RemembersGiven*>(static_cast<const char*>(record) + given_offset_);
    return given->given.test(static_cast<std::size_t>(&field - fields_.data()));
}

void read_record(const RecordType& type, const Value& input, void* record, const std::string& subject)
{
    Problems problems;
    type.read(input, record, problems);
    if (!problems.empty())
        throw ValidationError(subject.empty() ? type.name() : subject, problems.take());
}

namespace record_rules {

std::function<void(const void*, Problems&)> bound(const Codec& codec, double bound, std::string words,
                                                  bool (*holds)(double, double))
{
    // The rule keeps a reference to the codec, which must outlive it.
    return [&codec, bound, words, holds](const void* member, Problems& problems) {
        auto number = number_in(codec, member);
        // An empty optional gives no number and passes. For a NaN the comparisons of min, max and
        // more_than are false, so it is reported.
        if (!number || holds(*number, bound))
            return;
        std::string limit = printed(bound);
        if (limit.ends_with(".0"))
            limit.resize(limit.size() - 2);
        problems.expected(words + limit, codec.write(member, {}));
    };
}

void has_time_zone(const DateTime& time, Problems& problems)
{
    if (!time.has_offset())
        problems.add("must have a time zone");
}

Value utc_as_z(const DateTime& time, const WriteStyle& style)
{
    if (!style.json)
        return time;
    std::string text = iso_text(time);
    // Drops the six characters of +00:00 and adds Z; a time with another offset keeps it.
    return text.ends_with("+00:00") ? text.substr(0, text.size() - 6) + "Z" : text;
}

std::function<void(const void*, Problems&)> length(const Codec& codec, std::size_t least, std::size_t most)
{
    return [&codec, least, most](const void* member, Problems& problems) {
        Value value = codec.write(member, {});
        if (value.is_null())
            return;
        // Text is counted in code points, not bytes: a precomposed é counts as one although UTF-8
        // stores it in two.
        std::size_t size = value.is_text()                ? to_code_points(value.as_text()).size()
                           : value.is(Value::Kind::bytes) ? value.as_bytes().size()
                           : value.is_map()               ? value.as_map().size()
                                                          : value.as_list().size();
        const char* unit = value.is_text()                ? " characters"
                           : value.is(Value::Kind::bytes) ? " bytes"
                                                          : " entries";
        if (size < least)
            problems.add("must have at least " + std::to_string(least) + unit + ", not " +
                         std::to_string(size));
        else if (size > most)
            problems.add("must have at most " + std::to_string(most) + unit + ", not " +
                         std::to_string(size));
    };
}

}

}
