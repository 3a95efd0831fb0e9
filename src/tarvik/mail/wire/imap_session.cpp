/*
 * Speaks IMAP for one signed-in user. Public operations build an `ImapCommand` and give it to
 * `run`, which sends it under a fresh tag and reads answers until the one with that tag; data on
 * the way goes to a callback that collects the result. `abilities_` holds what the server
 * announced last, and `remove` and `can_move` go by it. The constructor connects and greets;
 * signing in comes next, and then `select`, before anything that concerns mails.
 */
#include "tarvik/mail/wire/imap_session.h"

#include "tarvik/base/number_text.h"
#include "tarvik/base/text.h"
#include "tarvik/mail/errors.h"
#include "tarvik/mail/wire/folder_name.h"

#include <algorithm>
#include <fmt/format.h>
#include <fmt/ranges.h>

namespace tarvik {

namespace {

// "3:5,9"
std::string number_set(std::vector<MailNumber> mails)
{
    // Neighbours must stand side by side to merge: 9, 3, 5, 4 become 3, 4, 5, 9 and then "3:5,9".
    std::ranges::sort(mails);
    std::vector<std::string> ranges;
    for (std::size_t i = 0; i < mails.size();) {
        std::size_t last = i;
        while (last + 1 < mails.size() && mails[last + 1] == mails[last] + 1)
            ++last;
        ranges.push_back(last == i ? std::to_string(mails[i]) : fmt::format("{}:{}", mails[i], mails[last]));
        i = last + 1;
    }
    return join(ranges, ",");
}

// `word` has to be in capitals. A missing list counts as one without the word.
bool has_word(const ImapItem* list, std::string_view word)
{
    return list && std::ranges::any_of(list->list,
                                       [&](const ImapItem& item) { return ascii_upper(item.text) == word; });
}

}

ImapSession::ImapSession(const ServerAddress& server, const TlsSettings& tls, Encryption encryption)
{
    try {
        connect(server, tls, encryption == Encryption::as_peer_speaks ? Encryption::from_start : encryption);
    } catch (const MailPlainTextError&) {
        if (encryption != Encryption::as_peer_speaks)
            throw;
        // The server spoke plain text where TLS was expected. `connect` makes a new connection, so
        // nothing of the failed attempt is left over.
        connect(server, tls, Encryption::starttls);
    }
}

void ImapSession::connect(const ServerAddress& server, const TlsSettings& tls, Encryption encryption)
{
    connection_ = std::make_unique<MailConnection>(server);
    if (encryption == Encryption::from_start)
        connection_->start_tls(tls);
    // With STARTTLS the greeting comes in plain text and has to be read before the command; no
    // second greeting follows the encryption.
    greet();
    if (encryption != Encryption::starttls)
        return;
    run(ImapCommand("STARTTLS"));
    connection_->start_tls(tls);
    abilities_.clear(); // what was said in plain text does not count
}

void ImapSession::greet()
{
    ImapAnswer greeting = read_imap_answer(*connection_);
    // PREAUTH greets a client that counts as signed in already.
    if (greeting.status != "OK" && greeting.status != "PREAUTH")
        throw ImapProtocolError(fmt::format("'{}' does not greet as an IMAP server: {} {}",
                                            connection_->server().host, greeting.status, greeting.text));
    note_abilities(greeting);
}

void ImapSession::run(const ImapCommand& command, const TakeData& take)
{
    const std::vector<std::string>& lines = command.lines();
    // Only the first word gets into error messages, so the password behind LOGIN stays out of
    // them.
    std::string name = lines.front().substr(0, lines.front().find(' '));
    std::string tag = fmt::format("t{}", ++commands_);
    connection_->write(fmt::format("{} {}\r\n", tag, lines.front()));
    for (std::size_t next = 1;;) {
        ImapAnswer answer = read_imap_answer(*connection_);
        // Looks at every answer, since the abilities may come as data, in the greeting or in the
        // final OK.
        note_abilities(answer);
        if (answer.tag == "+" &&
            next <= lines.size()) { // one more: after a refused token it wants an empty line
            connection_->write((next < lines.size() ? lines[next] : "") + "\r\n");
            ++next;
        } else if (answer.tag == tag && answer.status == "OK") {
            return;
        } else if (answer.tag == tag || answer.tag != "*") {
            // Takes in NO and BAD under this tag, but also a "+" when there is nothing left to
            // send and a tag that is not ours.
            throw ImapRefusedError(
                fmt::format("'{}' refused {}: {}", connection_->server().host, name, answer.text));
        } else if (answer.status == "BYE" && name != "LOGOUT") {
            // A BYE is the proper reply to LOGOUT, but otherwise the end of the connection.
            throw MailDisconnectedError(
                fmt::format("'{}' hung up: {}", connection_->server().host, answer.text));
        } else if (take && answer.status.empty()) {
            // Status lines such as "* OK" are passed over; only data reaches the callback.
            take(answer);
        }
    }
}

// Takes the list from a CAPABILITY answer or from the brackets in a status text, where
// "[CAPABILITY " fills the first 12 characters: "[CAPABILITY IDLE MOVE] hi" has its "]" at 21 and
// gives the 9 characters "IDLE MOVE". A new list replaces the old one; an answer without one
// changes nothing.
void ImapSession::note_abilities(const ImapAnswer& answer)
{
    std::string list;
    if (answer.is("CAPABILITY"))
        for (const ImapItem& item : answer.items)
            list += item.text + " ";
    else if (answer.text.starts_with("[CAPABILITY "))
        list = answer.text.substr(12, answer.text.find(']') - 12);
    if (list.empty())
        return;
    abilities_.clear();
    for (const std::string& ability : split(ascii_upper(list), " "))
        abilities_.insert(ability);
}

void ImapSession::sign_in(const ImapCommand& command)
{
    abilities_.clear(); // there are others afterwards
    run(command);
    // Many servers announce the new abilities with the OK, which `run` has noted by now; only the
    // others are asked.
    if (abilities_.empty())
        run(ImapCommand("CAPABILITY"));
}

void ImapSession::login(const std::string& username, const std::string& password)
{
    sign_in(ImapCommand("LOGIN ").text(username).add(" ").text(password));
}

void ImapSession::authenticate(const std::string& mechanism, std::string_view credentials)
{
    // The credentials are a line of their own, which `run` sends once the server has asked with
    // "+".
    sign_in(ImapCommand("AUTHENTICATE " + mechanism).answer(to_base64(as_bytes(credentials))));
}

void ImapSession::logout()
{
    if (connection_->is_broken())
        return;
    try {
        run(ImapCommand("NOOP"));
        run(ImapCommand("LOGOUT"));
    } catch (const std::exception&) { // it is over either way
    }
}

// `words` has to end with a blank, as the folder is put right behind it. After a refusal the list
// of all folders tells whether the folder is missing; if it exists, the refusal is thrown on as it
// was.
void ImapSession::run_with_folder(const std::string& words, const std::string& folder)
{
    try {
        run(ImapCommand(words).folder(folder));
    } catch (const ImapRefusedError& refusal) {
        std::vector<std::string> names;
        for (const EmailFolder& known : list("*"))
            names.push_back(known.name);
        if (std::ranges::find(names, folder) != names.end())
            throw;
        throw ImapNoFolderError(fmt::format("There is no folder '{}' among {}. {}", folder,
                                            fmt::join(names, ", "), refusal.what()));
    }
}

void ImapSession::select(const std::string& folder)
{
    run_with_folder("SELECT ", folder);
}

std::vector<EmailFolder> ImapSession::list(const std::string& pattern)
{
    std::vector<EmailFolder> folders;
    run(ImapCommand("LIST \"\" ").folder(pattern), [&](ImapAnswer& answer) {
        // `* LIST (\Noselect) "/" Work` has four items: the word, the flags, the delimiter and the
        // name.
        if (!answer.is("LIST") || answer.items.size() < 4)
            return;
        EmailFolder folder{.name = from_imap_name(answer.items[3].text), .delim = answer.items[2].text};
        for (const ImapItem& flag : answer.items[1].list)
            folder.flags.push_back(flag.text);
        folders.push_back(std::move(folder));
    });
    return folders;
}

void ImapSession::create_folder(const std::string& folder)
{
    run(ImapCommand("CREATE ").folder(folder));
}

void ImapSession::delete_folder(const std::string& folder)
{
    run(ImapCommand("DELETE ").folder(folder));
}

std::vector<MailNumber> ImapSession::search(const ImapCommand& criteria)
{
    std::vector<MailNumber> found;
    ImapCommand command(criteria.is_ascii() ? "UID SEARCH " : "UID SEARCH CHARSET UTF-8 ");
    run(command.add(criteria), [&](ImapAnswer& answer) {
        // The word SEARCH is itself among the items, and is skipped because it is no number.
        if (answer.is("SEARCH"))
            for (const ImapItem& item : answer.items)
                if (auto number = number_from<MailNumber>(item.text))
                    found.push_back(*number);
    });
    return found;
}

// `take` is called while answers are still coming in, so it must not start another command on this
// session. BODY.PEEK leaves the mails unread on the server, which a plain BODY would not.
void ImapSession::fetch(const std::vector<MailNumber>& mails, const std::function<void(FetchedMail)>& take)
{
    auto take_mail = [&](ImapAnswer& answer) {
        // In "* 3 FETCH (...)" the 3 is only the place in the folder, so the number is taken from
        // the UID in the data.
        if (!answer.is("FETCH", 1) || answer.items.size() < 3)
            return;
        ImapItem& data = answer.items[2];
        const ImapItem* number = data.value_of("UID");
        ImapItem* mime = data.value_of("BODY[]");
        if (number && mime) // the server may tell of other changes meanwhile
            take({number_from<MailNumber>(number->text).value_or(0),
                  has_word(data.value_of("FLAGS"), "\\SEEN"), std::move(mime->text)});
    };
    run(ImapCommand("UID FETCH " + number_set(mails) + " (UID FLAGS BODY.PEEK[])"), take_mail);
}

// Stays empty when the server sends no such mail.
std::string ImapSession::header(MailNumber mail)
{
    std::string header;
    run(ImapCommand(fmt::format("UID FETCH {} (UID BODY.PEEK[HEADER])", mail)), [&](ImapAnswer& answer) {
        if (answer.is("FETCH", 1) && answer.items.size() > 2)
            if (const ImapItem* text = answer.items[2].value_of("BODY[HEADER]"))
                header = text->text;
    });
    return header;
}

void ImapSession::set_flag(const std::vector<MailNumber>& mails, const std::string& flag, bool on)
{
    // A command without numbers would be malformed, so none is sent. `remove` relies on this when
    // no other mail is marked.
    if (!mails.empty())
        run(ImapCommand(
            fmt::format("UID STORE {} {}FLAGS.SILENT ({})", number_set(mails), on ? '+' : '-', flag)));
}

void ImapSession::copy(MailNumber mail, const std::string& folder)
{
    run_with_folder(fmt::format("UID COPY {} ", mail), folder);
}

// Does not look whether the server knows MOVE; `can_move` tells that beforehand.
void ImapSession::move(MailNumber mail, const std::string& folder)
{
    run_with_folder(fmt::format("UID MOVE {} ", mail), folder);
}

void ImapSession::remove(MailNumber mail)
{
    // The mark has to come first, since expunging takes only marked mails.
    set_flag({mail}, "\\Deleted", true);
    if (abilities_.contains("UIDPLUS"))
        return run(ImapCommand(fmt::format("UID EXPUNGE {}", mail)));
    // Here EXPUNGE takes every mail that anybody marked, so the others lose their mark for the moment.
    std::vector<MailNumber> others = search(ImapCommand("DELETED"));
    // The search ran after the marking and so found this mail too; it must keep its mark to be
    // expunged.
    std::erase(others, mail);
    set_flag(others, "\\Deleted", false);
    run(ImapCommand("EXPUNGE"));
    set_flag(others, "\\Deleted", true);
}

}
