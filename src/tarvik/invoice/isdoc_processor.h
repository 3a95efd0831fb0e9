#pragma once

#include "tarvik/invoice/processor.h"

#include <filesystem>
#include <optional>

namespace tarvik {

// Reads the Czech electronic invoice (ISDOC) that came with a PDF file or stands in a file of its own. For
// direct use: the reader does not ask it.
class ISDOCProcessor : public BaseProcessor
{
public:
    explicit ISDOCProcessor(ReaderConfig config = {});

    std::optional<std::filesystem::path> isdoc_path; // read in place of what the robot's document carries

    // An empty invoice where there is no such file. Throws ValueError for one that cannot be read.
    InvoiceData process(PDFRobot* robot, const ReaderResults& results) override;
};

InvoiceData parse_isdoc(std::string_view xml);

}
