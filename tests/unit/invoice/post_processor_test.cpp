/*
 * Checks the last step of reading, in which PostProcessor takes the one merged invoice and
 * corrects it: it drops lines that do not belong to the total, completes bank accounts, settles
 * amounts and names the parties from the business register. Most tests build an InvoiceData, send
 * it through processed() and look at the result. The tagging of lines and the IBAN rules are
 * tested by calling their functions directly. The register is a scripted local server.
 */
#include "tarvik/invoice/post_processor.h"

#include "support/fake_time.h"
#include "support/http_server.h"
#include "tarvik/base/decimal_arithmetic.h"
#include "tarvik/invoice/iban.h"
#include "tarvik/invoice/item_identifiers.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

InvoiceField<std::string> text(std::string value)
{
    return {std::move(value)};
}
InvoiceField<Decimal> number(std::string_view value)
{
    return {Decimal(value)};
}
// The index of each item is its position in the list, so the tests can tell afterwards which lines
// were kept.
std::vector<InvoiceItem> items(const std::vector<std::string>& amounts) // an empty text = no amount
{
    std::vector<InvoiceItem> items;
    for (const std::string& amount : amounts) {
        items.push_back({.index = static_cast<int>(items.size())});
        if (!amount.empty())
            items.back().amount = number(amount);
    }
    return items;
}
// The invoice must come under the name "merged". No robot is needed for these corrections.
InvoiceData processed(const InvoiceData& data, ReaderConfig config = {})
{
    return PostProcessor(std::move(config)).process(nullptr, {{"merged", data}});
}

TEST(PostProcessor, KeepsTheLinesThatMakeTheTotal)
{
    struct Case
    {
        std::vector<std::string> amounts;
        std::string total, base;
        std::vector<int> kept;
    };
    // In the first case 100 + 50 + 0 makes 150, so the 30 and the line without an amount go. In
    // the second the lines add up to the base of 150, not the total of 200. In the third no choice
    // of lines reaches either sum, and in the fourth the total is zero; then all lines stay.
    for (const auto& [amounts, total, base, kept] : std::vector<Case>{
             {{"100", "50", "30", "0", ""}, "150", "", {0, 1, 3}},
             {{"100", "50", "7"}, "200", "150", {0, 1}},
             {{"100", "", "7"}, "200", "150", {0, 1, 2}},
             {{"100", "50"}, "0", "", {0, 1}},
         }) {
        InvoiceData data;
        data.items = items(amounts);
        data.primary_total.total_amount = number(total);
        if (!base.empty())
            data.primary_total.total_amount_without_tax = number(base);
        InvoiceData result = processed(data);
        std::vector<int> indexes;
        for (const InvoiceItem& item : result.items)
            indexes.push_back(item.index);
        EXPECT_EQ(indexes, kept) << total;
        // The full list is saved in raw_items when a line was dropped; otherwise raw_items stays
        // empty.
        EXPECT_EQ(result.raw_items.size(), kept.size() < amounts.size() ? amounts.size() : 0);
    }
}

