/*
 * Tries out a mail account against its server and puts a failure into words for the user.
 * test_mail_connection reads the fields as the receiving or the sending half, then signs in by the
 * way that suits the kind of account: a new token, an opened connection or a list of folders.
 * Success is a plain return and failure an exception. friendly_connection_error takes that
 * exception and chooses its message by class.
 */
#include "editor/core/vault/mail_connection.h"

#include "editor/core/texts/translation.h"
#include "tarvik/base/text.h"
#include "tarvik/http/errors.h"
#include "tarvik/mail/errors.h"
#include "tarvik/mail/factory.h"
#include "tarvik/mail/graph/authentication.h"

namespace tarvik::editor {

namespace {

constexpr int TIMEOUT = 10; // seconds

void list_folders(const IMAPConfig& config)
{
    auto client = create_imap_client(config);
    // Without retries the first failure reaches the user at once instead of being tried again.
    client->set_retry_enabled(false);
    client->list_folders_row();
}

// Takes no token of an earlier time, which another secret may have got.
void sign_in_to_outlook(const IMAPOutlookOAuth2ConfidentialConfig& config)
{
    ConfidentialAuth({config.username, config.client_id, config.authority_url, config.scopes(), "outlook"},
                     config.secret)
        .refresh_token();
}

void test_reading(const ValueMap& fields)
{
    const auto config = of_kind<IMAPConfig>(fields, "the account");
    // An Outlook account has to pass twice: it gets a new token, so that a wrong secret shows, and
    // then its folders are listed.
    if (const auto* outlook = std::get_if<IMAPOutlookOAuth2ConfidentialConfig>(&config))
        sign_in_to_outlook(*outlook);
    list_folders(config);
}

void test_sending(ValueMap fields)
{
    const auto config = of_kind<SMTPConfig>(fields, "the account");
    // For sending through Outlook the token alone is the test, and no SMTP client is made.
    if (const auto* outlook = std::get_if<SMTPOutlookOAuth2ConfidentialConfig>(&config))
        return sign_in_to_outlook(*outlook);
    if (std::holds_alternative<SMTPExchangelibConfig>(config)) { // signs in only when it has something to do
        // The same fields are now read as an account for receiving, without the sender's name. The
        // map is a copy, so the caller's own keeps that field.
        fields.erase("sender_name");
        return test_reading(fields);
    }
    auto client = create_smtp_client(config);
    client->set_retry_enabled(false);
    // Opening and closing is the whole test, as no message is handed over in between.
    client->open();
    client->close();
}

QString with_detail(const QString& text, const std::string& detail)
{
    return fill(text, {{"detail", detail}});
}

bool is_refused_sign_in(const HttpStatusError& error)
{
    // Both statuses count as a wrong sign-in, while another, such as 500, is reported as a server
    // that could not be reached.
    return error.response().status == 401 || error.response().status == 403;
}

// Goes by the words of the message, as the class of the error doesn't tell the cause. Lower case
// comes first, so "AUTHENTICATIONFAILED" is found by "auth". Any text that contains one of these
// words counts.
bool is_about_sign_in(const std::exception& error)
{
    const std::string text = ascii_lower(error.what());
    return text.find("auth") != text.npos || text.find("login") != text.npos ||
           text.find("credentials") != text.npos;
}

}

void test_mail_connection(MailHalf half, ValueMap fields)
{
    // Set before either half reads the fields, and in place of any timeout that the account itself
    // has.
    fields["timeout"] = TIMEOUT;
    half == MailHalf::imap ? test_reading(fields) : test_sending(std::move(fields));
}

// The failure must not be null, since it is thrown again here to be sorted by class. The first
// handler that matches wins, so a derived class has to stand above its base: a new handler below
// the one for std::exception would never be reached, if its class derives from that.
QString friendly_connection_error(std::exception_ptr failure)
{
    const QString wrong_sign_in = T("email_utils", "Authentication failed — wrong username or password.");
    try {
        std::rethrow_exception(failure);
    } catch (const ValidationError& error) {
        // The message is shown as it is, without a translation or a sentence around it.
        return QString::fromUtf8(error.what());
    } catch (const SmtpAuthError&) {
        return wrong_sign_in;
    } catch (const ImapNoFolderError& error) {
        return with_detail(T("email_utils", "The mailbox has no such folder. Create it in your mail program, "
                                            "or type the name of another one. Detail: {detail}"),
                           error.what());
    } catch (const ImapProtocolError& error) {
        return is_about_sign_in(error)
                   ? wrong_sign_in
                   : with_detail(T("email_utils",
                                   "The mail server rejected the request while receiving emails. Detail: "
                                   "{detail}"),
                                 error.what());
    } catch (const HttpStatusError& error) {
        return is_refused_sign_in(error)
                   ? wrong_sign_in
                   : with_detail(T("email_utils", "Could not reach the mail server. Detail: {detail}"),
                                 error.what());
    } catch (const TimeoutError&) {
        return T("email_utils", "Connection timed out — the server did not respond in time.");
    } catch (const MailServerNotFoundError&) {
        return T("email_utils", "Server not found — please check the server address.");
    } catch (const MailServerRefusedError&) {
        return T("email_utils", "Connection refused — the server is not accepting connections on this port.");
    } catch (const MailCertificateError&) {
        return T(
            "email_utils",
            "This machine does not trust the certificate of the mail server. Ask its administrator for a "
            "trusted one, or switch on \"Disable SSL verification\" if you know the server.");
    } catch (const MailTlsError&) {
        return T("email_utils",
                 "Secure connection failed — please check the encryption (StartTLS / SSL) settings and the "
                 "port number.");
    } catch (const SmtpConnectError&) {
        return T("email_utils", "Could not connect to the mail server for sending emails.");
    } catch (const SmtpDisconnectedError&) {
        return T("email_utils", "The mail server closed the connection while sending emails.");
    } catch (const SmtpError& error) {
        return with_detail(T("email_utils", "An error occurred while sending the email. Detail: {detail}"),
                           error.what());
    } catch (const OSError& error) {
        return with_detail(T("email_utils", "Could not reach the mail server. Detail: {detail}"),
                           error.what());
    } catch (const std::exception& error) {
        // An error that no handler above expects also gives its name, since its message alone may
        // not tell what happened.
        return with_detail(T("email_utils", "Could not connect to the mail server. Detail: {detail}"),
                           error_name(error) + ": " + error.what());
    }
}

}
