#pragma once

#include "tarvik/invoice/cloud_processor.h"
#include "tarvik/invoice/post_processor.h"
#include "tarvik/logging/adapter.h"

#include <filesystem>

namespace tarvik {

// Reads the invoice that a PDF robot holds:
//
//   auto robot = create_pdf_robot("invoice.pdf");
//   ValueMap row = InvoiceReader(robot).parse().to_dict();
//
// Several steps look for its values, one after the other; the first that finds one wins. A step that fails is
// logged, and the others go on.
class InvoiceReader
{
public:
    explicit InvoiceReader(std::shared_ptr<PDFRobot> robot, ReaderConfig config = {});
    InvoiceReader(const InvoiceReader&) = delete; // the robot knows it by its place
    InvoiceReader& operator=(const InvoiceReader&) = delete;

    // What the cloud answered before may be given, so that it is not asked again.
    InvoiceData parse(std::optional<cloud::DocumentInvoiceV2> offline_cloud_data = {});
    InvoiceData invoice_data(); // of what the steps found so far

private:
    void run(BaseProcessor& processor);
    void forget_other_documents();
    void log_pages(const InvoiceData& invoice) const;

    const std::shared_ptr<PDFRobot> robot_;
    const std::shared_ptr<CloudProcessor> cloud_processor_;
    const std::vector<std::shared_ptr<BaseProcessor>> processors_;
    PostProcessor post_processor_;
    const TarvikLoggerAdapter logger_;
    ReaderResults extracted_data_;
    std::optional<std::filesystem::path> file_of_data_;
    std::shared_ptr<const std::function<void()>> pdf_changed_;
};

}
