/*
 * Reads the text of a Czech payment or invoice QR code into a map of keys and values, and converts
 * single values on demand. The first three letters choose the form; a payment may hold a whole
 * invoice in one of its fields, which is unpacked into the same map. Amounts and dates stay text
 * until get_decimal or get_date is called, so a malformed one shows up only there.
 */
#include "tarvik/codes/czech_qr_invoice.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/text.h"

namespace tarvik {

namespace {

constexpr std::string_view EMBEDDED_INVOICE = "X-INV";
constexpr std::size_t HEADER_PIECES = 2; // "SPD" and its version

void add_pairs(std::string_view text, Mapping<std::string>& pairs)
{
    // For text of stars only, or none, find_last_not_of gives npos, and npos + 1 wraps to 0:
    // nothing is left.
    text = text.substr(0, text.find_last_not_of('*') + 1);
    std::vector<std::string> pieces = split(text, "*");
    // Pieces without exactly one colon are skipped, and a repeated key keeps its last value.
    for (std::size_t i = HEADER_PIECES; i < pieces.size(); ++i)
        if (auto pair = split(pieces[i], ":"); pair.size() == 2)
            pairs[pair[0]] = pair[1];
}

}

// clang-format off
const RecordType& CzechQRInvoiceData::record_type()
{
    static const RecordType type = RecordBuilder<CzechQRInvoiceData>("CzechQRInvoiceData").immutable()
        .field("data", &CzechQRInvoiceData::data);
    return type;
}
// clang-format on

CzechQRInvoiceData CzechQRInvoiceData::parse(std::string_view text)
{
    CzechQRInvoiceData result;
    if (text.starts_with("SPD")) {
        // Without an invoice the position becomes the size of the text, so the second part is
        // empty and adds nothing.
        auto invoice = std::min(text.find(EMBEDDED_INVOICE), text.size());
        add_pairs(text.substr(0, invoice), result.data);
        // "X-INV:SID%2A1.0%2AID:7" becomes "X-INV:SID*1.0*ID:7". Its first two pieces are again a
        // header, and ID gets 7. Read second, the invoice wins where both parts have a key.
        add_pairs(replace_all(std::string(text.substr(invoice)), "%2A", "*"), result.data);
    } else if (text.starts_with("SID")) {
        add_pairs(text, result.data);
    } else {
        // Cuts by code points, so that the message never holds half a UTF-8 character.
        std::u32string type = to_code_points(text).substr(0, 3);
        throw ValueError("Unsupported type of QR invoice-payment: '" + to_utf8(type) + "'");
    }
    return result;
}

std::optional<std::string> CzechQRInvoiceData::get(std::string_view key) const
{
    const std::string* value = data.find(key);
    return value ? std::optional(*value) : std::nullopt;
}

const std::string& CzechQRInvoiceData::get_value(std::string_view key) const
{
    // The reference points into data and lives no longer than this object's entry.
    const std::string* value = data.find(key);
    if (!value)
        throw KeyError("The QR code has no '" + std::string(key) + "'.");
    return *value;
}

Decimal CzechQRInvoiceData::get_decimal(std::string_view key) const
{
    // "1 234,50" is read as 1234.50.
    return Decimal(replace_all(replace_all(get_value(key), " ", ""), ",", "."));
}

Date CzechQRInvoiceData::get_date(std::string_view key) const
{
    const std::string& text = get_value(key);
    // The fixed length makes the cuts below valid: "20240131" becomes "2024-01-31", and parse_date
    // judges the rest.
    if (text.size() != 8)
        throw ValueError("'" + text + "' is no date of the form YYYYMMDD.");
    return parse_date(text.substr(0, 4) + "-" + text.substr(4, 2) + "-" + text.substr(6));
}

}
