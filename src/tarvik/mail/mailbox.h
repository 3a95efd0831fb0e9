#pragma once

#include "tarvik/actions/arguments.h"
#include "tarvik/mail/records.h"

#include <string>

namespace tarvik {

// Whom to write to: "ann@example.com", "Ann Smith <ann@example.com>", or the name and the address by
// themselves.
struct Mailbox
{
    std::string name, address;

    Mailbox() = default;
    Mailbox(std::string text);
    Mailbox(const char* text) : Mailbox(std::string(text)) {}
    Mailbox(std::string name, std::string address) : name(std::move(name)), address(std::move(address)) {}
    Mailbox(const Address& address) : Mailbox(address.name.value_or(""), address.address) {}

    std::string header_form() const; // ASCII; throws ValueError for what would end the header
    bool operator==(const Mailbox&) const = default;
};

using Mailboxes = OneOrMany<Mailbox>;

void require_recipients(const Mailboxes& recipients); // throws ValueError when there is none

TARVIK_ARGUMENT_CODEC(Mailbox, "an address, or a pair of name and address");
// Two texts of which only the second one is an address are one pair.
TARVIK_ARGUMENT_CODEC(Mailboxes, "an address, a pair of name and address, or a list of them");

}
