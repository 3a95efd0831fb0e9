#include "tarvik/mail/basic.h"

#include "tarvik/base/number_text.h"
#include "tarvik/base/retry.h"
#include "tarvik/base/text.h"
#include "tarvik/mail/errors.h"
#include "tarvik/mail/mime_read.h"
#include "tarvik/mail/query.h"

#include <algorithm>
#include <fmt/format.h>

namespace tarvik {

namespace {

constexpr int PORT_ENCRYPTED_FROM_START = 993;
constexpr std::size_t BATCH = 100; // mails that one command fetches
constexpr int MOST_DISCONNECTIONS = 3;
constexpr std::size_t LATEST = 20; // where a copy is looked for

Encryption encryption_of(const IMAPBasicConfig& config)
{
    if (config.unencrypted)
        return Encryption::none;
    if (!config.starttls)
        return Encryption::from_start;
    return config.verified_port() == PORT_ENCRYPTED_FROM_START ? Encryption::as_peer_speaks
                                                               : Encryption::starttls;
}

Encryption encryption_of(const SMTPBasicConfig& config)
{
    return config.unencrypted ? Encryption::none
           : config.starttls  ? Encryption::starttls
                              : Encryption::from_start;
}

std::string oauth2_credentials(const std::string& username, const std::string& token)
{
    return fmt::format("user={}\x01"
                       "auth=Bearer {}\x01\x01",
                       username, token);
}

MailNumber number_of(const std::string& mail_id)
{
    auto number = number_from<MailNumber>(mail_id);
    if (!number)
        throw ValueError(fmt::format("'{}' is no id of a mail on this server.", mail_id));
    return *number;
}

bool is_same_folder(const std::string& a, const std::string& b)
{
    return a == b || (ascii_upper(a) == "INBOX" && ascii_upper(b) == "INBOX");
}

}

IMAPBasic::IMAPBasic(IMAPBasicConfig config, std::shared_ptr<MetricsStorage> metrics)
    : IMAPClient(config.initial_folder, std::move(metrics)), config_(std::move(config)),
      tls_(config_.no_verify)
{
}

IMAPBasic::~IMAPBasic() = default;

std::shared_ptr<ImapSession> IMAPBasic::connect(const std::string& folder) const
{
    auto session = std::make_shared<ImapSession>(
        ServerAddress{config_.server, config_.verified_port(), static_cast<double>(config_.timeout)}, tls_,
        encryption_of(config_));
    if (config_.oauth2)
        session->authenticate("XOAUTH2", oauth2_credentials(config_.username, config_.password));
    else if (config_.plain_login)
        session->authenticate("PLAIN", fmt::format("{0}{1}{0}{2}", '\0', config_.username, config_.password));
    else
        session->login(config_.username, config_.password);
    session->select(folder);
    return session;
}

void IMAPBasic::open_connection()
{
    session_.reset();
    session_ = connect(initial_folder().text());
    selected_ = initial_folder().text();
}

void IMAPBasic::close()
{
    if (auto session = std::exchange(session_, nullptr); session)
        session->logout();
}

std::string IMAPBasic::selected_folder()
{
    std::string folder = is_open() ? selected_ : while_open([this] { return selected_; });
    if (folder.empty())
        throw RuntimeError("Folder is not set");
    return folder;
}

void IMAPBasic::select_folder(const FolderPath& folder)
{
    session_->select(folder.text());
    selected_ = folder.text();
}

std::vector<EmailFolder> IMAPBasic::list_folders_row()
{
    return while_open([this] { return session_->list("*"); });
}

bool IMAPBasic::folder_exists(const FolderPath& path)
{
    auto folders = while_open([&] { return session_->list(path.text()); });
    return std::ranges::any_of(folders, [&](const EmailFolder& folder) { // the name may hold a wildcard
        return is_same_folder(folder.name, path.text()) && !std::ranges::count(folder.flags, "\\NonExistent");
    });
}

void IMAPBasic::create_folder(const FolderPath& path)
{
    while_open([&] { session_->create_folder(path.text()); });
}

void IMAPBasic::delete_folder(const FolderPath& path)
{
    while_open([&] { session_->delete_folder(path.text()); });
}

std::vector<EmailMessage> IMAPBasic::inner_fetch(std::optional<int> limit, std::optional<bool> seen)
{
    return fetch_found(ImapCommand(!seen ? "ALL" : *seen ? "SEEN" : "UNSEEN"), limit);
}

LazySequence<EmailMessage> IMAPBasic::execute_query(std::shared_ptr<const IMAPQuery> query)
{
    return hand_out([query, this] {
        auto folder = query->folder().is_empty() ? std::nullopt : std::optional(query->folder());
        return in_folder(folder, [&] { return fetch_found(query->criterion(), query->limit()); });
    });
}

std::vector<EmailMessage> IMAPBasic::fetch_found(const ImapCommand& criteria, std::optional<int> limit)
{
    std::vector<MailNumber> numbers = session_->search(criteria);
    std::ranges::sort(numbers, std::greater());
    if (limit && static_cast<std::size_t>(std::max(*limit, 0)) < numbers.size())
        numbers.resize(static_cast<std::size_t>(std::max(*limit, 0)));
    std::vector<EmailMessage> all;
    for (auto& [number, mail] : download(numbers))
        all.push_back(std::move(mail));
    return all;
}

IMAPBasic::MailsByNumber IMAPBasic::download(const std::vector<MailNumber>& numbers)
{
    MailsByNumber mails;
    auto take = [&](FetchedMail raw) {
        try {
            EmailMessage& mail = mails[raw.number] = read_mail(raw.mime);
            mail.id = std::to_string(raw.number);
            mail.seen = raw.seen;
            mail.path = selected_;
        } catch (const std::exception& error) {
            mails.erase(raw.number);
            logger().exception(fmt::format("Mail {} of '{}' cannot be read.", raw.number, selected_), error);
        }
    };
    for (std::size_t start = 0; start < numbers.size(); start += BATCH) {
        std::vector<MailNumber> batch(
            numbers.begin() + static_cast<std::ptrdiff_t>(start),
            numbers.begin() + static_cast<std::ptrdiff_t>(std::min(start + BATCH, numbers.size())));
        try {
            session_->fetch(batch, take);
            continue;
        } catch (const ImapRefusedError&) {
        } catch (const MailDisconnectedError&) {
            open(); // some servers hang up over a mail that is damaged on their disk
        }
        std::erase_if(batch, [&](MailNumber number) { return mails.contains(number); });
        download_one_by_one(batch, take);
    }
    return mails;
}

void IMAPBasic::download_one_by_one(const std::vector<MailNumber>& numbers,
                                    const std::function<void(FetchedMail)>& take)
{
    int disconnections = 0; // in a row
    std::size_t refusals = 0;
    for (MailNumber number : numbers) {
        try {
            session_->fetch({number}, take);
            disconnections = 0;
        } catch (const ImapRefusedError& error) {
            if (++refusals == numbers.size() && refusals > 1) // that is not about a single mail
                throw;
            logger().exception(
                fmt::format("The server does not hand out mail {} of '{}'.", number, selected_), error);
        } catch (const MailDisconnectedError& error) {
            if (++disconnections == MOST_DISCONNECTIONS)
                throw;
            logger().exception(fmt::format("The server hangs up over mail {} of '{}'.", number, selected_),
                               error);
            open();
        }
    }
}

IMAPClient::MarkAsRead IMAPBasic::make_marker()
{
    return [this, session = session_](const std::vector<EmailMessage>& mails) mutable {
        std::vector<MailNumber> unread;
        for (const EmailMessage& mail : mails)
            if (!mail.seen)
                unread.push_back(number_of(mail.id));
        if (unread.empty())
            return;
        auto mark = [&] {
            auto current = session ? std::exchange(session, nullptr) : connect(mails.front().path);
            current->set_flag(unread, "\\Seen", true);
            session = std::move(current);
        };
        try {
            retry({.attempts = 2}, mark); // the server may have hung up since the last mail
        } catch (const std::exception& error) {
            logger().warning(fmt::format("{} mails of '{}' stay unread on the server: {}", unread.size(),
                                         mails.front().path, error.what()));
        }
    };
}

void IMAPBasic::with_mail(const std::string& mail_id, const FolderPath& working_dir,
                          const std::function<void(MailNumber)>& action)
{
    MailNumber number = number_of(mail_id);
    in_folder(working_dir, [&] {
        if (session_->search(ImapCommand(fmt::format("UID {}", number))).empty())
            throw ImapRefusedError(fmt::format("There is no mail {} in '{}' any more.", number, selected_));
        action(number);
    });
}

void IMAPBasic::copy(const std::string& mail_id, const FolderPath& destination, const FolderPath& working_dir)
{
    with_mail(mail_id, working_dir, [&](MailNumber mail) { session_->copy(mail, destination.text()); });
    logger().info(
        fmt::format("Mail {} of '{}' copied to '{}'", mail_id, working_dir.text(), destination.text()));
}

void IMAPBasic::move(const std::string& mail_id, const FolderPath& destination, const FolderPath& working_dir)
{
    with_mail(mail_id, working_dir, [&](MailNumber mail) {
        if (session_->can_move())
            session_->move(mail, destination.text());
        else
            copy_and_remove(mail, destination);
    });
    logger().info(
        fmt::format("Mail {} moved from '{}' to '{}'", mail_id, working_dir.text(), destination.text()));
}

// For servers that cannot move. A connection that breaks on the way must not leave the mail in both folders.
void IMAPBasic::copy_and_remove(MailNumber mail, const FolderPath& destination)
{
    std::string header = session_->header(mail);
    try {
        session_->copy(mail, destination.text());
    } catch (const MailConnectionError&) {
        open();
        if (!arrived_in(destination, header))
            throw;
    }
    try {
        session_->remove(mail);
    } catch (const MailConnectionError&) {
        open();
        if (!session_->search(ImapCommand(fmt::format("UID {}", mail))).empty())
            session_->remove(mail);
    }
}

bool IMAPBasic::arrived_in(const FolderPath& destination, const std::string& header)
{
    std::string source = selected_;
    select_folder(destination);
    std::vector<MailNumber> mails = session_->search(ImapCommand("ALL"));
    std::ranges::sort(mails, std::greater());
    mails.resize(std::min(mails.size(), LATEST));
    bool is_there =
        std::ranges::any_of(mails, [&](MailNumber mail) { return session_->header(mail) == header; });
    select_folder(source);
    return is_there;
}

void IMAPBasic::set_seen(const std::string& mail_id, bool seen, const FolderPath& working_dir)
{
    with_mail(mail_id, working_dir, [&](MailNumber mail) { session_->set_flag({mail}, "\\Seen", seen); });
}

void IMAPBasic::delete_mail(const std::string& mail_id, const FolderPath& working_dir)
{
    with_mail(mail_id, working_dir, [&](MailNumber mail) { session_->remove(mail); });
    logger().info(fmt::format("Mail {} deleted from '{}'", mail_id, working_dir.text()));
}

SMTPBasic::SMTPBasic(SMTPBasicConfig config, std::shared_ptr<MetricsStorage> metrics)
    : SMTPClient(config.username, config.sender_name, config.email_address, std::move(metrics)),
      config_(std::move(config)), tls_(config_.no_verify)
{
}

void SMTPBasic::open_connection()
{
    session_ = std::make_unique<SmtpSession>(
        ServerAddress{config_.server, config_.verified_port(), static_cast<double>(config_.timeout)}, tls_,
        encryption_of(config_));
    if (config_.unencrypted) // then no password goes over the network
        return;
    if (config_.oauth2)
        session_->authenticate("XOAUTH2", oauth2_credentials(config_.username, config_.password));
    else
        session_->login(config_.username, config_.password);
}

void SMTPBasic::close()
{
    if (auto session = std::exchange(session_, nullptr); session)
        session->quit();
}

void SMTPBasic::inner_send_mail(const std::string& from_address, const EmailRecipients& to_addresses,
                                const OutgoingMail& mail)
{
    std::string mime = mail.mime();
    auto refused =
        while_open([&] { return session_->send(from_address, to_addresses.all_recipients(), mime); });
    for (const RefusedRecipient& recipient : refused)
        logger().error(fmt::format("The mail '{}' does not reach '{}': {}", mail.subject, recipient.address,
                                   recipient.reason));
    logger().info(fmt::format("Mail '{}' sent to {} recipients", mail.subject,
                              to_addresses.all_recipients().size() - refused.size()));
}

}
