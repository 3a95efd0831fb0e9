/*
 * Runs the invoice reader and its processors against small PDFs drawn on the spot, with a local
 * cloud and a local business register in place of the real services. The fixture sets up those
 * servers and a context pointing at them, and robot() turns lists of placed words into a parsed
 * document. Some tests go through InvoiceReader, which completes the cloud's answer with what the
 * page itself says, while others call one processor directly to see its share alone. Further tests
 * cover what happens when the robot moves on to another file, and how the language is told.
 */
#include "tarvik/invoice/invoice_reader.h"

#include "support/fake_robot.h"
#include "support/http_server.h"
#include "support/local_cloud.h"
#include "support/message_of.h"
#include "support/pdf_document.h"
#include "tarvik/invoice/errors.h"
#include "tarvik/invoice/isdoc_processor.h"
#include "tarvik/invoice/language_processor.h"
#include "tarvik/invoice/manual_processor.h"
#include "tarvik/invoice/qr_code_processor.h"
#include "tarvik/pdf/modify.h"
#include "tarvik/pdf/pdf_robot.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing_support::LocalCloud;
using testing_support::PdfDocument;

struct Words // points from the lower left corner of the page
{
    int x, y;
    std::string text;
};

// Gives each test its own folder, servers and context, so that no answer or file passes from one
// test to the next.
class Reader : public testing::Test
{
protected:
    Reader()
    {
        setenv("TARVIK__BUSINESS_REGISTER", register_.url().c_str(), 1); // it knows nobody
        // A copy is changed here, so the configuration that offline_config() hands out stays as it
        // was.
        auto config = std::make_shared<TarvikConfig>(*offline_config());
        config->vision_server.hostname = cloud_.url("/");
        config->credentials = {{}, LocalCloud::CLIENT_ID, LocalCloud::API_KEY, folder_.path()};
        config->streaming.enabled = false;
        // The destructor closes the context, so it is not registered to be closed at exit as well.
        context_ = GlobalContext::create(config, {.register_at_exit_close = false});
    }
    // The body runs before the members are destroyed, so the folder and both servers still exist
    // while the context closes.
    ~Reader() override { context_->close(); }

    // Draws one page for each list of words and opens the result. The file name is the same each
    // time, so a second call in one test overwrites the first document. The document is taken by
    // value, and the caller's copy gets no pages.
    std::shared_ptr<PDFRobot> robot(const std::vector<std::vector<Words>>& pages, PdfDocument document = {})
    {
        for (const auto& page : pages) {
            std::string content;
            // The text goes into a PDF string as it stands, so an unpaired parenthesis or a
            // backslash in it would spoil the page's content.
            for (const auto& [x, y, text] : page)
                content += fmt::format("BT /F1 10 Tf {} {} Td ({}) Tj ET\n", x, y, text);
            document.page(content);
        }
        return create_pdf_robot(document.write(folder_.path() / "invoice.pdf"), {.global_context = context_});
    }

    TemporaryFolder folder_;
    LocalCloud cloud_;
    testing_support::ScriptedServer register_;
    std::shared_ptr<GlobalContext> context_;
};

// Each value stands on the same height as its keyword and to its right, in two columns. The
// processors go by these positions, and several tests share the page, so moving a word can change
// what they find.
const std::vector<Words> CZECH_INVOICE{
    {50, 800, "Faktura - danovy doklad"},
    {50, 770, "Dodavatel"},
    {50, 750, "DIC:"},
    {100, 750, "CZ12345678"},
    {50, 735, "ICO:"},
    {100, 735, "12345678"},
    {50, 600, "Variabilni symbol"},
    {150, 600, "20260017"},
    {50, 580, "Cislo uctu"},
    {150, 580, "2000145399/0800"},
    {50, 560, "Cislo obj."},
    {150, 560, "4500123456"},
    {300, 600, "Datum vystaveni"},
    {400, 600, "01.03.2026"},
    {300, 580, "Datum splatnosti"},
    {400, 580, "15.03.2026"},
    {300, 560, "DUZP"},
    {400, 560, "28.02.2026"},
    {50, 500, "Neplatce DPH"},
};

