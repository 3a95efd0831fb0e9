#pragma once

#include "tarvik/mail/folder_path.h"
#include "tarvik/mail/wire/imap_command.h"
#include "tarvik/record/record.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace tarvik {

class EmailClient;

// What a mail must be like: all that is given must hold.
struct MailCriteria
{
    std::optional<bool> seen;
    std::optional<std::string> subject, sender, recipient, text, cc, bcc; // contains it
    std::optional<Date> date, date_from,
        date_to; // at most one of them; `date_to` is the first day that is too late

    static const RecordType& record_type();
};

#define TARVIK_QUERY_TYPES(X) X(AND, "_and") X(OR, "_or")
TARVIK_ENUMERATION(QueryEnum, TARVIK_QUERY_TYPES)

// A search for mails, made by EmailClient::query. It may have several alternatives:
//
//   client->query({.seen = false})->or_({.subject = "urgent"})->and_({.sender = "boss"})
//
// finds what is unread, and what is urgent and from the boss.
class IMAPQuery : public std::enable_shared_from_this<IMAPQuery>
{
public:
    // Throws ValueError for criteria that exclude each other.
    explicit IMAPQuery(MailCriteria criteria, std::shared_ptr<EmailClient> connector = {},
                       FolderPath folder = {}, std::optional<int> limit = {});

    // Narrows. With alternatives it is the last one that changes, in this very query; otherwise a new query
    // comes back. Throws ValueError when a criterion is given that has another value already.
    std::shared_ptr<IMAPQuery> and_(const MailCriteria& criteria);
    // Widens: a new query comes back, but for one that has alternatives already, which gets one more.
    std::shared_ptr<IMAPQuery> or_(const MailCriteria& criteria);

    QueryEnum type() const { return alternatives_.size() > 1 ? QueryEnum::OR : QueryEnum::AND; }
    const std::shared_ptr<EmailClient>& connector() const { return connector_; }
    const FolderPath& folder() const { return folder_; } // empty = the current one
    std::optional<int> limit() const { return limit_; }

    ImapCommand criterion() const; // as an IMAP server understands it
    ValueMap get_query_dict() const;
    std::string text_form() const;

private:
    std::vector<MailCriteria> alternatives_;
    const std::shared_ptr<EmailClient> connector_;
    const FolderPath folder_;
    const std::optional<int> limit_;
};

}
