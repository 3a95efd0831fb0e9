/*
 * Defines how record members of different C++ types are read from a Value, written to one, copied,
 * compared and described, behind one interface that works on void pointers. codec<T>() chooses the
 * implementation at compile time and hands out one shared object per type. Enumerations and
 * records are served by ordinary classes that work from their type descriptions, other types by
 * specialisations of CodecOf. Containers call codec() again for their elements, so nested types
 * such as a list of optional records are put together from the parts. Reads report through a
 * shared Problems object, and containers compare its count before and after to decide whether to
 * store their result.
 */
#pragma once

#include "tarvik/record/enumeration.h"
#include "tarvik/record/mapping.h"
#include "tarvik/record/problems.h"
#include "tarvik/record/value.h"

#include <algorithm>
#include <array>
#include <filesystem>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <type_traits>
#include <variant>
#include <vector>

namespace tarvik {

// The simple codecs look at `json` and `objects`; the style is passed on unchanged through
// containers and nested records, so one setting holds for the whole tree.
struct WriteStyle
{
    bool json = false;           // dates, decimals, enumerations... in the form that JSON holds
    bool by_alias = false;       // names as the other side writes them
    bool mask_values = false;    // fields marked so become "********"
    bool human_readable = false; // sizes as 60.00 GB
    bool only_given = false;     // leaves out fields that nobody set
    bool objects = false;        // nested records and members of enumerations stay what they are
    bool whole = false;          // for another process of the run: also what files leave out
};

// Reads and writes one member type. One object per type, shared by every record that has such a member.
class Codec
{
public:
    virtual ~Codec() = default;

    // Adds to the problems and leaves the member alone when the input does not fit.
    virtual void read(const Value& input, void* member, Problems& problems) const = 0;
    // The pointer must point to a member of exactly the type this codec serves. The
    // implementations cast it without a check, so a codec must be used with the type it was
    // obtained for.
    virtual Value write(const void* member, const WriteStyle& style) const = 0;
    // Both pointers must refer to existing objects of the codec's type, as the target is assigned
    // to and not constructed.
    virtual void assign(void* to, const void* from) const = 0;
    // Compares contents as the type understands them, which lets containers hold records that have
    // no == of their own.
    virtual bool equal(const void* a, const void* b) const = 0;
    virtual std::string type_text() const = 0; // "integer", "list of text"
    // What JSON may stand there, as JSON Schema. Records are described once, by name, in `records`.
    virtual Value json_schema(ValueMap& /*records*/) const { return ValueMap(); }
    // The type of the record that the member is, so that callers can work on it in place.
    virtual const RecordType* record_type() const { return nullptr; }
    // For members that are arguments of a call:
    virtual bool must_be_given() const { return false; }    // there is no default
    // An argument with this property has to be able to hold a list, as it collects several values.
    virtual bool takes_any_number() const { return false; } // a list that takes what is left by position
};

// clang-format off
template <class T>
concept RecordStruct = requires {
    { T::record_type() } -> std::same_as<const RecordType&>;
};
// clang-format on

// One class serves all enumerations: an enumerator is the position of its member in the table.
class EnumCodec final : public Codec
{
public:
    // Keeps a reference, so the EnumType must outlive the codec; codec() keeps its codecs until
    // the program ends.
    explicit EnumCodec(const EnumType& type) : type_(type) {}

    void read(const Value& input, void* member, Problems& problems) const override;
    Value write(const void* member, const WriteStyle& style) const override;
    void assign(void* to, const void* from) const override;
    bool equal(const void* a, const void* b) const override;
    std::string type_text() const override { return "one of " + type_.choices(); }
    Value json_schema(ValueMap& records) const override;
    const EnumType& type() const { return type_; }

private:
    // Its address also serves as identity: a ready member is recognised by comparing type
    // pointers, so an enumeration needs a single EnumType object.
    const EnumType& type_;
};

// One class serves all records. The type is asked for late, because records may contain themselves.
class RecordCodec final : public Codec
{
public:
    // Stores the function without calling it. A record that holds a list of its own kind can thus
    // ask for its codec while its type is still being described.
    explicit RecordCodec(const RecordType& (*type)()) : type_(type) {}

