#pragma once

#include "tarvik/actions/arguments.h"
#include "tarvik/pdf/common.h"
#include "tarvik/robot/action.h"

#include <array>

// Changes documents. Every action writes a copy and gives its path; without an output path it stands in a
// folder that lives as long as this process.
namespace tarvik {

// Places and sizes are pixels of a page as robots see it, from its upper left corner. Pages are chosen by an
// index, also -1 for the last one, or by a text such as "1-3,5" or "2-". What would be wholly outside of a
// page throws ValueError.
struct PDFAddText : BaseRobotAction<PDFAddText, "actions.pdf-modification">
{
    Required<std::filesystem::path> pdf_path;
    Required<std::string> text_to_add; // one line; letters that are not ASCII are transcribed
    Required<std::array<int, 2>> coordinates;
    PDFTextFonts font = PDFTextFonts::TIMES_ROMAN;
    int font_size = 12;
    PageSelection page_index = 0;
    std::optional<std::filesystem::path> output_path;
    bool as_underlay = false;             // beneath what the page shows
    bool compensate_page_rotation = true; // upright on a turned page; otherwise it turns with the page

    std::filesystem::path execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct PDFAddImage : BaseRobotAction<PDFAddImage, "actions.pdf-modification">
{
    Required<std::filesystem::path> pdf_path;
    Required<std::filesystem::path> image_path;
    Required<std::array<int, 2>> coordinates;
    std::optional<int> width, height; // nothing = those of the picture
    PageSelection page_index = 0;
    bool preserve_ratio = true;
    std::optional<std::filesystem::path> output_path;
    bool as_underlay = false;             // beneath what the page shows
    bool compensate_page_rotation = true; // upright on a turned page; otherwise it turns with the page

    std::filesystem::path execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

// PDF files and pictures, one behind the other. Others are left out with a warning.
struct PDFMergeFiles : BaseRobotAction<PDFMergeFiles, "actions.pdf-modification">
{
    Required<std::vector<std::filesystem::path>> files;
    std::optional<std::filesystem::path> output_path;

    std::filesystem::path execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

// Into an existing folder under a name made of the first file's, or else to just that path, which it gives.
// Throws ValueError when no file can be used.
std::filesystem::path merge_files_into_pdf(const std::vector<std::filesystem::path>& files,
                                           const std::filesystem::path& output_path);

}
