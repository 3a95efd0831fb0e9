#pragma once

#include "tarvik/record/record.h"

#include <optional>
#include <string>
#include <string_view>

namespace tarvik {

// What a Czech QR code for a payment ("SPD*1.0*...") or an invoice ("SID*1.0*...") says, by the keys of its
// format: "AM" is the amount, "CC" the currency...
struct CzechQRInvoiceData
{
    Mapping<std::string> data;

    static CzechQRInvoiceData parse(std::string_view text); // throws ValueError for other codes

    std::optional<std::string> get(std::string_view key) const;
    const std::string& get_value(std::string_view key) const; // throws KeyError
    Decimal get_decimal(std::string_view key = "AM") const;
    Date get_date(std::string_view key = "DD") const;
    const std::string& currency() const { return get_value("CC"); }
    Decimal total_amount() const { return get_decimal("AM"); }

    static const RecordType& record_type();
};

}
