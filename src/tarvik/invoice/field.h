#pragma once

#include "tarvik/geometry/bound_box.h"
#include "tarvik/record/record.h"

#include <optional>
#include <string>
#include <utility>

namespace tarvik {

// One value of an invoice and the place where it was read. Empty text, zero and false are values too.
// T: std::string, Decimal, Date, bool or InvoiceAddress.
template <class T>
struct InvoiceField
{
    std::optional<T> value;
    std::optional<BoundBox> bound_box; // in pixels of the page's picture
    int page_index = -1;               // from 0; -1 = no page

    explicit operator bool() const { return value.has_value(); }
    bool operator==(const InvoiceField&) const = default;
};

// Without a value, or with an empty text, the place does not count either.
template <class T>
InvoiceField<T> create_invoice_field(std::optional<T> value, std::optional<BoundBox> bound_box = {},
                                     int page_index = -1)
{
    bool filled = value.has_value();
    if constexpr (std::is_same_v<T, std::string>)
        filled = filled && !value->empty();
    InvoiceField<T> field;
    if (filled)
        field = {std::move(value), std::move(bound_box), page_index};
    return field;
}

inline const std::string& text_of(const InvoiceField<std::string>& field) // empty for no value
{
    static const std::string none;
    return field ? *field.value : none;
}

inline bool has_text(const InvoiceField<std::string>& field)
{
    return !text_of(field).empty();
}

// Part of a bank account. An account is the same wherever it was read, so only the values are compared.
struct AccountField : InvoiceField<std::string>
{
    AccountField(InvoiceField<std::string> field = {}) : InvoiceField(std::move(field)) {}
    bool operator==(const AccountField& other) const { return value == other.value; }
};

// A field of any type, as scripts and files hold it.
struct AnyInvoiceField
{
    Value value;
    std::optional<BoundBox> bound_box;
    int page_index = -1;

    static const RecordType& record_type();
};

template <class T>
struct CodecOf<InvoiceField<T>> final : ContainerCodec<InvoiceField<T>>
{
    using Field = InvoiceField<T>;

    void read(const Value& input, Field& member, Problems& problems) const override
    {
        AnyInvoiceField any;
        Field field;
        auto before = problems.count();
        codec<AnyInvoiceField>().read(input, static_cast<void*>(&any), problems);
        Problems::Inside place(problems, "value");
        codec<std::optional<T>>().read(any.value, static_cast<void*>(&field.value), problems);
        if (problems.count() == before)
            member = {std::move(field.value), std::move(any.bound_box), any.page_index};
    }
    Value write(const Field& member, const WriteStyle& style) const override
    {
        AnyInvoiceField any{codec<std::optional<T>>().write(static_cast<const void*>(&member.value), style),
                            member.bound_box, member.page_index};
        return codec<AnyInvoiceField>().write(static_cast<const void*>(&any), style);
    }
    bool equal(const Field& left, const Field& right) const override { return left == right; }
    std::string type_text() const override { return "field of " + codec<T>().type_text(); }
};

template <>
struct CodecOf<AccountField> final : ContainerCodec<AccountField>
{
    using Field = InvoiceField<std::string>;

    void read(const Value& input, AccountField& member, Problems& problems) const override
    {
        codec<Field>().read(input, static_cast<void*>(static_cast<Field*>(&member)), problems);
    }
    Value write(const AccountField& member, const WriteStyle& style) const override
    {
        return codec<Field>().write(static_cast<const void*>(static_cast<const Field*>(&member)), style);
    }
    bool equal(const AccountField& left, const AccountField& right) const override { return left == right; }
    std::string type_text() const override { return codec<Field>().type_text(); }
};

}
