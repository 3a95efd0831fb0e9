#include "tarvik/mail/mime_read.h"

#include "tarvik/base/text.h"
#include "tarvik/text/charset.h"
#include "tarvik/text/html_text.h"

#include <gmime/gmime.h>
#include <memory>

namespace tarvik {

namespace {

struct Unref
{
    void operator()(void* object) const { g_object_unref(object); }
};
template <class T>
using Owned = std::unique_ptr<T, Unref>;

std::string text_of(const char* text)
{
    return text ? valid_utf8(text) : "";
}

// Encoded words can hide line breaks, which would end a header that the text is written into.
std::string one_line(const char* text)
{
    std::string line = text_of(text);
    for (char& c : line)
        if (static_cast<unsigned char>(c) < ' ' || c == 0x7f)
            c = ' ';
    return trim(line);
}

void add_mailboxes(InternetAddressList* list, std::vector<Address>& all)
{
    for (int i = 0; i < (list ? internet_address_list_length(list) : 0); ++i) {
        InternetAddress* entry = internet_address_list_get_address(list, i);
        if (INTERNET_ADDRESS_IS_GROUP(entry))
            add_mailboxes(internet_address_group_get_members(INTERNET_ADDRESS_GROUP(entry)), all);
        else
            all.push_back(
                Address::of(one_line(internet_address_mailbox_get_addr(INTERNET_ADDRESS_MAILBOX(entry))),
                            one_line(internet_address_get_name(entry))));
    }
}

std::vector<Address> mailboxes(InternetAddressList* list)
{
    std::vector<Address> all;
    add_mailboxes(list, all);
    return all;
}

std::optional<DateTime> date_of(GMimeMessage* message)
{
    GDateTime* date = g_mime_message_get_date(message);
    if (!date)
        return {};
    std::chrono::seconds time(g_date_time_to_unix(date));
    std::chrono::microseconds offset(g_date_time_get_utc_offset(date));
    bool is_possible = std::chrono::abs(offset) < std::chrono::hours(24);
    return DateTime::from_unix(time, is_possible ? std::chrono::duration_cast<std::chrono::seconds>(offset)
                                                 : std::chrono::seconds(0));
}

Bytes content_of(GMimePart* part)
{
    GMimeDataWrapper* content = g_mime_part_get_content(part);
    if (!content)
        return {};
    Owned<GMimeStream> decoded(g_mime_stream_mem_new());
    g_mime_data_wrapper_write_to_stream(content, decoded.get());
    const GByteArray* bytes = g_mime_stream_mem_get_byte_array(GMIME_STREAM_MEM(decoded.get()));
    return {bytes->data, bytes->data + bytes->len};
}

Bytes raw_form(GMimeMessage* message)
{
    Owned<GMimeStream> stream(g_mime_stream_mem_new());
    g_mime_object_write_to_stream(GMIME_OBJECT(message), nullptr, stream.get());
    const GByteArray* bytes = g_mime_stream_mem_get_byte_array(GMIME_STREAM_MEM(stream.get()));
    return {bytes->data, bytes->data + bytes->len};
}

std::string body_text(GMimePart* part)
{
    Bytes content = content_of(part);
    std::string_view bytes(reinterpret_cast<const char*>(content.data()), content.size());
    const char* charset = g_mime_object_get_content_type_parameter(GMIME_OBJECT(part), "charset");
    if (auto text = decode_charset(bytes, text_of(charset)))
        return *text;
    std::string text = valid_utf8(bytes);
    return text == bytes ? text : decode_charset(bytes, "windows-1252").value_or(text); // as browsers do
}

std::string file_name_of(GMimeObject* part)
{
    if (GMIME_IS_PART(part))
        return one_line(g_mime_part_get_filename(GMIME_PART(part)));
    const char* name = g_mime_object_get_content_disposition_parameter(part, "filename");
    return one_line(name ? name : g_mime_object_get_content_type_parameter(part, "name"));
}

// "attachment" also for what only newer programs know, as the standard wants it.
std::string disposition_of(GMimeObject* part)
{
    std::string disposition = ascii_lower(text_of(g_mime_object_get_disposition(part)));
    return disposition.empty() || disposition == "inline" ? disposition : "attachment";
}

class MailReader
{
public:
    explicit MailReader(EmailMessage& mail) : mail_(mail) {}

