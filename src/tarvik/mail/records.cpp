#include "tarvik/mail/records.h"

#include "tarvik/base/text.h"
#include "tarvik/text/normalize.h"

namespace tarvik {

namespace {

void check_time_zone(const std::optional<DateTime>& time, Problems& problems)
{
    if (time)
        record_rules::has_time_zone(*time, problems);
}

}

// clang-format off
const RecordType& Address::record_type()
{
    static const RecordType type = RecordBuilder<Address>("Address")
        .fields(TARVIK_MEMBERS(Address, address, full)).required()
        .field("name", &Address::name);
    return type;
}

const RecordType& EmailRecipients::record_type()
{
    static const RecordType type = RecordBuilder<EmailRecipients>("EmailRecipients")
        .fields(TARVIK_MEMBERS(EmailRecipients, recipients, cc, bcc))
        .computed("all_recipients", [](const EmailRecipients& all) {
            return codec<std::vector<std::string>>().write(std::make_unique<const std::vector<std::string>>(all.all_recipients()).get(), {});
        });
    return type;
}

const RecordType& EmailAttachment::record_type()
{
    static const RecordType type = RecordBuilder<EmailAttachment>("EmailAttachment")
        .fields(TARVIK_MEMBERS(EmailAttachment, filename, content_type, content_id, content_disposition)).required()
        .field("is_inline", &EmailAttachment::is_inline)
        .field("size", &EmailAttachment::size).not_written()
        .sent_along("payload", &EmailAttachment::payload);
    return type;
}

const RecordType& EmailMessage::record_type()
{
    static const RecordType type = RecordBuilder<EmailMessage>("EmailMessage")
        .fields(TARVIK_MEMBERS(EmailMessage, id, subject, recipients, sender, cc, bcc))
        .field("datetime", &EmailMessage::datetime).check(check_time_zone)
        .fields(TARVIK_MEMBERS(EmailMessage, html, body, seen, file_attachments, path));
    return type;
}

const RecordType& EmailFolder::record_type()
{
    static const RecordType type = RecordBuilder<EmailFolder>("EmailFolder")
        .fields(TARVIK_MEMBERS(EmailFolder, id, name, delim)).required()
        .field("flags", &EmailFolder::flags);
    return type;
}
// clang-format on

Address Address::of(std::string address, std::string name)
{
    if (name.empty())
        return {address, address, {}};
    return {address, name + " <" + address + ">", name};
}

std::vector<std::string> EmailRecipients::all_recipients() const
{
    std::vector<std::string> all = recipients;
    all.insert(all.end(), cc.begin(), cc.end());
    all.insert(all.end(), bcc.begin(), bcc.end());
    return all;
}

std::string EmailAttachment::content_maintype() const
{
    return split(content_type, "/").front();
}

std::string EmailAttachment::content_subtype() const
{
    auto parts = split(content_type, "/");
    if (parts.size() < 2)
        throw IndexError("The content type '" + content_type + "' has no subtype.");
    return parts[1];
}

EmailAttachment EmailAttachment::from_email_bytes(Bytes data, const std::string& name, std::string content_id)
{
    auto size = static_cast<std::int64_t>(data.size());
    return {.filename = normalize_filename(name + ".eml"),
            .content_type = "message/rfc822",
            .content_id = std::move(content_id),
            .size = size,
            .payload = std::move(data)};
}

const std::string& EmailMessage::uuid() const
{
    if (id.empty())
        throw RuntimeError("Empty UID");
    return id;
}

const Address& EmailMessage::recipient() const
{
    if (recipients.empty())
        throw IndexError("The mail '" + subject + "' has no recipient.");
    return recipients.front();
}

std::string normalize_filename(std::string_view filename)
{
    constexpr std::string_view WITH_A_MEANING = "/\\*%:|?<>\"&,";
    std::string name;
    for (char c : to_ascii(filename)) {
        bool is_blank = c == ' ' || (c >= '\t' && c <= '\r') || (c >= '\x1c' && c <= '\x1f');
        if (!is_blank)
            name += WITH_A_MEANING.find(c) == WITH_A_MEANING.npos ? c : '_';
        else if (!name.ends_with(' '))
            name += ' ';
    }
    return name;
}

}