// An answer with nothing but an invoice number on an A4 page. Sizes and boxes are in inches, so
// the reader has to scale them before they fit the robot's pixels.
cloud::DocumentInvoiceV2 cloud_document()
{
    return from_json<cloud::DocumentInvoiceV2>(R"({
        "page_size": [{"x_min": 0, "y_min": 0, "x_max": 8.264, "y_max": 11.694, "page_index": 0}],
        "invoice_data": {"invoice_id": {"value": "F7", "page_index": 0, "bound_box":
            {"x_min": 1, "y_min": 1, "x_max": 2, "y_max": 2, "page_index": 0}}}})");
}

}

TEST_F(Reader, CompletesWhatTheCloudFound)
{
    InvoiceReader reader(robot({CZECH_INVOICE}), {.document_language = Language::CZ});
    InvoiceData invoice = reader.parse(cloud_document());
    EXPECT_EQ(invoice.language, Language::CZ);
    EXPECT_EQ(invoice.invoice_id.value, "F7");
    // The box ends at 2 inches, and the page has about 199 pixels to the inch.
    EXPECT_NEAR(invoice.invoice_id.bound_box->x_max, 398, 1);
    EXPECT_EQ(invoice.customer.tax_id.value, "CZ12345678"); // the only one; nothing tells whose it is
    EXPECT_EQ(invoice.customer.ico.value, "12345678");
    EXPECT_FALSE(invoice.vendor.tax_id);
    EXPECT_EQ(invoice.vendor.is_not_tax_payer.value, true);
    EXPECT_EQ(invoice.variable_symbol.value, "20260017");
    EXPECT_EQ(invoice.variable_symbol.page_index, 0);
    ASSERT_EQ(invoice.bank_accounts.size(), 1u);
    // Built from 2000145399/0800: the bank code 0800, six zeros for the prefix that is not there,
    // then the ten digits of the account.
    EXPECT_EQ(invoice.bank_accounts[0].iban.value, "CZ7908000000002000145399");
    ASSERT_EQ(invoice.order_number.size(), 1u);
    EXPECT_EQ(invoice.order_number[0].value, "4500123456");
}

TEST_F(Reader, NeverShowsTheInvoiceOfAnotherFile)
{
    auto pdf = robot({CZECH_INVOICE});
    InvoiceReader reader(pdf, {.document_language = Language::CZ});
    reader.parse(cloud_document());
    write_file(folder_.path() / "broken.pdf", "no pdf");
    // The failed parse leaves the robot without the old document, so the same cloud answer must
    // now yield nothing but the configured language.
    EXPECT_THROW(pdf->parse(folder_.path() / "broken.pdf"), PDFError);
    InvoiceData nothing = reader.parse(cloud_document());
    EXPECT_EQ(nothing, (InvoiceData{.language = Language::CZ}));
    // Nor does the unused answer wait for the next file.
    pdf->parse(PdfDocument().page("").write(folder_.path() / "other.pdf"));
    EXPECT_FALSE(reader.parse().invoice_id);
}

TEST_F(Reader, FindsDatesAndRates)
{
    auto pdf = robot({CZECH_INVOICE, {{50, 700, "Kurz 1 EUR = 25,30 CZK"}}});
    // Looks the text up on the page to get its real box, so the processor can tell which of the
    // printed dates the cloud has already used.
    auto date = [&](Date value, const std::string& text) {
        auto box = convert_get_result_to_list(pdf->get({.elements = {Text(text)}})).at(0);
        return InvoiceField<Date>{value, box, 0};
    };
    InvoiceData cloud{.language = Language::CZ,
                      .invoice_date = date({2026, 3, 1}, "01.03.2026"),
                      .due_date = date({2026, 3, 15}, "15.03.2026")};
    InvoiceData found = ManualProcessor().process(pdf.get(), {{"cloud", cloud}});
    // The cloud holds 01.03. and 15.03. with their boxes; 28.02. beside DUZP is the date that
    // remains.
    EXPECT_EQ(found.tax_date.value, (Date{2026, 2, 28}));

    cloud.due_date = {};
    // Net 15 counts from the invoice date: 1 March and 15 days make 16 March, although the page
    // itself prints 15.03.2026.
    cloud.payment_term = {"Net 15"};
    found = ManualProcessor().process(pdf.get(), {{"cloud", cloud}});
    EXPECT_EQ(found.due_date.value, (Date{2026, 3, 16}));
    EXPECT_EQ(found.tax_date.value, (Date{2026, 2, 28})); // beside its keyword
}

