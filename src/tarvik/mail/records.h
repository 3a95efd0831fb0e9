#pragma once

#include "tarvik/record/record.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace tarvik {

struct Address
{
    std::string address; // ann@example.com; empty when nobody is named
    std::string full;    // Ann Smith <ann@example.com>
    std::optional<std::string> name;

    static Address of(std::string address, std::string name);

    static const RecordType& record_type();
};

// Whom the server shall deliver a mail to. Blind copies stand here and nowhere in the mail.
struct EmailRecipients
{
    std::vector<std::string> recipients, cc, bcc;

    std::vector<std::string> all_recipients() const;

    static const RecordType& record_type();
};

struct EmailAttachment
{
    std::string filename; // without signs that a path or a system forbids
    std::string content_type;
    std::string content_id; // what the HTML calls it; empty when it does not
    std::string content_disposition;
    bool is_inline = false;
    std::int64_t size = 0;
    Bytes payload;

    std::string content_maintype() const;
    std::string content_subtype() const;

    // A whole mail as an attachment, named <name>.eml.
    static EmailAttachment from_email_bytes(Bytes data, const std::string& name, std::string content_id = {});

    static const RecordType& record_type();
};

using Attachments = std::vector<std::shared_ptr<EmailAttachment>>; // copies of a mail share them

// A mail as it was read. It knows no connection: who moves or deletes it gives its `id` and `path`.
struct EmailMessage
{
    std::string id; // as its server knows it
    std::string subject;
    std::vector<Address> recipients;
    Address sender;
    std::vector<Address> cc, bcc;
    std::optional<DateTime> datetime; // with a time zone
    std::string html;
    std::string body; // plain text
    bool seen = false;
    Attachments file_attachments;
    std::string path; // the folder it was read from, as its server names it

    const std::string& uuid() const;  // the id; throws RuntimeError when it is empty
    const Address& recipient() const; // the first one

    static const RecordType& record_type();
};

struct EmailFolder
{
    std::string id;
    std::string name; // with those of the folders above it
    std::string delim;
    std::vector<std::string> flags;

    static const RecordType& record_type();
};

// A name that any system takes for a file: ASCII, single blanks, "_" for signs with a meaning in paths.
std::string normalize_filename(std::string_view filename);

}
