#pragma once

#include "tarvik/base/date_time.h"
#include "tarvik/base/decimal.h"
#include "tarvik/base/secret.h"

#include <concepts>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
#include <variant>
#include <vector>

namespace tarvik {

class Value;
class RecordType;
struct EnumType;
using Bytes = std::vector<std::uint8_t>;
using ValueList = std::vector<Value>;
using ValueEntry = std::pair<Value, Value>;

// Keys of any kind, in the order they came. Keys are texts nearly everywhere; some are integers.
class ValueMap
{
public:
    ValueMap();
    ValueMap(std::initializer_list<ValueEntry> entries);
    // Of entries with the same key the last one counts, at the place of the first.
    explicit ValueMap(std::vector<ValueEntry> entries);
    ValueMap(const ValueMap&);
    ValueMap(ValueMap&&) noexcept;
    ValueMap& operator=(const ValueMap&);
    ValueMap& operator=(ValueMap&&) noexcept;
    ~ValueMap();

    const Value* find(std::string_view key) const;
    Value* find(std::string_view key);
    const Value* find_key(const Value& key) const; // a key of any kind
    bool contains(std::string_view key) const { return find(key) != nullptr; }
    Value& operator[](std::string_view key); // adds a null where the key is missing
    void set(Value key, Value value);        // replaces in place, else appends
    bool erase(std::string_view key);

    std::vector<ValueEntry>::const_iterator begin() const;
    std::vector<ValueEntry>::const_iterator end() const;
    std::vector<ValueEntry>::iterator begin();
    std::vector<ValueEntry>::iterator end();
    std::size_t size() const;
    bool empty() const;
    bool operator==(const ValueMap& other) const; // the order does not count

private:
    const Value* find_any(const auto& key) const;
    Value& append(Value&& key, Value&& value);

    std::vector<ValueEntry> entries_;
    std::vector<std::uint32_t> slots_; // of large maps: where the entries stand, by the hash of their keys
};

// A record whose type is known at run time only. The object is shared, not copied.
struct AnyRecord
{
    const RecordType* type = nullptr;
    std::shared_ptr<void> object;
};

// One member of an enumeration that is known at run time only.
struct AnyMember
{
    const EnumType* type = nullptr;
    int position = 0;

    const Value& value() const; // what files hold
    bool operator==(const AnyMember&) const = default;
};

// Something that only its own codec understands, such as a picture.
struct Opaque
{
    std::shared_ptr<const void> object;
    const std::type_info* type = nullptr;
    std::string (*text)(const void* object) = nullptr;     // null = it has no printed form
    bool (*equal)(const void* a, const void* b) = nullptr; // null = it equals only itself
};

// Data without a fixed shape: configuration layers, script variables, JSON, results of browser scripts.
class Value
{
public:
    enum class Kind // in the order of the variant below
    {
        null,
        boolean,
        integer,
        real,
        text,
        bytes,
        secret,
        time_zone,
        date,
        date_time,
        duration,
        decimal,
        list,
        map,
        record,
        member,
        opaque,
    };

    Value() = default;
    Value(std::nullptr_t) {}
    Value(std::same_as<bool> auto flag) : data_(flag) {}
    template <std::integral T>
    requires(!std::same_as<T, bool> && !std::same_as<T, char>) Value(T number)
        : data_(static_cast<std::int64_t>(number))
    {
    }
    Value(std::floating_point auto number) : data_(static_cast<double>(number)) {}
    Value(std::string text) : data_(std::move(text)) {}
    Value(std::string_view text) : data_(std::string(text)) {}
    Value(const char* text) : data_(std::string(text)) {}
    Value(std::same_as<Bytes> auto bytes) : data_(std::move(bytes)) {}
    Value(const Secret& secret);
    Value(std::shared_ptr<const Secret> secret) : data_(std::move(secret)) {}
    Value(TimeZone zone) : data_(std::move(zone)) {}
    Value(Date date) : data_(date) {}
    Value(DateTime time) : data_(std::move(time)) {}
    Value(Duration duration) : data_(duration) {}
    Value(Decimal number) : data_(std::move(number)) {}
    Value(ValueList list) : data_(std::move(list)) {}
    Value(ValueMap map) : data_(std::move(map)) {}
    Value(AnyRecord record) : data_(std::move(record)) {}
    Value(AnyMember member) : data_(member) {}
    Value(Opaque object) : data_(std::move(object)) {}

    Kind kind() const { return static_cast<Kind>(data_.index()); }
    bool is(Kind kind) const { return this->kind() == kind; }
    bool is_null() const { return is(Kind::null); }
    bool is_text() const { return is(Kind::text); }
    bool is_number() const { return is(Kind::integer) || is(Kind::real); }
    bool is_list() const { return is(Kind::list); }
    bool is_map() const { return is(Kind::map); }

    // The content as one type; a TypeError names the kind that stands there instead.
    bool as_bool() const;
    std::int64_t as_integer() const;
    double as_number() const; // integers too
    const std::string& as_text() const;
    const Bytes& as_bytes() const;
    const Secret& as_secret() const;
    const ValueList& as_list() const;
    ValueList& as_list();
    const ValueMap& as_map() const;
    ValueMap& as_map();
    template <class T>
    const T* get_if() const
    {
        return std::get_if<T>(&data_);
    }

    // The entry of a map; null where this is no map or has no such key.
    const Value& operator[](std::string_view key) const;

    // False, 0, "", null and what is empty are false, as in a script's `if`.
    bool truth() const;
    std::string type_name() const; // "NoneType", "bool", "int", "str", "dict"...
    bool operator==(const Value& other) const;

private:
    std::variant<std::monostate, bool, std::int64_t, double, std::string, Bytes,
                 std::shared_ptr<const Secret>, TimeZone, Date, DateTime, Duration, Decimal, ValueList,
                 ValueMap, AnyRecord, AnyMember, Opaque>
        data_;
};

// {'name': 'x', 'items': [1, 2.0, None]}; secrets are masked.
std::string printed(const Value& value);

}