    void read(const Value& input, void* member, Problems& problems) const override;
    Value write(const void* member, const WriteStyle& style) const override;
    void assign(void* to, const void* from) const override;
    bool equal(const void* a, const void* b) const override;
    std::string type_text() const override;
    Value json_schema(ValueMap& records) const override;
    // Calls the stored function at each request, so it must not be used before the type can be
    // described.
    const RecordType* record_type() const override { return &type_(); }

private:
    const RecordType& (*type_)();
};

// A record that several owners share, so that a change through one is seen by all.
class SharedRecordCodec final : public Codec
{
public:
    // record_type() keeps the nullptr of the base here, so callers are not offered the shared
    // record for work in place.
    explicit SharedRecordCodec(const RecordType& (*type)()) : type_(type) {}

    void read(const Value& input, void* member, Problems& problems) const override;
    Value write(const void* member, const WriteStyle& style) const override;
    void assign(void* to, const void* from) const override;
    bool equal(const void* a, const void* b) const override;
    std::string type_text() const override;
    Value json_schema(ValueMap& records) const override;

private:
    const RecordType& (*type_)();
};

template <class T>
struct CodecOf; // specialise for a new member type

// The static is created at the first call for a type, and the language makes that safe between
// threads. The codecs hold no state that changes, so the reference can be kept and shared. A type
// that is neither an enumeration nor a record and has no CodecOf fails to compile, because the
// template is only declared.
template <class T>
const Codec& codec()
{
    if constexpr (Enumeration<T>) {
        // EnumCodec reads and writes the enumerator through a pointer to int, so an enumeration
        // with a smaller underlying type, such as char, would have its neighbours in memory
        // overwritten.
        static_assert(sizeof(T) == sizeof(int));
        static const EnumCodec instance(enum_type(T{}));
        return instance;
    } else if constexpr (RecordStruct<T>) {
        // Passes the address of the function and not its result, which is what lets a record
        // contain itself.
        static const RecordCodec instance(&T::record_type);
        return instance;
    } else {
        static const CodecOf<T> instance;
        return instance;
    }
}

Value simple_json_schema(const std::type_info& type); // {"type": "integer"}; {} for what is no simple value

// Gives the void pointers their type. What holds other members compares them through their codecs.
template <class T>
class ContainerCodec : public Codec
{
public:
    // The void pointer versions are final, so a derived class supplies only the typed ones below
    // and the casts stay in this one place.
    void read(const Value& input, void* member, Problems& problems) const final
    {
        read(input, *static_cast<T*>(member), problems);
    }
    Value write(const void* member, const WriteStyle& style) const final
    {
        return write(*static_cast<const T*>(member), style);
    }
    void assign(void* to, const void* from) const final
    {
        *static_cast<T*>(to) = *static_cast<const T*>(from);
    }
    bool equal(const void* a, const void* b) const final
    {
        return equal(*static_cast<const T*>(a), *static_cast<const T*>(b));
    }

