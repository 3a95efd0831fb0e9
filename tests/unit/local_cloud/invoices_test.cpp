/*
 * Draws small invoices as PDF pages, sends them to a local cloud server over HTTP and compares the
 * invoice data that comes back. A test places its texts as Line entries, page() turns them into
 * drawing commands, PdfDocument makes a PDF of these, and read() logs in, posts it and unpacks the
 * answer. Where recognition is tested, scan() first turns the page into a picture. Larger tests
 * send a table of cases through read() one by one. Many of the cases expect a field to be absent:
 * what the page doesn't settle has to be left out.
 */
#include "support/local_cloud.h"
#include "support/pdf_document.h"
#include "support/temporary_folder.h"
#include "tarvik/base/text.h"
#include "tarvik/cloud/invoice.h"
#include "tarvik/image/encoding.h"
#include "tarvik/pdf/modify.h"
#include "tarvik/pdf/page_images.h"

#include <functional>
#include <gmock/gmock.h>
#include <opencv2/core.hpp>

namespace tarvik {
namespace {

using testing_support::LocalCloud;
using testing_support::PdfDocument;

// One text and the place where its baseline begins. The characters aren't copied, so the pointer
// must stay valid until page() has read it. They go between the parentheses of a PDF string as
// they stand: balanced parentheses may be bare, while a backslash begins an escape. So "\\374" in
// the source reaches the PDF as an escape of four characters and "\374" as the single byte 252,
// and both mean the same character there.
struct Line
{
    int x, y; // points from the upper left corner of an A4 page
    const char* text;
    int size = 10;
};

// Writes a text object for each line, in the order given. PDF counts y upwards from the lower
// edge, so the distance from the top is taken from the page height of 842 points: {161, 60,
// "Odberatel:"} becomes "BT /F1 10 Tf 161 782 Td (Odberatel:) Tj ET". The result sets no colour
// and no transformation, so commands that a test puts in front of it still apply to its texts.
std::string page(const std::vector<Line>& lines)
{
    std::string content;
    for (const Line& line : lines)
        content +=
            fmt::format("BT /F1 {} Tf {} {} Td ({}) Tj ET\n", line.size, line.x, 842 - line.y, line.text);
    return content;
}

// Vendor and customer stand in two columns, 89 points apart, and share their rows. Whoever reads
// row by row without seeing the columns mixes up the names and the two tax numbers. The last line
// is the opposite case: two dates with their labels in a single text, which has to be divided. The
// labels have no accents, so words must be known in this spelling, too.
const std::vector<Line> CZECH{{72, 60, "Dodavatel:"},
                              {161, 60, "Odberatel:"},
                              {72, 74, "Truhlarna Zak s.r.o."}, // ends a blank before the next column
                              {161, 74, "Obchod Riha a.s."},
                              {72, 88, "Pricna 5"},
                              {161, 88, "Dlouha 7"},
                              {72, 102, "602 00 Brno"},
                              {161, 102, "110 00 Praha 1"},
                              {72, 116, "DIC: CZ27082440"},
                              {161, 116, "DIC: CZ45274649"},
                              {72, 140, "Faktura c. 2026100345"},
                              {72, 154, "Cislo objednavky:"},
                              {250, 154, "OBJ-7781"},
                              {72, 168, "Cislo uctu:"},
                              {250, 168, "19-2000145399/0800"},
                              {72, 182, "Datum vystaveni: 3. 12. 2026 Datum splatnosti: 17. 12. 2026"}};

// Holds what a test needs to ask the service as a client would: a running server, an HTTP client
// and a folder for the files of a scan. Tests hand PDF bytes to read() and get the parsed invoice
// data; those about recognition pass their document through scan() first. GoogleTest makes a new
// object for each test, so no server or file is carried over from one test to the next.
class Invoices : public testing::Test
{
protected:
    // Sends the PDF within JSON, as base64, since raw bytes can't stand in a JSON text. A token is
    // fetched anew for each call, so a test with a hundred cases also logs in a hundred times. The
    // names of the vendor and other fields may be absent in what is returned, and the caller has
    // to check before it follows them where that is possible.
    cloud::InvoiceDataV2 read(const std::string& pdf)
    {
        std::string body = to_json(Value(ValueMap{{"file_base64", to_base64(as_bytes(pdf))}}));
        HttpResponse response = http_.send(
            {.method = "POST",
             .url = cloud_.url("/v2/invoice"),
             .headers = {{"Content-Type", "application/json"}, {"Authorization", "Bearer " + token()}},
             .body = body});
        // EXPECT and not ASSERT, because GoogleTest's ASSERT macros return without a value and
        // can't be used in a function that returns one. After another status the code therefore
        // goes on to parse the body, and the message printed here shows what the server said.
        EXPECT_EQ(response.status, 200) << response.body;
        // Relies on the answer having invoice data, even if little was found on the page. Absence
        // is expected further down, in the single fields.
        return *from_json<cloud::DocumentInvoiceV2>(response.body).invoice_data;
    }

    // The page as a picture, which only recognition can read.
    std::string scan(const PdfDocument& document, const std::function<void(cv::Mat&)>& change = {})
    {
        // The page is written to a.pdf and opened again, so the picture comes from the same kind
        // of file that read() would get, with whatever fonts, colours and transformations the test
        // has drawn.
        PageImages pages(document.write(folder_.path() / "a.pdf"));
        // The clone has pixels of its own, which the change may paint over without touching the
        // picture that belongs to pages. From here on, the name page means this matrix and hides
        // the function page().
        cv::Mat page = pages.page(0).image().clone();
        // An empty function is false here, so a scan without a second argument stays as it was
        // drawn.
        if (change)
            change(page);
        // PNG loses nothing, so the noise and shadows that a test has added arrive as they were
        // made, without further traces of compression.
        auto picture = encode_png(page);
        write_file(folder_.path() / "a.png", {reinterpret_cast<const char*>(picture.data()), picture.size()});
        // The new PDF is made from the picture alone and thus has no text that could be read
        // directly. The three file names are fixed: another scan in the same test writes over
        // them, which is possible because the bytes have been read by the time this returns.
        return read_file(merge_files_into_pdf({folder_.path() / "a.png"}, folder_.path() / "scan.pdf"));
    }

private:
    std::string token()
    {
        // Logs in with a form, not with JSON. In a form, a plus sign stands for a blank, so the
        // password that the server compares has blanks in those places. The name and password have
        // to be those that LocalCloud knows.
        HttpResponse response =
            http_.send({.method = "POST",
                        .url = cloud_.url("/v1/auth/token"),
                        .headers = {{"Content-Type", "application/x-www-form-urlencoded"}},
                        .body = "grant_type=password&username=tester&password=a+key+for+tests"});
        return response.json().as_map().find("access_token")->as_text();
    }

