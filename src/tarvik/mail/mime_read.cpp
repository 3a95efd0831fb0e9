#include "tarvik/mail/mime_read.h"

#include "tarvik/base/text.h"
#include "tarvik/text/charset.h"
#include "tarvik/text/html_text.h"

#include <fmt/format.h>
#include <gmime/gmime.h>
#include <memory>

namespace tarvik {

namespace {

constexpr std::size_t LONGEST_HEAD = 4096; // of a page, in which its charset is named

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

// GMime drops what follows a padded base64 word, so each of them becomes a quoted-printable one.
std::string without_base64_words(std::string_view header)
{
    constexpr std::string_view NO_PART = "? \t\r\n";
    std::string text;
    for (std::size_t at = 0;;) {
        const std::size_t start = header.find("=?", at);
        const std::size_t encoding = start == header.npos ? start : header.find_first_of(NO_PART, start + 2);
        if (encoding == header.npos)
            return text.append(header.substr(at));
        const std::string_view mark = header.substr(encoding, 3);
        const std::size_t content = encoding + mark.size(), end = header.find_first_of(NO_PART, content);
        if ((mark != "?b?" && mark != "?B?") ||
            !header.substr(std::min(end, header.size())).starts_with("?=")) {
            text.append(header.substr(at, encoding - at));
            at = encoding;
            continue;
        }
        text.append(header.substr(at, encoding - at)).append("?q?");
        gsize size = 0;
        const std::unique_ptr<guchar, void (*)(void*)> bytes(
            g_base64_decode(std::string(header.substr(content, end - content)).c_str(), &size), g_free);
        for (gsize i = 0; i < size; ++i)
            text += fmt::format("={:02X}", bytes.get()[i]);
        text += "?=";
        at = end + 2;
    }
}

void mend_headers(GMimeObject* part)
{
    GMimeHeaderList* headers = g_mime_object_get_header_list(part);
    for (int i = 0; i < g_mime_header_list_get_count(headers); ++i) {
        GMimeHeader* header = g_mime_header_list_get_header_at(headers, i);
        const std::string before = g_mime_header_get_raw_value(header) ?: "";
        if (std::string mended = without_base64_words(before); mended != before)
            g_mime_header_set_raw_value(header, mended.c_str());
    }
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

// What a page says of itself, such as <meta charset="windows-1250">.
std::string charset_of_page(std::string_view html)
{
    constexpr std::string_view NAME = "charset=";
    const std::string start = ascii_lower(std::string(html.substr(0, LONGEST_HEAD)));
    const std::size_t meta = start.find("<meta"), name = start.find(NAME, std::min(meta, start.size()));
    if (name == start.npos)
        return {};
    const std::size_t first = start.find_first_not_of("\"' ", name + NAME.size());
    const std::string charset =
        first == start.npos ? "" : start.substr(first, start.find_first_of("\"' ;/>", first) - first);
    return charset.starts_with("utf-16") ? "utf-8" : charset; // or nobody could have read that name
}

std::string body_text(GMimePart* part, bool is_html = false)
{
    Bytes content = content_of(part);
    std::string_view bytes(reinterpret_cast<const char*>(content.data()), content.size());
    const char* charset = g_mime_object_get_content_type_parameter(GMIME_OBJECT(part), "charset");
    if (auto text = decode_charset(bytes, charset || !is_html ? text_of(charset) : charset_of_page(bytes)))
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
        mend_headers(part);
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
            mail_.html += body_text(GMIME_PART(part), true);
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
    mend_headers(GMIME_OBJECT(message.get()));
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
    Owned<InternetAddressList> list(
        internet_address_list_parse(parser_options(), without_base64_words(header).c_str()));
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
