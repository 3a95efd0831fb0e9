/*
 * Describes the invoice records to the record system, merges two readings of an invoice and
 * answers questions about accounts, totals and places. The member lists from the invoice namespace
 * drive the table descriptions, the merging by fill and the walk of BoxCollector, so a new member
 * has to be listed there to take part. The | operators all pass through merged, which fills the
 * gaps of the left record from the right one. Each record type is built once, at its first use.
 */
#include "tarvik/invoice/invoice_data.h"

#include "tarvik/base/ascii.h"
#include "tarvik/base/printed.h"
#include "tarvik/base/text.h"
#include "tarvik/invoice/members.h"

#include <algorithm>

namespace tarvik {

using invoice::for_each_member;

namespace {

template <class Record>
RecordBuilder<Record> table(const std::string& name)
{
    RecordBuilder<Record> builder(name);
    builder.immutable();
    // Unpacks the listed members into a single call of fields(). The builder is returned
    // unfinished so that a caller can still add a check, as InvoiceAddress does.
    std::apply([&](auto... members) { builder.fields(members...); }, invoice::members<Record>());
    return builder;
}

void check_country_code(InvoiceAddress& address, Problems& problems)
{
    // Counts code points, not bytes, so a letter outside ASCII counts as one. An empty code
    // passes, as from_v2 gives one when the cloud had none.
    if (!address.country_code_A3.empty() && to_code_points(address.country_code_A3).size() != 3)
        problems.add("Invalid country code: " + address.country_code_A3);
}

template <class T>
void fill(InvoiceField<T>& field, const InvoiceField<T>& other)
{
    // The field is replaced as a whole, so a value never gets the box or page of the other
    // reading.
    if (!field)
        field = other;
}
template <class T>
void fill(std::vector<T>& list, const std::vector<T>& other)
{
    // Lists are not joined: one item on the left keeps out three on the right, which avoids the
    // same line appearing twice.
    if (list.empty())
        list = other;
}
void fill(std::optional<Language>& language, const std::optional<Language>& other)
{
    if (!language)
        language = other;
}
template <class Record>
requires RecordStruct<Record>
void fill(Record& record, const Record& other)
{
    // Nested records are filled member by member, not taken whole. A left total with an amount but
    // no currency takes the currency of the right one.
    for_each_member<Record>([&](const char*, auto member) { fill(record.*member, other.*member); });
}

// The left record comes by value, so the filling works on a copy and the operand of the caller
// stays as it was.
template <class Record>
Record merged(Record left, const Record& right)
{
    fill(left, right);
    return left;
}

bool is_account_part(const std::string& part)
{
    auto has = [&](auto is) { return std::ranges::any_of(part, is); };
    if (part.find_first_of("-/") != std::string::npos)
        return false;
    // An empty part passes as all digits, which a number without a prefix needs. The capital is
    // asked for because "12.5" also equals its own upper case; "12A" passes and "12a" does not.
    return std::ranges::all_of(part, ascii::is_digit) ||
           (has(ascii::is_capital) && ascii_upper(part) == part);
}

// Gathers boxes by page. The overloads of add choose by type: a field gives its box, a list is
// entered, and the rest falls to the empty overload.
struct BoxCollector
{
    const std::set<std::string>& excluded;
    std::map<int, std::vector<BoundBox>> boxes;

    template <class T>
    void add(const InvoiceField<T>& field)
    {
        if (field.bound_box)
            boxes[field.page_index].push_back(*field.bound_box);
    }
    template <class T>
    void add(const std::vector<T>& list)
    {
        for (const T& element : list)
            if constexpr (RecordStruct<T>)
                walk(element);
            else
                add(element);
    }
    void add(const auto&) {} // parties, totals and the like keep their places to themselves

