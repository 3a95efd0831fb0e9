#pragma once

#include "tarvik/actions/arguments.h"
#include "tarvik/geometry/structured_text.h"
#include "tarvik/pdf/components.h"
#include "tarvik/pdf/page_images.h"
#include "tarvik/robot/action.h"

// Reads PDF files with the services of any robot. Without a text layer that can be used, recognition reads
// the pages.
namespace tarvik {

TARVIK_OPAQUE_CODEC(std::shared_ptr<const CharFallbackStrategy>, "a CharFallbackStrategy");

struct PDFExtractTextBoxes : BaseRobotAction<PDFExtractTextBoxes, "actions.pdf_extract">
{
    Required<std::filesystem::path> pdf_path;
    bool force_ocr = false;
    int dpi = MAX_PDF_DPI; // of the pages on which the boxes lie; for recognition the highest one allowed

    ByPage<std::vector<BoundBox>> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct PDFExtractComponents : BaseRobotAction<PDFExtractComponents, "actions.pdf_extract">
{
    Required<std::filesystem::path> pdf_path;

    PDFComponents execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct PDFConvertToImage : BaseRobotAction<PDFConvertToImage, "actions.pdf_extract">
{
    Required<std::filesystem::path> pdf_path;
    int max_size = MAX_PDF_IMAGE_SIZE; // pixels of a page
    int max_dpi = MAX_PDF_DPI;

    std::vector<Screen> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

// The pages as pictures, scans that lie a little askew turned straight.
struct PDFAutoRotatePages : BaseRobotAction<PDFAutoRotatePages, "actions.pdf_rotate">
{
    Required<std::filesystem::path> pdf_path;

    std::vector<Screen> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

// What the three ways to texts with their places have in common.
struct StructuredTextOptions
{
    int dpi = MAX_PDF_DPI;
    std::optional<std::vector<std::string>> skip_chars; // only separate words
    std::shared_ptr<const CharFallbackStrategy> strategy;
    bool force_ocr = false;
    std::optional<PageSelection> pages; // nothing = all
};

// The texts of the chosen pages, each word in its column.
std::vector<std::string> extract_text_per_page(ServiceFactory& services,
                                               const std::filesystem::path& pdf_path,
                                               const StructuredTextOptions& options = {});
std::vector<structured::PageText> build_pages_from_pdf(ServiceFactory& services,
                                                       const std::filesystem::path& pdf_path,
                                                       const StructuredTextOptions& options = {});

// The same texts as one, with a form feed between two pages.
struct PDFExtractStructuredText : BaseRobotAction<PDFExtractStructuredText, "actions.pdf_structured">,
                                  StructuredTextOptions
{
    Required<std::filesystem::path> pdf_path;

    std::string execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

}
