/*
 * Checks how invoice JSON becomes typed records, how those are written back, and how they flatten
 * into plain values for a script. Fields arrive wrapped in an object with a value and optional
 * details, and the tests pin down when such a field counts as filled and which input is refused.
 */
#include "tarvik/cloud/invoice.h"

#include <gmock/gmock.h>

namespace tarvik::cloud {
namespace {

TEST(InvoiceRecords, ReadWhatTheServerSends)
{
    auto document = from_json<DocumentInvoiceV2>(R"({
        "page_size": [{"x_min": 0, "y_min": 0, "x_max": 8.27, "y_max": 11.69, "page": 1},
                      {"x_min": 0, "y_min": 0, "x_max": 8.27, "y_max": 11.69, "page": 0, "page_index": 5}],
        "invoice_data": {
            "customer": {"name": {"value": "Acme", "value_type": "anything"},
                         "address": {"value": {"city": "Brno", "country_code_A3": "CZE"}, "page_index": 0}},
            "due_date": {"value": "2026-03-01", "value_type": "datetime.date"},
            "order_number": [{"value": "A1"}, {"value": "A2"}],
            "items": [{"index": 0, "amount": {"value": "1234.50"}}],
            "primary_vat_sub_totals": {"21": {"vat_rate": {"value": 21}}}}})");
    // A given page number decides the index as page - 1: 1 gives 0, and 0 gives -1 even though the
    // input also has page_index 5.
    EXPECT_EQ(document.page_size[0].page_index, 0);
    EXPECT_EQ(document.page_size[1].page_index, -1);
    const InvoiceDataV2& data = *document.invoice_data;
    EXPECT_EQ(data.customer->address->city, "Brno");
    // The type name comes from the field's own type, not from the text the server sent.
    EXPECT_EQ(data.due_date->value_type(), "date");
    // The amount keeps its trailing zero.
    EXPECT_EQ(data.items[0].amount->value->text(), "1234.50");
    EXPECT_EQ(from_json<DocumentInvoiceV2>(to_json(document)), document);

    // Flattening replaces each wrapper with its bare value, at every depth shown here.
    Value values = data.dump_to_values();
    EXPECT_EQ(values["customer"]["name"], Value("Acme"));
    EXPECT_EQ(values["customer"]["address"]["city"], Value("Brno"));
    EXPECT_EQ(values["due_date"], Value(Date{2026, 3, 1}));
    EXPECT_EQ(values["order_number"], Value(ValueList{"A1", "A2"}));
    EXPECT_EQ(values["primary_vat_sub_totals"]["21"]["vat_rate"], Value(21));
    // A party missing from the input still has its key, with a null.
    EXPECT_TRUE(values.as_map().contains("vendor") && values["vendor"].is_null());
}

TEST(InvoiceRecords, AnEmptyTextIsNotFilledButAZeroIs)
{
    EXPECT_FALSE(FieldDataV2<std::string>{.value = ""});
    EXPECT_FALSE(FieldDataV2<std::int64_t>{});
    EXPECT_TRUE(FieldDataV2<std::int64_t>{.value = 0});
}

TEST(InvoiceRecords, RefuseACountryCodeOfTwoLetters)
{
    // An empty code passes as not given, while two letters are an error.
    EXPECT_NO_THROW(from_json<InvoiceAddressV2>(R"({"country_code_A3": ""})"));
    try {
        from_json<InvoiceAddressV2>(R"({"country_code_A3": "CZ"})");
        FAIL();
    } catch (const ValidationError& error) {
        EXPECT_THAT(error.message(), testing::HasSubstr("Invalid country code value='CZ'"));
    }
}

}
}
