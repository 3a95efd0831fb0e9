#include "tarvik/mail/mailbox.h"

#include "tarvik/base/text.h"
#include "tarvik/mail/mime_header.h"

#include <algorithm>

namespace tarvik {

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
    return display_form(name, address);
}

void require_recipients(const Mailboxes& recipients)
{
    if (std::ranges::all_of(recipients, [](const Mailbox& recipient) { return recipient.address.empty(); }))
        throw ValueError("You need to specify at least one address to send to");
}

void CodecOf<Mailbox>::read(const Value& input, Mailbox& member, Problems& problems) const
{
    auto is_pair = [](const ValueList& list) {
        return list.size() == 2 && list[0].is_text() && list[1].is_text();
    };
    if (input.is_text())
        member = input.as_text();
    else if (input.is_list() && is_pair(input.as_list()))
        member = {input.as_list()[0].as_text(), input.as_list()[1].as_text()};
    else
        problems.expected(type_text(), input);
}

Value CodecOf<Mailbox>::write(const Mailbox& member, const WriteStyle&) const
{
    return member.name.empty() ? Value(member.address) : Value(ValueList{member.name, member.address});
}

}
