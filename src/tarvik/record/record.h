#pragma once

#include "tarvik/record/codec.h"
#include "tarvik/record/json.h"
#include "tarvik/record/members.h"

#include <algorithm>
#include <bitset>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace tarvik {

// Base of records that know which of their fields were given by somebody and which are defaults.
struct RemembersGiven
{
    std::bitset<128> given;
};

// One row of a record's table: where a member lies and what is true of it.
struct Field
{
    std::string name;
    std::string alias;             // the other side's name; read always, written with by_alias
    std::vector<std::string> also; // further names accepted on input
    std::string doc;
    const Codec* codec = nullptr;
    const std::type_info* type = nullptr; // of the member
    std::size_t offset = 0;
    bool required = false;
    bool secret = false;  // hidden in printed forms and messages, "********" when values are masked
    bool compared = true; // counts for equality
    bool written = true;  // stands in JSON and the like
    std::function<void(Value& input, Problems&)> convert;           // before the codec reads
    std::vector<std::function<void(const void*, Problems&)>> rules; // on the member, after
    // In place of the codec; masks a secret itself.
    std::function<Value(const void* member, const WriteStyle&)> write;
};

struct ComputedField // written with the record, ignored when it is read back
{
    std::string name;
    std::function<Value(const void* record)> compute;
    std::string doc;
};

struct RenamedKey
{
    std::string old_name, name, warning;
};

// The table of one record type. Everything a record can do follows from it: reading with defaults and
// bounds, writing, equality, its printed form, and its Python class.
class RecordType
{
public:
    const std::string& name() const { return name_; }
    const std::string& doc() const { return doc_; }
    const RecordType* base() const { return base_; }
    const std::vector<Field>& fields() const { return fields_; }
    const std::vector<ComputedField>& computed() const { return computed_; }
    const Field* field(std::string_view name) const;

    std::shared_ptr<void> create() const { return create_(); }
    std::shared_ptr<void> copy(const void* record) const { return copy_(record); }
    void assign(void* to, const void* from) const { assign_(to, from); }

    // Reads a mapping over a record that holds its defaults.
    void read(const Value& input, void* record, Problems& problems) const;
    Value write(const void* record, const WriteStyle& style = {}) const;
    bool equal(const void* a, const void* b) const;
    std::string printed(const void* record) const;

    // Fields of a living record. `set` and `update` check as `read` does and throw ValidationError; an update
    // is checked as a whole.
    Value get(const void* record, const Field& field, const WriteStyle& style = {.objects = true}) const;
    void set(void* record, const Field& field, const Value& value) const;
    void update(void* record, const ValueMap& changes) const;
    bool is_given(const void* record, const Field& field) const;

private:
    template <class T>
    friend class RecordBuilder;

    void read_fields(const Value& input, void* record, Problems& problems) const;
    void read_field(const Field& field, const Value& input, void* record, Problems& problems) const;
    const Value* find_input(const ValueMap& input, const Field& field) const;
    void mark_given(void* record, const Field& field) const;

    std::string name_, doc_;
    const RecordType* base_ = nullptr;
    std::vector<Field> fields_;
    std::vector<Field> sent_along_; // only to other processes of the run
    std::vector<ComputedField> computed_;
    std::vector<RenamedKey> renamed_;
    std::vector<std::function<void(Value& input, Problems&)>> before_;
    std::vector<std::function<void(void* record, Problems&)>> after_;
    bool unknown_refused_ = false;
    bool by_alias_ = false;
    bool immutable_ = false;
    std::ptrdiff_t given_offset_ = -1;
    std::shared_ptr<void> (*create_)() = nullptr;
    std::shared_ptr<void> (*copy_)(const void*) = nullptr;
    void (*assign_)(void*, const void*) = nullptr;
};

