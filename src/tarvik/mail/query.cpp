#include "tarvik/mail/query.h"

#include "tarvik/base/printed.h"
#include "tarvik/base/text.h"

#include <fmt/format.h>

namespace tarvik {

namespace {

struct Criterion
{
    const char* name; // the field of MailCriteria
    const char* key;  // what get_query_dict calls it
    const char* word; // what an IMAP server calls it
};
constexpr Criterion CRITERIA[] = {
    {"seen", "seen", ""},
    {"subject", "subject", "SUBJECT"},
    {"sender", "from_", "FROM"},
    {"recipient", "to", "TO"},
    {"text", "text", "TEXT"},
    {"cc", "cc", "CC"},
    {"bcc", "bcc", "BCC"},
    {"date", "date", "ON"},
    {"date_from", "date_gte", "SINCE"},
    {"date_to", "date_lt", "BEFORE"},
};

Value value_of(const MailCriteria& criteria, const Criterion& criterion)
{
    const RecordType& type = MailCriteria::record_type();
    return type.get(&criteria, *type.field(criterion.name));
}

MailCriteria checked(MailCriteria criteria)
{
    int dates = criteria.date.has_value() + criteria.date_from.has_value() + criteria.date_to.has_value();
    if (dates > 1)
        throw ValueError("Cannot set multiple mutually exclusive date criteria together.");
    return criteria;
}

MailCriteria joined(const MailCriteria& old, const MailCriteria& more)
{
    ValueMap all;
    for (const Criterion& criterion : CRITERIA) {
        Value before = value_of(old, criterion), given = value_of(more, criterion);
        if (!before.is_null() && !given.is_null() && !(before == given))
            throw ValueError(
                fmt::format("Cannot join two of the same criteria together, key {}", criterion.name));
        all[criterion.name] = given.is_null() ? before : given;
    }
    return checked(from_value<MailCriteria>(all));
}

std::string imap_date(const Date& date)
{
    static constexpr const char* MONTHS[] = {"Jan", "Feb", "Mar", "Apr", "May", "Jun",
                                             "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};
    return fmt::format("{:02}-{}-{}", date.day, MONTHS[date.month - 1], date.year);
}

// (UNSEEN SUBJECT "invoice"); empty without criteria
ImapCommand conjunction(const MailCriteria& criteria)
{
    ImapCommand command;
    std::string before = "(";
    for (const Criterion& criterion : CRITERIA) {
        Value value = value_of(criteria, criterion);
        if (value.is_null())
            continue;
        command.add(before);
        before = " ";
        if (value.is(Value::Kind::boolean))
            command.add(value.as_bool() ? "SEEN" : "UNSEEN");
        else if (auto* date = value.get_if<Date>())
            command.add(fmt::format("{} {}", criterion.word, imap_date(*date)));
        else
            command.add(fmt::format("{} ", criterion.word)).text(value.as_text());
    }
    if (before == " ")
        command.add(")");
    return command;
}

}

// clang-format off
const RecordType& MailCriteria::record_type()
{
    static const RecordType type = RecordBuilder<MailCriteria>("MailCriteria")
        .fields(TARVIK_MEMBERS(MailCriteria, seen, subject, sender, recipient, text, cc, bcc, date, date_from, date_to));
    return type;
}
// clang-format on

IMAPQuery::IMAPQuery(MailCriteria criteria, std::shared_ptr<EmailClient> connector, FolderPath folder,
                     std::optional<int> limit)
    : alternatives_{checked(std::move(criteria))}, connector_(std::move(connector)),
      folder_(std::move(folder)), limit_(limit)
{
}

std::shared_ptr<IMAPQuery> IMAPQuery::and_(const MailCriteria& criteria)
{
    MailCriteria narrowed = joined(alternatives_.back(), criteria);
    if (type() == QueryEnum::AND)
        return std::make_shared<IMAPQuery>(narrowed, connector_, folder_, limit_);
    alternatives_.back() = narrowed;
    return shared_from_this();
}

std::shared_ptr<IMAPQuery> IMAPQuery::or_(const MailCriteria& criteria)
{
    auto widened = type() == QueryEnum::OR
                       ? shared_from_this()
                       : std::make_shared<IMAPQuery>(alternatives_.front(), connector_, folder_, limit_);
    widened->alternatives_.push_back(checked(criteria));
    return widened;
}

ImapCommand IMAPQuery::criterion() const
{
    ImapCommand command;
    for (std::size_t i = 0; i < alternatives_.size(); ++i) {
        ImapCommand alternative = conjunction(alternatives_[i]);
        bool is_empty = alternative.lines().front().empty();
        if (is_empty && type() == QueryEnum::OR)
            throw ValueError("OR cannot be used with an empty query");
        if (is_empty)
            return ImapCommand("ALL");
        bool is_last = i + 1 == alternatives_.size(); // OR a OR b c
        command.add(i > 0 ? " " : "").add(is_last ? "" : "OR ").add(alternative);
    }
    return command;
}

ValueMap IMAPQuery::get_query_dict() const
{
    ValueMap criteria;
    for (const Criterion& criterion : CRITERIA)
        if (Value value = value_of(alternatives_.back(), criterion);
            !value.is_null() && type() == QueryEnum::AND)
            criteria[criterion.key] = value;
    return criteria;
}

std::string IMAPQuery::text_form() const
{
    std::vector<std::string> alternatives;
    for (const MailCriteria& criteria : alternatives_) {
        std::vector<std::string> fields;
        for (const Criterion& criterion : CRITERIA)
            if (Value value = value_of(criteria, criterion); value.truth())
                fields.push_back(fmt::format("{}={}", criterion.name, printed(value)));
        alternatives.push_back("IMAPQuery(" + join(fields, ", ") + ")");
    }
    return join(alternatives, " or ");
}

}