TEST(PostProcessor, TagsTheLinesThatNameAnArticle)
{
    InvoiceItem item{.item = {"1 Blue Bolt, 5 ks", {}, 2}, .description = text("blue bolt")};
    item.product_code = text("abc-1");
    auto identified = [&](const Value& identifiers, bool overwrite = false) {
        return find_items_identifier({item}, item_identifiers_from(identifiers), overwrite)[0];
    };
    // Case does not matter: ABC-1 is found in the product code abc-1. The identifier is spelled as
    // it was asked for and takes the page of the line. The tag is the key of the list that
    // matched, given once although two of its entries did.
    auto found = identified(ValueMap{{"other", ValueList{"Nut"}}, {"T", ValueList{"ABC-1", "bolt"}}});
    EXPECT_EQ(found.identifier, (InvoiceField<std::string>{"ABC-1", {}, 2}));
    EXPECT_THAT(found.tags, ElementsAre(InvoiceField<std::string>{"T", {}, 2}));
    // All three occur in the line, and the longest says most about the article.
    EXPECT_EQ(identified(ValueList{"Bolt", "Blue Bolt", "Blue"}).identifier.value, "Blue Bolt");
    EXPECT_EQ(identified(ValueList{"bolt", "5 ks"}).identifier.value, "5 ks");
    // An empty identifier must match nothing, although every text contains it.
    EXPECT_FALSE(identified(ValueList{"Nut", ""}).identifier);

    // The lambda holds item by reference, so the calls below start from a line that is already
    // tagged.
    item = found;
    found = identified(ValueMap{{"U", ValueList{"bolt"}}});
    EXPECT_EQ(found.identifier.value, "ABC-1");
    EXPECT_EQ(found.tags.size(), 2u);
    // Overwriting drops the old identifier and the tag T; without it, the identifier stayed and U
    // was added to T.
    found = identified(ValueMap{{"U", ValueList{"bolt"}}}, true);
    EXPECT_EQ(found.identifier.value, "bolt");
    EXPECT_EQ(found.tags.size(), 1u);
}

TEST(PostProcessor, CompletesBankAccounts)
{
    // Five kinds of trouble: a local number in the place of the IBAN, stray letters after it, a
    // foreign bank, a last digit that breaks the checksum, and an account known by its SWIFT code
    // and local number alone.
    InvoiceBankAccount misread{.iban = text("12-3456789012/0100"), .country_code = text("CZ")};
    InvoiceBankAccount international{.iban = text("CZ6508000000192000145399swift")};
    InvoiceBankAccount german{.iban = text("DE89370400440532013000"), .swift = text("COBADEFFXXX")};
    InvoiceBankAccount wrong{.iban = text("CZ6508000000192000145398")};
    InvoiceBankAccount by_bic{.swift = text("TATRSKBX"),
                              .local_account = LocalBankAccount::from_acc_number("19-1/1100")};
    InvoiceData data;
    data.bank_accounts = {misread, international, german, wrong, by_bic, {.bank_name = text("Some bank")}};
    auto accounts = processed(data).bank_accounts;
    ASSERT_EQ(accounts.size(), 5u); // the last one names no account

    // Bank code 0100, the prefix 12 filled up to 000012, then the account number; the check digits
    // 03 are calculated.
    EXPECT_EQ(accounts[0].iban.value, "CZ0301000000123456789012");
    EXPECT_EQ(accounts[0].swift.value, "KOMBCZPP");
    EXPECT_EQ(accounts[0].bank_name.value, "Komerční banka, a.s.");
    EXPECT_EQ(accounts[0].local_account.full_account_number(), "12-3456789012/0100");
    EXPECT_EQ(accounts[1].iban.value, "CZ6508000000192000145399");
    // Taken from the IBAN, the prefix keeps its zeros, while the local number of the first account
    // stays as it was written.
    EXPECT_EQ(accounts[1].local_account.full_account_number(), "000019-2000145399/0800");
    EXPECT_EQ(accounts[2].local_account.full_account_number(), "0532013000/37040044");
    EXPECT_EQ(accounts[2].swift.value, "COBADEFFXXX");
    EXPECT_FALSE(accounts[2].bank_name);
    // The checksum fails, so nothing is derived from this IBAN, but the account is still listed.
    EXPECT_FALSE(accounts[3].country_code);
    // The fifth and sixth letters of TATRSKBX name the country.
    EXPECT_EQ(accounts[4].country_code.value, "SK");
    EXPECT_TRUE(Iban::parse(*accounts[4].iban.value).account_code == "0000000001");
}

