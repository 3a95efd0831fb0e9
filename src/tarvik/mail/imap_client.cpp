#include "tarvik/mail/imap_client.h"

#include <algorithm>

namespace tarvik {

DateTime email_chronological_sort_key(const EmailMessage& message)
{
    static const DateTime EARLIEST({.year = 1}, std::chrono::seconds(0));
    return message.datetime.value_or(EARLIEST);
}

void IMAPClient::set_current_folder(const FolderPath& folder)
{
    if (is_open())
        select_folder(folder);
    else
        initial_folder_ = folder;
}

LazySequence<EmailMessage> IMAPClient::fetch(std::optional<FolderPath> folder, std::optional<int> limit,
                                             std::optional<bool> seen)
{
    struct State
    {
        std::vector<EmailMessage> mails; // the next one last
        bool is_fetched = false;
    };
    auto state = std::make_shared<State>();
    return LazySequence<EmailMessage>([=, this]() -> std::optional<EmailMessage> {
        if (!std::exchange(state->is_fetched, true) && limit.value_or(1) > 0) {
            state->mails = in_folder(folder, [&] { return inner_fetch(limit, seen); });
            std::ranges::stable_sort(state->mails, std::greater(), email_chronological_sort_key);
            std::ranges::reverse(state->mails);
        }
        if (state->mails.empty())
            return {};
        EmailMessage mail = std::move(state->mails.back());
        state->mails.pop_back();
        ++metrics().email_extracted;
        return mail;
    });
}

}