TEST_F(Reader, KnowsTheLanguageOfADocument)
{
    EXPECT_EQ(language_of("Faktura\nDatum splatnosti\nZboží bylo dodáno podle vaší objednávky"),
              Language::CZ);
    // This invoice and the next say nearly the same in Slovak and in Czech. They have few full
    // sentences, so small differences in spelling such as Dátum and Datum must decide.
    EXPECT_EQ(
        language_of(
            "Faktúra 2026100045\nDodávateľ\nElektro Horváth\nDátum vystavenia\nDátum splatnosti\nPopis\n"
            "Stolová lampa\nCelkom s DPH\nK úhrade"),
        Language::SK);
    EXPECT_EQ(language_of(
                  "Faktura 2026100045\nDodavatel\nElektro Horváth\nDatum vystavení\nDatum splatnosti\nPopis\n"
                  "Stolní lampa\nCelkem s DPH\nK úhradě"),
              Language::CZ);
    EXPECT_EQ(language_of("Invoice\nPlease pay the amount within thirty days of the date of this invoice"),
              Language::EN);
    // The German company name and the address in Vienna must not outweigh the English words around
    // them.
    EXPECT_EQ(
        language_of(
            "Invoice\nNorthwind Bolts GmbH\nHauptstrasse 7\n1010 Wien\nInvoice Number\nTotal Amount\nThank "
            "You For Your Order"),
        Language::EN);
    EXPECT_EQ(
        language_of(
            "INVOICE\nNorthwind Tools Ltd\n4 Mill Lane\nVAT No: GB123456789\nBill to:\nHarbour Cafe Ltd\n"
            "9 Dock Road\nInvoice number\nINV-00981\nDue date\n17 April 2026\nTotal due\n£2,880.00"),
        Language::EN);
    EXPECT_EQ(language_of("Rechnung\nBitte überweisen Sie den Betrag innerhalb von vierzehn Tagen"),
              Language::DE);
    // French is recognised but not supported; the error names it together with the ranking that
    // led to it.
    EXPECT_THAT(message_of<UnknownLanguage>([] {
                    language_of(
                        "Facture\nVeuillez payer le montant dans les trente jours suivant la réception");
                }),
                HasSubstr("language=fr, rank=[fr: "));
}

TEST_F(Reader, ReadsAnInvoiceWithTheLocalCloud)
{
    auto pdf = create_pdf_robot(std::filesystem::path(TARVIK_EXAMPLES) / "pages" / "invoice.pdf",
                                {.global_context = context_});
    // No configuration and no cloud document are passed in, so this run goes the whole way through
    // the local cloud.
    InvoiceData invoice = InvoiceReader(pdf).parse();
    EXPECT_EQ(invoice.language, Language::EN);
    EXPECT_EQ(invoice.invoice_id.value, "2026-0117");
    EXPECT_EQ(invoice.invoice_date.value, (Date{2026, 3, 1}));
    EXPECT_EQ(invoice.due_date.value, (Date{2026, 3, 15}));
    EXPECT_EQ(invoice.vendor.name.value, "Northwind Bolts GmbH");
    EXPECT_EQ(invoice.vendor.tax_id.value, "ATU12345678");
    EXPECT_EQ(invoice.customer.ico.value, "7654321");
    EXPECT_EQ(invoice.customer.address.value->city, "Berlin");
    EXPECT_TRUE(invoice.primary_total.is_valid());
    EXPECT_EQ(invoice.primary_total.total_amount.value->text(), "1210.00");
    EXPECT_EQ(invoice.primary_total.currency.value, "EUR");
    EXPECT_EQ(invoice.bank_accounts.at(0).iban.value, "AT611904300234573201");
    EXPECT_EQ(invoice.order_number.at(0).value, "4500123456");
}

