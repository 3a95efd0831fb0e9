#pragma once

#include "local_cloud/invoices/lines.h"

namespace tarvik::local_cloud {

enum class Role
{
    unknown,
    vendor,
    customer,
    other // who gets the goods, say
};

// Somebody who is named at one place of an invoice.
struct Mention
{
    Phrase name;
    std::string spelling; // of the name; empty if it is not sure
    Area area;            // with the address
    Role role = Role::unknown;
    std::size_t rank = 0; // of the heading that tells the role; the surest is 0
    std::optional<Area> heading;
    bool is_in_row = false;  // name, street and town in one row, as senders write it
    bool is_stacked = false; // one below the other, as in the window of an envelope
    int evidence = 0;        // that this is who writes the invoice
    int prominence = 0;      // of the name, as letterheads have it
    bool is_letterhead = false;
    bool is_logo = false; // in very large letters
    std::string street, postal_code, town;
};

std::vector<Mention> find_mentions(const InvoiceLines& lines);

}
