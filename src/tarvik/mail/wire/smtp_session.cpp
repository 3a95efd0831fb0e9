/*
 * Sends mails over SMTP, where each command goes out through `ask` and is judged by the code of
 * its reply. The constructor reads the greeting, introduces itself and, with STARTTLS, does so
 * again once encrypted; `abilities_` and `mechanisms_` come from the latest introduction and steer
 * `send` and `login`. A mail takes the sender, then the recipients, then the text through
 * `hand_over`. `read_reply` and `write` turn a lost connection into an SMTP error of its own.
 */
#include "tarvik/mail/wire/smtp_session.h"

#include "tarvik/base/number_text.h"
#include "tarvik/base/text.h"
#include "tarvik/mail/errors.h"
#include "tarvik/mail/mime_header.h"

#include <fmt/format.h>
#include <unistd.h>

namespace tarvik {

namespace {

constexpr int MOST_LINES = 1000; // of one reply

// A name that others could look up, or the form for machines that have none.
std::string name_of_this_machine()
{
    char name[256] = "";
    // One byte less than there is, so a name that is cut off still ends with a zero. After a
    // failure the name is empty and the form with the address is used.
    gethostname(name, sizeof name - 1);
    std::string text = name;
    return is_token(text) && text.find('.') != text.npos ? text : "[127.0.0.1]";
}

// A line with a single dot ends the mail, so those of the text get a second one.
std::string with_end(const std::string& mime)
{
    // The first line has no line break before it and is looked at separately below: ".a\r\n.b"
    // becomes "..a\r\n..b\r\n.\r\n".
    std::string text = replace_all(mime, "\r\n.", "\r\n..");
    return (text.starts_with('.') ? "." : "") + text + (text.ends_with("\r\n") ? "" : "\r\n") + ".\r\n";
}

}

SmtpSession::SmtpSession(const ServerAddress& server, const TlsSettings& tls, Encryption encryption)
    : connection_(server)
{
    if (encryption == Encryption::from_start)
        connection_.start_tls(tls);
    if (Reply greeting = read_reply(); !greeting.is_ok())
        fail<SmtpConnectError>("the connection", greeting);
    introduce_oneself();
    if (encryption != Encryption::starttls)
        return;
    if (Reply reply = ask("STARTTLS"); !reply.is_ok())
        fail<SmtpError>("STARTTLS", reply);
    connection_.start_tls(tls);
    introduce_oneself(); // what was said in plain text does not count
}

// A reply runs over several lines as long as a "-" follows the code: "250-SIZE 1000" goes on, "250
// HELP" ends it. The texts are joined with line breaks, by which `introduce_oneself` takes them
// apart again. A line without a code, or too many lines, means that this is no SMTP server.
SmtpSession::Reply SmtpSession::read_reply()
{
    Reply reply;
    for (int count = 0; count < MOST_LINES; ++count) {
        std::string line;
        try {
            line = connection_.read_line();
        } catch (const MailDisconnectedError& error) {
            throw SmtpDisconnectedError(error.message());
        }
        auto code = number_from<int>(std::string_view(line).substr(0, 3));
        // The length counts too, because a line such as "25" would pass as a number.
        if (!code || line.size() < 3)
            break;
        reply.code = *code;
        reply.text +=
            (reply.text.empty() ? "" : "\n") + valid_utf8(line.substr(std::min<std::size_t>(4, line.size())));
        if (line.size() == 3 || line[3] != '-')
            return reply;
    }
    throw SmtpConnectError(fmt::format("'{}' does not answer as an SMTP server.", connection_.server().host));
}

SmtpSession::Reply SmtpSession::ask(std::string_view command)
{
    write(fmt::format("{}\r\n", command));
    return read_reply();
}

void SmtpSession::write(std::string_view text)
{
    try {
        connection_.write(text);
    } catch (const MailDisconnectedError& error) {
        throw SmtpDisconnectedError(error.message());
    }
}

// The caller picks the type of the error, and the call does not return.
template <class E>
void SmtpSession::fail(std::string_view what, const Reply& reply) const
{
    throw E(fmt::format("'{}' refused {}: {} {}", connection_.server().host, what, reply.code, reply.text));
}

void SmtpSession::introduce_oneself()
{
    abilities_.clear();
    mechanisms_.clear();
    Reply reply = ask("EHLO " + name_of_this_machine());
    // Older servers know only HELO. Its reply replaces the first one, and only when both are
    // refused does it fail.
    if (!reply.is_ok() && (reply = ask("HELO " + name_of_this_machine()), !reply.is_ok()))
        fail<SmtpConnectError>("the greeting", reply);
    for (const std::string& line : split(ascii_upper(reply.text), "\n")) {
        std::vector<std::string> words = split(line, " ");
        abilities_.insert(words.front());
        // "AUTH PLAIN LOGIN" puts PLAIN and LOGIN among the mechanisms.
        if (words.front() == "AUTH")
            mechanisms_.insert(words.begin() + 1, words.end());
    }
}

void SmtpSession::login(const std::string& username, const std::string& password)
{
    using namespace std::string_literals;
    if (mechanisms_.contains("PLAIN"))
        return authenticate("PLAIN", "\0"s + username + "\0"s + password);
    if (!mechanisms_.contains("LOGIN"))
        throw SmtpError(
            fmt::format("'{}' offers no way to sign in with a password.", connection_.server().host));
    Reply reply = ask("AUTH LOGIN");
    // Name and password go out one by one, each only when the server asks with 334. After any
    // other code nothing more is sent, and the check below decides.
    for (const std::string& answer : {username, password})
        if (reply.code == 334)
            reply = ask(to_base64(as_bytes(answer)));
    if (reply.code != 235)
        fail<SmtpAuthError>("the login", reply);
}

void SmtpSession::authenticate(const std::string& mechanism, std::string_view credentials)
{
    Reply reply = ask("AUTH " + mechanism + " " + to_base64(as_bytes(credentials)));
    if (reply.code == 334) // it tells why it refuses, and waits for an empty line
        reply = ask("");
    if (reply.code != 235)
        fail<SmtpAuthError>("the login", reply);
}

void SmtpSession::quit()
{
    if (connection_.is_broken())
        return;
    try {
        if (ask("NOOP").is_ok())
            ask("QUIT");
    } catch (const std::exception&) { // it is over either way
    }
}

// Returns the recipients that were refused while others were taken; when the server took none, it
// throws before any of the mail is sent.
std::vector<RefusedRecipient> SmtpSession::send(const std::string& from, const std::vector<std::string>& to,
                                                const std::string& mime)
{
    // A line break in an address would end the command and begin another one.
    require_one_line("address", from);
    // The size of the mail itself, without the dots that `with_end` adds.
    std::string size = abilities_.contains("SIZE") ? fmt::format(" SIZE={}", mime.size()) : "";
    if (Reply reply = ask(fmt::format("MAIL FROM:<{}>{}", from, size)); !reply.is_ok())
        fail<SmtpError>("the sender '" + from + "'", reply);

    std::vector<RefusedRecipient> refused;
    for (const std::string& address : to) {
        require_one_line("address", address);
        if (Reply reply = ask(fmt::format("RCPT TO:<{}>", address)); !reply.is_ok())
            refused.push_back({address, fmt::format("{} {}", reply.code, reply.text)});
    }
    if (refused.size() == to.size())
        throw SmtpError(fmt::format("'{}' took none of the recipients. '{}': {}", connection_.server().host,
                                    refused.front().address, refused.front().reason));
    hand_over(mime);
    return refused;
}

void SmtpSession::hand_over(const std::string& mime)
{
    // 354 is the request to go on; after any other code the text would be read as commands.
    if (Reply reply = ask("DATA"); reply.code != 354)
        fail<SmtpError>("the mail", reply);
    write(with_end(mime));
    Reply reply;
    try {
        reply = read_reply();
    } catch (const std::exception& error) {
        // Whatever went wrong here, the server may have accepted the mail already, so the message
        // warns against simply repeating it. A refusal that did arrive is certain and is reported
        // below as an ordinary one.
        throw SmtpDisconnectedError(
            fmt::format("Nobody knows whether the mail went out: it was handed over, but the "
                        "answer did not come. Look before you send it again. {}",
                        error.what()));
    }
    if (!reply.is_ok())
        fail<SmtpError>("the mail", reply);
}

}
