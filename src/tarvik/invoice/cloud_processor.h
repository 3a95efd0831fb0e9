#pragma once

#include "tarvik/invoice/processor.h"

#include <filesystem>
#include <memory>

namespace tarvik {

class CloudClient;

// Width and height of pages by their index.
struct PageSize
{
    double width = 0, height = 0;
};
using PageSizes = std::map<int, PageSize>;

// Pixels an inch; 200 for pages of which the inches are unknown. Throws ValueError when there are fewer
// pictures than measured pages, or a page without an extent.
PageRatios calculate_inches_to_pixels_ratio(const PageSizes& inches, const PageSizes& pixels);

// Lets the cloud read the document.
class CloudProcessor : public BaseProcessor
{
public:
    CloudProcessor(ReaderConfig config, std::shared_ptr<CloudClient> client);

    // What the cloud answered before. The next run takes it in place of asking.
    std::optional<cloud::DocumentInvoiceV2> offline_cloud_data;

    // Throws SourceFileMissing without a document, HTTPResponseError and HttpError without an answer.
    InvoiceData process(PDFRobot* robot, const ReaderResults& results) override;
    // Without a robot: the sizes are those of the pages' pictures, on which the values will be placed.
    InvoiceData read(const std::filesystem::path& file, const PageSizes& pictures,
                     const ReaderResults& results);

private:
    PageRatios ratios_of(const cloud::DocumentInvoiceV2& document, const PageSizes& pictures) const;

    const std::shared_ptr<CloudClient> client_;
};

}