TEST_F(Reader, TakesTheNumberInTheRowOfItsKeyword)
{
    // The 2026 stands five points higher and further right, near enough to be mistaken for the
    // value. The number on the keyword's own line wins.
    auto pdf = robot({{{50, 600, "Variabilni symbol"}, {150, 600, "20260017"}, {300, 605, "2026"}}});
    EXPECT_EQ(ManualProcessor().process(pdf.get(), {}).variable_symbol.value, "20260017");
    // With nothing beside the keyword, the number 15 points below it is taken.
    pdf = robot({{{50, 600, "Variabilni symbol"}, {50, 585, "20260018"}}});
    EXPECT_EQ(ManualProcessor().process(pdf.get(), {}).variable_symbol.value, "20260018");
}

TEST_F(Reader, AsksTheCloudOnce)
{
    cloud_.answer({{"path", "/v2/invoice"}, {"body", parse_json(to_json(cloud_document()))}});
    InvoiceReader reader(robot({CZECH_INVOICE}), {.document_language = Language::EN});
    EXPECT_EQ(reader.parse().invoice_id.value, "F7");
    EXPECT_THAT(message_of([] {
                    // Sizes of two pages in inches cannot be matched with one page in pixels.
                    calculate_inches_to_pixels_ratio({{0, {8, 11}}, {1, {8, 11}}}, {{0, {1600, 2200}}});
                }),
                HasSubstr("Page sizes do not match inches=2 pixels=1"));
    // No sizes in inches at all is no mismatch: there is still a ratio, 200 pixels to the inch.
    EXPECT_EQ(calculate_inches_to_pixels_ratio({}, {{0, {1600, 2200}}})[0].x, 200);
}

TEST_F(Reader, ReadsTheIsdocFileOfADocument)
{
    PdfDocument document;
    // The innermost call runs first: the stream gets its object number, the file specification
    // points to it, and the name tree points to that. The key in the tree is a mere "a" and the
    // extension is in upper case, yet the file is found.
    document.catalog =
        fmt::format("/Names << /EmbeddedFiles << /Names [(a) {} 0 R] >> >>",
                    document.object(fmt::format(
                        "<< /Type /Filespec /F (F1.ISDOC) /EF << /F {} 0 R >> >>",
                        document.stream("<Invoice><ID>F1</ID></Invoice>", "/Type /EmbeddedFile"))));
    auto pdf = robot({{{50, 700, "Invoice"}}}, document);
    EXPECT_EQ(ISDOCProcessor().process(pdf.get(), {}).invoice_id.value, "F1");
}

TEST_F(Reader, ReadsPaymentCodes)
{
    std::string code = (folder_.path() / "code.png").string();
    // Needs the qrencode program on the machine. The invoice part is nested in X-INV, with its own
    // asterisks written as %2A, because a bare one would end the field.
    ASSERT_EQ(std::system(("qrencode -s 8 -o " + code +
                           " 'SPD*1.0*ACC:CZ6508000000192000145399+GIBACZPX*AM:1260*CC:EUR*X-VS:7*"
                           "X-INV:SID%2A1.0%2AFX:25%2ATB0:25000%2AT0:5250%2ADD:20260301*'")
                              .c_str()),
              0);
    auto pdf = robot({{{50, 700, "Invoice"}}, {{50, 700, "Pay here"}}});
    // Pages count from zero, so the code goes on the second page, and the fields read from it must
    // carry index 1.
    pdf->set_page(1);
    pdf->add_image(code, 300, 300);
    InvoiceData invoice = QRCodeProcessor().process(pdf.get(), {});
    EXPECT_EQ(invoice.variable_symbol.value, "7");
    EXPECT_EQ(invoice.variable_symbol.page_index, 1);
    EXPECT_EQ(invoice.bank_accounts.at(0).swift.value, "GIBACZPX");
    // The nested part gives a base of 25000 and a rate of 25: 25000 / 25 = 1000.00 in euros.
    EXPECT_EQ(invoice.primary_total.total_amount_without_tax.value->text(), "1000.00");
    // In the other currency the total is the base and its tax, 25000 + 5250.
    EXPECT_EQ(invoice.secondary_total.total_amount.value->text(), "30250");

    QRData data(pdf);
    data.extract();
    // 5250 / 25000 = 0.21, given in percent.
    EXPECT_EQ(*data.data().find("vat_rate"), Value(21));
    // The extracted data belongs to the file it was read from and is gone once the robot holds
    // another.
    pdf->parse(PdfDocument().page("").write(folder_.path() / "other.pdf"));
    EXPECT_TRUE(data.data().empty());
}

}
