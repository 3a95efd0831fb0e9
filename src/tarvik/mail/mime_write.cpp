#include "tarvik/mail/mime_write.h"

#include "tarvik/base/files.h"
#include "tarvik/base/text.h"
#include "tarvik/mail/mime_header.h"
#include "tarvik/mail/quote.h"
#include "tarvik/text/email_address.h"
#include "tarvik/text/html_text.h"
#include "tarvik/text/template.h"

#include <fmt/format.h>

namespace tarvik {

namespace {

constexpr std::size_t BASE64_LINE = 76;

std::string base64_lines(std::span<const std::uint8_t> content)
{
    std::string all = to_base64(content), lines;
    lines.reserve(all.size() + all.size() / BASE64_LINE * 2 + 2);
    for (std::size_t at = 0; at < all.size(); at += BASE64_LINE)
        lines.append(all, at, BASE64_LINE).append("\r\n");
    return lines;
}

std::string text_part(const char* subtype, const std::string& text)
{
    return fmt::format("Content-Type: text/{}; charset=\"utf-8\"\r\n"
                       "MIME-Version: 1.0\r\n"
                       "Content-Transfer-Encoding: base64\r\n\r\n{}",
                       subtype, base64_lines(as_bytes(text)));
}

std::string file_part(const OutgoingMail::File& file)
{
    bool is_bare = is_token(file.name);
    return fmt::format("Content-Type: application/octet-stream; {}\r\n"
                       "MIME-Version: 1.0\r\n"
                       "Content-Transfer-Encoding: base64\r\n"
                       "Content-Disposition: attachment; {}\r\n\r\n{}",
                       header_parameter("Name", file.name),
                       is_bare ? "filename=" + file.name : header_parameter("filename", file.name),
                       base64_lines(file.content));
}

// With its own header, ready to stand in another one.
std::string multipart(const char* subtype, const std::string& headers, const std::vector<std::string>& parts)
{
    std::string boundary = "==" + uuid4() + "==";
    std::string text =
        fmt::format("Content-Type: multipart/{}; boundary=\"{}\"\r\nMIME-Version: 1.0\r\n{}\r\n", subtype,
                    boundary, headers);
    for (const std::string& part : parts)
        text.append("--").append(boundary).append("\r\n").append(part).append("\r\n");
    return text + "--" + boundary + "--\r\n";
}

// "Wed, 01 May 2024 10:20:30 +0000"
std::string date_header(const DateTime& time)
{
    static constexpr const char* DAYS[] = {"Sun", "Mon", "Tue", "Wed", "Thu", "Fri", "Sat"};
    static constexpr const char* MONTHS[] = {"Jan", "Feb", "Mar", "Apr", "May", "Jun",
                                             "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};
    DateTime::Fields f = time.fields();
    std::chrono::year_month_day date{std::chrono::year(f.year),
                                     std::chrono::month(static_cast<unsigned>(f.month)),
                                     std::chrono::day(static_cast<unsigned>(f.day))};
    unsigned day = std::chrono::weekday(std::chrono::sys_days(date)).c_encoding();
    return fmt::format("{}, {:02} {} {}", DAYS[day], f.day, MONTHS[f.month - 1],
                       format_time(time, time.has_offset() ? "%Y %H:%M:%S %z" : "%Y %H:%M:%S +0000"));
}

OutgoingMail::File file_of(const AttachmentSource& source)
{
    if (auto* attachment = std::get_if<std::shared_ptr<EmailAttachment>>(&source))
        return {(*attachment)->filename, (*attachment)->payload};
    const auto& path = std::get<std::filesystem::path>(source);
    std::string content = read_file(path);
    return {path.filename().string(), {content.begin(), content.end()}};
}

std::string header_forms(const Mailboxes& mailboxes)
{
    std::vector<std::string> forms;
    for (const Mailbox& mailbox : mailboxes)
        if (!mailbox.address.empty())
            forms.push_back(mailbox.header_form());
    return join(forms, ", ");
}

std::vector<std::string> addresses(const Mailboxes& mailboxes)
{
    std::vector<std::string> all;
    for (const Mailbox& mailbox : mailboxes) {
        require_one_line("address", mailbox.address);
        if (!mailbox.address.empty())
            all.push_back(with_ascii_domain(mailbox.address));
    }
    return all;
}

}

void CodecOf<AttachmentSource>::read(const Value& input, AttachmentSource& member, Problems& problems) const
{
    if (input.is_text())
        member = std::filesystem::path(input.as_text());
    else if (auto* record = input.get_if<AnyRecord>();
             record && record->type == &EmailAttachment::record_type())
        member = std::static_pointer_cast<EmailAttachment>(record->object);
    else
        problems.add("Invalid type of attachment - " + input.type_name());
}

Value CodecOf<AttachmentSource>::write(const AttachmentSource& member, const WriteStyle&) const
{
    if (auto* path = std::get_if<std::filesystem::path>(&member))
        return path->string();
    return any_record(std::get<std::shared_ptr<EmailAttachment>>(member));
}

std::string OutgoingMail::mime() const
{
    std::string headers =
        header_line("Subject", encoded_words(subject)) + header_line("From", from) + header_line("To", to);
    if (date)
        headers += header_line("Date", date_header(*date));
    if (!cc.empty())
        headers += header_line("Cc", cc);
    if (!bcc.empty())
        headers += header_line("Bcc", bcc);
    std::vector<std::string> parts{
        multipart("alternative", "", {text_part("plain", plain), text_part("html", html)})};
    for (const File& file : attachments)
        parts.push_back(file_part(file));
    return multipart("mixed", headers, parts);
}

std::pair<OutgoingMail, EmailRecipients> create_mime_email(const MailText& text)
{
    OutgoingMail mail{.subject = trim(text.subject),
                      .from = text.from_fullname,
                      .to = header_forms(text.recipients),
                      .cc = header_forms(text.cc),
                      .date = text.datetime_sent};
    const std::string plain = text.message_as_html ? extract_text_from_html(text.message) : text.message;
    mail.plain = replace_all(replace_all(plain, "\r\n", "\n"), "\n", "\r\n");
    mail.html =
        "<div dir=\"ltr\">" + (text.message_as_html ? text.message : html_of(text.message)) + "</div>";
    if (text.reply_msg) {
        mail.plain += "\r\n\r\n" + plain_quote(*text.reply_msg);
        mail.html += "<br>" + html_quote(*text.reply_msg);
    }
    for (const AttachmentSource& source : text.attachments)
        mail.attachments.push_back(file_of(source));
    return {std::move(mail), {addresses(text.recipients), addresses(text.cc), addresses(text.bcc)}};
}

EmailAttachment as_file_attachment(const EmailMessage& mail, const std::string& attachment_name)
{
    return as_file_attachment(mail, attachment_name, mail.uuid());
}

EmailAttachment as_file_attachment(const EmailMessage& mail, const std::string& attachment_name,
                                   const std::string& content_id)
{
    auto all = [](const std::vector<Address>& addresses) {
        Mailboxes mailboxes;
        mailboxes.assign(addresses.begin(), addresses.end());
        return mailboxes;
    };
    MailText text{.recipients = all(mail.recipients),
                  .subject = mail.subject,
                  .message = mail.html.empty() ? mail.body : mail.html,
                  .from_fullname = mail.sender.address,
                  .cc = all(mail.cc),
                  .message_as_html = !mail.html.empty(),
                  .datetime_sent = mail.datetime};
    text.attachments.assign(mail.file_attachments.begin(), mail.file_attachments.end());
    std::string mime = create_mime_email(text).first.mime();
    return EmailAttachment::from_email_bytes({mime.begin(), mime.end()}, attachment_name, content_id);
}

}
