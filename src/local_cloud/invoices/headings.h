#pragma once

#include "local_cloud/invoices/phrases.h"

#include <string_view>

// Who stands below or behind a heading that names a part in the deal: "An die Mieterin", "Plátce", "Bill
// charges to". The words vary too much to list each heading.
namespace tarvik::local_cloud {

struct Heading
{
    std::string_view label; // among those of the vendor, the customer or the delivery; empty = it is none
    std::size_t length = 0; // in words, with the signs behind them
};

// Of somebody who may be served without paying: "Patient", "Gast". Only an address tells that it is the
// customer.
inline constexpr std::string_view SERVED_PERSON = "served person";

// A phrase that is such a heading, or begins with one and a colon.
Heading heading_in(const Phrase& phrase);

}
