#pragma once

#include "tarvik/mail/wire/connection.h"

#include <string>
#include <vector>

namespace tarvik {

// What an IMAP server says: atoms, quoted and counted texts, NIL, and lists of them.
struct ImapItem
{
    enum class Kind
    {
        nil,
        text,
        list,
    };

    Kind kind = Kind::nil;
    std::string text;
    std::vector<ImapItem> list;

    // The item behind this name in a list of pairs: (UID 5 FLAGS (\Seen)). Null when it is missing.
    ImapItem* value_of(std::string_view name);
};

// One answer: "* 3 FETCH (...)", "+ go on", "a7 NO [TRYCREATE] no such folder".
struct ImapAnswer
{
    std::string tag;
    std::string status;          // OK, NO, BAD, BYE, PREAUTH; empty for data
    std::string text;            // behind the status or the "+"
    std::vector<ImapItem> items; // of data

    bool is(std::string_view name, std::size_t place = 0) const; // whether the item there is this word
};

ImapAnswer read_imap_answer(MailConnection& connection); // throws ImapProtocolError for what is no IMAP

}