    template <class Record>
    void walk(const Record& record)
    {
        for_each_member<Record>([&](const char* name, auto member) {
            // Names are compared at every depth, so excluding "description" leaves it out of each
            // item as well.
            if (!excluded.contains(name))
                add(record.*member);
        });
    }
};

}

// clang-format off
const RecordType& AnyInvoiceField::record_type()
{
    static const RecordType type = RecordBuilder<AnyInvoiceField>("InvoiceField").immutable()
        .fields(TARVIK_MEMBERS(AnyInvoiceField, value, bound_box, page_index));
    return type;
}
const RecordType& InvoiceAddress::record_type()
{
    static const RecordType type = table<InvoiceAddress>("InvoiceAddress").after(check_country_code);
    return type;
}
// clang-format on

const RecordType& LocalBankAccount::record_type()
{
    static const RecordType type = table<LocalBankAccount>("LocalBankAccount");
    return type;
}
const RecordType& InvoiceBankAccount::record_type()
{
    static const RecordType type = [] {
        RecordBuilder<InvoiceBankAccount> builder("InvoiceBankAccount");
        builder.immutable();
        // Two accounts with the same IBAN and SWIFT code are equal even if one reading lacks the
        // bank's name. not_compared() concerns the field just added, so it has to follow field().
        for_each_member<InvoiceBankAccount>([&]<class Member>(const char* name, Member member) {
            builder.field(name, member);
            // The IBAN and the SWIFT code say which account it is.
            if constexpr (!std::is_same_v<Member, AccountField InvoiceBankAccount::*>)
                builder.not_compared();
        });
        return RecordType(builder);
    }();
    return type;
}
const RecordType& InvoiceItem::record_type()
{
    static const RecordType type = table<InvoiceItem>("InvoiceItem");
    return type;
}
const RecordType& InvoiceTotals::record_type()
{
    static const RecordType type = table<InvoiceTotals>("InvoiceTotals");
    return type;
}
const RecordType& InvoiceCustomer::record_type()
{
    static const RecordType type = table<InvoiceCustomer>("InvoiceCustomer");
    return type;
}
const RecordType& InvoiceVendor::record_type()
{
    static const RecordType type = table<InvoiceVendor>("InvoiceVendor");
    return type;
}
const RecordType& InvoiceData::record_type()
{
    static const RecordType type = table<InvoiceData>("InvoiceData");
    return type;
}

std::string InvoiceAddress::text_form() const
{
    // The separators stay where a part is empty.
    return street_address + " " + house_number + " " + road + ", " + postal_code + " " + city + " " +
           country_code_A3;
}

LocalBankAccount LocalBankAccount::from_acc_number(const std::string& number, const std::string& bank_code)
{
    if (number.empty())
        return {};
    // Without a slash, find gives npos; cut down to the size, it makes the account the whole
    // number and leaves the bank empty unless bank_code is given.
    auto slash = std::min(number.find('/'), number.size());
    std::string bank = !bank_code.empty() ? bank_code : slash < number.size() ? number.substr(slash + 1) : "";
    std::string account = number.substr(0, slash), prefix;
    // In "123456-1234567890/0100" the slash is at 17, so the bank is "0100"; the dash then splits
    // the rest into prefix "123456" and account "1234567890".
    if (auto dash = account.find('-'); dash != std::string::npos) {
        prefix = account.substr(0, dash);
        account.erase(0, dash + 1);
    }
    // Only the first dash and slash were used, so a further one is still inside a part and is
    // refused here: "1-2-3/0100" leaves the account "2-3". One bad part empties all three.
    if (!is_account_part(bank) || !is_account_part(account) || !is_account_part(prefix))
        return {};
    return {create_invoice_field<std::string>(bank), create_invoice_field<std::string>(account),
            create_invoice_field<std::string>(prefix)};
}

std::string LocalBankAccount::full_account_number() const
{
    if (!has_text(account_code) || !has_text(bank_code))
        return "";
    // Six zeros are what a missing prefix looks like in a part of six digits, so they are not
    // written.
    bool no_prefix = !has_text(account_prefix) || account_prefix.value == "000000";
    return (no_prefix ? "" : *account_prefix.value + "-") + *account_code.value + "/" + *bank_code.value;
}

bool InvoiceBankAccount::is_complete() const
{
    // The prefix is not asked for, since an account may do without one.
    return iban && swift && bank_name && country_code && local_account.bank_code &&
           local_account.account_code;
}

InvoiceTotals::operator bool() const
{
    return currency && (total_amount || total_amount_without_tax || total_tax || amount_due);
}

bool InvoiceTotals::contains_totals() const
{
    return total_amount && total_amount_without_tax && total_tax;
}

bool InvoiceTotals::is_valid() const
{
    // contains_totals() must come first, as it makes sure that the three values may be read. The
    // comparison allows no rounding: 100.00 and 21.00 fit 121.00 but not 121.01.
    return contains_totals() && *total_amount.value == *total_amount_without_tax.value + *total_tax.value;
}

std::map<int, std::vector<BoundBox>>
InvoiceData::get_page_boxes(const std::set<std::string>& exclude_fields) const
{
    BoxCollector collector{exclude_fields, {}};
    collector.walk(*this);
    // A member of a local object is not moved by itself on return; without the move the whole map
    // would be copied.
    return std::move(collector.boxes);
}

InvoiceTotals operator|(const InvoiceTotals& left, const InvoiceTotals& right)
{
    return merged(left, right);
}
InvoiceCustomer operator|(const InvoiceCustomer& left, const InvoiceCustomer& right)
{
    return merged(left, right);
}
InvoiceVendor operator|(const InvoiceVendor& left, const InvoiceVendor& right)
{
    return merged(left, right);
}
InvoiceData operator|(const InvoiceData& left, const InvoiceData& right)
{
    InvoiceData result = merged(left, right);
    // Comes after the merge, which would otherwise have brought in the raw items of either side.
    result.raw_items.clear();
    return result;
}

}