    void read(GMimeObject* part)
    {
        if (!part)
            return;
        if (GMIME_IS_MULTIPART(part)) {
            for (int i = 0; i < g_mime_multipart_get_count(GMIME_MULTIPART(part)); ++i)
                read(g_mime_multipart_get_part(GMIME_MULTIPART(part), i));
            return;
        }
        GMimeContentType* type = g_mime_object_get_content_type(part);
        bool is_text =
            GMIME_IS_PART(part) && file_name_of(part).empty() && disposition_of(part) != "attachment";
        if (is_text && g_mime_content_type_is_type(type, "text", "plain"))
            mail_.body += body_text(GMIME_PART(part));
        else if (is_text && g_mime_content_type_is_type(type, "text", "html"))
            mail_.html += body_text(GMIME_PART(part));
        else
            take_attachment(part);
    }

private:
    void take_attachment(GMimeObject* part)
    {
        int number = next_number_++;
        std::string name = file_name_of(part), disposition = disposition_of(part);
        if (disposition.empty() && name.empty())
            return;
        std::string content_id = one_line(g_mime_object_get_content_id(part));
        if (GMIME_IS_MESSAGE_PART(part)) {
            GMimeMessage* inner = g_mime_message_part_get_message(GMIME_MESSAGE_PART(part));
            mail_.file_attachments.push_back(std::make_shared<EmailAttachment>(
                EmailAttachment::from_email_bytes(inner ? raw_form(inner) : Bytes(),
                                                  "message-rfc822_" + std::to_string(number), content_id)));
            return;
        }
        std::unique_ptr<char, void (*)(void*)> type(
            g_mime_content_type_get_mime_type(g_mime_object_get_content_type(part)), g_free);
        EmailAttachment attachment{.filename = normalize_filename(name),
                                   .content_type = ascii_lower(text_of(type.get())),
                                   .content_id = content_id,
                                   .content_disposition = disposition,
                                   .is_inline = disposition == "inline",
                                   .payload = content_of(GMIME_PART(part))};
        attachment.size = static_cast<std::int64_t>(attachment.payload.size());
        mail_.file_attachments.push_back(std::make_shared<EmailAttachment>(std::move(attachment)));
    }

    EmailMessage& mail_;
    int next_number_ = 0;
};

GMimeParserOptions* parser_options()
{
    static GMimeParserOptions* const OPTIONS = [] {
        g_mime_init();
        GMimeParserOptions* options = g_mime_parser_options_new();
        const char* charsets[] = {"utf-8", "windows-1252", nullptr}; // of headers that name none
        g_mime_parser_options_set_fallback_charsets(options, charsets);
        return options;
    }();
    return OPTIONS;
}

}

EmailMessage read_mail(std::string_view mime)
{
    GMimeParserOptions* options = parser_options();
    Owned<GMimeStream> stream(g_mime_stream_mem_new_with_buffer(mime.data(), mime.size()));
    if (mime.ends_with("--")) { // the parser would count half a line end before such a boundary as content
        g_mime_stream_seek(stream.get(), 0, GMIME_STREAM_SEEK_END);
        g_mime_stream_write(stream.get(), "\r\n", 2);
        g_mime_stream_reset(stream.get());
    }
    Owned<GMimeParser> parser(g_mime_parser_new_with_stream(stream.get()));
    Owned<GMimeMessage> message(g_mime_parser_construct_message(parser.get(), options));

    EmailMessage mail{.id = "auto-uid"};
    if (!message)
        return mail;
    mail.subject = one_line(g_mime_message_get_subject(message.get()));
    mail.recipients = mailboxes(g_mime_message_get_to(message.get()));
    if (auto senders = mailboxes(g_mime_message_get_from(message.get())); !senders.empty())
        mail.sender = senders.front();
    mail.cc = mailboxes(g_mime_message_get_cc(message.get()));
    mail.bcc = mailboxes(g_mime_message_get_bcc(message.get()));
    mail.datetime = date_of(message.get());
    MailReader(mail).read(g_mime_message_get_mime_part(message.get()));
    if (mail.body.empty())
        mail.body = extract_text_from_html(mail.html);
    return mail;
}

Address read_address(const std::string& header)
{
    Owned<InternetAddressList> list(internet_address_list_parse(parser_options(), header.c_str()));
    std::vector<Address> all = mailboxes(list.get());
    return all.empty() ? Address() : all.front();
}

EmailMessage as_email_message(const EmailAttachment& attachment)
{
    if (attachment.content_type != "message/rfc822")
        throw ValueError(
            "Attachment cannot be converted into a message object as it is not a message/rfc822 type");
    return read_mail({reinterpret_cast<const char*>(attachment.payload.data()), attachment.payload.size()});
}

}
