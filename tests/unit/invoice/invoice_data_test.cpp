/*
 * Pins down how invoice data behaves as plain values: merging two readings, comparing and
 * splitting account numbers, checking totals, and turning the result into a table row, page boxes
 * or JSON. The small builders below make fields from text, so each test states only the values it
 * cares about. Several checks turn on the difference between a field that was not found and one
 * that holds an empty text. The last test follows data from the cloud's JSON into InvoiceData,
 * with boxes scaled from inches to pixels.
 */
#include "tarvik/invoice/invoice_data.h"

#include "support/message_of.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// Without a box and page the field has a value but no place, which the index -1 marks.
InvoiceField<std::string> text(std::string value, std::optional<BoundBox> box = {}, int page = -1)
{
    return {std::move(value), std::move(box), page};
}
InvoiceField<Decimal> number(std::string_view value)
{
    return {Decimal(value)};
}
InvoiceItem item(int index, std::string_view amount)
{
    InvoiceItem item{.index = index};
    item.amount = number(amount);
    return item;
}

TEST(InvoiceData, MergeKeepsTheLeftValueAndFillsGaps)
{
    InvoiceData left, right;
    left.invoice_id = text("");
    left.vendor.name = text("Acme");
    left.items = {item(0, "1")};
    // Set on the left side alone, to show further down that a merge does not carry raw_items over.
    left.raw_items = left.items;
    right.language = Language::DE;
    right.invoice_id = text("123");
    right.vendor.name = text("Other");
    right.vendor.ico = text("12345678", BoundBox(1, 2, 3, 4), 1);
    right.items = {item(0, "2"), item(1, "3")};
    right.order_number = {text("A1")};
    right.primary_total.currency = text("EUR");

    InvoiceData both = left | right;
    EXPECT_EQ(both.language, Language::DE);
    EXPECT_EQ(both.invoice_id.value, ""); // an empty text is a value
    EXPECT_EQ(both.vendor.name.value, "Acme");
    EXPECT_EQ(both.vendor.ico, right.vendor.ico); // with its place
    // Lists are taken whole and not joined by index: the left has one item, so the right's item 1
    // is not added.
    EXPECT_EQ(both.items, left.items);
    // An empty list counts as a gap, unlike the empty text above.
    EXPECT_EQ(both.order_number, right.order_number);
    EXPECT_EQ(both.primary_total.currency.value, "EUR");
    EXPECT_TRUE(both.raw_items.empty());
}

TEST(InvoiceData, AccountNumbersAreTakenApartAndPutTogether)
{
    struct Case
    {
        std::string number, bank_code, full;
    };
    // A bank code given apart wins over the one after the slash, so 0100 becomes 0800 in the
    // second case. A prefix of zeros is dropped. A number that cannot be taken apart, or has no
    // bank code, gives an empty text.
    for (const auto& [number, bank_code, full] : std::vector<Case>{
             {"123456-1234567890/0100", "", "123456-1234567890/0100"},
             {"1234567890/0100", "0800", "1234567890/0800"},
             {"000000-123/0100", "", "123/0100"},
             {"123", "", ""},
             {"12 34/0100", "", ""},
             {"1-2-3/0100", "", ""},
             {"ab12/0100", "", ""},
             {"AB 12/0100", "", "AB 12/0100"},
             {"", "0100", ""},
         })
        EXPECT_EQ(LocalBankAccount::from_acc_number(number, bank_code).full_account_number(), full) << number;
    // The two differ in box, page and bank name, yet are equal: accounts are compared by what
    // identifies them, not by where or beside which name they were read.
    InvoiceBankAccount here{.iban = text("CZ1", BoundBox(1, 2, 3, 4), 0), .bank_name = text("One")};
    InvoiceBankAccount there{.iban = text("CZ1"), .bank_name = text("Another")};
    EXPECT_EQ(here, there);
    EXPECT_FALSE((here == InvoiceBankAccount{.iban = text("CZ2")}));
}

TEST(InvoiceData, TotalsAddUpExactly)
{
    InvoiceTotals totals{number("121.00"), number("100"), number("21")};
    EXPECT_TRUE(totals.is_valid());
    EXPECT_FALSE(totals); // without a currency
    totals.currency = text("CZK");
    EXPECT_TRUE(totals);
    // 100 + 20.99 is 120.99 and not 121.00, and a difference of one cent is already too much.
    totals.total_tax = number("20.99");
    EXPECT_FALSE(totals.is_valid());
    EXPECT_THAT(message_of([&] { totals.to_dict("third_"); }), HasSubstr("Invalid prefix: third_"));
}

