#pragma once

#include "tarvik/geometry/bound_box.h"
#include "tarvik/pdf/by_page.h"
#include "tarvik/pdf/common.h"
#include "tarvik/pdf/font/fallback.h"
#include "tarvik/pdf/opaque_member.h"

#include <opencv2/core/mat.hpp>

namespace tarvik {

class ServiceFactory;

struct PDFComment
{
    std::string text;
    std::string author;

    static const RecordType& record_type();
};

struct PDFAttachment
{
    std::string name;
    OpaqueMember<std::string> content; // the bytes of the file

    std::string text_form() const; // without them
    static const RecordType& record_type();
};

// What a PDF file holds beside the look of its pages.
struct PDFComponents
{
    ByPage<std::vector<BoundBox>> page_boxes; // its words
    std::vector<PDFComment> comments;
    std::vector<PDFAttachment> file_attachments;
    ByPage<std::vector<OpaqueMember<cv::Mat>>> images; // with channels as the file has them
    int number_of_pages = 0;
    bool is_digital = false; // whether the words come from the file itself, not from recognition

    static const RecordType& record_type();
};

// The words of all pages. They stand where the pages' pictures show them at that resolution; for recognition
// it is the highest one allowed.
ByPage<std::vector<BoundBox>>
extract_ocr_texts(ServiceFactory& services, const std::filesystem::path& pdf_path, int max_dpi = MAX_PDF_DPI);

struct DigitalTextOptions
{
    std::vector<std::string> skip_chars = {};                  // only separate words
    std::shared_ptr<const CharFallbackStrategy> strategy = {}; // nothing = HaltCharFallbackStrategy
};

// Nothing at all when the file has no texts, or none that can be used.
ByPage<std::vector<BoundBox>> extract_digital_texts(ServiceFactory& services, const pdf::File& file, int dpi,
                                                    const DigitalTextOptions& options = {});

struct ExtractOptions : DigitalTextOptions
{
    std::optional<int> dpi;       // nothing = that of the pages' pictures
    bool no_ocr_fallback = false; // throws PDFError in place of asking recognition
    bool with_images = true;
};

PDFComponents extract_pdf_data(ServiceFactory& services, const std::filesystem::path& pdf_path,
                               const ExtractOptions& options = {});

// The same without recognition: a scanned file has no words.
PDFComponents extract_digital_data(ServiceFactory& services, const std::filesystem::path& pdf_path,
                                   const ExtractOptions& options = {});

}
