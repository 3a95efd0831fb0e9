#include "tarvik/mail/mailbox.h"

#include "tarvik/base/text.h"
#include "tarvik/mail/mime_header.h"
#include "tarvik/text/email_address.h"

#include <algorithm>

namespace tarvik {

namespace {

bool is_pair_of_texts(const Value& value)
{
    return value.is_list() && value.as_list().size() == 2 &&
           std::ranges::all_of(value.as_list(), [](const Value& part) { return part.is_text(); });
}

}

Mailbox::Mailbox(std::string text) : address(trim(text))
{
    auto start = address.rfind('<');
    if (start == address.npos || !address.ends_with('>'))
        return;
    name = trim(address.substr(0, start));
    address = address.substr(start + 1, address.size() - start - 2);
    if (name.size() > 1 && name.starts_with('"') && name.ends_with('"'))
        name = replace_all(name.substr(1, name.size() - 2), "\\\"", "\"");
}

std::string Mailbox::header_form() const
{
    return display_form(name, with_ascii_domain(address));
}

// "ann@example.com, bob@example.com"; a comma in a name separates nothing.
ValueList addresses_in(const std::string& text)
{
    ValueList addresses;
    for (const std::string& piece : split(replace_all(text, ";", ","), ","))
        addresses.emplace_back(trim(piece));
    const bool are_addresses = std::ranges::all_of(
        addresses, [](const Value& address) { return is_email_address(address.as_text()); });
    return are_addresses ? addresses : ValueList{text};
}

void require_recipients(const Mailboxes& recipients)
{
    if (std::ranges::all_of(recipients, [](const Mailbox& recipient) { return recipient.address.empty(); }))
        throw ValueError("You need to specify at least one address to send to");
}

void CodecOf<Mailbox>::read(const Value& input, Mailbox& member, Problems& problems) const
{
    if (input.is_text())
        member = input.as_text();
    else if (is_pair_of_texts(input))
        member = {input.as_list()[0].as_text(), input.as_list()[1].as_text()};
    else
        problems.expected(type_text(), input);
}

void CodecOf<Mailboxes>::read(const Value& input, Mailboxes& member, Problems& problems) const
{
    bool is_pair = is_pair_of_texts(input) && !is_email_address(input.as_list()[0].as_text()) &&
                   is_email_address(input.as_list()[1].as_text());
    std::vector<Mailbox> mailboxes;
    if (!input.is_null())
        codec<std::vector<Mailbox>>().read(input.is_text() ? Value(addresses_in(input.as_text()))
                                           : input.is_list() && !is_pair ? input
                                                                         : Value(ValueList{input}),
                                           static_cast<void*>(&mailboxes), problems);
    member.assign(mailboxes.begin(), mailboxes.end());
}

Value CodecOf<Mailboxes>::write(const Mailboxes& member, const WriteStyle& style) const
{
    const std::vector<Mailbox>& mailboxes = member;
    return codec<std::vector<Mailbox>>().write(static_cast<const void*>(&mailboxes), style);
}

Value CodecOf<Mailbox>::write(const Mailbox& member, const WriteStyle&) const
{
    return member.name.empty() ? Value(member.address) : Value(ValueList{member.name, member.address});
}

}
