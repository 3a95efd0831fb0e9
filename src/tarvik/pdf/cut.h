#pragma once

#include "tarvik/actions/arguments.h"
#include "tarvik/image/screen.h"
#include "tarvik/pdf/common.h"
#include "tarvik/robot/action.h"

namespace tarvik {

class PDFRobot;

// How many pages a document says that it has, such as "Page 1 of 3" on its first or second page; 0 when it
// does not. The page that was searched last becomes the robot's screen.
int resolve_total_pages(ServiceFactory& services, const std::vector<Screen>& pages);

// Cuts off what follows the last page that the document counts itself. Gives the source when nothing does.
std::filesystem::path cut_pdf_pages(const std::vector<Screen>& pages, const std::filesystem::path& source_pdf,
                                    ServiceFactory& services, const std::filesystem::path& output_folder);

// The chosen pages as a new document, in the order of the old one. Throws ValueError for a text that chooses
// none.
void extract_pages(const std::filesystem::path& source_pdf, const std::filesystem::path& dest_pdf,
                   const PageSelection& page_range);

struct PDFFindAndCutPages : BaseAction<PDFFindAndCutPages, "actions.pdf_cut">
{
    std::optional<std::filesystem::path> output_dir; // nothing = a folder that lives as long as this process

    std::filesystem::path execute(PDFRobot& robot) const;
    static const RecordType& record_type();
};

// One file for each range of pages.
struct PDFSplitPages : BaseRobotAction<PDFSplitPages, "actions.pdf_cut">
{
    Required<std::filesystem::path> pdf_path;
    Required<std::vector<std::string>> split_page_ranges;
    std::optional<std::filesystem::path> output_dir;

    std::vector<std::filesystem::path> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

}
