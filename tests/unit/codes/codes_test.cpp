#include "tarvik/codes/czech_qr_invoice.h"
#include "tarvik/codes/read_codes.h"

#include "support/message_of.h"
#include "support/temporary_folder.h"
#include "tarvik/image/image_file.h"

#include <cstdlib>
#include <gmock/gmock.h>
#include <opencv2/core.hpp>

namespace tarvik {
namespace {

using testing::HasSubstr;
using testing::IsEmpty;

TEST(Codes, AreReadWithTheirPlaces)
{
    TemporaryFolder folder;
    std::string file = (folder.path() / "code.png").string();
    ASSERT_EQ(std::system(("qrencode -s 5 -o " + file + " 'Účet 12'").c_str()), 0);
    cv::Mat code = load_image(file);
    cv::Mat page(600, 800, CV_8UC3, cv::Scalar::all(255));
    code.copyTo(page(cv::Rect(300, 200, code.cols, code.rows)));

    auto codes = read_codes(Screen(page), {ZBarSymbol::QRCODE});
    ASSERT_EQ(codes.size(), 1u);
    EXPECT_EQ(codes[0].text, "Účet 12");
    EXPECT_EQ(codes[0].type, "QRCODE");
    EXPECT_EQ(codes[0].page_index, -1);
    EXPECT_NEAR(codes[0].box.x_min, 320, 5); // four white modules surround the code
    EXPECT_NEAR(codes[0].box.y_max, 200 + code.rows - 20, 5);
    EXPECT_THAT(read_codes(Screen(page), {ZBarSymbol::CODE128, ZBarSymbol::CODE39}), IsEmpty());
}

TEST(CzechQRInvoice, IsTakenApart)
{
    auto payment = CzechQRInvoiceData::parse("SPD*1.0*AM:1 480,50*CC:CZK*DT:20240131*MSG:Note: paid*"
                                             "X-INV:SID%2A1.0%2AID:2024001%2ADD:20240115%2ACC:EUR**");
    EXPECT_EQ(payment.total_amount().text(), "1480.50");
    EXPECT_EQ(payment.currency(), "EUR"); // the invoice knows better
    EXPECT_EQ(payment.get_date("DT"), (Date{2024, 1, 31}));
    EXPECT_EQ(payment.get_date(), (Date{2024, 1, 15}));
    EXPECT_EQ(payment.get("ID"), "2024001");
    EXPECT_FALSE(payment.get("MSG"));
    EXPECT_EQ(CzechQRInvoiceData::parse("SID*1.0*ID:7").get("ID"), "7");
    EXPECT_THAT(CzechQRInvoiceData::parse("SPD").data, IsEmpty());
}

TEST(CzechQRInvoice, RefusesWhatItIsNot)
{
    EXPECT_THAT(message_of<ValueError>([] { CzechQRInvoiceData::parse("ABCD"); }),
                HasSubstr("Unsupported type of QR invoice-payment: 'ABC'"));
    auto data = CzechQRInvoiceData::parse("SPD*1.0*CC:CZK*DT:20240231");
    EXPECT_THROW(data.total_amount(), KeyError);
    EXPECT_THROW(data.get_date("DT"), ValueError);
    EXPECT_THROW(data.get_decimal("CC"), ValueError);
    EXPECT_EQ(
        message_of<ValueError>([] { CzechQRInvoiceData::parse("SPD*1.0*AM:1e-2147483648").total_amount(); }),
        "'1e-2147483648' is not a decimal number.");
}

}
}