// Writes the table, once per type:
//
//   const RecordType& StreamingConfig::record_type()
//   {
//       static const RecordType type = RecordBuilder<StreamingConfig>("StreamingConfig")
//           .field("port", &StreamingConfig::port).doc("port; nothing = a free one")
//           .field("pause_timeout", &StreamingConfig::pause_timeout).more_than(0)
//           .renamed("enable", "enabled", "Field 'enable' is deprecated...");
//       return type;
//   }
//
// Words behind a field speak of that field, behind `fields` of each of them. Defaults are the struct's own
// member initialisers. Plain fields named as their members go in one line:
//
//           .fields(TARVIK_MEMBERS(StreamingConfig, port, print_port, pause_timeout)).more_than(0)
template <class T>
class RecordBuilder
{
public:
    explicit RecordBuilder(std::string name, std::string doc = {})
    {
        type_.name_ = std::move(name);
        type_.doc_ = std::move(doc);
        type_.create_ = []() -> std::shared_ptr<void> { return std::make_shared<T>(); };
        type_.copy_ = [](const void* record) -> std::shared_ptr<void> {
            return std::make_shared<T>(*static_cast<const T*>(record));
        };
        type_.assign_ = [](void* to, const void* from) {
            *static_cast<T*>(to) = *static_cast<const T*>(from);
        };
        if constexpr (std::is_base_of_v<RemembersGiven, T>)
            type_.given_offset_ = offset_of(static_cast<const RemembersGiven*>(&probe()));
    }

    // Takes over the fields and hooks of a base record. In Python the class derives from the first base.
    template <class Base>
    RecordBuilder& base()
    {
        const RecordType& from = Base::record_type();
        if (!type_.base_)
            type_.base_ = &from;
        auto shift = offset_of(static_cast<const Base*>(&probe()));
        for (auto fields : {&RecordType::fields_, &RecordType::sent_along_})
            for (Field field : from.*fields) {
                field.offset += static_cast<std::size_t>(shift);
                (type_.*fields).push_back(std::move(field));
            }
        for (const ComputedField& field : from.computed_)
            type_.computed_.push_back({field.name,
                                       [shift, compute = field.compute](const void* record) {
                                           return compute(static_cast<const char*>(record) + shift);
                                       },
                                       field.doc});
        type_.renamed_.insert(type_.renamed_.end(), from.renamed_.begin(), from.renamed_.end());
        type_.before_.insert(type_.before_.end(), from.before_.begin(), from.before_.end());
        for (const auto& hook : from.after_)
            type_.after_.push_back([shift, hook](void* record, Problems& problems) {
                hook(static_cast<char*>(record) + shift, problems);
            });
        type_.unknown_refused_ |= from.unknown_refused_;
        type_.by_alias_ |= from.by_alias_;
        type_.immutable_ |= from.immutable_;
        return *this;
    }

    template <class M, class Owner>
    RecordBuilder& field(std::string name, M Owner::*member)
    {
        return fields(std::move(name), member);
    }
    template <class... NamesAndMembers>
    RecordBuilder& fields(NamesAndMembers&&... names_and_members)
    {
        first_spoken_of_ = type_.fields_.size();
        add_fields(std::forward<NamesAndMembers>(names_and_members)...);
        return *this;
    }

    // clang-format off
    RecordBuilder& doc(std::string text) { last().doc = std::move(text); return *this; }
    RecordBuilder& required() { return each([](Field& field) { field.required = true; }); }
    RecordBuilder& secret() { return each([](Field& field) { field.secret = true; }); }
    RecordBuilder& not_compared() { return each([](Field& field) { field.compared = false; }); }
    RecordBuilder& not_written() { return each([](Field& field) { field.written = false; }); }
    RecordBuilder& alias(std::string name) { last().alias = std::move(name); return *this; }
    RecordBuilder& also(std::string name) { last().also.push_back(std::move(name)); return *this; }
    RecordBuilder& min(double bound) { return bounded(bound, "at least ", [](double x, double b) { return x >= b; }); }
    RecordBuilder& max(double bound) { return bounded(bound, "at most ", [](double x, double b) { return x <= b; }); }
    RecordBuilder& more_than(double bound) { return bounded(bound, "more than ", [](double x, double b) { return x > b; }); }
    // clang-format on
    RecordBuilder& length(std::size_t least, std::size_t most = SIZE_MAX); // of a text or a list
    RecordBuilder& convert(std::function<void(Value&, Problems&)> before_reading)
    {
        return each([&](Field& field) { field.convert = before_reading; });
    }
    // `rule` is a function (const M& member, Problems&), M the member's own type.
    RecordBuilder& check(auto rule) { return add_rule(std::function(rule)); }
    // `write` is a function (const M& member, const WriteStyle&) that gives a Value.
    RecordBuilder& written_as(auto write) { return set_write(std::function(write)); }

