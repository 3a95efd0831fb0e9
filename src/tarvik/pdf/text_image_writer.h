#pragma once

#include "tarvik/geometry/bound_box.h"
#include "tarvik/pdf/common.h"

namespace tarvik {

struct PicturePlace
{
    std::optional<int> width, height; // nothing = as large as the picture
    bool preserve_ratio = true;       // then it stands in the middle of a place with other proportions
};

// Puts texts and pictures on the pages of a document, one after the other. Every change makes a new file in
// the storage; the source stays as it is. Places are pixels of the pages' pictures.
class PDFTextImageWriter
{
public:
    // Throws FileNotFoundError when the storage is no folder.
    PDFTextImageWriter(std::filesystem::path source_pdf, int dpi, std::filesystem::path file_storage);

    // Gives the boxes of its words.
    std::vector<BoundBox> add_text_to_pdf(const std::string& text, int x, int y,
                                          PDFTextFonts font = PDFTextFonts::TIMES_ROMAN, int font_size = 12,
                                          int page = 0);

    void add_image_to_pdf(const std::filesystem::path& image, int x, int y, const PicturePlace& place = {},
                          int page = 0);

    bool is_modified() const { return is_modified_; }
    const std::filesystem::path& current_file() const { return current_; }
    void save_pdf(const std::filesystem::path& destination) const;

private:
    template <class Draw>
    void change(int page, Draw&& draw);

    std::filesystem::path current_;
    const int dpi_;
    const std::filesystem::path file_storage_;
    bool is_modified_ = false;
};

}
