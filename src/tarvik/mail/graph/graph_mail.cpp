#include "tarvik/mail/graph/graph_mail.h"

#include "tarvik/base/text.h"
#include "tarvik/mail/mime_read.h"
#include "tarvik/mail/mime_write.h"
#include "tarvik/record/text_in.h"
#include "tarvik/text/html_text.h"

namespace tarvik {

namespace {

const ValueList& list_in(const Value& value, const char* key)
{
    static const ValueList NONE;
    return value[key].is_list() ? value[key].as_list() : NONE;
}

Address address_from(const Value& entry)
{
    const Value& mailbox = entry["emailAddress"];
    return Address::of(text_in(mailbox, "address"), text_in(mailbox, "name"));
}

std::vector<Address> addresses_from(const ValueList& entries)
{
    std::vector<Address> addresses;
    for (const Value& entry : entries)
        addresses.push_back(address_from(entry));
    return addresses;
}

std::optional<DateTime> date_of(const Value& mail)
{
    for (const char* key : {"sentDateTime", "createdDateTime", "receivedDateTime"}) {
        if (mail[key].is_null())
            continue;
        try {
            DateTime time = parse_date_time(text_in(mail, key));
            return time.has_offset() ? time : time.as_in(TimeZone{"UTC"});
        } catch (const ValueError&) {
            return {};
        }
    }
    return {};
}

class AttachmentReader
{
public:
    AttachmentReader(GraphSession& session, std::optional<GraphPath> place)
        : session_(session), place_(std::move(place))
    {
    }

    Attachments read(const Value& mail)
    {
        bool is_given = mail["attachments"].is_list() || !place_;
        for (const Value& entry :
             is_given ? list_in(mail, "attachments") : session_.chain_get(place_->url())) {
            std::string type = text_in(entry, "@odata.type");
            if (type == "#microsoft.graph.fileAttachment")
                add_file(entry);
            else if (type == "#microsoft.graph.itemAttachment")
                add_item(entry);
        }
        return std::move(attachments_);
    }

private:
    void add_file(const Value& entry)
    {
        std::string name = text_in(entry, "name");
        Bytes content = from_base64(text_in(entry, "contentBytes"));
        if (name == "smime.p7m") { // a signed mail keeps its attachments in there
            EmailMessage inside = read_mail({reinterpret_cast<const char*>(content.data()), content.size()});
            attachments_.insert(attachments_.end(), inside.file_attachments.begin(),
                                inside.file_attachments.end());
            return;
        }
        EmailAttachment file{.filename = normalize_filename(name),
                             .content_type = text_in(entry, "contentType"),
                             .content_id = text_in(entry, "contentId"),
                             .is_inline = entry["isInline"].truth(),
                             .size = entry["size"].is_number() ? entry["size"].as_integer() : 0,
                             .payload = std::move(content)};
        attachments_.push_back(std::make_shared<EmailAttachment>(std::move(file)));
    }

    void add_item(const Value& entry)
    {
        std::string type = text_in(entry, "contentType");
        if (!type.empty() && type != "message/rfc822")
            return;
        Value item = entry["item"];
        if (item.is_null() && place_) {
            GraphPath whole =
                (*place_ / text_in(entry, "id")).with({{"$expand", "microsoft.graph.itemattachment/item"}});
            item = session_.get(whole.url())["item"];
        }
        if (text_in(item, "@odata.type") != "#microsoft.graph.message")
            return;
        EmailMessage mail = mail_from_graph(item, session_, {});
        attachments_.push_back(std::make_shared<EmailAttachment>(
            as_file_attachment(mail, replace_all(mail.subject, " ", "_"), "")));
    }

    GraphSession& session_;
    const std::optional<GraphPath> place_;
    Attachments attachments_;
};

}

EmailMessage mail_from_graph(const Value& mail, GraphSession& session,
                             const std::optional<GraphPath>& messages)
{
    std::string id = text_in(mail, "id");
    EmailMessage message{.id = id.empty() ? text_in(mail, "conversationId") : id,
                         .subject = text_in(mail, "subject"),
                         .recipients = addresses_from(list_in(mail, "toRecipients")),
                         .sender = address_from(mail["sender"]),
                         .cc = addresses_from(list_in(mail, "ccRecipients")),
                         .bcc = addresses_from(list_in(mail, "bccRecipients")),
                         .datetime = date_of(mail),
                         .seen = mail["isRead"].truth()};
    std::string content = text_in(mail["body"], "content");
    if (text_in(mail["body"], "contentType") == "html") {
        message.html = content;
        message.body = extract_text_from_html(content);
    } else {
        message.body = content;
    }
    if (mail["hasAttachments"].truth())
        message.file_attachments =
            AttachmentReader(session, messages ? std::optional(*messages / id / "attachments") : std::nullopt)
                .read(mail);
    return message;
}

}
