/*
 * Turns what an IMAP server sends into an `ImapAnswer`. `read_imap_answer` cuts off the tag and
 * tells a "+" and the status words from data; only data goes to `ItemReader`, which builds nested
 * items by recursion. Its methods share `line_` and `at_`, and a counted text makes them fetch
 * more from the connection, so one answer can span many lines.
 */
#include "tarvik/mail/wire/imap_answer.h"

#include "tarvik/base/number_text.h"
#include "tarvik/base/text.h"
#include "tarvik/mail/errors.h"

#include <algorithm>
#include <fmt/format.h>

namespace tarvik {

namespace {

constexpr int DEEPEST_LIST = 20; // no answer to what is asked here goes deeper than three

// Reads items out of a line, and goes on with the next line behind a counted text.
class ItemReader
{
public:
    ItemReader(MailConnection& connection, std::string line) : connection_(connection), line_(std::move(line))
    {
    }

    std::vector<ImapItem> read_all()
    {
        std::vector<ImapItem> items = read_list(0);
        // `read_list` also stops at a ")", and on the outermost level that one has no "(" to
        // belong to.
        if (at_ < line_.size())
            fail();
        return items;
    }

private:
    std::vector<ImapItem> read_list(int depth) // up to its end or that of the answer
    {
        // Each "(" costs a level of recursion, so the server must not decide how deep it goes.
        if (depth > DEEPEST_LIST)
            fail();
        std::vector<ImapItem> items;
        for (;;) {
            while (at_ < line_.size() && line_[at_] == ' ')
                ++at_;
            if (at_ == line_.size() || line_[at_] == ')')
                return items;
            items.push_back(read_item(depth));
        }
    }

    ImapItem read_item(int depth)
    {
        char first = line_[at_];
        if (first == '(') {
            ++at_;
            ImapItem item{.kind = ImapItem::Kind::list, .list = read_list(depth + 1)};
            // `read_list` stops on the ")" without taking it. This steps over it, or fails when
            // the answer ended first.
            if (at_++ == line_.size())
                fail();
            return item;
        }
        if (first == '"')
            return {.kind = ImapItem::Kind::text, .text = read_quoted()};
        if (first == '{')
            return {.kind = ImapItem::Kind::text, .text = read_counted()};
        std::string atom = read_atom();
        // Only the bare word is nil; a quoted "NIL" remains a text.
        return atom == "NIL" ? ImapItem{} : ImapItem{.kind = ImapItem::Kind::text, .text = std::move(atom)};
    }

    std::string read_quoted()
    {
        std::string text;
        for (++at_; at_ < line_.size(); ++at_) {
            if (line_[at_] == '"') {
                ++at_;
                return text;
            }
            // The character behind a backslash is taken as it is, so an escaped quote does not end
            // the text.
            if (line_[at_] == '\\' && at_ + 1 < line_.size())
                ++at_;
            text += line_[at_];
        }
        fail();
    }

    std::string read_counted() // {12} at the end of the line, then twelve bytes and the rest of the answer
    {
        // In `BODY[] {12}` the brace is at 7 and the line has 11 characters, so this takes 2
        // characters from 8 on: "12".
        auto count =
            number_from<std::uint64_t>(std::string_view(line_).substr(at_ + 1, line_.size() - at_ - 2));
        if (!count || !line_.ends_with('}'))
            fail();
        std::string text;
        connection_.read(*count, text);
        // The rest of the answer replaces the line. The lists still open in the recursion go on in
        // it, since they look at `line_` and `at_` afresh.
        line_ = connection_.read_line();
        at_ = 0;
        return text;
    }

    // Blanks and parentheses end it only outside of square brackets. `read_list` and `read_item`
    // have dealt with these characters at the start, so at least one character is taken and the
    // reading moves on.
    std::string read_atom() // BODY[HEADER.FIELDS (A B)] is one
    {
        std::size_t start = at_;
        for (int brackets = 0; at_ < line_.size(); ++at_) {
            char c = line_[at_];
            brackets += c == '[' ? 1 : c == ']' ? -1 : 0;
            if (brackets <= 0 && (c == ' ' || c == '(' || c == ')'))
                break;
        }
        return line_.substr(start, at_ - start);
    }

    [[noreturn]] void fail() const
    {
        connection_.give_up(); // who knows where the next answer begins
        throw ImapProtocolError(fmt::format("'{}' does not answer as a mail server: {}",
                                            connection_.server().host, line_.substr(0, 100)));
    }

    MailConnection& connection_;
    std::string line_;
    std::size_t at_ = 0;
};

}

// `name` has to be in capitals, as only the item's text is converted. A name without a value at
// the end is passed over. The pointer leads into `list` and holds only while that stays unchanged.
ImapItem* ImapItem::value_of(std::string_view name)
{
    for (std::size_t i = 0; i + 1 < list.size(); i += 2)
        if (ascii_upper(list[i].text) == name)
            return &list[i + 1];
    return nullptr;
}

bool ImapAnswer::is(std::string_view name, std::size_t place) const
{
    return place < items.size() && ascii_upper(items[place].text) == name;
}

ImapAnswer read_imap_answer(MailConnection& connection)
{
    std::string line = connection.read_line();
    auto blank = std::min(line.find(' '), line.size());
    ImapAnswer answer{.tag = line.substr(0, blank)};
    std::string rest = line.substr(std::min(blank + 1, line.size()));
    if (answer.tag == "+") {
        answer.text = rest;
        return answer;
    }
    auto end = std::min(rest.find(' '), rest.size());
    std::string word = ascii_upper(rest.substr(0, end));
    // The words behind a status are free text and may hold lone quotes or parentheses, so they are
    // not read as items.
    if (word == "OK" || word == "NO" || word == "BAD" || word == "BYE" || word == "PREAUTH") {
        answer.status = word;
        answer.text = valid_utf8(trim(rest.substr(end)));
        return answer;
    }
    answer.items = ItemReader(connection, rest).read_all();
    return answer;
}

}
