/*
 * Reads an invoice by running the processors in turn over the robot's document and merging what
 * they found. Each result is stored in extracted_data_ under the name of its processor, and each
 * processor is given what the earlier ones stored. invoice_data can be called again without a new
 * run, as it merges and post-processes the stored results. A change of document empties them.
 */
#include "tarvik/invoice/invoice_reader.h"

#include "tarvik/invoice/language_processor.h"
#include "tarvik/invoice/manual_processor.h"
#include "tarvik/logging/image.h"
#include "tarvik/pdf/pdf_robot.h"

#include <fmt/format.h>

namespace tarvik {

// The cloud processor is kept twice, in the list and by itself, so that parse can hand it offline
// data. The initialisers read robot_ after the parameter was moved away, so robot_ must be
// declared before the members that use it.
InvoiceReader::InvoiceReader(std::shared_ptr<PDFRobot> robot, ReaderConfig config)
    : robot_(std::move(robot)),
      cloud_processor_(std::make_shared<CloudProcessor>(config, robot_->ser_fact()->cloud_client())),
      processors_{std::make_shared<LanguageProcessor>(config), cloud_processor_,
                  std::make_shared<ManualProcessor>(config)},
      post_processor_(config), logger_(get_logger_advanced("modules.reader_v2.InvoiceReader", "reader")),
      pdf_changed_(robot_->on_pdf_changed([this] { extracted_data_ = {}; }))
{
}

// The robot tells of every new document, but not that it lost one: a file may be left out or damaged.
void InvoiceReader::forget_other_documents()
{
    // The same file again keeps the results; another one, or none, clears them.
    if (auto file = robot_->source_file(); file != file_of_data_) {
        extracted_data_ = {};
        file_of_data_ = file;
    }
}

void InvoiceReader::run(BaseProcessor& processor)
{
    logger_.info("Running " + processor.name() + "-processor");
    try {
        // The right side is evaluated first, so a processor that throws adds no entry, and the
        // next one still runs with what there is.
        extracted_data_[processor.name()] = processor.process(robot_.get(), extracted_data_);
    } catch (const std::exception& error) {
        logger_.exception("Error while running '" + processor.name() + "' processor", error);
    }
}

InvoiceData InvoiceReader::parse(std::optional<cloud::DocumentInvoiceV2> offline_cloud_data)
{
    logger_.info("Starting processing document");
    forget_other_documents();
    // Has to be set before the loop, as the cloud processor runs within it.
    cloud_processor_->offline_cloud_data = std::move(offline_cloud_data);
    for (const auto& processor : processors_)
        run(*processor);
    cloud_processor_->offline_cloud_data.reset(); // it is about this document
    InvoiceData invoice = invoice_data();
    log_pages(invoice);
    return invoice;
}

InvoiceData InvoiceReader::invoice_data()
{
    forget_other_documents();
    InvoiceData merged = BaseProcessor::merge_data(extracted_data_);
    try {
        // If this fails, the merged data is returned without post-processing, so the readings are
        // not lost.
        return post_processor_.process(robot_.get(), {{"merged", merged}});
    } catch (const std::exception& error) {
        logger_.exception("Error while running post-processor", error);
        return merged;
    }
}

void InvoiceReader::log_pages(const InvoiceData& invoice) const
{
    // Drawing every page is costly, so it is left out unless the log would show it.
    if (!logger_.is_enabled_for(log_level::DEBUG) || !robot_->source_file())
        return;
    auto boxes = invoice.get_page_boxes({"raw_items"});
    // boxes[page] adds an empty list for a page without boxes, so such a page is logged too.
    for (int page = 0; page < robot_->number_of_pages(); ++page)
        logger_.debug(fmt::format("[result] invoice-reader - page [{}]", page),
                      {.image = logging::Image(robot_->page(page)).draw_boxes(boxes[page])});
}

}
