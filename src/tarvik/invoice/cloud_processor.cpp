/*
 * Has the cloud read an invoice and places the values it found on the pictures of the pages.
 * process takes the file and the picture sizes from the robot and passes them to read, which gets
 * the answer from the client, or from offline_cloud_data if that is set. The answer measures pages
 * in inches, so ratios_of works out the pixels an inch before the invoice data is built.
 */
#include "tarvik/invoice/cloud_processor.h"

#include "tarvik/cloud/cloud_client.h"
#include "tarvik/invoice/errors.h"
#include "tarvik/pdf/pdf_robot.h"

#include <fmt/format.h>
#include <utility>

namespace tarvik {

namespace {

constexpr PageRatio DEFAULT_RATIO{200, 200};

}

PageRatios calculate_inches_to_pixels_ratio(const PageSizes& inches, const PageSizes& pixels)
{
    if (inches.size() > pixels.size())
        throw ValueError(
            fmt::format("Page sizes do not match inches={} pixels={}", inches.size(), pixels.size()));
    PageRatios ratios;
    // Goes by the pictures, so each of them gets a ratio, measured or not. A picture 1700 pixels
    // wide of a page of 8.5 inches has 200 pixels an inch.
    for (const auto& [page, size] : pixels) {
        auto measured = inches.find(page);
        if (measured == inches.end()) {
            ratios[page] = DEFAULT_RATIO;
            continue;
        }
        auto [width, height] = measured->second;
        // Written with a negation so that NaN, for which each comparison is false, is refused
        // along with zero and negative sizes.
        if (!(width > 0) || !(height > 0))
            throw ValueError(fmt::format("Page {} has no extent: {} x {} inches.", page + 1, width, height));
        ratios[page] = {size.width / width, size.height / height};
    }
    return ratios;
}

CloudProcessor::CloudProcessor(ReaderConfig config, std::shared_ptr<CloudClient> client)
    : BaseProcessor(ProcessorNames::CLOUD, std::move(config), "CloudProcessor"), client_(std::move(client))
{
}

PageRatios CloudProcessor::ratios_of(const cloud::DocumentInvoiceV2& document,
                                     const PageSizes& pictures) const
{
    if (document.size_unit != "inch") {
        // Another unit does not stop the reading: the values are kept, and the map of ratios is
        // empty.
        logger_.error("Expected size unit in inches, got " + document.size_unit + " instead.");
        return {};
    }
    PageSizes inches;
    // The far corner of the page's box serves as its width and height.
    for (const cloud::PageBoundBox& page : document.page_size)
        inches[page.page_index] = {page.x_max, page.y_max};
    return calculate_inches_to_pixels_ratio(inches, pictures);
}

InvoiceData CloudProcessor::process(PDFRobot* robot, const ReaderResults& results)
{
    auto file = robot ? robot->source_file() : std::nullopt;
    if (!file)
        throw SourceFileMissing("PDFRobot has no source file");
    PageSizes pictures;
    for (int i = 0; i < robot->number_of_pages(); ++i) {
        Screen page = robot->page(i);
        pictures[i] = {static_cast<double>(page.width()), static_cast<double>(page.height())};
    }
    return read(*file, pictures, results);
}

InvoiceData CloudProcessor::read(const std::filesystem::path& file, const PageSizes& pictures,
                                 const ReaderResults& results)
{
    Language language = language_or_default(results.find(enum_text(ProcessorNames::LANGUAGE)));
    // Taking the stored answer also clears it, so it serves one run, and the run after that asks
    // the cloud.
    auto document = std::exchange(offline_cloud_data, std::nullopt);
    if (!document)
        document = client_->post_reader_invoice_v2(file);
    return InvoiceData::from_v2(document->invoice_data, language, ratios_of(*document, pictures));
}

}
