/*
 * Builds the words of a command as a list of lines, where each line after the first waits until
 * the server asks for it. `text` decides between quoting and counting, `folder` encodes a name and
 * passes it on, and `add` continues the last line.
 */
#include "tarvik/mail/wire/imap_command.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/text.h"
#include "tarvik/mail/wire/folder_name.h"

#include <algorithm>
#include <fmt/format.h>

namespace tarvik {

ImapCommand& ImapCommand::add(std::string_view words)
{
    lines_.back() += words;
    return *this;
}

ImapCommand& ImapCommand::text(std::string_view text)
{
    if (text.find('\0') != text.npos)
        throw ValueError("A text for the mail server must not contain the character NUL.");
    bool needs_count = !tarvik::is_ascii(text) || text.find_first_of("\r\n") != text.npos;
    // Backslashes come first; otherwise those put before the quotes would be doubled too.
    if (!needs_count)
        return add("\"" + replace_all(replace_all(std::string(text), "\\", "\\\\"), "\"", "\\\"") + "\"");
    // Counts bytes: "ü" gives "{2}", and the text opens a new line that later words continue.
    add(fmt::format("{{{}}}", text.size()));
    lines_.emplace_back(text);
    return *this;
}

ImapCommand& ImapCommand::folder(std::string_view name)
{
    return text(to_imap_name(name));
}

ImapCommand& ImapCommand::answer(std::string line)
{
    lines_.push_back(std::move(line));
    return *this;
}

ImapCommand& ImapCommand::add(const ImapCommand& more)
{
    add(more.lines_.front());
    lines_.insert(lines_.end(), more.lines_.begin() + 1, more.lines_.end());
    return *this;
}

bool ImapCommand::is_ascii() const
{
    return std::ranges::all_of(lines_, [](const std::string& line) { return tarvik::is_ascii(line); });
}

}
