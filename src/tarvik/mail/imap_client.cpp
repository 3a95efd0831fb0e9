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

std::vector<EmailMessage> IMAPClient::read(const std::optional<FolderPath>& folder, std::optional<int> limit,
                                           std::optional<bool> seen, bool mark)
{
    if (limit.value_or(1) <= 0)
        return {};
    std::vector<EmailMessage> mails = in_folder(folder, [&] {
        std::vector<EmailMessage> found = inner_fetch(limit, seen);
        if (MarkAsRead mark_as_read = mark ? make_marker() : MarkAsRead())
            mark_as_read(found);
        return found;
    });
    std::ranges::stable_sort(mails, std::greater(), email_chronological_sort_key);
    return mails;
}

LazySequence<EmailMessage> IMAPClient::fetch(std::optional<FolderPath> folder, std::optional<int> limit,
                                             std::optional<bool> seen)
{
    auto mails = std::make_shared<LazySequence<EmailMessage>>(
        hand_out([=, this] { return read(folder, limit, seen, false); }));
    return LazySequence<EmailMessage>([=, this] {
        auto mail = mails->next();
        metrics().email_extracted += mail.has_value();
        return mail;
    });
}

std::vector<EmailMessage> IMAPClient::fetch_all(const std::optional<FolderPath>& folder,
                                                std::optional<int> limit, std::optional<bool> seen)
{
    std::vector<EmailMessage> mails = read(folder, limit, seen, true);
    metrics().email_extracted += static_cast<std::int64_t>(mails.size());
    return mails;
}

LazySequence<EmailMessage> IMAPClient::hand_out(std::function<std::vector<EmailMessage>()> read)
{
    struct State
    {
        std::vector<EmailMessage> mails; // the next one last
        MarkAsRead mark_as_read;
        bool is_read = false;
    };
    return LazySequence<EmailMessage>(
        [this, read, state = std::make_shared<State>()]() -> std::optional<EmailMessage> {
            if (!std::exchange(state->is_read, true)) {
                state->mails = read();
                std::ranges::reverse(state->mails);
                state->mark_as_read = make_marker();
            }
            if (state->mails.empty())
                return {};
            EmailMessage mail = std::move(state->mails.back());
            state->mails.pop_back();
            if (state->mark_as_read)
                state->mark_as_read({mail});
            return mail;
        });
}

}