    // Members are destroyed in reverse order, so the client and the folder go before the server
    // that is declared first. A client that outlived its server might still hold a connection to
    // it.
    LocalCloud cloud_;
    HttpClient http_;
    TemporaryFolder folder_;
};

}

TEST_F(Invoices, AreReadUprightAndTurned)
{
    // The same content is read three times: upright, and with the page turned by 90 and by 270
    // degrees. /Rotate changes how the page is shown and leaves the drawing commands alone, so the
    // fields must come out the same, provided that rows and columns are judged in the direction of
    // the text.
    for (const char* entries : {"/MediaBox [0 0 595 842]", "/MediaBox [0 0 595 842] /Rotate 90",
                                "/MediaBox [0 0 595 842] /Rotate 270"}) {
        // The trace names the page entries in each failure message, since the expectations below
        // are the same for the three rounds and wouldn't tell which one failed.
        SCOPED_TRACE(entries);
        cloud::InvoiceDataV2 invoice = read(PdfDocument().page(page(CZECH), entries).text());
        EXPECT_EQ(invoice.vendor->name->value, "Truhlarna Zak s.r.o.");
        EXPECT_EQ(invoice.customer->name->value, "Obchod Riha a.s.");
        EXPECT_EQ(invoice.customer->tax_id->value, "CZ45274649");
        EXPECT_EQ(invoice.invoice_id->value, "2026100345");
        EXPECT_EQ(invoice.order_number.at(0)->value, "OBJ-7781");
        EXPECT_EQ(invoice.invoice_date->value, (Date{2026, 12, 3}));
        EXPECT_EQ(invoice.due_date->value, (Date{2026, 12, 17}));
        const cloud::InvoiceBankAccountV2& account = invoice.bank_accounts.at(0);
        // The account is printed as 19-2000145399/0800, without a country. CZ therefore has to
        // follow from its form or from the rest of the page. The three numbers are kept as text,
        // or the bank code would lose its leading zero.
        EXPECT_EQ(account.country_code->value, "CZ");
        EXPECT_EQ(account.local_account->account_prefix->value, "19");
        EXPECT_EQ(account.local_account->account_code->value, "2000145399");
        EXPECT_EQ(account.local_account->bank_code->value, "0800");
    }
    // Asks for the place of the order number on the page turned by 90 degrees. Places are given in
    // inches, from the upper left corner of the page as it is seen, not as it was drawn.
    auto place = *read(PdfDocument().page(page(CZECH), "/MediaBox [0 0 595 842] /Rotate 90").text())
                      .order_number.at(0)
                      ->bound_box;
    // Turned clockwise, the former top is on the right, so a distance from the top becomes one
    // from the right edge of a page 842 points wide. The baseline at 154 lies 842 - 154 = 688
    // points from the left, and the box reaches 2.5 points further for what hangs below it: 685.5
    // / 72 is about 9.52 inches. The tolerance of 0.03 inches is about two points.
    EXPECT_NEAR(place.x_min, (842 - 154 - 2.5) / 72, 0.03) << "where it is seen";
    // What was the distance from the left is now the one from the top: 250 / 72 is about 3.47
    // inches.
    EXPECT_NEAR(place.y_min, 250 / 72.0, 0.03);
}

// An English invoice without a heading for its vendor. The largest word at the top is a title and
// must not be taken for a name, while "Bill to:" marks the customer. So the first name that isn't
// a title belongs to the vendor, and the tax number below his address with it.
TEST_F(Invoices, BeginWithTheNameOfTheirVendor)
{
    cloud::InvoiceDataV2 invoice = read(PdfDocument()
                                            .page(page({{72, 60, "INVOICE"},
                                                        {72, 90, "Northwind Tools Ltd"},
                                                        {72, 104, "4 Mill Lane"},
                                                        {72, 118, "VAT No: GB123456789"},
                                                        {72, 150, "Bill to:"},
                                                        {72, 164, "Harbour Cafe Ltd"},
                                                        {72, 200, "Invoice date 3 April 2026"},
                                                        {72, 214, "Invoice number INV-00981"},
                                                        {72, 240, "Item"},
                                                        {250, 240, "Total"},
                                                        {72, 254, "Hammer"},
                                                        {250, 254, "100.00"},
                                                        {72, 290, "VAT 20% 480.00"},
                                                        {72, 304, "Total 2,880.00 GBP"},
                                                        {72, 330,
                                                         "Barclays IBAN GB29 NWBK 6016 1331 9268 19 BIC "
                                                         "NWBKGB2L"}}))
                                            .text());
    EXPECT_EQ(invoice.vendor->name->value, "Northwind Tools Ltd");
    EXPECT_EQ(invoice.vendor->tax_id->value, "GB123456789");
    EXPECT_EQ(invoice.customer->name->value, "Harbour Cafe Ltd");
    EXPECT_EQ(invoice.invoice_id->value, "INV-00981");
    // The row "VAT 20% 480.00" has two numbers, and the one with the percent sign is the rate. The
    // amounts agree with that: 480.00 is 20 % of 2,400.00, and both make 2,880.00.
    EXPECT_EQ(invoice.primary_total->total_tax->value->text(), "480.00");
    // "Total" also stands as the head of a column, with 100.00 below it. The amount wanted is in
    // the later row that begins with the same word. Its comma separates thousands and is dropped,
    // so 2,880.00 is returned as 2880.00.
    EXPECT_EQ(invoice.primary_total->total_amount->value->text(), "2880.00") << "not the head of the items";
    // The number is printed in groups and followed by BIC in the same text. The blanks inside it
    // must go, and it must end before the next label.
    EXPECT_EQ(invoice.bank_accounts.at(0).iban->value, "GB29NWBK60161331926819");
    EXPECT_EQ(invoice.bank_accounts.at(0).swift->value, "NWBKGB2L");
}

TEST_F(Invoices, HaveWholeAmountsOrNone)
{
    // Ways to write an amount, with the text expected for it. A minus may stand before or behind,
    // or be expressed by parentheses, and ",-" means that there are no cents: "12.345,-" is 12345,
    // where the point separates thousands. Blanks may do so as well, as in "88 737.24". Where the
    // characters allow no reading, as in "1,234.567.89", or leave two, as in "12.50 13.50", no
    // amount may be returned, not even a part of it.
    const std::pair<const char*, const char*> CASES[] = {
        {"Zahlbetrag: -50,00 \\200", "-50.00"},  {"Endbetrag 12.345,- \\200", "12345"},
        {"Gesamtsumme EUR 1.234,50", "1234.50"}, {"Zu zahlen: 50,00- EUR", "-50.00"},
        {"Total 88 737.24 GBP", "88737.24"},     {"Total 1,234.567.89", "none"},
        {"Total \\(50.00\\)", "-50.00"},         {"Total 12.50 13.50", "none"},
        {"Endbetrag 1.523,20 Euro", "1523.20"},
    };
    for (const auto& [text, amount] : CASES) {
        // The comparison is made on text and not on numbers, so the count of decimals matters as
        // well: 12345 and 12345.00 would differ here.
        const auto total = *read(PdfDocument().page(page({{72, 100, text}})).text()).primary_total;
        EXPECT_EQ(total.total_amount ? total.total_amount->value->text() : "none", amount) << text;
    }
    // Groups of digits that stand apart, each below the one of the line above, and a rate beside its sign.
    const auto total = *read(PdfDocument()
                                 .page(page({{72, 100, "Subtotal"},
                                             {250, 100, "73"},
                                             {267, 100, "947.70"},
                                             {72, 114, "VAT"},
                                             {250, 114, "20"},
                                             {320, 114, "%"},
                                             {72, 128, "Total"},
                                             {250, 128, "88"},
                                             {267, 128, "737.24"},
                                             {72, 142, "Balance due"},
                                             {250, 142, "88"},
                                             {280, 142, "737.24"}}))
                                 .text())
                            .primary_total;
    // The thousands and the rest are separate texts that begin 17 points apart. 88 and 737.24 have
    // to be joined to 88737.24, as in the first line, 73 and 947.70. In the last line they begin
    // 30 points apart, and there they could be two columns.
    EXPECT_EQ(total.total_amount->value->text(), "88737.24");
    EXPECT_EQ(total.total_amount_without_tax->value->text(), "73947.70");
    // The 20 belongs to the percent sign 70 points to its right, so it must not pass for an amount
    // of tax. The tax could be worked out, as 20 % of 73,947.70 is 14,789.54 and leads to the
    // total, but the row doesn't state it and the field stays empty.
    EXPECT_FALSE(total.total_tax);
    EXPECT_FALSE(total.amount_due) << "two numbers, or one: nobody knows";
}

// Each line is a row with its label on the left and its amounts in columns.
TEST_F(Invoices, HaveSumsThatProveEachOther)
{
    // An invoice reduced to its sums, and the net, tax and total expected from it. The three
    // answers are judged together, since amounts are to be believed where they prove each other
    // and not because of one label.
    struct Case
    {
        const char* about;
        // A row may have a label alone, or a label with one to four values. The label may be
        // empty, too, as in the column that adds up without a word, and a whole sentence counts as
        // a label.
        std::vector<std::vector<const char*>> rows;
        // The word "none" means that the field must be absent. It isn't the same as zero: an
        // invoice without tax expects "none" for the tax and the same amount for net and total.
        const char *net, *tax, *total;
    };
    // Labels differ by language and trade, so the sums have to decide. With several rates and a
    // discount, the net is 400.00 - 40.00 = 360.00, the tax 12.60 + 34.20 = 46.80, and both give
    // the 406.80 that is asked for. Where a digit was misread, 100.00 + 19.00 isn't 719.00: which
    // of the three is wrong can't be told, so none is returned. Rows that look like sums but are
    // rates, hours, weights or the value of a contract must stay out.
    const std::vector<Case> CASES{
        {"one rate",
         {{"Zwischensumme netto", "1.248,50"}, {"zzgl. 19 % MwSt.", "237,22"}, {"Bruttosumme", "1.485,72"}},
         "1248.50",
         "237.22",
         "1485.72"},
        {"several rates, and a discount before them",
         {{"Zwischensumme", "400,00"},
          {"abzgl. 10 % Rabatt", "-40,00"},
          {"7 % MwSt. auf 180,00", "12,60"},
          {"19 % MwSt. auf 180,00", "34,20"},
          {"Zu zahlen", "406,80"}},
         "360.00",
         "46.80",
         "406.80"},
        {"a table of the rates",
         {{"7 %", "100,00", "7,00", "107,00"},
          {"19 %", "200,00", "38,00", "238,00"},
          {"Gesamt", "300,00", "45,00", "345,00"}},
         "300.00",
         "45.00",
         "345.00"},
        {"a rounded total, of which a part was paid",
         {{"Celkem bez DPH", "2 130,00"},
          {"DPH 21 %", "447,30"},
          {"Zaokrouhleni", "-0,30"},
          {"Celkem s DPH", "2 577,00"},
          {"Zaplacene zalohy", "-1 000,00"},
          {"Nedoplatek", "1 577,00"}},
         "2130.00",
         "447.30",
         "2577.00"},
        {"tax within the total",
         {{"Total", "547.60"}, {"Including VAT 23%", "102.40"}},
         "445.20",
         "102.40",
         "547.60"},
        {"no tax",
         {{"Subtotal", "50.00"}, {"Discount", "-5.00"}, {"Grand total", "45.00"}},
         "45.00",
         "none",
         "45.00"},
        {"a digit was misread",
         {{"Nettobetrag", "100,00"}, {"MwSt.", "19,00"}, {"Gesamtbetrag", "719,00"}},
         "none",
         "none",
         "none"},
        {"several rates one below the other",
         {{"Netto 7 %", "55,20"},
          {"MwSt 7 %", "3,86"},
          {"Netto 19 %", "52,00"},
          {"MwSt 19 %", "9,88"},
          {"Endsumme", "120,94"}},
         "107.20",
         "13.74",
         "120.94"},
        {"points within a label, and one that says nothing",
         {{"Goods", "433.40"}, {"V.A.T.", "86.68"}, {"Gross", "520.08"}},
         "433.40",
         "86.68",
         "520.08"},
        {"words of another language, and a rate",
         {{"Maatstaf", "200,00"}, {"Heffing 21 %", "42,00"}, {"Te voldoen", "242,00"}},
         "200.00",
         "42.00",
         "242.00"},
        {"something without tax",
         {{"Honorar netto (20 %)", "300,00"},
          {"Umsatzsteuer 20 %", "60,00"},
          {"Durchlaufende Posten (0 %)", "18,70"},
          {"Gesamthonorar", "378,70"}},
         "318.70",
         "60.00",
         "378.70"},
        {"a part of the price",
         {{"2. Abschlagsrechnung 2026-07"},
          {"abzgl. 1. Abschlagsrechnung vom 02.09.2026", "-300,00"},
          {"Abschlag netto", "200,00"},
          {"Umsatzsteuer 19 %", "38,00"},
          {"Abschlag brutto, Euro", "238,00"}},
         "200.00",
         "38.00",
         "238.00"},
        {"sums without a rate",
         {{"Exempt training", "780.00"},
          {"Taxable at 23%", "896.00"},
          {"VAT on taxable", "206.08"},
          {"Amount now payable", "1,882.08"}},
         "1676.00",
         "206.08",
         "1882.08"},
        {"paid already",
         {{"Zaklad DPH 12 %", "100,00"},
          {"DPH 12 %", "12,00"},
          {"Zaklad DPH 21 %", "200,00"},
          {"DPH 21 %", "42,00"},
          {"Celkem zaplaceno", "354,00"}},
         "300.00",
         "54.00",
         "354.00"},
        {"a surcharge, which is no tax",
         {{"Katalogtext", "462,00"}, {"Eilzuschlag 15 %", "69,30"}, {"Bitte zahlen Sie", "531,30"}},
         "531.30",
         "none",
         "531.30"},
        {"a column that adds up, without a word",
         {{"Photographs", "18 500"}, {"Travel, 148 km", "1 184"}, {"", "19 684 CZK"}},
         "19684",
         "none",
         "19684"},
        {"a column with its tax, and no net",
         {{"Professional charges", "1,150.00"},
          {"VAT at 20%", "230.00"},
          {"Search fee", "37.00"},
          {"Now due", "1,417.00"}},
         "1187.00",
         "230.00",
         "1417.00"},
        {"a rounded total beside an empty rate",
         {{"0 %", "0,00", "0,00", "0,00"},
          {"Soucet polozek", "14 435,00", "2 544,09"},
          {"Zaokrouhleni", "-0,09"},
          {"Celkem k uhrade", "16 979,00"}},
         "14435.00",
         "2544.09",
         "16979.00"},
        {"the paragraph of a law, and what no tax is on",
         {{"Gegenstandswert", "9.400,00"},
          {"Zwischensumme", "762,40"},
          {"19 % Umsatzsteuer, Nr. 7008 VV RVG", "144,86"},
          {"Grundbuchauszug (umsatzsteuerfrei)", "12,00"},
          {"Endsumme", "919,26"}},
         "774.40",
         "144.86",
         "919.26"},
        {"sums of two columns",
         {{"Totals", "935.75", "132.19"}, {"Balance owing", "1,067.94"}},
         "935.75",
         "132.19",
         "1067.94"},
        {"tax that the customer owes",
         {{"Steuerschuldnerschaft des Leistungsempfangers"}, {"Rechnungsbetrag", "8.763,80"}},
         "8763.80",
         "none",
         "8763.80"},
        {"what an earlier invoice asked for",
         {{"Steuerschuldnerschaft des Leistungsempfangers"},
          {"Leistungsstand kumuliert", "48.650,00"},
          {"abzgl. 1. Abschlagsrechnung AR 26-207-1", "-21.500,00"},
          {"Auszahlungsbetrag", "27.150,00"}},
         "27150.00",
         "none",
         "27150.00"},
        {"rates between net and tax",
         {{"1", "1.450,07", "7,00", "101,50"}, {"2", "688,96", "19,00", "130,90"}, {"zu zahlen", "2.371,43"}},
         "2139.03",
         "232.40",
         "2371.43"},
        {"hours beside the total",
         {{"Engineer", "61.50", "$9,154.90"}, {"Total this invoice", "61.50", "$9,154.90"}},
         "9154.90",
         "none",
         "9154.90"},
        {"what is sold has a word for gross",
         {{"Bausatz, gro\337", "64,90", "64,90"},
          {"Gesamtsumme", "64,90"},
          {"enthaltene MwSt. 19 %", "10,36"}},
         "54.54",
         "10.36",
         "64.90"},
        {"a sentence",
         {{"Ich erlaube mir, ein Honorar von EUR 1.034,00 zuz\\374glich 20 % Umsatzsteuer in H\\366he"},
          {"von EUR 206,80, insgesamt somit EUR 1.240,80, in Rechnung zu stellen."}},
         "1034.00",
         "206.80",
         "1240.80"},
        {"a sentence about more than is asked for",
         {{"Vereinbart sind EUR 1.000,00 plus 20 % Umsatzsteuer von EUR 200,00, also EUR 1.200,00, wovon"},
          {"ich heute EUR 360,00 als erste Rate verrechne."}},
         "none",
         "none",
         "none"},
        {"blanks that were overlooked",
         {{"TOTALMATERIAL", "404.50"},
          {"LABOR 2.5 HRS", "287.50"},
          {"TAX9.25%ON MATERIAL", "37.42"},
          {"PLEASE PAY THIS AMOUNT", "729.42"}},
         "692.00",
         "37.42",
         "729.42"},
        {"a word among the values",
         {{"Netto", "Fracht", "MwSt-Betrag", "Endbetrag"}, {"3.410,34", "frei", "647,96", "4.058,30"}},
         "3410.34",
         "647.96",
         "4058.30"},
        {"no total, because the customer pays the tax",
         {{"Cena celkem bez DPH", "246 480,00"}, {"Prenesena danova povinnost"}},
         "246480.00",
         "none",
         "246480.00"},
        {"a tax that nobody says is charged, and a fee that isn't one",
         {{"Preparation of tax return", "475.00"},
          {"Estimated tax vouchers", "60.00"},
          {"Courtesy discount", "\\(50.00\\)"},
          {"Balance due", "$485.00"},
          {"A late fee of 1.5 % applies."}},
         "485.00",
         "none",
         "485.00"},
        {"what is free of tax beside what isn't",
         {{"Our charges", "780.00"},
          {"VAT on 780.00 at 20%", "156.00"},
          {"Official copies \\(no VAT\\)", "14.00"},
          {"Total now payable", "950.00"}},
         "794.00",
         "156.00",
         "950.00"},
        {"taxes that the total holds, but for a part",
         {{"Summe B\374cher, 30", "587,51"},
          {"10 % Nachlass", "-58,75"},
          {"Folieren", "71,40"},
          {"Kurtaxe", "6,00"},
          {"Endsumme inkl. MwSt.", "606,16"},
          {"darin 7 % MwSt. aus 494,17 = 34,59"},
          {"darin 19 % MwSt. aus 60,00 = 11,40"}},
         "560.17",
         "45.99",
         "606.16"},
        {"a subtotal that holds the tax, too",
         {{"Hosting", "20%", "1,024.80"},
          {"Subtotal", "1,024.80"},
          {"Total Tax", "170.80"},
          {"Grand Total", "1,024.80"}},
         "854.00",
         "170.80",
         "1024.80"},
        {"a product in a sentence",
         {{"stellen wir Ihnen 4 x 105,00 Euro, zusammen 420,00 Euro, in Rechnung."},
          {"Die Leistung ist von der Umsatzsteuer befreit."}},
         "420.00",
         "none",
         "420.00"},
        {"a section of a law",
         {{"3 Beitr\344ge zu je 95,00 Euro, zusammen 285,00 Euro."},
          {"Der Betrag ist nach \247 4 Nr. 22 UStG von der Umsatzsteuer befreit."}},
         "285.00",
         "none",
         "285.00"},
        {"a tax in a sentence without its rate",
         {{"My fee is 250.00 plus VAT of 50.00, making 300.00 in all."}},
         "250.00",
         "50.00",
         "300.00"},
        {"weights and orders, which nobody pays",
         {{"Total weight 3,855"}, {"Contract total", "$9,000.00"}, {"Please pay", "$1,014.73"}},
         "1014.73",
         "none",
         "1014.73"},
        {"a number of the wrong kind", {{"VAT CZ15492443"}, {"Total", "12.10"}}, "none", "none", "12.10"},
        {"a total that stands beside its rates again",
         {{"7 %", "100,00", "7,00", "107,00"},
          {"19 %", "40,00", "7,60", "47,60"},
          {"Summe", "140,00", "14,60", "154,60", "154,60"}},
         "140.00",
         "14.60",
         "154.60"},
        {"net and tax in one sentence",
         {{"Rechnungsbetrag", "1.392,00"},
          {"Im Betrag sind 13 % USt. enthalten: 160,14 \\(Nettoentgelt 1.231,86\\)"}},
         "1231.86",
         "160.14",
         "1392.00"},
        {"a tax that only some of it has",
         {{"Kaffee 7 %", "74,70"}, {"Gesamtsumme", "206,53"}, {"darin 19 % MwSt.", "21,05"}},
         "none",
         "none",
         "none"},
        {"a contract for more",
         {{"Agreed", "40,000.00"},
          {"This application", "5,000.00"},
          {"VAT @ 20%", "1,000.00"},
          {"Now due", "6,000.00"},
          {"Left", "10,000.00"}},
         "5000.00",
         "1000.00",
         "6000.00"},
        {"a letter with its sum in a line of its own",
         {{"For the shelves, two at 130.00 each, I ask for"}, {"$480.00"}, {"Thank you."}},
         "480.00",
         "none",
         "480.00"},
        {"a tax in a sentence, without the net",
         {{"It comes to $600.00, which includes VAT at 20% \\($100.00\\)."}},
         "500.00",
         "100.00",
         "600.00"},
        {"a part that was paid, and no tax",
         {{"Leistung netto", "18.640,00"},
          {"abzgl. 1. Abschlagsrechnung", "-8.000,00"},
          {"Restforderung", "10.640,00"},
          {"Steuerschuldnerschaft des Leistungsempf\\344ngers"}},
         "18640.00",
         "none",
         "18640.00"},
        {"fees and costs above what they come to",
         {{"J. Ortiz, 8.5 hours", "3,400.00"},
          {"M. Lund, 2.0 hours", "560.00"},
          {"Total fees", "$3,960.00"},
          {"Filing fee", "405.00"},
          {"Courier", "38.50"},
          {"Total costs", "$443.50"},
          {"Total amount due", "$4,403.50"}},
         "4403.50",
         "none",
         "4403.50"},
        {"a retainer that was taken",
         {{"Total fees", "$3,960.00"},
          {"Total expenses", "$40.00"},
          {"Total for this invoice", "$4,000.00"},
          {"Less retainer applied", "-$1,500.00"},
          {"Balance due", "$2,500.00"}},
         "4000.00",
         "none",
         "4000.00"},
        {"what an earlier invoice left open",
         {{"Total current charges", "$960.00"},
          {"Previous balance", "$1,000.00"},
          {"Total amount due", "$1,960.00"}},
         "960.00",
         "none",
         "960.00"},
        {"a tax on some of the items",
         {{"Parts", "310.00"},
          {"Labor", "480.00"},
          {"Subtotal", "790.00"},
          {"Sales tax 8.25%", "25.58"},
          {"Total", "$815.58"},
          {"Deposit", "-200.00"},
          {"Amount due", "$615.58"}},
         "790.00",
         "25.58",
         "815.58"},
        {"a rounding, and no net of all rates",
         {{"Obcerstveni 12 %", "4 480,00"},
          {"Kava, vino 21 %", "1 235,50"},
          {"Zaokrouhleni", "0,50"},
          {"Celkem vcetne DPH", "5 716,00"},
          {"12 %", "4 000,00", "480,00", "4 480,00"},
          {"21 %", "1 021,07", "214,43", "1 235,50"}},
         "5021.07",
         "694.43",
         "5716.00"},
        {"a tax that the customer accounts for, in a sentence",
         {{"Cena bez DPH", "146 820,00"},
          {"Celkem k zaplaceni", "146 820,00"},
          {"Rezim preneseni danove povinnosti podle zakona o DPH, kod prace je 43.91."}},
         "146820.00",
         "none",
         "146820.00"},
    };
    // Works for the three fields alike and turns an absent one into the same word that the cases
    // use, so a missing amount shows up as a readable difference instead of stopping the test.
    auto text = [](const cloud::DecimalField& amount) { return amount ? amount->value->text() : "none"; };
    // Deductions are of two kinds. A discount lowers the net, while a payment made earlier leaves
    // it alone: 2,130.00 + 447.30 - 0.30 is the total of 2,577.00, although just 1,577.00 is still
    // owed. In the same way, a retainer of 1,500.00 leaves the total at 4,000.00, and an older
    // balance of 1,000.00 isn't added to the 960.00 of this invoice.
    for (const Case& invoice : CASES) {
        // Names the case in the messages of the three comparisons below, which would otherwise
        // look alike for some fifty invoices.
        SCOPED_TRACE(invoice.about);
        // Some totals already hold the tax. Then the net is what remains: 547.60 - 102.40 =
        // 445.20. A subtotal can hold it as well: with a subtotal and a grand total of 1,024.80
        // and a tax of 170.80, the net is 854.00. So the word "Subtotal" doesn't prove that an
        // amount is without tax.
        std::vector<Line> lines;
        // The label stands at x = 72 and the values at 300, 400 and so on, as i begins at 1 for
        // them. Rows are 16 points apart. The number of a row is the distance of its address from
        // the first one, which works because row is a reference into the vector; with a copy, the
        // subtraction would make no sense.
        for (const auto& row : invoice.rows)
            for (std::size_t i = 0; i < row.size(); ++i)
                lines.push_back({i == 0 ? 72 : 200 + 100 * static_cast<int>(i),
                                 100 + 16 * static_cast<int>(&row - invoice.rows.data()), row[i]});
        // What no tax is charged on still counts towards the net: 300.00 with tax and 18.70
        // without make 318.70, and with 60.00 of tax the total is 378.70. Where the tax of a part
        // is unknown, nothing is returned: one case states 21.05 at 19 %, but has goods at 7 %
        // whose tax isn't given, so neither the whole tax nor the net can be told.
        const auto totals = *read(PdfDocument().page(page(lines)).text()).primary_total;
        // The net may be printed nowhere and then has to come from its parts. In the case with a
        // rounding, the table of rates gives 4,000.00 + 1,021.07 = 5,021.07, and the taxes 480.00
        // + 214.43 = 694.43. Together these are 5,715.50, and the rounding of 0.50 leads to the
        // 5,716.00 on the page.
        EXPECT_EQ(text(totals.total_amount_without_tax), invoice.net);
        // A word for tax isn't enough. A fee for preparing a tax return, a surcharge of 15 % and a
        // note that the customer owes the tax have to give "none". A tax on some of the items is
        // accepted, although it isn't the rate times the subtotal: 8.25 % of the parts for 310.00
        // is 25.58, and 790.00 + 25.58 = 815.58.
        EXPECT_EQ(text(totals.total_tax), invoice.tax);
        // Two cases deduct an earlier partial invoice and differ in what counts as the total. With
        // the work to date of 48,650.00 less 21,500.00, it is the 27,150.00 to be paid. With a net
        // of 18,640.00 less 8,000.00, it is the full 18,640.00 and not the 10,640.00 that is left.
        // So the words beside the amounts matter there, as the arithmetic is the same.
        EXPECT_EQ(text(totals.total_amount), invoice.total);
    }
}

// Dates are given in running text in three languages, often without a label and sometimes without
// a year, or as a count of days. Each case has a line for the date and one for the terms of
// payment, because a term such as "within 14 days" means something only together with the other
// line.
TEST_F(Invoices, HaveDatesInSentences)
{
    // Nearly all cases are dated 3 December 2026. A month's end and the end of a year lie shortly
    // behind it, so terms of 30 days or "next month" have to carry over: 30 days lead to 2 January
    // 2027. Written as 3/12/2026, the date would be another one if the month came first.
    const Date first{2026, 12, 3};
    // Holds the two lines and then the expected date and due date, where std::nullopt stands for
    // none. Of two terms, the one without a discount counts: "10 Tage 2 % Skonto, 30 Tage netto"
    // gives 2 January and not 13 December. A date or period about something else, such as
    // complaints, a warranty, a reading or a retention until 2031, must give no due date. Neither
    // may a sort code like 20-11-26, though it has the shape of a date.
    const std::tuple<const char*, const char*, std::optional<Date>, std::optional<Date>> CASES[] = {
        {"Rechnung Nr. 4711 vom 3.12.2026", "Zahlbar bis zum 13.01.2027 ohne Abzug.", first,
         Date{2027, 1, 13}},
        {"Leipzig, den 3. Dezember 2026", "Zahlbar innerhalb von 14 Tagen.", first, Date{2026, 12, 17}},
        {"Datum: 03.12.2026", "10 Tage 2 % Skonto, 30 Tage netto", first, Date{2027, 1, 2}},
        {"Datum: 03.12.2026", "Zahlung bis 2.1.2027, bis 10.12.2026 abzgl. 2 % Skonto", first,
         Date{2027, 1, 2}},
        {"Datum vystaveni: 3. 12. 2026", "Splatnost 14 dni", first, Date{2026, 12, 17}},
        {"Invoice date: 3 December 2026", "Payment due within 30 days of invoice date.", first,
         Date{2027, 1, 2}},
        {"Invoice date: 3 December 2026", "Please report complaints within 8 days.", first, std::nullopt},
        {"Datum: 03.12.2026", "Zahlung: bis 17.12.2026 2,00 % Skonto = 6,87 EUR; bis 02.01.2027 netto.",
         first, Date{2027, 1, 2}},
        {"Datum: 03.12.2026", "Bitte bis zum 17.12.2026 auf unser Vereinskonto zahlen", first,
         Date{2026, 12, 17}},
        {"Datum: 03.12.2026", "Zahlbar innerhalb von zwei Wochen", first, Date{2026, 12, 17}},
        {"Tax point 3/12/2026", "Settlement by the end of the month following, please.", first,
         Date{2027, 1, 31}},
        {"Bill date 3 December 2026", "Next reading due 1 January 2027", first, std::nullopt},
        {"Datum: 03.12.2026", "Bezahlt mit Kreditkarte am 04.12.2026", first, std::nullopt},
        {"Gutschrift Nr. 4711", "zu Rechnung 4690 vom 01.11.2026", std::nullopt, std::nullopt},
        {"St. Gallen, 3.12.2026", "Bitte bis Heiligabend (24.12.2026) zahlen.", first, Date{2026, 12, 24}},
        {"v Olomouci dne 3. 12. 2026", "Uhradte prosim do 17. 12. 2026", first, Date{2026, 12, 17}},
        {"Document date: 03-Dec-2026", "Wir bitten um Zahlung bis Freitag, 18.12.2026", first,
         Date{2026, 12, 18}},
        {"Langenthal, 3. Dezember 2026 / Ihre Rechnung 26-8820 vom 30.11.2026", "Merci", first, std::nullopt},
        {"Beleg 3-0088412 vom 3.12.2026", "binnen 10 Tagen zu zahlen", first, Date{2026, 12, 13}},
        {"Invoice date: 3 December 2026", "Settle it by the last day of the month after the month of issue.",
         first, Date{2027, 1, 31}},
        {"Date of service: December 3, 2026", "Net 10 days", first, Date{2026, 12, 13}},
        {"Your order of 1 December 2026", "Net 30", std::nullopt, std::nullopt},
        {"1st December 2026", "Payable by 8th January 2027", Date{2026, 12, 1}, Date{2027, 1, 8}},
        {"Graz, 3. Dezember 2026", "Ich ersuche um Anweisung bis l\344ngstens 8. J\344nner 2027", first,
         Date{2027, 1, 8}},
        {"Datum: 03.12.2026",
         "Zahlbar bis 17.12.2026. Der neue Abschlag ist erstmals am 04.01.2027 f\344llig.", first,
         Date{2026, 12, 17}},
        {"Datum: 03.12.2026", "Leistungszeitraum 14.08.2026 \226 25.11.2026", first, std::nullopt},
        {"Nummer/Datum 0094002217 / 03.12.2026", "Ich freue mich, wenn das Geld bis zum 18.12.2026 da ist.",
         first, Date{2026, 12, 18}},
        {"Datum: 03.12.2026", "Der Betrag wird per Bank beglichen, zahlbar bis 17.12.2026.", first,
         Date{2026, 12, 17}},
        {"Fakturu vystavil dne 3. 12. 2026", "Einzug am 17.12.2026", first, Date{2026, 12, 17}},
        {"Datum: 03.12.2026", "Bitte zahlen Sie bis Ende Dezember.", first, Date{2026, 12, 31}},
        {"Datum: 03.12.2026", "Zahlung bitte bis 17.12. B\374ro geschlossen ab 23.12.", first,
         Date{2026, 12, 17}},
        {"Invoice date: December 3, 2026", "Please pay by January 5th.", first, Date{2027, 1, 5}},
        {"Datum: 03.12.2026", "Bitte \374berweisen. Vom 24. Dezember bis 6. Januar sind wir verreist.", first,
         std::nullopt},
        {"Invoice date: 3 December 2026", "TERMS: DUE 10TH OF NEXT MONTH", first, Date{2027, 1, 10}},
        {"V Hornim Rozvodi 3. 12. 2026", "Uhradte do 15. dne nasledujiciho mesice.", first,
         Date{2027, 1, 15}},
        {"Datum vystaveni 3. 12. 2026", "Prosime o zaplaceni do konce mesice.", first, Date{2026, 12, 31}},
        {"Date: 3 December 2026", "Payment terms: 30 days EOM", first, std::nullopt},
        {"Date: 3 December 2026", "2% 10, Net 30", first, Date{2027, 1, 2}},
        {"Datum: 03.12.2026", "Zahlbar innerhalb eines Monats.", first, Date{2027, 1, 3}},
        {"Date: 3 December 2026", "Net 14. A late charge of 1.5% per month applies.", first,
         Date{2026, 12, 17}},
        {"Date: 3 December 2026", "Please pay on time. 90 day warranty on labor.", first, std::nullopt},
        {"Thursday 3rd December 2026", "I would be grateful for payment by Thursday 17th December.", first,
         Date{2026, 12, 17}},
        {"Datum: 03.12.2026", "Zahlbar bis 13.12.2026 abz\374glich 2 % Skonto oder bis 23.12.2026 netto.",
         first, Date{2026, 12, 23}},
        {"Datum: 03.12.2026", "Der Gesamtbetrag ist am 05.12.2026 f\344llig und wird eingezogen.", first,
         Date{2026, 12, 5}},
        {"Datum: 03.12.2026", "Wir bitten um Ausgleich bis sp\344testens Freitag, den 18.12.2026, auf", first,
         Date{2026, 12, 18}},
        {"Date: 3 December 2026", "We'll collect this by Direct Debit on or just after 18 December 2026",
         first, Date{2026, 12, 18}},
        {"Date: 3 December 2026", "Payment is due fifteen (15) days from the date of this letter.", first,
         Date{2026, 12, 18}},
        {"Date: 3 December 2026", "Due within 7 days of fitting, which took place on 1 December 2026.", first,
         Date{2026, 12, 8}},
        {"Datum: 03.12.2026", "Zahlbar 14 Tage nach Lieferung der Ware.", first, std::nullopt},
        {"Datum: 03.12.2026", "In zwei Teilbetr\344gen: 500,00 EUR bis 31.12.2026, 500,00 EUR bis 31.1.2027",
         first, Date{2026, 12, 31}},
        {"Due Date: 2 Jan 2027 | Date: 3 Dec 2026", "Pay by 10 Dec 2026 and you may take 2.5% off the total.",
         first, Date{2027, 1, 2}},
        {"Datum: 03.12.2026", "Das haben Sie am 04.12.2026 bar bezahlt.", first, std::nullopt},
        {"Date: 3 December 2026", "Payment within a fortnight would be appreciated.", first,
         Date{2026, 12, 17}},
        {"Issued / Due: 3 Dec 2026 / 17 Dec 2026", "Thank you", first, Date{2026, 12, 17}},
        {"DATE : 03 DEC 26", "SETTLEMENT DUE: 30 DEC 26", first, Date{2026, 12, 30}},
        {"Date: 3 December 2026", "Payment due: balances over 30 days accrue a charge.", first, std::nullopt},
        {"Date: 3 December 2026", "MOT due 14 March 2027", first, std::nullopt},
        {"Datum: 03.12.2026", "Sie kommen 30 Tage nach F\344lligkeit in Verzug.", first, std::nullopt},
        {"Datum: 03.12.2026", "Monatlich f\344llig, erstmals am 5. J\344nner 2027", first, Date{2027, 1, 5}},
        {"Date: 3 December 2026", "Due within 14 days of invoice date: sort code 05-04-61", first,
         Date{2026, 12, 17}},
        {"Date: 3 December 2026", "Due within 14 days of invoice date: sort code 20-11-26", first,
         Date{2026, 12, 17}},
        {"Datum: 03.12.2026", "Der Einbehalt ist zahlbar bis 03.12.2031.", first, std::nullopt},
    };
    // Terms are counted from the date that they name. "Within 7 days of fitting", which was on 1
    // December, ends on 8 December, although the invoice is of the 3rd. If the start isn't known,
    // as with "Net 30" below the date of an order, there is no due date either. And where a date
    // lacks its year, the next such day after the invoice is meant: "January 5th" is in 2027.
    for (const auto& [date, term, invoice_date, due_date] : CASES) {
        SCOPED_TRACE(fmt::format("{} / {}", date, term));
        // The two texts stand 200 points apart, so they form no common row or paragraph, and what
        // links them must come from their content.
        const auto found = read(PdfDocument().page(page({{72, 100, date}, {72, 300, term}})).text());
        // The field and its value can each be absent. Both ways count as no date here, so the
        // cases don't tell them apart.
        EXPECT_EQ(found.invoice_date ? found.invoice_date->value : std::nullopt, invoice_date);
        EXPECT_EQ(found.due_date ? found.due_date->value : std::nullopt, due_date);
    }
}

// The date of delivery or work is the tax date and must be kept from the date of the invoice, even
// though the latter has no label and stands by itself in the upper right corner. The sentences say
// in different ways that something was done on 1 December, in the past tense, as a noun or with a
// Czech legal phrase.
TEST_F(Invoices, HaveOtherDatesThanWhatIsSold)
{
    // One sentence names two days, 30 November and 1 December. The later one is expected, when the
    // work was finished.
    for (const char* sentence :
         {"Die am 01.12.2026 in Ihrem Haus durchgef\\374hrten Arbeiten",
          "Die Bilder habe ich am 1. Dezember 2026 geliefert.",
          "Regal, geliefert und montiert am 1. Dezember 2026:", "Job done 30/11/26 and 1/12/26",
          "Untersucht am 01.12.2026", "Ihre Weihnachtsfeier am 1. Dezember 2026",
          "To servicing your boiler on 1 December 2026", "F\\374r die Lieferung vom 1.12.26 berechnen wir:",
          "Dienste do 1. 12. 2026, coz je i den uskutecneni zdanitelneho plneni:",
          "Liefertermin: 1.12.2026"}) {
        // The rest of the page is the same for each sentence and holds other dates on purpose:
        // that of a course within an item, and that of an earlier partial invoice, 2 September,
        // which must be used for neither field. The amounts fit together, as 780.00 - 100.00 =
        // 680.00 and 19 % of it is 129.20. The minus of the deduction makes its text begin 3
        // points before the others in the column.
        const auto invoice = read(PdfDocument()
                                      .page(page({{400, 80, "04 Dec 2026"},
                                                  {72, 200, "Manual handling course, 1 December 2026"},
                                                  {453, 200, "780.00"},
                                                  {72, 214, "davon 1. Abschlagsrechnung vom 02.09.2026"},
                                                  {450, 214, "-100.00"}, // the others begin behind its sign
                                                  {453, 228, "680.00"},
                                                  {453, 242, "129.20"},
                                                  {72, 300, sentence}}))
                                      .text());
        EXPECT_EQ(invoice.invoice_date->value, (Date{2026, 12, 4}));
        // An ASSERT, because the next line follows the optional, which must not be done if it is
        // empty. The sentence is printed as the loop adds no trace.
        ASSERT_TRUE(invoice.tax_date) << sentence;
        EXPECT_EQ(invoice.tax_date->value, (Date{2026, 12, 1}));
    }
}

// The counterpart to the sentences above: a day on which something was decided, discussed by
// telephone or wished for, or a date of birth, is no date of delivery. "Liefertermin" is accepted
// above for 1 December and refused here for the 8th, which lies after the invoice's date of 4
// December: what is still to come hasn't been delivered.
TEST_F(Invoices, HaveNoTaxDateWhereSomethingWasOnlyArranged)
{
    for (const char* sentence :
         {"Laut Beitragsordnung, beschlossen von der Versammlung am 01.12.2026, berechnen wir:",
          "Wie am 01.12.2026 telefonisch besprochen, berechnen wir:", "Wunschliefertermin: 01.12.2026",
          "Liefertermin: 08.12.2026", "Kind: Mia, geb. 01.12.2019"})
        EXPECT_FALSE(
            read(PdfDocument().page(page({{400, 80, "04 Dec 2026"}, {72, 300, sentence}})).text()).tax_date)
            << sentence;
}

// Here the meaning of a date depends on the head above it or the label beside it. Three pages test
// different traps: a head that spans two rows and names two dates, heads that aren't aligned with
// their values, and dates that belong to another document or to a list.
TEST_F(Invoices, HaveDatesInTables)
{
    // The head "RECHNUNGS- UND VERSANDDATUM" is broken into two rows and has one value, which
    // serves for both dates. The column beside it holds an order number whose date, 30 November,
    // follows in the next row and must not be taken. At the end, two terms stand as a small table,
    // where "ohne Abzug" marks the one that counts.
    const auto invoice = read(PdfDocument()
                                  .page(page({{72, 100, "BESTELLUNG"},
                                              {250, 100, "RECHNUNGS- UND"},
                                              {250, 114, "VERSANDDATUM"},
                                              {72, 128, "#K24-991207 vom"},
                                              {250, 128, "03.12.2026"},
                                              {72, 142, "30.11.2026"},
                                              {72, 300, "bis 13.12.2026"},
                                              {250, 300, "2,00 % Skonto"},
                                              {72, 314, "bis 02.01.2027"},
                                              {250, 314, "ohne Abzug"}}))
                                  .text());
    // Checks the three together, as each of them is followed without a further test below.
    ASSERT_TRUE(invoice.invoice_date && invoice.tax_date && invoice.due_date);
    EXPECT_EQ(invoice.invoice_date->value, (Date{2026, 12, 3}));
    EXPECT_EQ(invoice.tax_date->value, (Date{2026, 12, 3}));
    EXPECT_EQ(invoice.due_date->value, (Date{2027, 1, 2}));

    // Centred heads above values on the left of their columns, and rows of what is sold, each with its date.
    const auto centred = read(PdfDocument()
                                  .page(page({{330, 80, "Date"},
                                              {430, 80, "Invoice #"},
                                              {280, 100, "7/9/2026"},
                                              {390, 100, "11846"},
                                              {72, 200, "Date"},
                                              {150, 200, "Patient"},
                                              {450, 200, "USD"},
                                              {72, 214, "7/3/2026"},
                                              {150, 214, "Biscuit"},
                                              {450, 214, "185.00"},
                                              {72, 228, "7/4/2026"},
                                              {150, 228, "Duke"},
                                              {450, 228, "96.00"},
                                              {72, 300, "Week ending 7/24/2026"}}))
                                  .text());
    ASSERT_TRUE(centred.invoice_id && centred.invoice_date);
    // The values begin 50 and 40 points to the left of their heads, so the nearest head above is
    // not exactly above. The number has to be found under "Invoice #" all the same, and the date
    // must not be taken for it.
    EXPECT_EQ(centred.invoice_id->value, "11846");
    // 7/9/2026 alone could be 7 September. The page also has 7/24/2026, which is a date just if
    // the month comes first, so this one is 9 July. The rows of the table below are dated 3 and 4
    // July and have the same head, "Date", but they belong to what was sold.
    EXPECT_EQ(centred.invoice_date->value, (Date{2026, 7, 9}));

    // Beside a customer's number, another invoice's date, and a list on the next page.
    const auto credit = read(PdfDocument()
                                 .page(page({{72, 100, "Kundennummer"},
                                             {250, 100, "F\344llig am"},
                                             {72, 114, "K-38102"},
                                             {250, 114, "08.12.2026"},
                                             {300, 200, "Datum"},
                                             {400, 200, "03.12.2026"},
                                             {300, 214, "zu Rechnung"},
                                             {400, 214, "RG-264912"},
                                             {300, 228, "vom"},
                                             {400, 228, "02.11.2026"}}))
                                 .page(page({{72, 100, "Z\344hler"},
                                             {250, 100, "Datum"},
                                             {72, 114, "11473920"},
                                             {250, 114, "31.10.2026"}}))
                                 .text());
    ASSERT_TRUE(credit.invoice_date && credit.due_date);
    // Three other dates compete with this one: the due date in the table, that of the invoice
    // which is credited, and the one of a meter reading on the second page. The last has the same
    // head, "Datum", so the head alone can't decide.
    EXPECT_EQ(credit.invoice_date->value, (Date{2026, 12, 3}));
    // In its row, the date stands beside a customer's number. It gets its meaning from the head
    // "F\344llig am" above it, not from its neighbour on the left.
    EXPECT_EQ(credit.due_date->value, (Date{2026, 12, 8}));
}

// Sentences are broken at the end of a line, once within a word and once between a number and its
// unit. Lines that follow each other at 12 points have to be read as one text before dates and
// terms are looked for.
TEST_F(Invoices, GoOnInTheNextLine)
{
    const auto invoice = read(
        PdfDocument()
            .page(page({{400, 80, "Wien, 17. November 2026"},
                        {72, 200, "f\374r die Beratung in Ihrem Hause erlaube ich mir, wie am 13. Novem-"},
                        {72, 212, "ber 2026 erbracht, zu berechnen: 100,00 EUR. Ich bitte um Zahlung auf"},
                        {72, 224, "mein Konto, IBAN AT61 1904 3002 3457 3201, binnen 14"},
                        {72, 236, "Tagen."}}))
            .text());
    EXPECT_EQ(invoice.invoice_date->value, (Date{2026, 11, 17}));
    ASSERT_TRUE(invoice.tax_date);
    // "13. Novem-" and "ber 2026" are joined without the hyphen to 13 November. That is the day of
    // the service, while the invoice is of the 17th.
    EXPECT_EQ(invoice.tax_date->value, (Date{2026, 11, 13}));
    ASSERT_TRUE(invoice.due_date);
    // The 14 ends a line and "Tagen." begins the next. Counted from 17 November, 14 days lead to 1
    // December. The 14 also stands right behind an account number, and must be kept apart from it.
    EXPECT_EQ(invoice.due_date->value, (Date{2026, 12, 1}));
}

// Invoice numbers have no common form, so the words before them decide. The cases cover different
// titles for an invoice, numbers of other things that stand nearby, and how far a number reaches.
TEST_F(Invoices, HaveTheirNumbersBehindManyTitles)
{
    // Each text is the only line of its page, and "none" means that no number may be found.
    // Numbers of orders, contracts and spare parts are refused, and so is that of an invoice that
    // is credited, deducted or has been paid. The end matters, too: a date or a currency behind
    // the number is cut off, as in "0093/27 EUR", while "0093/27 BR" is kept whole. Blanks around
    // a slash vanish, so "31 / 2026" becomes "31/2026".
    const std::pair<const char*, const char*> CASES[] = {
        {"Abrechnung der Halle, Rechnungs-Nr. HN-26-14", "HN-26-14"},
        {"Steuerfrei nach \\247 4 Nr. 12 UStG.", "none"},
        {"Bescheid-Nr.: WA-2026-03318", "WA-2026-03318"},
        {"Geb\\374hrenrechnung Zl. 20261207/018", "20261207/018"},
        {"Gutschriftsanzeige G-5571", "G-5571"},
        {"Unser Beleg A 30417/12 vom 12.12.2026", "A 30417/12"},
        {"Faktura za teplo c. 8126004471", "8126004471"},
        {"Rechnung zum Auftrag Nr. 771820", "none"},
        {"R-Code R141820", "none"},
        {"Rechnung f\\374r Reparatur Kessel Nr. 4711882", "none"},
        {"Service invoice 6618", "6618"},
        {"FEE NOTE No. 11408", "11408"},
        {"Faktura / Invoice EX260219", "EX260219"},
        {"Evidencni cislo danoveho dokladu 2026114", "2026114"},
        {"Vyuctovani vodneho - faktura c. 5126004418", "5126004418"},
        {"Honorarrechnung Nr. 31 / 2026", "31/2026"},
        {"Beitragsrechnung 2027 - Nr. B27/0216", "B27/0216"},
        {"Rechnungsnummer 0094002217 / 01.12.2026", "0094002217"},
        {"abz\374glich 1. Teilrechnung Nr. 2026-081", "none"},
        {"Abrechnungsnr. Jahresverbrauchsabrechnungskennzeichen", "none"},
        {"Boundary agreement - our invoice number 20917", "20917"},
        {"This credits our invoice number 20917", "none"},
        {"Bescheid-/Rechnungsnummer 1126-008841-7", "1126-008841-7"},
        {"Here is the bill \\(our ref. FN/0226/11\\):", "FN/0226/11"},
        {"Nummer INV-DE-0077120", "INV-DE-0077120"},
        {"Kostenrechnung Nr. 0093/27 BR", "0093/27 BR"},
        {"Rechnung Nr. 0093/27 EUR", "0093/27"},
        {"Water and sewerage - tax invoice 3326004471", "3326004471"},
        {"Betriebskosten 2025 - Abr.-Nr. BK25-EG1", "BK25-EG1"},
        {"Stromrechnung \\(Vertrag 300817\\) Nr. VR 2026/11-300817", "VR 2026/11-300817"},
        {"Rechnung f\374r Malerarbeiten im Flur, Nr. 80012", "80012"},
        {"Rechnung 37 aus 2026", "37 aus 2026"},
        {"Hall hire - invoice 26/118", "26/118"},
        {"Thank you for paying - invoice 26/118", "none"},
        {"Freight bill number PRO 6648-201177", "PRO 6648-201177"},
        {"Platebni vymer c. 118/2026", "118/2026"},
        {"Bitte geben Sie das Kassenzeichen an: Kassenzeichen 5.0411.008837.4", "5.0411.008837.4"},
    };
    for (const auto& [text, number] : CASES) {
        const auto found = read(PdfDocument().page(page({{72, 100, text}})).text()).invoice_id;
        // The pointer to the value is followed as soon as the field is there. A field without a
        // value isn't provided for here.
        EXPECT_EQ(found ? *found->value : "none", number) << text;
    }
}

// A sentence asks the customer to use the invoice number as the variable symbol, so the page
// states the symbol without printing it. The number has to be found first and the symbol be made
// from it.
TEST_F(Invoices, TellWhatTheirNumberServesFor)
{
    const auto invoice =
        read(PdfDocument()
                 .page(page({{72, 100, "Faktura c. FV-2026/031"},
                             {72, 130, "Paleta EUR vratna"},
                             {250, 130, "320,00 CZK"},
                             {72, 160, "Jako variabilni symbol uvedte prosim cislo faktury."}}))
                 .text());
    EXPECT_EQ(invoice.invoice_id->value, "FV-2026/031");
    // The symbol consists of digits, so the letters, the hyphen and the slash of FV-2026/031 are
    // left out, which gives 2026031.
    EXPECT_EQ(invoice.variable_symbol->value, "2026031");
    // EUR is on the page as a kind of pallet. The currency has to come from the letters beside an
    // amount, which are CZK.
    EXPECT_EQ(invoice.primary_total->currency->value, "CZK");
}

// A dollar sign alone doesn't tell the country. Something else on the page has to: an American
// state with its postcode, an Australian business number or the plain name of a currency. The
// letters CAD in the title of a job are no such name and must not make the amount Canadian. A
// goods and services tax exists in several countries with dollars, so it leaves the currency open.
TEST_F(Invoices, TellWhichDollarsTheyMean)
{
    const std::pair<const char*, const char*> CASES[] = {
        {"Providence, RI 02903", "USD"}, {"CAD technician", "USD"},     {"All amounts in CAD", "CAD"},
        {"ABN 70 465 472 920", "AUD"},   {"All amounts in NZD", "NZD"}, {"GST 10%", "none"},
    };
    for (const auto& [text, currency] : CASES) {
        // The amount is the same in each case, and the first line makes the difference.
        const auto found = read(PdfDocument().page(page({{72, 100, text}, {72, 200, "Total $50.00"}})).text())
                               .primary_total->currency;
        EXPECT_EQ(found ? *found->value : "none", currency) << text;
    }
}

// 11/05/2026 is 11 May or 5 November. The page must settle which: a British postcode means that
// the day comes first, an American address or a date like 11/25/2026, which has no 25th month,
// means the month does. A dollar sign isn't enough, and then no date is returned at all, since a
// wrong one would look just as good.
TEST_F(Invoices, HaveAmericanDatesWhereTheyAreMeant)
{
    const std::pair<const char*, std::optional<Date>> CASES[] = {
        {"London N1 1AA", Date{2026, 5, 11}},
        {"San Francisco, CA 94105", Date{2026, 11, 5}},
        {"Paid on 11/25/2026", Date{2026, 11, 5}},
        {"Total $1,250.00", std::nullopt},
    };
    // The date is the same in the four cases; the second line decides how it is read, though it
    // may stand below it. So the whole page has to be seen before a date is settled.
    for (const auto& [text, date] : CASES) {
        const auto found =
            read(PdfDocument().page(page({{72, 100, "Date: 11/05/2026"}, {72, 150, text}})).text())
                .invoice_date;
        EXPECT_EQ(found ? found->value : std::nullopt, date) << text;
    }
}

// Tests where numbers end. An invoice number may contain blanks that belong to it, a tax number
// may be printed in groups whose blanks don't, and a date with blanks may follow directly. The
// short text in the upper right corner looks like an invoice number, but the one with a label has
// to win.
TEST_F(Invoices, HaveTheirNumbersWithAllParts)
{
    cloud::InvoiceDataV2 invoice = read(PdfDocument()
                                            .page(page({{400, 50, "RG-77"},
                                                        {72, 64, "Muster Werkzeuge GmbH"},
                                                        {72, 90, "Kunde: Harbour Cafe Ltd"},
                                                        {72, 104, "VAT No GB 123 4567 82"},
                                                        {72, 140, "Rechnung Nr. RE 2026 4711 vom 3. 4. 2026"},
                                                        {72, 154, "Ausstellungsdatum 03.04.2026"},
                                                        {72, 168, "Date due"},
                                                        {250, 168, "17.04.2026"},
                                                        {72, 182, "Datum zdanitelneho plneni"},
                                                        {250, 182, "3. 4. 2026"},
                                                        {72, 196, "Rechnungssumme"},
                                                        {250, 196, "432,00"}}))
                                            .text());
    EXPECT_EQ(invoice.vendor->name->value, "Muster Werkzeuge GmbH");
    EXPECT_EQ(invoice.customer->name->value, "Harbour Cafe Ltd");
    // The label stands below the customer's name, so the number is his and not the vendor's. Its
    // blanks are removed, while those of the invoice number in the next check are kept.
    EXPECT_EQ(invoice.customer->tax_id->value, "GB123456782");
    // The number has three parts with blanks between them. It ends at "vom", behind which the date
    // begins with a digit as well.
    EXPECT_EQ(invoice.invoice_id->value, "RE 2026 4711");
    EXPECT_EQ(invoice.invoice_date->value, (Date{2026, 4, 3}));
    EXPECT_EQ(invoice.due_date->value, (Date{2026, 4, 17}));
    EXPECT_EQ(invoice.primary_total->total_amount->value->text(), "432.00");
    // No sign or name of a currency is on the page. That the words are German doesn't allow to
    // assume one.
    EXPECT_FALSE(invoice.primary_total->currency);
}

// Without "vendor" and "customer" above the names, the layout has to tell who is who: letterheads,
// address blocks, the row of the sender above the address, small print at the end and payment
// slips. The cases also show what gets in the way, such as logos, slogans, banks, persons to
// contact and names broken into rows.
TEST_F(Invoices, NameBothPartiesWithoutHeadings)
{
    struct Case
    {
        // A null pointer for the vendor or the customer means that this name must be absent.
        const char *what, *vendor, *customer;
        std::vector<Line> lines;
    };
    // A usual address block without a heading, in the place where a letter has it for the window
    // of the envelope. It is the customer in most cases below, so that these differ just in what
    // is known about the vendor. The second row is a department and doesn't belong to the name.
    const std::vector<Line> letter{{72, 150, "Bauhof Obertal gGmbH"},
                                   {72, 162, "Buchhaltung"},
                                   {72, 174, "Schulweg 2"},
                                   {72, 186, "91322 Obertal"}};
    // Takes the lines by value, so letter itself stays unchanged and can be used for the next
    // case. The added lines come last in the page's content whatever their position, which means
    // that the order of drawing says nothing about the order of reading.
    auto with = [](std::vector<Line> lines, std::initializer_list<Line> more) {
        lines.insert(lines.end(), more);
        return lines;
    };
    // The cases expect the complete name, wherever it is printed. If the logo has one word and the
    // row above the address the name with its legal form, the latter counts, without the street
    // behind the comma. Names in two rows are joined, but a trade, a department or a person to
    // contact beside them is not always part of the name. A bank or a firm that collects the money
    // has a legal form, too, and isn't the vendor.
    const Case CASES[] = {
        {"a logo, and the whole name in the sender's row", "Nordwind Technik GmbH", "Bauhof Obertal gGmbH",
         with(letter, {{400, 60, "NORDWIND"}, {72, 130, "Nordwind Technik GmbH, Hafenstr. 21, 24103 Kiel"}})},
        {"a name that stands at the end only", "Eisen-Hartmann GmbH & Co. KG", "Bauhof Obertal gGmbH",
         with(letter, {{72, 400, "Rechnungsbetrag 119,00 EUR"},
                       {72, 800, "Eisen-Hartmann GmbH & Co. KG"},
                       {300, 800, "Commerzbank AG"},
                       {300, 812, "BIC COBADEFFXXX"}})},
        {"a person with a letterhead above the customer", "Sabine Kern Fotografie", "Bauhof Obertal gGmbH",
         with(letter, {{300, 60, "Sabine Kern Fotografie"},
                       {300, 72, "Am Kanal 12"},
                       {300, 84, "79102 Freiburg"},
                       {300, 96, "Tel. 0761 55501"}})},
        {"goods that go elsewhere",
         "Fenwick Tools Ltd",
         "Riverside Dental Practice",
         {{72, 60, "Fenwick Tools Ltd"},
          {72, 72, "4 Mill Lane"},
          {72, 84, "Halifax HX3 9PL"},
          {72, 96, "Phone 01422 555010"},
          {72, 150, "Riverside Dental Practice"},
          {72, 162, "40 Station Road"},
          {72, 174, "Bath BA1 3HN"},
          {300, 138, "Ship to"},
          {300, 150, "Goods In"},
          {300, 162, "7 Wharf Lane"},
          {300, 174, "Leeds LS1 4BA"}}},
        {"streets without numbers, and a blank line above the town",
         "Malerei Wolter",
         "WEG Parkstr. 12",
         {{72, 130, "Malerei Wolter | Am Deichhof | 25980 Sylt"},
          {72, 150, "WEG Parkstr. 12"},
          {72, 162, "c/o Hausverwaltung Meier GmbH"},
          {72, 174, "Hauptstr. 5"},
          {72, 198, "25980 Sylt"}}},
        {"a practice above its doctor, and whom the letter is for",
         "Malerei Wolter",
         "Zahnarztpraxis Dr. Iris Brandt",
         {{72, 130, "Malerei Wolter | Am Deichhof | 25980 Sylt"},
          {72, 150, "FAO Accounts"},
          {72, 162, "Zahnarztpraxis"},
          {72, 174, "Dr. Iris Brandt"},
          {72, 186, "Hauptstr. 5"},
          {72, 198, "25980 Sylt"}}},
        {"a freelancer in a column at the side, known by the mail address",
         "Nadja Ferber",
         "Bauhof Obertal GmbH",
         {{40, 60, "Nadja Ferber"},
          {40, 72, "Am Kanal 12"},
          {40, 84, "80331 München"},
          {40, 108, "nadja@nachtblau.example"},
          {250, 84, "Bauhof Obertal GmbH"},
          {250, 96, "Dorfplatz 12"},
          {250, 108, "6215 Achenkirch"},
          {250, 132, "UID: ATU77239613"}}},
        {"a letterhead whose address has a row of its own",
         "Hargreaves Joinery",
         "Forest Row Parish Council",
         {{72, 60, "Hargreaves Joinery"},
          {72, 72, "The Old Dairy, Mill Lane, Totnes TQ9 5JS"},
          {72, 150, "The Clerk"},
          {72, 162, "Forest Row Parish Council"},
          {72, 174, "Hartfield Road"},
          {72, 186, "Forest Row RH18 5DZ"}}},
        {"a Swiss payment slip",
         "Gasser Gartenbau AG",
         "Peter Widmer",
         {{72, 500, "Konto / Zahlbar an"},
          {72, 512, "CH93 0076 2011 6238 5295 7"},
          {72, 524, "Gasser Gartenbau AG"},
          {72, 536, "Oberdorf 4"},
          {72, 548, "3715 Adelboden"},
          {72, 572, "Zahlbar durch"},
          {72, 584, "Peter Widmer"},
          {72, 596, "Dorfstrasse 3"},
          {72, 608, "3823 Wengen"}}},
        {"a sentence that ends with a word that may be a heading", "Sabine Kern Fotografie",
         "Bauhof Obertal gGmbH",
         with(letter, {{72, 130, "Sabine Kern Fotografie, Am Kanal 12, 79102 Freiburg"},
                       {72, 400, "Die Umsatzsteuer entfällt, denn sie fällt bei Kleinunternehmern nicht"},
                       {72, 412, "an."},
                       {72, 424, "Mit herzlichen Grüssen"}})},
        {"a narrow column, beside what is sold",
         "Stonegate Management LLC",
         "Harbour Cafe Ltd",
         {{72, 60, "Bill to:"},
          {72, 72, "Harbour Cafe Ltd"},
          {300, 95, "Description"},
          {500, 95, "Price"},
          {72, 112, "Stonegate Management"},
          {72, 124, "LLC"},
          {72, 136, "77 Harbor Blvd"},
          {72, 148, "Tampa, FL 33602"},
          {300, 115, "Hammer"},
          {500, 115, "12.50"}}},
        {"the payment slip of a Swiss invoice",
         "Elektro Muster AG",
         "Gemeinde Seehalde",
         {{300, 500, "Konto / Zahlbar an"},
          {300, 512, "CH93 0076 2011 6238 5295 7"},
          {300, 524, "Elektro Muster AG"},
          {300, 536, "Seestrasse 212"},
          {300, 548, "8810 Horgen"},
          {300, 580, "Zahlbar durch"},
          {300, 592, "Gemeinde Seehalde"},
          {300, 604, "Alte Landstrasse 18"},
          {300, 616, "8810 Horgen"}}},
        {"the address right of the name, and the club's long name at the account", "TSV 1893 Eichtal e.V.",
         "Bauhof Obertal gGmbH",
         with(letter, {{72, 60, "TSV 1893 Eichtal e.V."},
                       {72, 72, "Vorstand"},
                       {300, 60, "Stubenweg 30"},
                       {300, 72, "15732 Eichtal"},
                       {90, 400, "Turn- und Sportverein 1893 Eichtal e.V."}})},
        {"a title above the middle of the letterhead", "Elbtal Verlag GmbH", "Bauhof Obertal gGmbH",
         with(letter, {{300, 60, "Elbtal Wochenblatt"},
                       {72, 72, "Elbtal Verlag GmbH"},
                       {260, 72, "Pressehausweg 3, 01445 Radebeul"}})},
        {"a person who signs", "Tereza Novotna", "Bauhof Obertal gGmbH",
         with(letter, {{250, 60, "Tereza Novotna"},
                       {270, 72, "fotografie"},
                       {72, 84, "Jungmannova 11, 779 00 Olomouc"},
                       {300, 84, "601 285 452"},
                       {400, 400, "Tereza Novotna"}})},
        {"a trade above the address, and the name in small print", "Kfz-Werkstatt Harms e.K.",
         "Bauhof Obertal gGmbH",
         with(letter, {{300, 60, "Meisterbetrieb der Innung"},
                       {300, 72, "Oldenburger Weg 199, 26180 Rastede"},
                       {72, 300, "Menge"},
                       {200, 300, "Artikel"},
                       {300, 300, "Preis"},
                       {72, 312, "1"},
                       {200, 312, "Zahnriemen"},
                       {300, 312, "96,00"},
                       {72, 800, "Kfz-Werkstatt Harms e.K., Registergericht Oldenburg HRA 63783"}})},
        {"names in sentences", "Halter Technik GmbH", "Bauhof Obertal gGmbH",
         with(letter, {{72, 400, "Rechnungsbetrag 119,00 EUR"},
                       {72, 412, "Die Ware bleibt bis zur Zahlung Eigentum der Halter Technik GmbH"},
                       {72, 436, "Konto bei der Postbank, lautend auf Halter Technik GmbH"}})},
        {"a payee", "Kaminkehrer Strasser GmbH", "Bauhof Obertal gGmbH",
         with(letter, {{72, 400, "Rechnungsbetrag 119,00 EUR"},
                       {72, 424, "Beneficiary: Kaminkehrer Strasser GmbH"}})},
        {"tax ids of both, side by side",
         "Teplo Podhora, a.s.",
         "Skola Umeni Bruntal",
         {{72, 60, "Teplo Podhora, a.s."},
          {72, 72, "Komenskeho 1010, 792 01 Bruntal"},
          {72, 84, "IC 21057052, DIC CZ21057052"},
          {300, 72, "Skola Umeni Bruntal"},
          {300, 84, "Zizkova 6"},
          {300, 96, "792 01 Bruntal"},
          {300, 108, "IC 31162231"}}},
        {"Australian addresses",
         "Coastline Solar Pty Ltd",
         "Sapphire Surf Company, Inc.",
         {{72, 60, "Coastline Solar Pty Ltd"},
          {72, 72, "5/18 Marina Boulevard"},
          {72, 84, "Coffs Harbour NSW 2450"},
          {300, 48, "For"},
          {300, 60, "Sapphire Surf Company, Inc."},
          {300, 72, "Headland Drive"},
          {300, 84, "Sapphire Beach NSW 2450"}}},
        {"a logo, a trade with the legal form, and a date above the customer",
         "Sand & Heyde Rechtsanwälte PartG mbB",
         "Bauhof Obertal gGmbH",
         {{200, 60, "Sand & Heyde"},
          {200, 72, "Rechtsanw\\344lte PartG mbB"},
          {200, 84, "Gereonswall 114, 50670 Koln, Tel. 0221 554890"},
          {72, 110, "October 31, 2026"},
          {72, 150, "Bauhof Obertal gGmbH"},
          {72, 162, "Werkstrasse 1"},
          {72, 174, "79102 Freiburg"}}},
        {"two names of the vendor, and his authority",
         "Calder Foodservice Ltd",
         "Harbour Cafe Ltd",
         {{72, 60, "A trading division of Calder Foodservice Ltd"},
          {72, 72, "Unit 8 Lowfields Way, Elland HX5 9DA"},
          {72, 140, "Invoice address"},
          {72, 152, "Harbour Cafe Ltd"},
          {72, 164, "27 Quay Street"},
          {72, 176, "Whitby YO21 1HN"},
          {72, 700, "Regulated by the Food Board, PO Box 12, York YO1 6HX, Tel. 01904 555018"}}},
        {"a person's trade above the customer, and who owns it at the end",
         "Pennine Pipework",
         "The Harbour Inn (Marsden) Ltd",
         {{72, 60, "Pennine Pipework"},
          {72, 72, "Plumbing & Heating"},
          {72, 150, "The Harbour Inn (Marsden) Ltd"},
          {72, 162, "14 Peel Street"},
          {72, 174, "Marsden HD7 6BR"},
          {72, 700, "Pennine Pipework is a trading name of John Doe."}}},
        {"a legal form in two rows", "Kubik Systems UG (haftungsbeschränkt)", "Bauhof Obertal gGmbH",
         with(letter, {{300, 60, "Anbieter"},
                       {300, 72, "Kubik Systems UG"},
                       {300, 84, "(haftungsbeschr\344nkt)"},
                       {300, 96, "Torstr. 177"},
                       {300, 108, "10115 Berlin"}})},
        {"a legal form within a word, and a family", "Hotel Almblick Betriebsges.m.b.H.",
         "Bauhof Obertal gGmbH",
         with(
             letter,
             {{72, 800,
               "Hotel Almblick Betriebsges.m.b.H. \267 Familie Rieder \267 Dorf 77 \267 5754 Hinterglemm"}})},
        {"a noble name below the letterhead that breaks it",
         "von Adler Meyer Rechtsanwälte Partnerschaft mbB", "Bauhof Obertal gGmbH",
         with(letter,
              {{300, 60, "VON ADLER"},
               {420, 60, "MEYER"},
               {320, 72, "Rechtsanw\\344lte Partnerschaft mbB"},
               {320, 84, "Ringstr. 30, 50672 Koln"},
               {72, 800, "von Adler Meyer Rechtsanw\\344lte Partnerschaft mbB, Steuer-Nr. 215/5063/1184"}})},
        {"a payee whose legal form ends with a point", "Blue Heron, Inc.", "Bauhof Obertal gGmbH",
         with(letter, {{72, 400, "Total 119.00"}, {72, 424, "Remit to: Blue Heron, Inc."}})},
        {"a legal form with a word of its own", "SKLO-PLAST, vyrobni družstvo", "Bauhof Obertal gGmbH",
         with(letter, {{300, 60, "Dodavatel"},
                       {300, 72, "SKLO-PLAST, vyrobni dru\236stvo"},
                       {300, 84, "Tovarni 12, 466 01 Jablonec"}})},
        {"the name of an account", "Pemberton Hale LLP", "Bauhof Obertal gGmbH",
         with(letter,
              {{72, 400, "Total 119.00"},
               {72, 700, "Payment by BACS: Pemberton Hale LLP Office Account, 20-33-83, 60417795."}})},
        {"a parish without a legal form, and a person who is spoken to",
         "Pfarre Sankt Anna",
         "Erna Aigner",
         {{250, 60, "Pfarre Sankt Anna"},
          {250, 72, "Kirchplatz 1 \267 0 52 61 / 77 04 18"},
          {72, 150, "Frau"},
          {72, 162, "Erna Aigner"},
          {72, 174, "Ringstr. 7"},
          {72, 186, "84155 Bodenkirchen"}}},
        {"a slogan where the sender's name is a picture, and a customer's name in two rows",
         nullptr,
         "Evangelische Kirchengemeinde Au",
         {{250, 60, "Quality you can trust"},
          {72, 150, "Evangelische"},
          {72, 162, "Kirchengemeinde Au"},
          {72, 174, "z. Hd. Herrn Brandes"},
          {72, 186, "Kirchstr. 2"},
          {72, 198, "32108 Au"}}},
        {"a logo in two rows that stands as one at the end, and the partner with full liability",
         "Brandt & Kessler Handel für Hotels GmbH", "Bauhof Obertal gGmbH",
         with(letter, {{72, 60, "BRANDT & KESSLER"},
                       {72, 72, "Handel f\374r Hotels GmbH"},
                       {300, 72, "Hafenstr. 88, 30179 Hannover"},
                       {72, 800, "Brandt & Kessler Handel f\374r Hotels GmbH"},
                       {72, 812, "phG: Kessler Verwaltungs GmbH"}})},
        {"a payment slip with a shorter name, and a trade mark", "Murtaler Energieversorgung GmbH",
         "Bauhof Obertal gGmbH",
         with(letter,
              {{72, 60, "emurtal"},
               {72, 700, "emurtal ist eine Marke der Murtaler Energieversorgung GmbH, Hofweg 7, 8850 Murau"},
               {72, 750, "Empf\344ngerin Name/Firma"},
               {72, 762, "Murtaler Energievers. GmbH"}})},
        {"a customer in a table",
         "Doe, Roe & Moe",
         "Ludmila Horska",
         {{72, 60, "Doe, Roe & Moe"},
          {72, 72, "2 Temple Row, Birmingham B2 5LN, 0121 555 0171"},
          {72, 110, "Customer"},
          {200, 104, "Ludmila Horska, 14 Tanner Row,"},
          {200, 116, "York YO1 6HX"},
          {72, 130, "Project"},
          {200, 130, "Garden wall"}}},
        {"who is paid instead of the vendor", "Oster Klima GmbH", "Bauhof Obertal gGmbH",
         with(letter, {{72, 60, "Oster Klima GmbH"},
                       {72, 72, "Industrieweg 4"},
                       {72, 84, "59423 Unna"},
                       {72, 700, "Die Forderung ist abgetreten, Zahlungen bitte ausschlie\337lich an die"},
                       {72, 712, "Merkur Finanz AG, Rathausplatz 9, 44137 Dortmund, Tel. 0231 55011"}})},
        {"a company behind a brand, and a shop behind a person",
         "Dale & Moor Hotels Ltd",
         "The Old Bakery Tearooms",
         {{72, 60, "The Wharf, operated by Dale & Moor Hotels Ltd"},
          {72, 72, "7 Bridge End"},
          {72, 84, "Skipton BD23 1AA"},
          {72, 96, "Phone 01756 555012"},
          {72, 150, "Mrs P. Whitlock"},
          {72, 162, "The Old Bakery Tearooms"},
          {72, 174, "12 Broad Street"},
          {72, 186, "Ludlow SY8 1NG"}}},
        {"names with the words of sums, streets and states",
         "Acme Company, Inc.",
         "Mill Lane Produce",
         {{72, 60, "Acme Company, Inc."},
          {72, 72, "1400 Foundry Ave"},
          {72, 84, "Salida, CO 81201"},
          {72, 96, "(719) 555-0170"},
          {72, 138, "Invoice to"},
          {72, 150, "Mill Lane Produce"},
          {72, 162, "118 Main Street"},
          {72, 174, "Salida, Colorado 81201"}}},
        {"a heading that nobody knows, beside one that all know",
         "Hotel Seerose GmbH",
         "Eva Muster",
         {{72, 60, "Rechnungssteller"},
          {72, 72, "Hotel Seerose GmbH"},
          {72, 84, "Uferweg 17"},
          {72, 96, "88709 Meersburg"},
          {300, 60, "Ehrengast"},
          {300, 72, "Eva Muster"},
          {300, 84, "Lindenstr. 4"},
          {300, 96, "04838 Eilenburg"}}},
        {"headings for women, and an answer above its address",
         "Malerei Wolter",
         "Steuerkanzlei Lamprecht",
         {{72, 130, "Malerei Wolter | Am Deichhof | 25980 Sylt"},
          {72, 150, "Auftraggeber*in: Steuerkanzlei Lamprecht"},
          {72, 162, "Frau Nadine Lamprecht"},
          {72, 174, "Bergstr. 40"},
          {72, 186, "09113 Chemnitz"}}},
        {"whom the letter calls the tenant, and a trade above its owner",
         "Malerei Wolter",
         "Gärtnerei Josef Haas",
         {{72, 130, "Malerei Wolter | Am Deichhof | 25980 Sylt"},
          {72, 150, "An die Mieterin"},
          {72, 162, "G\344rtnerei"},
          {72, 174, "Josef Haas"},
          {72, 186, "Feldgasse 8"},
          {72, 198, "25980 Sylt"}}},
        {"who holds an office, and the half of a company's name",
         "Gesellschaft für angewandte Strömungstechnik mbH",
         "Otley Cricket Club",
         {{72, 60, "Gesellschaft f\374r angewandte"},
          {72, 72, "Str\366mungstechnik mbH"},
          {72, 84, "Windkanalstr. 2"},
          {72, 96, "38108 Braunschweig"},
          {72, 108, "Tel. 0531 55501"},
          {72, 150, "The Hon. Treasurer"},
          {72, 162, "Otley Cricket Club"},
          {72, 174, "Cross Green"},
          {72, 186, "Otley LS21 1HE"}}},
        {"a club above its department, and a form behind a wide blank",
         "SV Muster e.V.",
         "Fassadenbau Haas e.U.",
         {{72, 60, "SV Muster e.V.", 18},
          {72, 80, "Abteilung Turnen | Parkweg 1 | 99441 Mellingen"},
          {72, 150, "Fassadenbau Haas"},
          {172, 150, "e.U."},
          {72, 162, "Traunstr. 31"},
          {72, 174, "4052 Ansfelden"}}},
        {"the initials of one of two companies as a logo",
         "Mittelfels Plyn Obchod, a.s.",
         "Keramika Znojmo, a.s.",
         {{72, 58, "MPO", 20},
          {72, 74, "Mittelfels Plyn Obchod, a.s."},
          {72, 86, "Lipova 5"},
          {72, 98, "602 00 Brno"},
          {300, 60, "Keramika Znojmo, a.s."},
          {300, 72, "Dlouha 7"},
          {300, 84, "669 02 Znojmo"}}},
        {"a trade with the legal form below the names, and a greeting above a union",
         "Holzer Reuter Kommunikationsdesign GbR",
         "Landesverband Gartenbau e.V.",
         {{72, 60, "Holzer Reuter"},
          {72, 72, "Kommunikationsdesign GbR"},
          {72, 84, "Ringstr. 4, 84155 Bodenkirchen, Tel. 08745 55120"},
          {72, 150, "Mit freundlichen Gr\374\337en"},
          {72, 162, "Landesverband Gartenbau e.V."},
          {72, 174, "Parkweg 1"},
          {72, 186, "99441 Mellingen"}}},
        {"a name broken by a narrow column, beside a logo",
         "nordlicht Veranstaltungstechnik GmbH & Co. KG",
         "Steuerkanzlei Lamprecht OG",
         {{33, 60, "nordlicht", 18},
          {33, 120, "nordlicht", 7},
          {33, 131, "Veranstaltungstechnik", 7},
          {33, 142, "GmbH & Co. KG", 7},
          {33, 153, "Griesgasse 31", 7},
          {33, 164, "8020 Graz", 7},
          {33, 186, "+43 316 90 71 44", 7},
          {200, 60, "Steuerkanzlei"},
          {200, 72, "Lamprecht"},
          {200, 84, "OG"},
          {200, 96, "Feldgasse 8"},
          {200, 108, "8010 Graz"}}},
        {"a company whose name stands above a telephone number by chance",
         "Haas & Sohn GmbH",
         "Hotel Seeblick GmbH",
         {{42, 50, "NORDLICHT", 20},
          {42, 75, "eine Marke der Haas & Sohn GmbH", 9},
          {42, 92, "Weg 4, 18055", 8},
          {137, 92, "Tel 0381 55010", 8},
          {72, 150, "Hotel Seeblick GmbH"},
          {72, 162, "Uferstr. 5"},
          {72, 174, "17192 Waren"}}},
        {"two addresses, and nothing that tells them apart",
         nullptr,
         nullptr,
         {{72, 60, "Acme Ltd"},
          {72, 72, "4 Mill Lane"},
          {72, 84, "Halifax HX3 9PL"},
          {300, 60, "Harbour Cafe Ltd"},
          {300, 72, "27 Quay Street"},
          {300, 84, "Whitby YO21 1HN"}}},
    };
    // Doubt has to lead to no name. The last case has two complete addresses side by side and
    // nothing to tell them apart, so neither name may be returned, not even both in the order of
    // reading. In another, there is a slogan where the sender should be: the customer is still
    // named, and the vendor stays empty instead of being called by the slogan.
    for (const Case& c : CASES) {
        // The lines are passed with their sizes, which a few cases set. In one, the brand stands
        // alone at 18 points, and the full name below is broken into three rows at 7 points, 11
        // points apart. The rows have to be joined because of their size and distance, while the
        // large word remains a logo.
        const cloud::InvoiceDataV2 invoice = read(PdfDocument().page(page(c.lines)).text());
        // The parties themselves are followed without a check, as they are expected even where
        // nothing is known about them; the name within is what may be absent.
        auto name = [](const auto& party) { return party->name ? *party->name->value : "none"; };
        // Both names are compared in each case, so a vendor that was found by exchanging the two
        // parties would fail twice.
        EXPECT_EQ(name(invoice.vendor), c.vendor ? c.vendor : "none") << c.what;
        EXPECT_EQ(name(invoice.customer), c.customer ? c.customer : "none") << c.what;
    }
}

// Numbers are assigned by where they stand and not by their order. The customer's tax number comes
// first, to the right of the address, with the customer named in its label. The vendor is found
// just in a row at the end, where name, register number and tax number follow each other.
TEST_F(Invoices, HaveTheirNumbersFromWhoeverTheyBelongTo)
{
    cloud::InvoiceDataV2 invoice =
        read(PdfDocument()
                 .page(page({{72, 60, "Rechnung an"},
                             {72, 74, "Hotel Seeblick GmbH"},
                             {72, 88, "Uferpromenade 5"},
                             {72, 102, "4864 Attersee"},
                             {300, 74, "UID-Nr. Kunde"},
                             {400, 74, "ATU11347149"},
                             {72, 600, "Rechnungsbetrag 119,00 EUR"},
                             {72, 800, "Tischlerei Moser GmbH, FN 123456 k, UID: ATU21352300"},
                             {72, 812, "IBAN AT61 1904 3002 3457 3202"}}))
                 .text());
    EXPECT_EQ(invoice.vendor->name->value, "Tischlerei Moser GmbH");
    // The row also has the number of the commercial register. The tax number is the one behind
    // "UID:", and the name ends at the first comma.
    EXPECT_EQ(invoice.vendor->tax_id->value, "ATU21352300");
    EXPECT_EQ(invoice.customer->tax_id->value, "ATU11347149");
    // The number differs in its last digit from the one in GoOnInTheNextLine, which is enough for
    // the check digits of an IBAN to fail. A wrong account is worse than none, so the list stays
    // empty.
    EXPECT_TRUE(invoice.bank_accounts.empty()) << "its check digits say that it was misread";
}

// The customer's numbers stand beside his heading, above his name and all that the vendor has.
TEST_F(Invoices, HaveTheirVendorsTaxId)
{
    // In the order of rows, the customer's number at y = 90 comes before the vendor's at y = 120.
    // It stands 70 points to the right of the customer's heading and above the name that belongs
    // to it, so neither "first number" nor "below the name" leads to the right party: the columns
    // do.
    cloud::InvoiceDataV2 invoice =
        read(PdfDocument()
                 .page(page({{72, 60, "Dodavatel:"},
                             {72, 72, "Pila Hruska s.r.o."},
                             {72, 84, "Nadrazni 1140"},
                             {72, 96, "738 01 Frydek"},
                             {72, 120, "DIC: CZ26144085"},
                             {330, 78, "Objednavka c.: 1188/26 ze dne: 30.11.2026"},
                             {330, 90, "Odberatel:"},
                             {400, 90, "DIC: CZ48372102"},
                             {330, 102, "Stavby Beskydy a.s."},
                             {330, 114, "Ostravice 577"},
                             {330, 126, "739 14 Ostravice"},
                             {72, 200, "Faktura za stavebni prace c. FV26/088"},
                             {72, 212, "Variabilni symbol: 26088"}}))
                 .text());
    EXPECT_EQ(invoice.vendor->tax_id->value, "CZ26144085");
    EXPECT_EQ(invoice.customer->tax_id->value, "CZ48372102");
    // The order also has a number of a similar form, with the same label "c.", higher on the page.
    // The words in front of the label make the difference.
    EXPECT_EQ(invoice.invoice_id->value, "FV26/088");
}

// The vendor's tax number stands in small print among numbers of other kinds. The cases expect it
// in the form that belongs to its kind, and expect none if the number is the customer's or an
// account.
TEST_F(Invoices, HaveTaxIdsInSentences)
{
    // The bar divides a text into rows, so a label can end one row and its number begin the next.
    // German numbers keep their slashes and the American one its hyphen, while blanks are removed
    // from British ones: "903 5516 44" becomes 903551644. Numbers of a trade register or for
    // customs stand before the right one in some cases and have to be passed over.
    const std::pair<const char*, const char*> CASES[] = {
        {"Steuernummer 313/5088/2417, Finanzamt Lemgo", "313/5088/2417"},
        {"Gemeinn\374tzig (Finanzamt Leipzig I, St.-Nr. 232/140/08815). Danke", "232/140/08815"},
        {"VAT registration number 903 5516 44. Registered in England and Wales", "903551644"},
        {"Federal Tax ID (EIN): 47-3310928. A late charge applies.", "47-3310928"},
        {"EORI GB901184600000   VAT No. GB 901 1846 55", "GB901184655"},
        {"UID des Leistungsempf\344ngers: ATU44188204", "none"},
        {"IBAN DE84 250 0180 0910 3372 84", "none"}, // misread
        {"Registered in England No. 03318840. VAT|No. 239 0715 62", "239071562"},
        {"Amtsgericht Bremen HRB 4410, Steuernummer|60/112/07734", "60/112/07734"},
    };
    for (const auto& [text, number] : CASES) {
        // Has to live as long as lines is used, because a Line keeps just the pointer that c_str()
        // gives. If split were called within the loop below, the pointers would lead to strings
        // that are gone.
        const auto rows = split(text, "|");
        std::vector<Line> lines;
        // Rows are 12 points apart, as in a paragraph, so they are read as one sentence.
        for (std::size_t i = 0; i < rows.size(); ++i)
            lines.push_back({72, 100 + 12 * static_cast<int>(i), rows[i].c_str()});
        const auto found = read(PdfDocument().page(page(lines)).text()).vendor->tax_id;
        EXPECT_EQ(found ? *found->value : "none", number) << text;
    }
}

// Receipts and typed letters use a font with a fixed width, in which columns are made with blanks
// and words are stressed by blanks between the letters. Both change what a gap means: wide blanks
// can stand within a row that belongs together, and narrow ones within a word.
TEST_F(Invoices, AreReadAsTypewritersWriteThem)
{
    PdfDocument receipt;
    // Replaces the font behind /F1, the name that page() writes for its texts, so the same helper
    // draws in Courier. There each character takes 0.6 of the size, which is 6 points at 10, a
    // blank as much as a letter.
    receipt.fonts = "/F1 << /Type /Font /Subtype /Type1 /BaseFont /Courier >>";
    // The rows "A20%" and "B10%" hold a letter for the rate, the rate and two amounts. They stand
    // between the vendor and the customer and must not be taken for part of either.
    const cloud::InvoiceDataV2 invoice = read(receipt
                                                  .page(page({{20, 60, "Kreuzwirt Gastronomie KG"},
                                                              {20, 72, "Marktplatz 49"},
                                                              {20, 84, "6020 Innsbruck"},
                                                              {20, 96, "Tel 0512/749163"},
                                                              {20, 300, "A20%  68,83   13,77"},
                                                              {20, 312, "B10% 122,55   12,25"},
                                                              {20, 330, "Kunde:"},
                                                              {20, 342, "Alpin Planungen GmbH"}}))
                                                  .text());
    EXPECT_EQ(invoice.vendor->name->value, "Kreuzwirt Gastronomie KG");
    EXPECT_EQ(invoice.customer->name->value, "Alpin Planungen GmbH");

    PdfDocument letter;
    // Set before the page is added, like for the receipt, and taken from it so that both are drawn
    // in the same font.
    letter.fonts = receipt.fonts;
    const cloud::InvoiceDataV2 spaced =
        read(letter
                 .page(page({{120, 60, "W E I N G U T   H O L Z E R   G M B H"},
                             {120, 72, "Kellergasse 22, 2070 Retz"},
                             {72, 120, "Kunde:"},
                             {72, 132, "Alpin Planungen GmbH"},
                             {72, 200, "R E C H N U N G   Nr.  2026 / 218"},
                             {72, 300, "Gesamtbetrag EUR ........ 691,56"}}))
                 .text());
    // These three are looked at before the values, since a spaced text that isn't understood
    // leaves the field absent, and following it would end the whole program instead of this test.
    ASSERT_TRUE(spaced.vendor->name);
    ASSERT_TRUE(spaced.invoice_id);
    ASSERT_TRUE(spaced.primary_total->total_amount);
    // The letters are one blank apart and the words three. The single blanks have to go and the
    // wide ones become one, or the name would be a row of single letters or one long word.
    EXPECT_EQ(spaced.vendor->name->value, "WEINGUT HOLZER GMBH");
    // The title is spaced as well, and must be recognised as such before the number can be found
    // behind it. The number loses the blanks around its slash.
    EXPECT_EQ(spaced.invoice_id->value, "2026/218");
    // The dots fill the line between the currency and the amount. None of them may be taken for a
    // decimal point or a separator.
    EXPECT_EQ(spaced.primary_total->total_amount->value->text(), "691.56");
}

// An account on an invoice can be the vendor's, to which money is sent, or the customer's, from
// which it is collected. Just the former may be returned. The cases also cover accounts without an
// IBAN, where a British or American one is found by the words and the form of the bank's number
// beside it.
TEST_F(Invoices, HaveTheVendorsAccount)
{
    // The bar begins a new row, also in the middle of a number, whose halves then have to be
    // joined. An empty text means that no account may be found, as where the money is taken "von
    // Ihrem Konto". If the customer's account is hidden behind asterisks and a full one follows
    // for those who pay themselves, the latter is the vendor's. A number that differs in its last
    // digit and stands behind "Tel." isn't one either.
    const std::pair<const char*, const char*> CASES[] = {
        {"Commerzbank, DE89 3704 0044 0532 0130 00", "DE89370400440532013000"},
        {"Konto DE89 3704 0044 0532|0130 00 bei der Commerzbank", "DE89370400440532013000"},
        {"Wird von Ihrem Konto DE89 3704 0044 0532 0130 00 abgebucht.", ""},
        {"Please transfer the whole amount to IBAN DE89 3704|0044 0532 0130 00 (BIC COBADEFF)",
         "DE89370400440532013000"},
        {"Der Betrag wird eingezogen von folgendem Konto:|DE89 3704 0044 0532 0130 00", ""},
        {"Wir buchen es von Ihrem Konto DE** ab. Lieber|selbst zahlen? DE89 3704 0044 0532 0130 00",
         "DE89370400440532013000"},
        {"Fio banka, 2000145399/0800", "2000145399"},
        {"Pokud inkaso neprobehne, uhradte vse na ucet|2000145399/0800.", "2000145399"},
        {"Tel. 2000145398/0800", ""},
        {"Barclays, sort code 40-22-91, account 71830254", "71830254"},
        {"A transfer is easiest: Barclays 20-74-18, a/c 61190753.", "61190753"},
        {"by bank transfer to J Doe, sort code 20-45-77, account|73018842, or cash.", "73018842"},
        {"ACH: routing|211691318, checking 5500418827.", "5500418827"},
        {"Into our account \\(Stour Valley, 08-61-33, number 70114826\\)", "70114826"},
    };
    for (const auto& [text, number] : CASES) {
        std::vector<Line> lines;
        // Keeps the strings alive to which the lines point until page() has read them, as in the
        // test of the tax numbers.
        const auto rows = split(text, "|");
        // Begins at y = 700, near the lower edge, where such notes are usually printed. It leaves
        // room for several rows of 12 points before the page ends at 842.
        for (std::size_t i = 0; i < rows.size(); ++i)
            lines.push_back({72, 700 + 12 * static_cast<int>(i), rows[i].c_str()});
        const auto accounts = read(PdfDocument().page(page(lines)).text()).bank_accounts;
        // Takes the IBAN if there is one and the local number otherwise, without the bank's code,
        // so one column of expected texts serves for both kinds. Just the first account is looked
        // at: a second one would go unnoticed here.
        const std::string found = accounts.empty()   ? ""
                                  : accounts[0].iban ? *accounts[0].iban->value
                                                     : *accounts[0].local_account->account_code->value;
        EXPECT_EQ(found, number) << text;
    }
}

// Printed by a spreadsheet, with its head above the page. Small amounts begin where the thousands of the
// total end.
TEST_F(Invoices, TellTheirVendorAtTheEnd)
{
    // The name of the sheet stands at the very top, then the row of the sender, then the customer
    // without a full address. The vendor's name occurs twice and has its tax number and account in
    // the last row. The amounts end at the same edge: 890,00 begins 8 points further right than
    // 1.059,10, below what is left of the thousands, and must still count as the same column.
    cloud::InvoiceDataV2 invoice =
        read(PdfDocument()
                 .page(page({{280, 30, "Tabelle1"},
                             {72, 60, "Muster GmbH \\267 Hauptstr. 1 \\267 01067 Dresden"},
                             {72, 90, "Kanzlei Weiss"},
                             {72, 140, "Rechnung Nr."},
                             {250, 140, "2026/117"},
                             {72, 180, "Artikel"},
                             {250, 180, "Summe EUR"},
                             {72, 194, "Aktenschrank"},
                             {258, 194, "890,00"},
                             {72, 208, "Summe netto"},
                             {258, 208, "890,00"},
                             {72, 222, "MwSt. 19 %"},
                             {258, 222, "169,10"},
                             {72, 236, "Rechnungsbetrag EUR"},
                             {250, 236, "1.059,10"},
                             {72, 700,
                              "Muster GmbH \\267 USt-IdNr.: DE136695976 \\267 IBAN: "
                              "DE89370400440532013000"}}))
                 .text());
    EXPECT_EQ(invoice.vendor->name->value, "Muster GmbH");
    EXPECT_EQ(invoice.vendor->tax_id->value, "DE136695976");
    EXPECT_EQ(invoice.bank_accounts.at(0).iban->value, "DE89370400440532013000");
    EXPECT_EQ(invoice.invoice_id->value, "2026/117");
    // The sums agree, as 890.00 and 19 % of it, 169.10, make 1,059.10. The head of the column is
    // also a word for a sum, "Summe EUR", with the price of an item below it, which must not be
    // taken for the total.
    EXPECT_EQ(invoice.primary_total->total_amount->value->text(), "1059.10");
    EXPECT_EQ(invoice.primary_total->total_amount_without_tax->value->text(), "890.00");
    EXPECT_EQ(invoice.primary_total->currency->value, "EUR");
}

// A value that is broken within its cell looks complete in its first row. Each of the three parts
// below would pass for a number or an amount, so what can't be put together with certainty has to
// be left out as a whole.
TEST_F(Invoices, LeaveOutWhatBreaksInItsCell)
{
    cloud::InvoiceDataV2 invoice = read(PdfDocument()
                                            .page(page({{72, 100, "Invoice no"},
                                                        {180, 100, "Due date"},
                                                        {232, 100, "Order no"},
                                                        {72, 112, "RE 2026"},
                                                        {180, 112, "21 April 2026 4539951"},
                                                        {72, 124, "4711"},
                                                        {72, 160, "Total"},
                                                        {250, 160, "27"},
                                                        {232, 172, "523.43"}}))
                                            .text());
    // "RE 2026" has the form of an invoice number, and its rest, 4711, stands in the next row of
    // the cell. Returning the first part would be wrong without looking wrong.
    EXPECT_FALSE(invoice.invoice_id);
    // The order number is drawn in one text with the due date, which runs from the column at 180
    // past the head at 232. It belongs to no column clearly.
    EXPECT_TRUE(invoice.order_number.empty());
    // The amount is broken into 27 and 523.43, and the second part begins 18 points further left.
    // Neither part is the total.
    EXPECT_FALSE(invoice.primary_total->total_amount);
}

// A sheet that lies askew has rows that climb. Label and amount of one row are far apart here, so
// the slope has to be found and removed before they can be matched; otherwise, an amount meets the
// label of its neighbour.
TEST_F(Invoices, AreReadFromScansThatLayAskew)
{
    const std::string lines = page({{60, 300, "Nettobetrag"},
                                    {480, 300, "1.248,50 EUR"},
                                    {60, 316, "Mehrwertsteuer 19 %"},
                                    {480, 316, "237,22 EUR"},
                                    {60, 332, "Gesamtbetrag"},
                                    {480, 332, "1.485,72 EUR"},
                                    {60, 380, "Vielen Dank"},
                                    {480, 380, "Kiel"}});
    // The matrix turns the page by an angle with the sine 0.02, a little over one degree. From the
    // label at 60 to the amount at 480 this makes 420 * 0.02 = 8.4 points, more than half of the
    // 16 points between two rows. It is written before the texts because it applies to what is
    // drawn after it.
    const auto totals =
        *read(scan(PdfDocument().page("0.9998 0.0200 -0.0200 0.9998 0 0 cm\n" + lines))).primary_total;
    ASSERT_TRUE(totals.total_amount && totals.total_tax);
    EXPECT_EQ(totals.total_amount->value->text(), "1485.72");
    EXPECT_EQ(totals.total_tax->value->text(), "237.22");
}

// White letters on a coloured panel, lines of a table that touch its texts, a shadow, and noise everywhere.
TEST_F(Invoices, AreReadFromScansOfColouredForms)
{
    // The order of the commands matters, since a colour holds until the next one is set: first the
    // blue panel, then white for the heads on it, then black for lines and values. The panel
    // reaches from 237 to 257 points below the top, so the baseline at 250 lies inside. The lines
    // at 296 and 314 run 2 points below the baselines at 294 and 312, close enough to touch
    // commas. The slope is 0.012, about 5 points over the width of a row.
    const std::string form =
        "0.9999 0.0120 -0.0120 0.9999 0 0 cm\n0.1 0.35 0.6 rg 55 585 480 20 re f\n1 g\n" +
        page({{60, 250, "Rechnungsnummer"}, {300, 250, "Rechnungsdatum"}}) +
        "0 g\n0.8 w 55 564 m 535 564 l 55 546 m 535 546 l 55 528 m 535 528 l S\n" +
        page({{60, 270, "RE-2026-0417"},
              {300, 270, "17.12.2026"},
              {60, 294, "Mehrwertsteuer 19 %"},
              {480, 294, "237,22"},
              {60, 312, "Gesamtbetrag EUR"},
              {480, 312, "1.485,72"}});
    const auto invoice = read(scan(PdfDocument().page(form), [](cv::Mat& paper) {
        // Signed and with 16 bits, as noise goes below zero as well, which the 8 bits of a picture
        // can't hold.
        cv::Mat noise(paper.size(), CV_16SC3);
        // A fixed state makes the noise the same in each run, so the result of the recognition
        // doesn't change by chance. The generator belongs to the thread, and has to be set right
        // before it is used.
        cv::theRNG().state = 7;
        cv::randn(noise, 0, 6);
        // Darkens the paper from left to right: the factor is 0.95 at the left edge, 0.875 in the
        // middle and nearly 0.80 at the right. No single threshold for the whole page then suits
        // both the white letters and the paper. A column shares its memory with the picture, so
        // the multiplication changes the picture itself.
        for (int x = 0; x < paper.cols; ++x)
            paper.col(x) *= 0.95 - 0.15 * x / paper.cols;
        // The types differ, so the type of the result is given. Sums outside of 0 to 255 are cut
        // to the nearest limit and don't wrap around, which would turn bright paper into black
        // dots.
        cv::add(paper, noise, paper, {}, CV_8U);
    }));
    // Stops here if something wasn't recognised, before the values are followed.
    ASSERT_TRUE(invoice.invoice_id && invoice.invoice_date && invoice.primary_total->total_amount);
    // The head above this number is white on blue and the number black on white, so both kinds of
    // writing must have been read and matched.
    EXPECT_EQ(invoice.invoice_id->value, "RE-2026-0417");
    EXPECT_EQ(invoice.invoice_date->value, (Date{2026, 12, 17}));
    EXPECT_EQ(invoice.primary_total->total_amount->value->text(), "1485.72");
}

// The only name on the page belongs to the customer, and the greeting repeats a part of it. As
// nothing tells who wrote the letter, the vendor must remain without a name. The rows of the
// address are 26 points apart, more than twice the size of the letters, which mustn't make each of
// them a party of its own.
TEST_F(Invoices, AreNotFromWhomTheyGreet)
{
    const auto invoice = read(PdfDocument()
                                  .page(page({{72, 60, "An die"},
                                              {72, 86, "Fahrschule Reents"},
                                              {72, 112, "Krummer Dreh 8"},
                                              {72, 138, "49740 Hasel"},
                                              {72, 180, "Lieber Herr Reents,"},
                                              {72, 200, "Rechnung Nr. 4711 vom 02.06.2026"},
                                              {72, 220, "Gesamtbetrag 305,00 Euro"}}))
                                  .text());
    EXPECT_FALSE(invoice.vendor->name);
}

// The number mixes digits and letters without forming a word, with a zero between C and D.
// Recognition can't lean on the neighbours to decide between a zero and the letter O, and has to
// get it from the shape.
TEST_F(Invoices, HaveZerosAndLettersOnScans)
{
    const auto invoice = read(scan(PdfDocument().page(page({{72, 60, "Invoice number:"},
                                                            {250, 60, "8F21C0D4-0007"},
                                                            {72, 80, "Invoice date:"},
                                                            {250, 80, "17 December 2026"}}))));
    ASSERT_TRUE(invoice.invoice_id);
    EXPECT_EQ(invoice.invoice_id->value, "8F21C0D4-0007");
}

// The plain case of recognition: a straight page, black on white, without noise. If this fails
// together with the tests of skewed and coloured scans, the cause lies in reading pictures as such
// and not in how slopes or colours are handled.
TEST_F(Invoices, AreReadFromScans)
{
    cloud::InvoiceDataV2 invoice = read(scan(PdfDocument().page(page({{72, 60, "Rechnungsnummer:"},
                                                                      {250, 60, "RE-2026-0417"},
                                                                      {72, 80, "Rechnungsdatum:"},
                                                                      {250, 80, "17. 12. 2026"},
                                                                      {72, 100, "Gesamtbetrag"},
                                                                      {250, 100, "1.469,06 EUR"}}))));
    EXPECT_EQ(invoice.invoice_id->value, "RE-2026-0417");
    // Written with blanks behind the points, which recognition may see as gaps between separate
    // numbers. The three parts must still give one date.
    EXPECT_EQ(invoice.invoice_date->value, (Date{2026, 12, 17}));
    // The amount has a point for the thousands and a comma for the cents. These small marks are
    // easily lost in a picture, and without them 1.469,06 would be another number.
    EXPECT_EQ(invoice.primary_total->total_amount->value->text(), "1469.06");
}

}