    // Of the whole record:
    template <class M, class Owner>
    RecordBuilder& sent_along(std::string name, M Owner::*member) // part of no file, text or script
    {
        type_.sent_along_.push_back(make_field(std::move(name), member));
        return *this;
    }
    RecordBuilder& computed(std::string name, std::function<Value(const T&)> compute)
    {
        type_.computed_.push_back(
            {std::move(name),
             [compute](const void* record) { return compute(*static_cast<const T*>(record)); },
             {}});
        return *this;
    }
    RecordBuilder& renamed(std::string old_name, std::string name, std::string warning)
    {
        type_.renamed_.push_back({std::move(old_name), std::move(name), std::move(warning)});
        return *this;
    }
    RecordBuilder& before(std::function<void(Value& input, Problems&)> hook)
    {
        type_.before_.push_back(std::move(hook));
        return *this;
    }
    RecordBuilder& after(std::function<void(T&, Problems&)> hook)
    {
        type_.after_.push_back(
            [hook](void* record, Problems& problems) { hook(*static_cast<T*>(record), problems); });
        return *this;
    }
    // clang-format off
    RecordBuilder& refuse_unknown() { type_.unknown_refused_ = true; return *this; }
    RecordBuilder& by_alias() { type_.by_alias_ = true; return *this; }
    RecordBuilder& immutable() { type_.immutable_ = true; return *this; } // for scripts: RecordType::set refuses
    // clang-format on

    operator RecordType() { return std::move(type_); }

private:
    // Memory to measure the positions of members in. No object lives there: the defaults of one may ask for
    // what is not known while the tables are made, such as the id of the run.
    static T& probe()
    {
        alignas(T) static char memory[sizeof(T)];
        return reinterpret_cast<T&>(memory);
    }
    static std::ptrdiff_t offset_of(const void* part)
    {
        return static_cast<const char*>(part) - reinterpret_cast<const char*>(&probe());
    }

    template <class M, class Owner>
    static Field make_field(std::string name, M Owner::*member)
    {
        Field field;
        field.name = std::move(name);
        field.codec = &codec<M>();
        field.type = &typeid(M);
        field.offset = static_cast<std::size_t>(offset_of(&(probe().*member)));
        return field;
    }

    void add_fields() {}
    template <class M, class Owner, class... More>
    void add_fields(std::string name, M Owner::*member, More&&... more)
    {
        type_.fields_.push_back(make_field(std::move(name), member));
        add_fields(std::forward<More>(more)...);
    }

    template <class M>
    RecordBuilder& add_rule(std::function<void(const M&, Problems&)> rule)
    {
        return each([&](Field& field) {
            require_type<M>(field);
            field.rules.push_back([rule](const void* member, Problems& problems) {
                rule(*static_cast<const M*>(member), problems);
            });
        });
    }
    template <class M>
    RecordBuilder& set_write(std::function<Value(const M&, const WriteStyle&)> write)
    {
        return each([&](Field& field) {
            require_type<M>(field);
            field.write = [write](const void* member, const WriteStyle& style) {
                return write(*static_cast<const M*>(member), style);
            };
        });
    }
    template <class M>
    void require_type(const Field& field) const
    {
        if (*field.type != typeid(M))
            throw TypeError("A rule of " + type_.name_ + "." + field.name + " is written for another type.");
    }

    Field& last() { return type_.fields_.back(); }
    RecordBuilder& each(auto change) // of the fields named last
    {
        std::for_each(type_.fields_.begin() + static_cast<std::ptrdiff_t>(first_spoken_of_),
                      type_.fields_.end(), change);
        return *this;
    }
    RecordBuilder& bounded(double bound, const char* words, bool (*holds)(double, double));

