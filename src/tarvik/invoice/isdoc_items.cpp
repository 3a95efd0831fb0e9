/*
 * Turns the lines of an ISDOC invoice into invoice items. Amounts travel as texts until the item
 * is built, because they serve twice: as numbers in their own fields and as written in the text of
 * the whole line. Foreign amounts are tried first, and the local ones step in when nothing can be
 * derived from them.
 */
#include "tarvik/invoice/isdoc_items.h"

#include "tarvik/base/decimal_arithmetic.h"
#include "tarvik/base/text.h"
#include "tarvik/text/amount.h"

namespace tarvik::isdoc {

namespace {

const auto text_field = [](const std::string& text) { return create_invoice_field<std::string>(text); };

struct Amounts // as texts, because the line is shown as it was written
{
    std::string unit_price, tax, amount, amount_without_tax;
};

Amounts local_amounts(const Element& line)
{
    return {line.text("UnitPrice"), line.text("LineExtensionTaxAmount"),
            line.text("LineExtensionAmountTaxInclusive"), line.text("LineExtensionAmount")};
}

// The format has no foreign price and tax; they follow from the amounts. Nothing when there are no such
// amounts.
std::optional<Amounts> foreign_amounts(const Element& line, const std::string& quantity_text)
{
    Amounts amounts{.amount = line.text("LineExtensionAmountTaxInclusiveCurr"),
                    .amount_without_tax = line.text("LineExtensionAmountCurr")};
    auto quantity = convert_to_decimal(quantity_text);
    auto amount = convert_to_decimal(amounts.amount), base = convert_to_decimal(amounts.amount_without_tax);
    Decimal price, tax;
    // A quantity of zero or one that is no number leaves the price empty. A base of 100 for a
    // quantity of 4 gives a price of 25.
    if (base && quantity && !quantity->is_zero()) {
        price = divide(*base, *quantity, 2);
        amounts.unit_price = price.text();
    }
    // The tax needs a quantity text, though not its value: 121 with tax and 100 without give 21.
    if (amount && base && !quantity_text.empty()) {
        tax = divide(*amount - *base, Decimal(1), 2);
        amounts.tax = tax.text();
    }
    // When price and tax are both zero, the caller falls back to the local amounts.
    return price.is_zero() && tax.is_zero() ? std::nullopt : std::optional(amounts);
}

InvoiceItem item_of(const Element& line, int index)
{
    auto number = [](const std::string& text) { return InvoiceField<Decimal>{convert_to_decimal(text)}; };
    Element quantity = line.at("InvoicedQuantity");
    std::string unit = quantity.attribute("unitCode");
    std::string rate = line.text("ClassifiedTaxCategory/Percent");
    // The trim removes the line break that is left over when the description or the note is
    // missing.
    std::string description = trim(line.text("Item/Description") + "\n" + line.text("Note"));
    std::string code = line.text("Item/BuyersItemIdentification/ID");
    if (code.empty())
        code = line.text("Item/CatalogueItemIdentification/ID");
    // One set replaces the other as a whole, so foreign and local amounts never mix within a line.
    // A foreign price that could not be derived stays empty.
    Amounts amounts = foreign_amounts(line, quantity.text()).value_or(local_amounts(line));

    // Non-empty parts stand one below the other, which gives the item a text of its own even
    // though XML has no printed line.
    std::string whole;
    for (const std::string& part : {description, line.text("SecondarySellersItemIdentification/ID"),
                                    quantity.text(), unit, amounts.unit_price, amounts.tax, rate,
                                    amounts.amount, line.text("TertiarySellersItemIdentification/ID")})
        whole += part.empty() ? "" : part + "\n";
    return {.index = index,
            .item = text_field(whole),
            .description = text_field(description),
            .quantity = number(quantity.text()),
            .unit_price = number(amounts.unit_price),
            .unit = text_field(unit),
            .product_code = text_field(code),
            .tax = number(amounts.tax),
            .tax_rate = number(rate),
            .amount = number(amounts.amount),
            .amount_without_tax = number(amounts.amount_without_tax)};
}

}

std::vector<InvoiceItem> items_of(const Element& invoice_lines)
{
    std::vector<InvoiceItem> items;
    // The size before the insertion is the index, so items count from 0 in document order.
    for (const Element& line : invoice_lines.all("InvoiceLine"))
        items.push_back(item_of(line, static_cast<int>(items.size())));
    return items;
}

}
