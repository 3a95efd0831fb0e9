/*
 * Finds Czech payment codes on the pages of a document and turns their keys into typed columns,
 * from which an invoice can be built. Both readers go through `qr_codes_of`, `payment_in` and
 * `columns_of`, so they agree on what a code means. QRCodeProcessor merges the codes of the first
 * page that yields an invoice, while QRData keeps the columns of a single code. A code of another
 * kind is passed over quietly; a payment code with an unreadable value gives a warning and the
 * search goes on.
 */
#include "tarvik/invoice/qr_code_processor.h"

#include "tarvik/base/decimal_arithmetic.h"
#include "tarvik/base/text.h"
#include "tarvik/constants/reader.h"
#include "tarvik/pdf/pdf_robot.h"

namespace tarvik {

namespace {

using enum DataColumnNames;

// Ties a key to the column that takes its value. The table in which an entry stands decides
// whether the value is read as text, amount or date.
struct Entry
{
    const char* key; // of the code
    DataColumnNames column;
};
// Of two entries for one column the later one counts.
constexpr Entry TEXTS[] = {{"VS", VARIABLE_SYMBOL},  {"X-VS", VARIABLE_SYMBOL}, {"CC", PRIMARY_CURRENCY},
                           {"ID", INVOICE_NUMBER},   {"VII", VENDOR_TAX_ID},    {"INI", VENDOR_ICO},
                           {"VIR", CUSTOMER_TAX_ID}, {"INR", CUSTOMER_ICO}};
constexpr Entry AMOUNTS[] = {{"AM", PRIMARY_TOTAL_AMOUNT},
                             {"TB0", PRIMARY_TOTAL_AMOUNT_WITHOUT_VAT},
                             {"T0", PRIMARY_TOTAL_AMOUNT_VAT},
                             {"FX", EXCHANGE_RATE}};
constexpr Entry DATES[] = {{"DUZP", TAX_DATE}, {"DD", INVOICE_DATE}, {"DT", DUE_DATE}};

// The columns that were found so far.
class Columns
{
public:
    template <class T>
    std::optional<T> get(DataColumnNames column) const
    {
        const Value* value = values_.find(enum_text(column));
        // A value of another type counts as missing, so callers have to ask for the type that was
        // stored.
        return value && value->get_if<T>() ? std::optional(*value->get_if<T>()) : std::nullopt;
    }
    std::optional<Decimal> amount(DataColumnNames column) const // none that is zero
    {
        auto amount = get<Decimal>(column);
        return amount && !amount->is_zero() ? amount : std::nullopt;
    }
    void set(DataColumnNames column, const Value& value) { values_.set(enum_value(column), value); }
    void erase(DataColumnNames column) { values_.erase(enum_text(column)); }
    const ValueMap& values() const { return values_; }

private:
    ValueMap values_;
};

// Takes "IBAN+SWIFT" or an IBAN alone. A text with more than one plus sign is ignored as a whole.
void take_account(Columns& columns, const std::string& account)
{
    std::vector<std::string> parts = split(account, "+");
    if (account.empty() || parts.size() > 2)
        return;
    columns.set(IBAN, parts[0]);
    if (parts.size() == 2)
        columns.set(SWIFT_CODE, parts[1]);
}

// With a foreign currency the code has only the whole amount in it; base and tax are in crowns.
void separate_currencies(Columns& columns)
{
    // A missing or zero rate cannot be divided by, and a code without a currency is taken to be in
    // crowns; in these cases the columns stay as they are.
    auto rate = columns.amount(EXCHANGE_RATE);
    if (!rate || columns.get<std::string>(PRIMARY_CURRENCY).value_or("CZK") == "CZK")
        return;
    struct Move
    {
        DataColumnNames from, to;
    };
    // Read before the loop, which replaces these columns with converted amounts; the sum at the
    // end needs the crowns.
    auto base = columns.amount(PRIMARY_TOTAL_AMOUNT_WITHOUT_VAT),
         tax = columns.amount(PRIMARY_TOTAL_AMOUNT_VAT);
    // In euros with a rate of 25, a base of 2500 and a tax of 525 move to the secondary columns,
    // and the primary ones become 100 and 21. The secondary total is then 3025.
    for (auto [from, to] : {Move{PRIMARY_TOTAL_AMOUNT_WITHOUT_VAT, SECONDARY_TOTAL_AMOUNT_WITHOUT_VAT},
                            Move{PRIMARY_TOTAL_AMOUNT_VAT, SECONDARY_TOTAL_AMOUNT_VAT}}) {
        // Uses `get` and not `amount`, so that a zero is moved as well. It is not converted, and
        // its primary column stays empty.
        auto crowns = columns.get<Decimal>(from);
        columns.erase(from);
        if (!crowns)
            continue;
        columns.set(to, *crowns);
        if (!crowns->is_zero())
            columns.set(from, divide(*crowns, *rate, 2));
    }
    columns.set(SECONDARY_CURRENCY, "CZK");
    // A sum with one part missing or zero is not formed, so there may be secondary parts without a
    // secondary total.
    if (base && tax)
        columns.set(SECONDARY_TOTAL_AMOUNT, *base + *tax);
}

void add_tax_rate(Columns& columns)
{
    auto base = columns.amount(PRIMARY_TOTAL_AMOUNT_WITHOUT_VAT),
         tax = columns.amount(PRIMARY_TOTAL_AMOUNT_VAT);
    // Tax 21 on base 100 gives 0.21 and so a rate of 21. Asking for amounts that are not zero also
    // keeps the division valid.
    if (base && tax)
        columns.set(VAT_RATE, (divide(*tax, *base, 2) * Decimal(100)).to_integer());
}

Columns columns_of(const CzechQRInvoiceData& code)
{
    Columns columns;
    // Missing and empty keys set nothing, so an empty "X-VS" does not wipe out the value of "VS".
    auto take = [&](const auto& entries, auto read) {
        for (const auto& [key, column] : entries)
            if (!code.get(key).value_or("").empty())
                columns.set(column, read(key));
    };
    take(TEXTS, [&](const char* key) { return Value(code.get_value(key)); });
    take(AMOUNTS, [&](const char* key) { return Value(code.get_decimal(key)); });
    take(DATES, [&](const char* key) { return Value(code.get_date(key)); });
    take_account(columns, code.get("ACC").value_or(""));
    // Has to follow the tables, from which it takes rate, currency and amounts. The tax rate comes
    // last and is computed from the amounts in the primary currency.
    separate_currencies(columns);
    add_tax_rate(columns);
    return columns;
}

std::optional<CzechQRInvoiceData> payment_in(const CodeData& code)
{
    // Only the parsing is covered here. A ValueError from a bad amount or date arises later, in
    // `columns_of`, and reaches the callers as a real failure.
    try {
        return CzechQRInvoiceData::parse(code.text);
    } catch (const ValueError&) {
        return {}; // a code of another kind
    }
}

std::vector<CodeData> qr_codes_of(const PDFRobot& robot, int page)
{
    std::vector<CodeData> codes = read_codes(robot.page(page), {ZBarSymbol::QRCODE});
    // Every field made from a code carries this index together with the code's box.
    for (CodeData& code : codes)
        code.page_index = page;
    return codes;
}

}

ValueMap invoice_columns_of(const CzechQRInvoiceData& code)
{
    return columns_of(code).values();
}

std::optional<InvoiceData> decode_invoice_code(const CodeData& code)
{
    auto payment = payment_in(code);
    if (!payment)
        return {};
    Columns columns = columns_of(*payment);
    if (columns.values().empty())
        return {};
    // The unnamed first parameter only selects T; its value is not used. All fields of a code
    // share its one box.
    auto field = [&]<class T>(T, DataColumnNames column) {
        return create_invoice_field<T>(columns.get<T>(column), code.box, code.page_index);
    };
    auto text = [&](DataColumnNames column) { return field(std::string(), column); };
    auto amount = [&](DataColumnNames column) { return field(Decimal(), column); };
    auto date = [&](DataColumnNames column) { return field(Date(), column); };

    // The tax rate is available only through the columns; it is not passed on to the invoice.
    InvoiceData invoice;
    // A SWIFT code needs an IBAN beside it to be kept.
    if (text(IBAN))
        invoice.bank_accounts = {{.iban = text(IBAN), .swift = text(SWIFT_CODE)}};
    // Base and tax are taken over only together with a whole amount. The empty braces leave the
    // amount due unset, as the code has no key for it.
    if (amount(PRIMARY_TOTAL_AMOUNT))
        invoice.primary_total = {amount(PRIMARY_TOTAL_AMOUNT),
                                 amount(PRIMARY_TOTAL_AMOUNT_WITHOUT_VAT),
                                 amount(PRIMARY_TOTAL_AMOUNT_VAT),
                                 {},
                                 text(PRIMARY_CURRENCY)};
    if (amount(SECONDARY_TOTAL_AMOUNT))
        invoice.secondary_total = {amount(SECONDARY_TOTAL_AMOUNT),
                                   amount(SECONDARY_TOTAL_AMOUNT_WITHOUT_VAT),
                                   amount(SECONDARY_TOTAL_AMOUNT_VAT),
                                   {},
                                   text(SECONDARY_CURRENCY)};
    invoice.customer.tax_id = text(CUSTOMER_TAX_ID);
    invoice.customer.ico = text(CUSTOMER_ICO);
    invoice.vendor.tax_id = text(VENDOR_TAX_ID);
    invoice.vendor.ico = text(VENDOR_ICO);
    invoice.invoice_id = text(INVOICE_NUMBER);
    invoice.tax_date = date(TAX_DATE);
    invoice.due_date = date(DUE_DATE);
    invoice.invoice_date = date(INVOICE_DATE);
    invoice.exchange_rate = amount(EXCHANGE_RATE);
    invoice.variable_symbol = text(VARIABLE_SYMBOL);
    return invoice;
}

QRCodeProcessor::QRCodeProcessor(ReaderConfig config)
    : BaseProcessor(ProcessorNames::QR_CODE, std::move(config), "QRCodeProcessor")
{
}

InvoiceData QRCodeProcessor::process(PDFRobot* robot, const ReaderResults&)
{
    // Without a robot the loop does not start and the result is empty.
    for (int page = 0; robot && page < robot->number_of_pages(); ++page) {
        std::optional<InvoiceData> found;
        for (const CodeData& code : qr_codes_of(*robot, page)) {
            // Caught for each code, so that one bad code does not lose the others on its page.
            try {
                if (auto invoice = decode_invoice_code(code))
                    found = found ? *found | *invoice : *invoice;
            } catch (const ValueError& error) {
                logger_.warning("Failed to decode QR code: " + error.message());
            }
        }
        if (found)
            return *found;
    }
    return {};
}

// The robot must not be null, as it is used right here. `robot_` is declared first in the class
// and is therefore ready when the callback is registered.
QRData::QRData(std::shared_ptr<PDFRobot> robot)
    : robot_(std::move(robot)), pdf_changed_(robot_->on_pdf_changed([this] { data_ = {}; }))
{
}

void QRData::extract()
{
    // Cleared first, so that a search without success leaves no values from an earlier one.
    data_ = {};
    for (int page = 0; page < robot_->number_of_pages(); ++page)
        for (const CodeData& code : qr_codes_of(*robot_, page))
            if (auto payment = payment_in(code)) {
                // If this throws, `data_` has not been assigned and stays empty, and the next code
                // gets its turn, on later pages too.
                try {
                    data_ = invoice_columns_of(*payment);
                    return;
                } catch (const ValueError& error) {
                    get_logger("reader.qr_code.QRData")
                        .warning("QRData couldn't be parsed - " + error.message());
                }
            }
}

}
