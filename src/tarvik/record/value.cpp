/*
 * Holds data whose shape is known at run time only: a variant of many kinds with checked access,
 * and a mapping that keeps the order of its entries. A getter that meets the wrong kind throws a
 * TypeError from content(). Small mappings are searched entry by entry, larger ones through a hash
 * table of positions, which append() fills and erase() drops. Equality, hashing and lookup depend
 * on each other: keys that compare equal must hash alike, or large mappings would no longer find
 * them.
 */
#include "tarvik/record/value.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/printed.h"
#include "tarvik/record/long_integer.h"
#include "tarvik/record/record.h"

#include <algorithm>
#include <functional>
#include <limits>

namespace tarvik {

namespace {

// From here on, hashing each key is quicker than comparing it with all.
constexpr std::size_t MANY_ENTRIES = 16;
// Marks an empty slot, so a place in entries_ must stay below this number.
constexpr std::uint32_t FREE = std::numeric_limits<std::uint32_t>::max();

// Equal keys have equal hashes: 1 and 1.0 are the same key.
std::size_t hash_of(std::string_view key)
{
    return std::hash<std::string_view>()(key);
}
// A text must hash here as in the overload above, because find() looks up a std::string_view where
// append() has filed a whole Value.
std::size_t hash_of(const Value& key)
{
    if (auto* text = key.get_if<std::string>())
        return hash_of(std::string_view(*text));
    // Bytes and a text of the same characters share a hash; is_key() still tells them apart by
    // their kind.
    if (auto* bytes = key.get_if<Bytes>())
        return hash_of(std::string_view(reinterpret_cast<const char*>(bytes->data()), bytes->size()));
    // Integers hash as doubles to agree with reals. 9007199254740992 and 9007199254740993 thus
    // share a hash but remain two keys, since two integers are compared exactly. The remaining
    // kinds have one hash per kind, so a large map with many dates as keys is searched almost
    // entry by entry.
    return key.is_number() ? std::hash<double>()(key.as_number()) : static_cast<std::size_t>(key.kind());
}

// Only text keys can match: the text "1" does not find the integer key 1.
bool is_key(const Value& key, std::string_view wanted)
{
    auto* text = key.get_if<std::string>();
    return text && *text == wanted;
}
bool is_key(const Value& key, const Value& wanted)
{
    return key == wanted;
}

}

ValueMap::ValueMap() = default;
// Takes the entries as they are, so the keys must differ. The table stays empty even for long
// lists, and lookups compare one by one until the next append.
ValueMap::ValueMap(std::initializer_list<ValueEntry> entries) : entries_(entries) {}
// Goes through set() to settle equal keys: a=1, b=2, a=3 becomes a=3, b=2.
ValueMap::ValueMap(std::vector<ValueEntry> entries)
{
    entries_.reserve(entries.size());
    for (auto& [key, value] : entries)
        set(std::move(key), std::move(value));
}
ValueMap::ValueMap(const ValueMap&) = default;
ValueMap::ValueMap(ValueMap&&) noexcept = default;
ValueMap& ValueMap::operator=(const ValueMap&) = default;
ValueMap& ValueMap::operator=(ValueMap&&) noexcept = default;
ValueMap::~ValueMap() = default;

// Serves both texts and whole Values as keys, so that a lookup by text need not build a Value
// first.
const Value* ValueMap::find_any(const auto& key) const
{
    if (slots_.empty()) {
        for (const auto& [name, value] : entries_)
            if (is_key(name, key))
                return &value;
        return nullptr;
    }
    // Walks on from the slot of the hash until the key or a free slot turns up. This ends because
    // append() keeps at least half of the slots free, and a free slot proves the key missing
    // because single slots are never freed.
    for (std::size_t slot = hash_of(key);; ++slot) {
        std::uint32_t place = slots_[slot % slots_.size()];
        if (place == FREE)
            return nullptr;
        if (is_key(entries_[place].first, key))
            return &entries_[place].second;
    }
}

const Value* ValueMap::find(std::string_view key) const
{
    return find_any(key);
}

Value* ValueMap::find(std::string_view key)
{
    return const_cast<Value*>(find_any(key));
}

const Value* ValueMap::find_key(const Value& key) const
{
    return find_any(key);
}

// The reference holds only until the next new key, which may move all entries to other memory.
Value& ValueMap::operator[](std::string_view key)
{
    Value* found = find(key);
    return found ? *found : append(Value(key), {});
}

// An existing entry keeps its old key: setting 1.0 where 1 stands changes the value and leaves the
// key an integer.
void ValueMap::set(Value key, Value value)
{
    if (const Value* found = find_any(key))
        *const_cast<Value*>(found) = std::move(value);
    else
        append(std::move(key), std::move(value));
}

// The key must not be in the map yet; both callers look first. A second entry with the same key
// would be hidden behind the first.
Value& ValueMap::append(Value&& key, Value&& value)
{
    std::size_t place = entries_.size();
    entries_.emplace_back(std::move(key), std::move(value));
    if (entries_.size() >= MANY_ENTRIES) {
        // Rebuilds once the table would be more than half full. The 16th entry creates 64 slots,
        // which last up to the 32nd; the 33rd finds 64 < 66 and makes 132.
        if (slots_.size() < 2 * entries_.size()) {
            slots_.assign(4 * entries_.size(), FREE);
            // The assignment has wiped all slots, so every entry is filed again and not just the
            // new one.
            place = 0;
        }
        for (; place < entries_.size(); ++place) {
            std::size_t slot = hash_of(entries_[place].first);
            while (slots_[slot % slots_.size()] != FREE)
                ++slot;
            slots_[slot % slots_.size()] = static_cast<std::uint32_t>(place);
        }
    }
    return entries_.back().second;
}

bool ValueMap::erase(std::string_view key)
{
    const bool erased =
        std::erase_if(entries_, [&](const ValueEntry& entry) { return is_key(entry.first, key); }) > 0;
    // The entries behind the erased one have moved up, so the stored places are wrong. With no
    // slots find_any() compares one by one, which still gives the right answer.
    if (erased)
        slots_.clear(); // the next new entry fills them again
    return erased;
}

std::vector<ValueEntry>::const_iterator ValueMap::begin() const
{
    return entries_.begin();
}
std::vector<ValueEntry>::const_iterator ValueMap::end() const
{
    return entries_.end();
}
// Values may be changed through these iterators, but keys must not: the table would still file the
// entry under the hash of its old key.
std::vector<ValueEntry>::iterator ValueMap::begin()
{
    return entries_.begin();
}
std::vector<ValueEntry>::iterator ValueMap::end()
{
    return entries_.end();
}
std::size_t ValueMap::size() const
{
    return entries_.size();
}
bool ValueMap::empty() const
{
    return entries_.empty();
}

bool ValueMap::operator==(const ValueMap& other) const
{
    // Equal sizes and a twin for each entry here are enough, because no key stands twice in a map.
    return size() == other.size() && std::ranges::all_of(entries_, [&](const ValueEntry& entry) {
               const Value* twin = other.find_key(entry.first);
               return twin && *twin == entry.second;
           });
}

const Value& AnyMember::value() const
{
    // The type must be set; a default AnyMember has no value to give.
    return member_at(*type, position).value;
}

// Copies the secret once; copies of this Value then share that one object.
Value::Value(const Secret& secret) : data_(std::make_shared<const Secret>(secret)) {}

namespace {

// Names the kind only, never the content, so the message does not reveal what the value holds.
[[noreturn]] void wrong_kind(const char* expected, const Value& value)
{
    throw TypeError("Expected " + std::string(expected) + ", got " + value.type_name() + ".");
}

template <class T>
const T& content(const Value& value, const char* expected)
{
    if (auto* found = value.get_if<T>())
        return *found;
    wrong_kind(expected, value);
}

}

bool Value::as_bool() const
{
    return content<bool>(*this, "true or false");
}
// Nothing is converted: neither 1.0 nor true passes as an integer.
std::int64_t Value::as_integer() const
{
    return content<std::int64_t>(*this, "an integer");
}
const std::string& Value::as_text() const
{
    return content<std::string>(*this, "a text");
}
const Bytes& Value::as_bytes() const
{
    return content<Bytes>(*this, "bytes");
}
const Secret& Value::as_secret() const
{
    // The check covers the kind, not the pointer, so a Value must not be made from a null pointer
    // to a secret.
    return *content<std::shared_ptr<const Secret>>(*this, "a secret");
}
const ValueList& Value::as_list() const
{
    return content<ValueList>(*this, "a list");
}
ValueList& Value::as_list()
{
    // Casting const away is allowed here because this overload runs only on a Value that is not
    // const itself.
    return const_cast<ValueList&>(std::as_const(*this).as_list());
}
const ValueMap& Value::as_map() const
{
    return content<ValueMap>(*this, "a mapping");
}
ValueMap& Value::as_map()
{
    return const_cast<ValueMap&>(std::as_const(*this).as_map());
}

double Value::as_number() const
{
    // Integers beyond 2^53 may be rounded. Booleans and decimals are refused.
    if (auto* number = get_if<std::int64_t>())
        return static_cast<double>(*number);
    return content<double>(*this, "a number");
}

const Value& Value::operator[](std::string_view key) const
{
    // One shared null for all misses, so that data["a"]["b"] can be chained even where "a" is
    // missing or no map.
    static const Value NOTHING;
    const Value* found = is_map() ? as_map().find(key) : nullptr;
    return found ? *found : NOTHING;
}

bool Value::truth() const
{
    switch (kind()) {
    case Kind::null:
        return false;
    case Kind::boolean:
        return as_bool();
    case Kind::integer:
        return as_integer() != 0;
    case Kind::real:
        // NaN is unequal to 0 and therefore true.
        return as_number() != 0;
    case Kind::text:
        return !as_text().empty();
    case Kind::bytes:
        return !as_bytes().empty();
    case Kind::secret:
        return bool(as_secret());
    case Kind::duration:
        return std::get<Duration>(data_).count() != 0;
    case Kind::decimal:
        return !std::get<Decimal>(data_).is_zero();
    case Kind::list:
        return !as_list().empty();
    case Kind::map:
        return !as_map().empty();
    // Time zones, dates, records, members and opaque objects have no empty state and count as
    // true.
    default:
        return true;
    }
}

std::string Value::type_name() const
{
    switch (kind()) {
    case Kind::null:
        return "NoneType";
    case Kind::boolean:
        return "bool";
    case Kind::integer:
        return "int";
    case Kind::real:
        return "float";
    case Kind::text:
        return "str";
    case Kind::bytes:
        return "bytes";
    case Kind::secret:
        return as_secret().type_name();
    case Kind::time_zone:
        return "ZoneInfo";
    case Kind::date:
        return "date";
    case Kind::date_time:
        return "datetime";
    case Kind::duration:
        return "timedelta";
    case Kind::decimal:
        // Some integers are kept as a Decimal and should still be called int; is_number()
        // nevertheless says no to them.
        return is_long_integer(std::get<Decimal>(data_)) ? "int" : "Decimal";
    case Kind::list:
        return "list";
    case Kind::map:
        return "dict";
    case Kind::record:
        return std::get<AnyRecord>(data_).type->name();
    case Kind::member:
        return std::get<AnyMember>(data_).type->name;
    case Kind::opaque:
        break;
    }
    return "object";
}

bool Value::operator==(const Value& other) const
{
    // Must come before the comparison of kinds, or 1 would differ from 1.0. The integer is rounded
    // to a double: 9007199254740993 equals 9007199254740992.0. A boolean is no number here, so
    // true differs from 1.
    if (is_number() && other.is_number() && kind() != other.kind())
        return as_number() == other.as_number();
    if (kind() != other.kind())
        return false;
    switch (kind()) {
    case Kind::null:
        return true;
    case Kind::secret:
        return as_secret() == other.as_secret();
    case Kind::record: {
        const auto& mine = std::get<AnyRecord>(data_);
        const auto& theirs = std::get<AnyRecord>(other.data_);
        // The types are compared first because equal() receives bare pointers and can only read
        // objects of its own type.
        return mine.type == theirs.type && mine.type->equal(mine.object.get(), theirs.object.get());
    }
    case Kind::member:
        return std::get<AnyMember>(data_) == std::get<AnyMember>(other.data_);
    case Kind::opaque: {
        const auto &left = std::get<Opaque>(data_), &right = std::get<Opaque>(other.data_);
        // The same object is equal without asking. Otherwise both types must be set and equal
        // before the function may look at the bare pointers.
        return left.object == right.object ||
               (*left.type == *right.type && left.equal && left.equal(left.object.get(), right.object.get()));
    }
    case Kind::boolean:
        return as_bool() == other.as_bool();
    case Kind::integer:
        return as_integer() == other.as_integer();
    case Kind::real:
        return as_number() == other.as_number();
    case Kind::text:
        return as_text() == other.as_text();
    case Kind::bytes:
        return as_bytes() == other.as_bytes();
    case Kind::time_zone:
        return std::get<TimeZone>(data_) == std::get<TimeZone>(other.data_);
    case Kind::date:
        return std::get<Date>(data_) == std::get<Date>(other.data_);
    case Kind::date_time:
        return std::get<DateTime>(data_) == std::get<DateTime>(other.data_);
    case Kind::duration:
        return std::get<Duration>(data_) == std::get<Duration>(other.data_);
    case Kind::decimal:
        return std::get<Decimal>(data_) == std::get<Decimal>(other.data_);
    case Kind::list:
        return as_list() == other.as_list();
    case Kind::map:
        return as_map() == other.as_map();
    }
    return false;
}

// Lists and maps call this again for their content, so a secret is masked at any depth.
std::string printed(const Value& value)
{
    auto separated = [](const auto& items, auto form) {
        std::string text;
        for (const auto& item : items)
            text += (text.empty() ? "" : ", ") + form(item);
        return text;
    };
    switch (value.kind()) {
    case Value::Kind::null:
        return "None";
    case Value::Kind::boolean:
        return printed(value.as_bool());
    case Value::Kind::integer:
        return printed(value.as_integer());
    case Value::Kind::real:
        return printed(value.as_number());
    case Value::Kind::text:
        return printed(value.as_text());
    case Value::Kind::bytes:
        return printed(std::span(value.as_bytes()));
    case Value::Kind::secret:
        return value.as_secret().masked();
    case Value::Kind::time_zone:
        return value.get_if<TimeZone>()->name;
    case Value::Kind::date:
        return iso_text(*value.get_if<Date>());
    case Value::Kind::date_time:
        return iso_text(*value.get_if<DateTime>());
    case Value::Kind::duration:
        return iso_text(*value.get_if<Duration>());
    case Value::Kind::decimal:
        return value.get_if<Decimal>()->text();
    case Value::Kind::list:
        return "[" + separated(value.as_list(), [](const Value& item) { return printed(item); }) + "]";
    case Value::Kind::map:
        return "{" +
               separated(value.as_map(),
                         [](const ValueEntry& entry) {
                             return printed(entry.first) + ": " + printed(entry.second);
                         }) +
               "}";
    case Value::Kind::record: {
        auto* record = value.get_if<AnyRecord>();
        return record->type->printed(record->object.get());
    }
    case Value::Kind::member:
        return printed(value.get_if<AnyMember>()->value());
    case Value::Kind::opaque:
        // An object without a text function leaves the switch and gets the general form at the
        // end.
        if (auto* opaque = value.get_if<Opaque>(); opaque->text)
            return opaque->text(opaque->object.get());
    }
    return "<object>";
}

}