    RecordType type_;
    std::size_t first_spoken_of_ = 0;
};

// Whether a record can be made of values of these types, in this order, and of nothing more. So a member that
// was forgotten in a list of all of them is noticed when the list is compiled.
namespace all_members {
template <class Record>
struct AnyBase
{
    template <class Base>
    requires(std::is_base_of_v<Base, Record> && !std::is_same_v<Base, Record>) operator Base() const;
};
template <class... Types>
struct Found
{
};
template <class Record, class... Types>
consteval bool are(Found<Types...>)
{
    if constexpr (requires { Record{AnyBase<Record>()}; })
        return requires
        {
            Record{AnyBase<Record>(), std::declval<Types>()...};
        }
    &&!requires
    {
        Record{AnyBase<Record>(), std::declval<Types>()..., {}};
    };
    else return requires
    {
        Record{std::declval<Types>()...};
    }
    &&!requires
    {
        Record{std::declval<Types>()..., {}};
    };
}
template <class Record, class... Types, class Member, class... Others>
consteval bool are(Found<Types...>, const char*, Member Record::*, Others... others)
{
    return are<Record>(Found<Types..., Member>(), others...);
}
}

// The table of a record that has only plain fields, named as their members, all of them and in their order.
#define TARVIK_PLAIN_RECORD(Record, ...)                                                                     \
    const RecordType& Record::record_type()                                                                  \
    {                                                                                                        \
        static_assert(all_members::are<Record>(all_members::Found<>(), TARVIK_MEMBERS(Record, __VA_ARGS__)), \
                      "a member of " #Record " is missing here, or stands elsewhere there");                 \
        static const RecordType type =                                                                       \
            RecordBuilder<Record>(#Record).fields(TARVIK_MEMBERS(Record, __VA_ARGS__));                      \
        return type;                                                                                         \
    }

namespace record_rules {
std::function<void(const void*, Problems&)> bound(const Codec& codec, double bound, std::string words,
                                                  bool (*holds)(double, double));
void has_time_zone(const DateTime& time, Problems& problems); // check(record_rules::has_time_zone)
// written_as(...): "...T10:00:00Z", not "+00:00"
Value utc_as_z(const DateTime& time, const WriteStyle& style);
std::function<void(const void*, Problems&)> length(const Codec& codec, std::size_t least, std::size_t most);
}

template <class T>
RecordBuilder<T>& RecordBuilder<T>::bounded(double bound, const char* words, bool (*holds)(double, double))
{
    return each(
        [&](Field& field) { field.rules.push_back(record_rules::bound(*field.codec, bound, words, holds)); });
}

template <class T>
RecordBuilder<T>& RecordBuilder<T>::length(std::size_t least, std::size_t most)
{
    return each(
        [&](Field& field) { field.rules.push_back(record_rules::length(*field.codec, least, most)); });
}

void read_record(const RecordType& type, const Value& input, void* record, const std::string& subject = {});

// What every record offers.
template <RecordStruct T>
T from_value(const Value& input, const std::string& subject = {}) // the subject names the source in an error
{
    T record;
    read_record(T::record_type(), input, &record, subject);
    return record;
}

template <RecordStruct T>
T from_json(std::string_view text, const std::string& subject = {})
{
    return from_value<T>(parse_json(text, subject), subject);
}

template <RecordStruct T>
Value to_value(const T& record, const WriteStyle& style = {})
{
    return T::record_type().write(&record, style);
}

template <RecordStruct T>
std::string to_json(const T& record, WriteStyle style = {}, const JsonStyle& json = {})
{
    style.json = true;
    return to_json(to_value(record, style), json);
}

template <RecordStruct T>
std::string printed(const T& record)
{
    return T::record_type().printed(&record);
}

template <RecordStruct T>
bool operator==(const T& a, const T& b)
{
    return T::record_type().equal(&a, &b);
}

template <RecordStruct T>
AnyRecord any_record(std::shared_ptr<T> record)
{
    return {&T::record_type(), std::move(record)};
}

}