    // A class that overrides these hides the void pointer overloads of the same name. Those stay
    // reachable through the const Codec& that codec() returns, which is how the containers call
    // their elements.
    virtual void read(const Value& input, T& member, Problems& problems) const = 0;
    virtual Value write(const T& member, const WriteStyle& style) const = 0;
    virtual bool equal(const T& a, const T& b) const = 0;
};

// For types whose own == is the right comparison and whose schema follows from the type alone, so
// the map of records is not needed.
template <class T>
class TypedCodec : public ContainerCodec<T>
{
public:
    bool equal(const T& a, const T& b) const override { return a == b; }
    Value json_schema(ValueMap&) const override { return simple_json_schema(typeid(T)); }
};

// Declares a specialisation whose read, write and type_text are defined in codec.cpp, while equal
// and json_schema come from TypedCodec. The semicolon after the class is left to the place of use.
#define TARVIK_SIMPLE_CODEC(Type)                                                                            \
    template <>                                                                                              \
    struct CodecOf<Type> final : TypedCodec<Type>                                                            \
    {                                                                                                        \
        void read(const Value& input, Type& member, Problems& problems) const override;                      \
        Value write(const Type& member, const WriteStyle& style) const override;                             \
        std::string type_text() const override;                                                              \
    }

// A type added here also needs its three functions in codec.cpp, or the program does not link. The
// declaration has to come before the first codec<T>() for that type.
TARVIK_SIMPLE_CODEC(bool);
TARVIK_SIMPLE_CODEC(int);
TARVIK_SIMPLE_CODEC(std::int64_t);
TARVIK_SIMPLE_CODEC(double);
TARVIK_SIMPLE_CODEC(std::string);
TARVIK_SIMPLE_CODEC(Bytes);
TARVIK_SIMPLE_CODEC(std::filesystem::path);
TARVIK_SIMPLE_CODEC(Secret);
TARVIK_SIMPLE_CODEC(TimeZone);
TARVIK_SIMPLE_CODEC(Date);
TARVIK_SIMPLE_CODEC(DateTime);
TARVIK_SIMPLE_CODEC(Duration);
TARVIK_SIMPLE_CODEC(Decimal);
TARVIK_SIMPLE_CODEC(Value);
TARVIK_SIMPLE_CODEC(ValueMap);
TARVIK_SIMPLE_CODEC(ValueList);

// Reads null into a member that can hold it.
template <class T>
struct CodecOf<std::optional<T>> final : ContainerCodec<std::optional<T>>
{
    void read(const Value& input, std::optional<T>& member, Problems& problems) const override
    {
        // Null empties the member even if it held something before. This comes first, so the codec
        // of the content does not see the null.
        if (input.is_null()) {
            member.reset();
            return;
        }
        // The content is read aside and moved in only if no problem was added, so bad input leaves
        // the old value, or the emptiness, in place. T needs a default constructor for this.
        T content{};
        auto before = problems.count();
        codec<T>().read(input, static_cast<void*>(&content), problems);
        if (problems.count() == before)
            member = std::move(content);
    }
    Value write(const std::optional<T>& member, const WriteStyle& style) const override
    {
        return member ? codec<T>().write(static_cast<const void*>(&*member), style) : Value();
    }
    bool equal(const std::optional<T>& left, const std::optional<T>& right) const override
    {
        // Two empty members are equal. The check of `left` comes before the dereferencing, and as
        // both sides agree on having a value, it covers the right side too.
        return left.has_value() == right.has_value() && (!left || codec<T>().equal(&*left, &*right));
    }
    std::string type_text() const override { return codec<T>().type_text() + " or nothing"; }
    Value json_schema(ValueMap& records) const override
    {
        return ValueMap{{"anyOf", ValueList{codec<T>().json_schema(records), ValueMap{{"type", "null"}}}}};
    }
};

template <class T>
struct CodecOf<std::vector<T>> final : ContainerCodec<std::vector<T>>
{
    void read(const Value& input, std::vector<T>& member, Problems& problems) const override
    {
        if (!input.is_list())
            return problems.expected("a list", input);
        // Reads into a new list that replaces the member as a whole; elements are not added to
        // those already there.
        std::vector<T> items;
        items.reserve(input.as_list().size());
        auto before = problems.count();
        for (const Value& value : input.as_list()) {
            // Marks problems with the position of the element for as long as this object lives,
            // that is one round of the loop. The size works as the index because a bad item is
            // pushed as well: in [1, "x", 3] the problem is placed at 1, and 3 still counts as
            // position 2.
            Problems::Inside element(problems, items.size());
            T item{};
            codec<T>().read(value, static_cast<void*>(&item), problems);
            items.push_back(std::move(item));
        }
        // One bad element rejects the list, but only after the others have been read, so their
        // problems are reported together.
        if (problems.count() == before)
            member = std::move(items);
    }
    Value write(const std::vector<T>& member, const WriteStyle& style) const override
    {
        ValueList list;
        list.reserve(member.size());
        for (const T& item : member)
            list.push_back(codec<T>().write(static_cast<const void*>(&item), style));
        return list;
    }
    bool equal(const std::vector<T>& left, const std::vector<T>& right) const override
    {
        if (left.size() != right.size())
            return false;
        // Compares through the codec because T may be a record without ==. The sizes are known to
        // be equal here, so the index is valid on both sides.
        for (std::size_t i = 0; i < left.size(); ++i)
            if (!codec<T>().equal(&left[i], &right[i]))
                return false;
        return true;
    }
    std::string type_text() const override { return "list of " + codec<T>().type_text(); }
    Value json_schema(ValueMap& records) const override
    {
        return ValueMap{{"type", "array"}, {"items", codec<T>().json_schema(records)}};
    }
};

// A list of exactly so many elements.
template <class T, std::size_t SIZE>
struct CodecOf<std::array<T, SIZE>> final : ContainerCodec<std::array<T, SIZE>>
{
    void read(const Value& input, std::array<T, SIZE>& member, Problems& problems) const override
    {
        // Borrows the codec of the vector, which checks the elements and marks their positions,
        // and adds the check of the length.
        std::vector<T> items;
        auto before = problems.count();
        codec<std::vector<T>>().read(input, static_cast<void*>(&items), problems);
        // The length is judged only if the elements were fine, so one fault does not give two
        // messages. For an array of 3, the input [1, 2] reads well as a list and is then reported
        // here.
        if (problems.count() == before && items.size() != SIZE)
            problems.expected(type_text(), input);
        // The count is looked at again because the check of the length may have just added a
        // problem. The move relies on exactly SIZE items; more would be written past the end of
        // the array.
        if (problems.count() == before)
            std::move(items.begin(), items.end(), member.begin());
    }
    Value write(const std::array<T, SIZE>& member, const WriteStyle& style) const override
    {
        // Copies the elements, as the codec of the vector works on a real vector.
        std::vector<T> items(member.begin(), member.end());
        return codec<std::vector<T>>().write(static_cast<const void*>(&items), style);
    }
    bool equal(const std::array<T, SIZE>& left, const std::array<T, SIZE>& right) const override
    {
        return std::ranges::equal(left, right,
                                  [](const T& a, const T& b) { return codec<T>().equal(&a, &b); });
    }
    std::string type_text() const override
    {
        // An array of 3 int gives "list of 3 x integer".
        return "list of " + std::to_string(SIZE) + " x " + codec<T>().type_text();
    }
};

template <class T>
struct CodecOf<Mapping<T>> final : ContainerCodec<Mapping<T>>
{
    void read(const Value& input, Mapping<T>& member, Problems& problems) const override
    {
        if (!input.is_map())
            return problems.expected("a mapping", input);
        Mapping<T> entries;
        auto before = problems.count();
        for (const auto& [key, value] : input.as_map()) {
            // A key that is no text is reported and its entry skipped, while the remaining entries
            // are still read to collect their problems.
            if (!key.is_text()) {
                problems.expected("a mapping with texts as keys", key);
                continue;
            }
            Problems::Inside entry(problems, std::string_view(key.as_text()));
            // The brackets create the entry with a default value, and the codec fills it in place.
            // If that fails, the default stays behind in `entries`, which is then dropped as a
            // whole.
            codec<T>().read(value, static_cast<void*>(&entries[key.as_text()]), problems);
        }
        if (problems.count() == before)
            member = std::move(entries);
    }
    Value write(const Mapping<T>& member, const WriteStyle& style) const override
    {
        ValueMap map;
        for (const auto& [key, value] : member)
            map[key] = codec<T>().write(static_cast<const void*>(&value), style);
        return map;
    }
    bool equal(const Mapping<T>& left, const Mapping<T>& right) const override
    {
        if (left.size() != right.size())
            return false;
        // The order of the entries does not matter. With equal sizes and unique keys it is enough
        // to find each left key on the right; a search in the other direction would add nothing.
        for (const auto& [key, value] : left) {
            const T* twin = right.find(key);
            if (!twin || !codec<T>().equal(&value, twin))
                return false;
        }
        return true;
    }
    std::string type_text() const override { return "mapping of text to " + codec<T>().type_text(); }
    Value json_schema(ValueMap& records) const override
    {
        return ValueMap{{"type", "object"}, {"additionalProperties", codec<T>().json_schema(records)}};
    }
};

// The first alternative that takes the input as it is; when none does, the first that can convert it.
template <class... T>
struct CodecOf<std::variant<T...>> final : ContainerCodec<std::variant<T...>>
{
    using Union = std::variant<T...>;

