#pragma once

#include "local_cloud/detection.h"
#include "tarvik/cloud/invoice.h"

#include <filesystem>

namespace tarvik::local_cloud {

// Answers for PDF files: what a folder holds for a file, else what can be read in it.
class Invoices
{
public:
    // The folder has the answer for a file under its SHA-1, with the ending .json.
    explicit Invoices(std::optional<std::filesystem::path> folder) : folder_(std::move(folder)) {}

    // Throws PDFError for what is no PDF file.
    cloud::DocumentInvoiceV2 read(const std::string& pdf, Detection& detection) const;

private:
    const std::optional<std::filesystem::path> folder_;
};

}
