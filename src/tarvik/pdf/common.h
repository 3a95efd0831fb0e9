#pragma once

#include "tarvik/record/record.h"
#include "tarvik/run/temporary_file_storage.h"

#include <filesystem>
#include <optional>
#include <string>
#include <variant>
#include <vector>

// What everything that reads or changes PDF files shares. Places on a page are pixels of its picture, from
// the upper left corner; pages are counted from 0, but from 1 in texts such as "1-3,5".
namespace tarvik {

constexpr int DEFAULT_PDF_DPI = 72; // a point is a pixel
constexpr int MAX_PDF_DPI = 200;
constexpr int MAX_PDF_IMAGE_SIZE = 3'840'000; // pixels of a page's picture

// What a user can do about a file with a password.
inline constexpr const char* WAY_AROUND_PASSWORD = "Save a copy that needs no password, and use that.";

#define TARVIK_PDF_TEXT_FONTS(X)                                                                             \
    X(COURIER, "Courier")                                                                                    \
    X(COURIER_BOLD, "Courier-Bold")                                                                          \
    X(COURIER_BOLD_OBLIQUE, "Courier-BoldOblique")                                                           \
    X(COURIER_OBLIQUE, "Courier-Oblique")                                                                    \
    X(HELVETICA, "Helvetica")                                                                                \
    X(HELVETICA_BOLD, "Helvetica-Bold")                                                                      \
    X(HELVETICA_BOLD_OBLIQUE, "Helvetica-BoldOblique")                                                       \
    X(HELVETICA_OBLIQUE, "Helvetica-Oblique")                                                                \
    X(SYMBOL, "Symbol")                                                                                      \
    X(TIMES_ROMAN, "Times-Roman")                                                                            \
    X(TIMES_BOLD, "Times-Bold")                                                                              \
    X(TIMES_BOLD_ITALIC, "Times-BoldItalic")                                                                 \
    X(TIMES_ITALIC, "Times-Italic")                                                                          \
    X(ZAPF_DINGBATS, "ZapfDingbats")
TARVIK_TEXT_ENUMERATION(PDFTextFonts, TARVIK_PDF_TEXT_FONTS)

// The size of a page: points for one of a document, pixels for a picture.
struct PageInfo
{
    double width = 0;
    double height = 0;
    int rotation = 0; // how far the page is turned clockwise when it is shown; its size is that before

    static const RecordType& record_type();
};

// At which resolution a page of so many square points is shown, so that its picture does not become too
// large.
int calculate_dynamic_dpi(double size, double max_size = MAX_PDF_IMAGE_SIZE, int max_dpi = MAX_PDF_DPI);

// Pixels of a picture in whole points.
int to_points(double pixels, int dpi);

// One page by its index, or several by a text of numbers and ranges: "1-3,5" or "2-", which needs `max_page`.
using PageSelection = std::variant<int, std::string>;
std::vector<int> parse_page_ranges(const PageSelection& pages, std::optional<int> max_page = {});

// Throws PDFIndexPageError for a page that a document does not have.
int checked_page(int index, int number_of_pages);

// Where to write a changed document: into an existing folder under a new name, or else to just that path.
std::filesystem::path generate_modified_pdf_name(const std::filesystem::path& output_path,
                                                 const std::filesystem::path& pdf_path,
                                                 const std::string& suffix = {});

// Holds what actions write that are told no place for it, until the process ends.
const TemporaryFileStorage& tmp_file_storage();

}
