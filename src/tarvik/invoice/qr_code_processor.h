#pragma once

#include "tarvik/codes/czech_qr_invoice.h"
#include "tarvik/codes/read_codes.h"
#include "tarvik/invoice/processor.h"

#include <functional>
#include <memory>

namespace tarvik {

// What a Czech payment or invoice code says, by the columns of a table of invoices. Throws ValueError when a
// value is no amount or date.
ValueMap invoice_columns_of(const CzechQRInvoiceData& code);

// Nothing for other codes.
std::optional<InvoiceData> decode_invoice_code(const CodeData& code);

// Reads the payment code of the first page that has one. For direct use: the reader does not ask it.
class QRCodeProcessor : public BaseProcessor
{
public:
    explicit QRCodeProcessor(ReaderConfig config = {});

    InvoiceData process(PDFRobot* robot, const ReaderResults& results) override;
};

// The values of a document's first payment code, by their columns.
class QRData
{
public:
    explicit QRData(std::shared_ptr<PDFRobot> robot);
    QRData(const QRData&) = delete; // the robot knows it by its place
    QRData& operator=(const QRData&) = delete;

    void extract();
    const ValueMap& data() const { return data_; } // empty until `extract`, and with another document

private:
    const std::shared_ptr<PDFRobot> robot_;
    ValueMap data_;
    std::shared_ptr<const std::function<void()>> pdf_changed_;
};

}