    void read(const Value& input, Union& member, Problems& problems) const override
    {
        bool was_strict = problems.strict;
        // The strict round keeps conversions from winning by position. For a variant of int and
        // std::string the text "42" stays text, since int refuses it here; without this round it
        // would become the number 42. The flag sits in the shared Problems object, so it also
        // reaches elements of nested containers.
        problems.strict = true;
        // The fold over || stops at the first alternative that succeeds, so the order of the types
        // decides between several that fit.
        bool taken = (try_one<T>(input, member, problems) || ...);
        // Put back before the second round, which needs the caller's setting, and before the
        // caller goes on to other members with the same object.
        problems.strict = was_strict;
        // Allows conversions now: with int and bool, the text "yes" fits neither strictly, and
        // here bool takes it as true. For a strict caller this round would only repeat the first,
        // so it is skipped.
        if (!taken && !was_strict)
            taken = (try_one<T>(input, member, problems) || ...);
        // The problems of the single attempts have been dropped, so this one message names the
        // alternatives together, such as "integer or text".
        if (!taken)
            problems.expected(type_text(), input);
    }
    Value write(const Union& member, const WriteStyle& style) const override
    {
        return std::visit(
            [&]<class A>(const A& content) {
                return codec<A>().write(static_cast<const void*>(&content), style);
            },
            member);
    }
    bool equal(const Union& left, const Union& right) const override
    {
        // The index is compared first, because std::get throws if the right side holds another
        // alternative. Fetching by type also requires that the variant lists each type once.
        return left.index() == right.index() &&
               std::visit(
                   [&]<class A>(const A& content) { return codec<A>().equal(&content, &std::get<A>(right)); },
                   left);
    }
    std::string type_text() const override
    {
        // The separator is added only once there is text before it, so the result does not begin
        // with " or ".
        std::string text;
        ((text += (text.empty() ? "" : " or ") + codec<T>().type_text()), ...);
        return text;
    }
    Value json_schema(ValueMap& records) const override
    {
        return ValueMap{{"anyOf", ValueList{codec<T>().json_schema(records)...}}};
    }

private:
    template <class A>
    static bool try_one(const Value& input, Union& member, Problems& problems)
    {
        auto before = problems.count();
        // Reads into a separate object, so a failed attempt leaves the variant with its old
        // content.
        A content{};
        codec<A>().read(input, static_cast<void*>(&content), problems);
        if (problems.count() != before) {
            // Takes back what this attempt reported, so a later alternative that fits leaves no
            // trace of it, and problems from before the attempt are kept.
            problems.drop_since(before);
            return false;
        }
        member = std::move(content);
        return true;
    }
};

// The empty alternative of a variant. It accepts only null and is written as null, so a variant of
// std::monostate and int can be read from null or a number.
template <>
struct CodecOf<std::monostate> final : TypedCodec<std::monostate>
{
    void read(const Value& input, std::monostate&, Problems& problems) const override
    {
        if (!input.is_null())
            problems.expected("nothing", input);
    }
    Value write(const std::monostate&, const WriteStyle&) const override { return {}; }
    std::string type_text() const override { return "nothing"; }
};

// Hands the calls to SharedRecordCodec, which knows the record through its RecordType and so need
// not be a template. It derives from Codec directly, since the pointers are passed on without a
// cast to T.
template <RecordStruct T>
struct CodecOf<std::shared_ptr<T>> final : Codec
{
    void read(const Value& input, void* member, Problems& problems) const override
    {
        shared.read(input, member, problems);
    }
    Value write(const void* member, const WriteStyle& style) const override
    {
        return shared.write(member, style);
    }
    void assign(void* to, const void* from) const override { shared.assign(to, from); }
    bool equal(const void* a, const void* b) const override { return shared.equal(a, b); }
    std::string type_text() const override { return shared.type_text(); }
    Value json_schema(ValueMap& records) const override { return shared.json_schema(records); }

    // Holds the function that gives the type and calls it on use, so a record may hold shared
    // pointers to its own kind.
    SharedRecordCodec shared{&T::record_type};
};

}