TEST(InvoiceData, BecomesARowOfATable)
{
    ValueMap empty = InvoiceData().to_dict();
    // An invoice with nothing in it still fills every column, so rows of different invoices line
    // up. Texts come out empty, amounts as null.
    EXPECT_EQ(empty.size(), 49u);
    EXPECT_EQ(*empty.find("language"), Value(""));
    EXPECT_EQ(*empty.find("iban"), Value(""));
    EXPECT_TRUE(empty.find("primary_total_amount")->is_null());

    InvoiceData data;
    data.language = Language::CZ;
    data.due_date = {Date{2026, 3, 1}};
    data.primary_total.total_amount = number("100.50");
    // The first account has no IBAN and shows as None in the joined text, which keeps the position
    // of each entry readable.
    data.bank_accounts = {{}, {.iban = text("CZ12")}};
    data.items = {item(0, "100.00"), item(1, "0.50")};
    data.vendor.address = {InvoiceAddress{"7", "", "Brno", "60200", "Lidická", "CZE"}};
    ValueMap row = data.to_dict();
    EXPECT_EQ(*row.find("language"), Value("cs"));
    EXPECT_EQ(*row.find("due_date"), Value("2026-03-01"));
    EXPECT_EQ(*row.find("primary_total_amount"), Value(100.5));
    EXPECT_EQ(*row.find("iban"), Value("None|CZ12"));
    // Lists share one cell, joined by a bar. Item amounts stay as written there, with 100.00 and
    // 0.50, while the single total above becomes the number 100.5.
    EXPECT_EQ(*row.find("item_index"), Value("0|1"));
    EXPECT_EQ(*row.find("item_amount"), Value("100.00|0.50"));
    EXPECT_EQ(*row.find("vendor_address"), Value("Lidická 7 , 60200 Brno CZE"));
    std::vector<std::string> names;
    for (const auto& [name, value] : row)
        names.push_back(name.as_text());
    // The order of the columns is part of the contract, not just their names.
    EXPECT_THAT(std::vector(names.begin(), names.begin() + 9),
                ElementsAre("language", "vendor_id", "vendor_tax_id", "vendor_ico", "vendor_address",
                            "vendor_address_recipient", "vendor_name", "vendor_is_not_tax_payer",
                            "customer_id"));
}

TEST(InvoiceData, GathersBoxesOfItsOwnFieldsAndLists)
{
    InvoiceData data;
    data.vendor.name = text("Acme", BoundBox(1, 1, 2, 2), 0);
    // The vendor's name has a box, but it lies one level down and is not gathered.
    EXPECT_TRUE(data.get_page_boxes().empty());
    data.invoice_id = text("1", BoundBox(5, 5, 9, 9), 0);
    data.order_number = {text("A", BoundBox(6, 6, 9, 9), 1)};
    data.items = {item(0, "1")};
    data.items[0].unit = text("ks", BoundBox(7, 7, 9, 9), 1);
    // The copy has the same boxes as items; leaving raw_items out by name keeps the box of the
    // unit from coming from both lists.
    data.raw_items = data.items;
    auto boxes = data.get_page_boxes({"raw_items"});
    EXPECT_THAT(boxes[0], ElementsAre(BoundBox(5, 5, 9, 9)));
    EXPECT_THAT(boxes[1], ElementsAre(BoundBox(6, 6, 9, 9), BoundBox(7, 7, 9, 9)));
}

TEST(InvoiceData, IsMadeFromWhatTheCloudRead)
{
    auto document = from_json<cloud::InvoiceDataV2>(R"({
        "vendor": {"name": {"value": "Acme", "page_index": 0,
                            "bound_box": {"x_min": 1, "y_min": 2, "x_max": 2.009, "y_max": 2.001, "page_index": 0}},
                   "ico": {"value": ""}},
        "invoice_id": {"value": "1", "page_index": 7,
                       "bound_box": {"x_min": 1, "y_min": 2, "x_max": 2, "y_max": 3, "page_index": 7}},
        "bank_accounts": [{"iban": {"value": "DE1"}}],
        "items": [{"index": 0, "content": {"value": "1 bolt"}, "amount_tax": {"value": "2.10"}}]})");
    // Page 0 has 200 pixels to the inch across and 100 down; no other page has a ratio.
    InvoiceData data = InvoiceData::from_v2(document, Language::EN, {{0, {200, 100}}});
    EXPECT_EQ(data.language, Language::EN);
    // Across, 2.009 * 200 = 401.8 is cut to 401. Down, 2.001 * 100 would be cut to 200, the same
    // as the upper edge, so the lower edge moves to 201.
    EXPECT_EQ(data.vendor.name, text("Acme", BoundBox(200, 200, 401, 201), 0)); // too thin a box is kept
    EXPECT_FALSE(data.vendor.ico);
    EXPECT_EQ(data.vendor.address.value, InvoiceAddress());
    EXPECT_EQ(data.invoice_id, text("1", {}, 7)); // the size of that page is unknown
    EXPECT_EQ(data.bank_accounts[0].local_account.bank_code.value, "");
    EXPECT_EQ(data.items[0].item.value, "1 bolt");
    EXPECT_EQ(data.items[0].tax.value->text(), "2.10");
    EXPECT_EQ(InvoiceData::from_v2({}, Language::EN, {}), InvoiceData());
    EXPECT_EQ(from_json<InvoiceData>(to_json(data)), data);
    // A two-letter code is refused with an error here, not converted.
    EXPECT_THAT(message_of([] { from_json<InvoiceAddress>(R"({"country_code_A3": "CZ"})"); }),
                HasSubstr("Invalid country code: CZ"));
}

}
}