TEST(PostProcessor, RefusesNumbersThatAreNoIban)
{
    // In turn: nothing, a country alone, an unknown country, two Czech characters too few, one
    // British too few, two Czech too many, and the right length with a hyphen in it. Spaces are no
    // fault, as the next check shows.
    for (const char* number :
         {"", "CZ", "XX6508000000192000145399", "CZ65080000001920001453", "GB82 WEST 1234 5698 7654 3",
          "CZ650800000019200014539999", "CZ65-0800000019200014539"})
        EXPECT_THROW(Iban::parse(number), IbanError) << number;
    EXPECT_EQ(Iban::parse("GB82 WEST 1234 5698 7654 32").branch_code, "123456");
    EXPECT_EQ(Iban::parse("FR1420041010050500013M02606").account_code, ""); // has a check of its own
    // These are the parts of the number above without its closing 06, and no IBAN is made from
    // them.
    EXPECT_THROW(Iban::generate("FR", "20041", "0500013M026", "01005"), IbanError);
    // A Czech bank code has four digits.
    EXPECT_THROW(Iban::generate("CZ", "08001", "1"), IbanError);
}

TEST(PostProcessor, CorrectsAmountsAndOrder)
{
    InvoiceData data;
    data.vendor.is_not_tax_payer = {true};
    data.primary_total = {number("1000"), number("826.45"), number("173.55"), {}, text("CZK")};
    data.order_number = {text("B"), text("A")};
    data.items = items({"24.20"});
    data.items[0].quantity = number("2");
    data.items[0].unit_price = number("10.00");
    data.items[0].tax = number("4.20");
    InvoiceData result = processed(data);
    // A vendor who pays no tax cannot charge it, so the whole 1000 is the base and the split that
    // was read is discarded.
    EXPECT_EQ(result.primary_total.total_amount_without_tax.value->text(), "1000");
    EXPECT_EQ(result.primary_total.total_tax.value->text(), "0");
    EXPECT_THAT(result.order_number, ElementsAre(text("A"), text("B")));
    // Both 2 * 10.00 and 24.20 - 4.20 lead to this.
    EXPECT_EQ(result.items[0].amount_without_tax.value->text(), "20.00");
}

TEST(PostProcessor, NamesThePartiesAsTheyAreRegistered)
{
    testing_support::ScriptedServer server;
    setenv("TARVIK__BUSINESS_REGISTER", server.url().c_str(), 1);
    FakeTime time;
    const std::string path = "/ekonomicke-subjekty-v-be/rest/ekonomicke-subjekty-res/";
    // Answers of the register are remembered, so these numbers must not have been looked up
    // earlier in the same process.
    server.answer(path + "20000001", {{200, R"({"zaznamy": [{"obchodniJmeno": "Acme s.r.o."}]})"}});
    server.answer(path + "20000002", {{503}});
    InvoiceData data;
    data.customer.tax_id = text("CZ1");
    data.customer.name = text("Acme");
    data.customer.ico = text("20000001");
    data.vendor.name = text("Bolts");
    data.vendor.ico = text("20000002");
    data.vendor.is_not_tax_payer = {false};
    // The known vendor's tax number was read on the customer's side, so the two parties change
    // places before the names are looked up.
    InvoiceData result = processed(data, {.known_vendor_tax_id = "CZ1"});
    EXPECT_EQ(result.vendor.name.value, "Acme s.r.o.");
    // This was set on the vendor before the exchange and is found on the vendor after it.
    EXPECT_EQ(result.vendor.is_not_tax_payer.value, false);
    EXPECT_EQ(result.customer.name.value, "Bolts"); // the register was down, and all else was done
}

TEST(PostProcessor, TakesExactlyOneMergedInvoice)
{
    InvoiceData data;
    data.raw_items = items({"1"});
    // With no lines to sort out, the raw_items already there are left alone.
    EXPECT_EQ(processed(data), data);
    EXPECT_THROW(PostProcessor().process(nullptr, {}), ValueError);
    EXPECT_THROW(PostProcessor().process(nullptr, {{"cloud", data}}), ValueError);
    // The user can be the customer or the vendor, not both; an empty number counts as not given.
    EXPECT_THROW(from_json<ReaderConfig>(R"({"known_customer_tax_id": "1", "known_vendor_tax_id": "2"})"),
                 ValidationError);
    EXPECT_NO_THROW(from_json<ReaderConfig>(R"({"known_customer_tax_id": "1", "known_vendor_tax_id": ""})"));
}

}
}
