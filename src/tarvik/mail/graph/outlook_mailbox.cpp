#include "tarvik/mail/graph/outlook_mailbox.h"

#include "tarvik/base/text.h"
#include "tarvik/http/errors.h"
#include "tarvik/mail/graph/graph_mail.h"

#include <algorithm>
#include <fmt/format.h>

namespace tarvik {

namespace {

constexpr int PAGE = 100;
constexpr int LARGEST_PAGE = 1000; // that Graph gives
constexpr int MOST_PAGES = 20;

// What it holds makes no sense, or its attachments are gone.
bool is_about_one_mail(const Error& error)
{
    return dynamic_cast<const ValueError*>(&error) || dynamic_cast<const HttpStatusError*>(&error);
}

}

OutlookMailBox::OutlookMailBox(std::shared_ptr<BaseAuthentication> authentication, double timeout)
    : session_(authentication, timeout), owner_(authentication->base_path()), folders_(session_, owner_)
{
}

std::vector<EmailMessage> OutlookMailBox::fetch(std::optional<int> limit, std::optional<bool> seen)
{
    UrlParameters query{{"$top", std::to_string(std::min(limit.value_or(PAGE), LARGEST_PAGE))}};
    if (seen)
        query.emplace_back("$filter", *seen ? "isRead eq true" : "isRead eq false");
    std::vector<EmailMessage> mails;
    std::size_t most = limit ? static_cast<std::size_t>(*limit) : SIZE_MAX;
    for (const Value& mail : session_.chain_get(messages().with(query).url(), most, MOST_PAGES)) {
        try {
            mails.push_back(mail_from_graph(mail, session_, messages()));
            mails.back().path = folders_.current();
        } catch (const Error& error) {
            if (!is_about_one_mail(error))
                throw;
            get_logger("modules.email.OutlookMailBox")
                .error(fmt::format("Mail '{}' cannot be read: {}", printed(mail["subject"]), error.what()));
        }
    }
    return mails;
}

void OutlookMailBox::copy(const std::string& mail_id, const FolderPath& destination)
{
    std::string id = folders_.id_of(destination);
    session_.act("POST", (messages() / mail_id / "copy").url(), to_json(ValueMap{{"destinationId", id}}));
}

void OutlookMailBox::move(const std::string& mail_id, const FolderPath& destination)
{
    std::string id = folders_.id_of(destination);
    session_.act("POST", (messages() / mail_id / "move").url(), to_json(ValueMap{{"destinationId", id}}));
}

void OutlookMailBox::update(const std::string& mail_id, bool seen)
{
    session_.act("PATCH", (messages() / mail_id).url(), to_json(ValueMap{{"isRead", seen}}));
}

void OutlookMailBox::remove(const std::string& mail_id)
{
    session_.act("DELETE", (messages() / mail_id).url());
}

void OutlookMailBox::send_mime_mail(const std::string& mime)
{
    session_.act("POST", (owner_ / "sendMail").url(), to_base64(as_bytes(mime)), "text/plain");
}

}
