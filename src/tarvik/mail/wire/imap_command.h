#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace tarvik {

// Words of an IMAP command. Texts from elsewhere go quoted or counted, so that none of them can end the
// command and begin another one.
class ImapCommand
{
public:
    ImapCommand() = default;
    explicit ImapCommand(std::string words) : lines_{std::move(words)} {}

    ImapCommand& add(std::string_view words); // as they are
    ImapCommand& text(std::string_view text); // throws ValueError for a NUL
    ImapCommand& folder(std::string_view name);
    ImapCommand& answer(std::string line); // to what the server asks first
    ImapCommand& add(const ImapCommand& more);

    bool is_ascii() const;
    // The server is asked to go on behind each but the last.
    const std::vector<std::string>& lines() const { return lines_; }

private:
    std::vector<std::string> lines_{""};
};

}
