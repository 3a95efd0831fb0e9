#pragma once

#include "tarvik/base/exceptions.h"
#include "tarvik/constants/keys.h"
#include "tarvik/image/color.h"
#include "tarvik/record/record.h"

#include <concepts>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

// The types of arguments and results that a record does not know by itself, and their way to scripts and
// back.
namespace tarvik {

// The table of an action that takes no arguments.
#define TARVIK_NO_ARGUMENTS(Action)                                                                          \
    const RecordType& Action::record_type()                                                                  \
    {                                                                                                        \
        static const RecordType type = RecordBuilder<Action>(#Action);                                       \
        return type;                                                                                         \
    }

// An argument without a default.
template <class T>
class Required
{
public:
    Required() = default;
    template <class U>
    requires(std::convertible_to<U, T> && !std::same_as<std::remove_cvref_t<U>, Required>) Required(U&& value)
        : value_(std::in_place, std::forward<U>(value))
    {
    }

    bool is_given() const { return value_.has_value(); }
    const T& get() const
    {
        if (!value_)
            throw TypeError("A required argument is missing.");
        return *value_;
    }
    operator const T&() const { return get(); }

private:
    friend struct CodecOf<Required<T>>;
    std::optional<T> value_;
};

template <class T>
struct CodecOf<Required<T>> final : ContainerCodec<Required<T>>
{
    void read(const Value& input, Required<T>& member, Problems& problems) const override
    {
        std::optional<T> value;
        auto before = problems.count();
        codec<std::optional<T>>().read(input, static_cast<void*>(&value), problems);
        if (value)
            member.value_ = std::move(value);
        else if constexpr (std::constructible_from<T, std::nullopt_t>)
            member.value_.emplace(std::nullopt);
        else if (problems.count() == before)
            problems.add("must not be None");
    }
    Value write(const Required<T>& member, const WriteStyle& style) const override
    {
        return codec<std::optional<T>>().write(static_cast<const void*>(&member.value_), style);
    }
    bool equal(const Required<T>& a, const Required<T>& b) const override
    {
        return codec<std::optional<T>>().equal(static_cast<const void*>(&a.value_),
                                               static_cast<const void*>(&b.value_));
    }
    bool must_be_given() const override { return true; }
    std::string type_text() const override
    {
        std::string text = codec<std::optional<T>>().type_text();
        return text.substr(0, text.rfind(" or nothing"));
    }
};

// What scripts give one after the other, without a name: `robot.click(Text("Name"), Input())`.
template <class T>
struct AnyNumber : std::vector<T>
{
    using std::vector<T>::vector;
    AnyNumber(std::vector<T> all) : std::vector<T>(std::move(all)) {}
};

template <class T>
struct CodecOf<AnyNumber<T>> final : ContainerCodec<AnyNumber<T>>
{
    using List = std::vector<T>;

    void read(const Value& input, AnyNumber<T>& member, Problems& problems) const override
    {
        codec<List>().read(input, static_cast<void*>(static_cast<List*>(&member)), problems);
    }
    Value write(const AnyNumber<T>& member, const WriteStyle& style) const override
    {
        return codec<List>().write(static_cast<const void*>(static_cast<const List*>(&member)), style);
    }
    bool equal(const AnyNumber<T>& a, const AnyNumber<T>& b) const override
    {
        const List &left = a, &right = b;
        return codec<List>().equal(static_cast<const void*>(&left), static_cast<const void*>(&right));
    }
    bool takes_any_number() const override { return true; }
    std::string type_text() const override { return codec<List>().type_text(); }
};

// Scripts may give one, a list, or None for none.
template <class T>
struct OneOrMany : std::vector<T>
{
    using std::vector<T>::vector;
    template <std::convertible_to<T> One>
    OneOrMany(One&& one)
    {
        this->push_back(std::forward<One>(one));
    }
};

template <class T>
struct CodecOf<OneOrMany<T>> final : ContainerCodec<OneOrMany<T>>
{
    void read(const Value& input, OneOrMany<T>& member, Problems& problems) const override
    {
        if (input.is_null())
            member.clear();
        else
            codec<std::vector<T>>().read(input.is_list() ? input : Value(ValueList{input}),
                                         static_cast<void*>(static_cast<std::vector<T>*>(&member)), problems);
    }
    Value write(const OneOrMany<T>& member, const WriteStyle& style) const override
    {
        const std::vector<T>& list = member;
        Value all = codec<std::vector<T>>().write(static_cast<const void*>(&list), style);
        return list.empty() ? Value() : list.size() == 1 ? all.as_list().front() : all;
    }
    bool equal(const OneOrMany<T>& a, const OneOrMany<T>& b) const override
    {
        const std::vector<T>&left = a, &right = b;
        return codec<std::vector<T>>().equal(static_cast<const void*>(&left),
                                             static_cast<const void*>(&right));
    }
    std::string type_text() const override { return codec<T>().type_text() + ", or a list of them"; }
};

// A text that may be a secret: then no log shows it.
class MaybeSecret
{
public:
    MaybeSecret() = default;
    template <std::convertible_to<std::string> T>
    MaybeSecret(T&& text) : text_(std::forward<T>(text))
    {
    }
    MaybeSecret(const Secret& secret) : text_(secret.plain_text()), is_secret_(true) {}

    const std::string& plain_text() const { return text_; }
    bool is_secret() const { return is_secret_; }
    std::string text_form() const; // 'text' or Secret('********')
    bool operator==(const MaybeSecret&) const = default;

private:
    std::string text_;
    bool is_secret_ = false;
};

// Objects that files cannot hold cross to scripts as they are.
template <class T>
Value value_of_object(const T& object)
{
    Opaque opaque{std::make_shared<const T>(object), &typeid(T)};
    if constexpr (requires { object.text_form(); })
        opaque.text = [](const void* object) { return static_cast<const T*>(object)->text_form(); };
    else if constexpr (requires { object->text_form(); })
        opaque.text = [](const void* object) { return (*static_cast<const T*>(object))->text_form(); };
    if constexpr (requires { object == object; })
        opaque.equal = [](const void* a, const void* b) {
            return *static_cast<const T*>(a) == *static_cast<const T*>(b);
        };
    return opaque;
}
template <class T>
const T* object_in(const Value& value) // null where the value is something else
{
    auto* opaque = value.get_if<Opaque>();
    return opaque && *opaque->type == typeid(T) ? static_cast<const T*>(opaque->object.get()) : nullptr;
}

template <class T>
struct OpaqueCodec : ContainerCodec<T>
{
    void read(const Value& input, T& member, Problems& problems) const override
    {
        if (const T* object = object_in<T>(input))
            member = *object;
        else if (input.is_null())
            member = T();
        else
            problems.expected(this->type_text(), input);
    }
    Value write(const T& member, const WriteStyle&) const override
    {
        return member ? value_of_object(member) : Value();
    }
    bool equal(const T& a, const T& b) const override { return !a && !b; }
};

#define TARVIK_OPAQUE_CODEC(Type, text)                                                                      \
    template <>                                                                                              \
    struct CodecOf<Type> final : OpaqueCodec<Type>                                                           \
    {                                                                                                        \
        std::string type_text() const override { return text; }                                              \
    }

#define TARVIK_ARGUMENT_CODEC(Type, text)                                                                    \
    template <>                                                                                              \
    struct CodecOf<Type> final : TypedCodec<Type>                                                            \
    {                                                                                                        \
        void read(const Value& input, Type& member, Problems& problems) const override;                      \
        Value write(const Type& member, const WriteStyle& style) const override;                             \
        std::string type_text() const override { return text; }                                              \
    }

TARVIK_ARGUMENT_CODEC(MaybeSecret, "a text or a Secret");
TARVIK_ARGUMENT_CODEC(KeyChain, "a key, such as tarvik.key.ENTER");
TARVIK_ARGUMENT_CODEC(Color, "a Color");
TARVIK_OPAQUE_CODEC(CustomException, "an exception or its type");
TARVIK_OPAQUE_CODEC(std::function<void()>, "a function without arguments");

}
