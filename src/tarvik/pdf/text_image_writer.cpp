#include "tarvik/pdf/text_image_writer.h"

#include "tarvik/base/text.h"
#include "tarvik/pdf/drawing.h"

#include <algorithm>

namespace tarvik {

namespace {

std::vector<BoundBox> boxes_of_words(const std::string& text, int x, int y, PDFTextFonts font, int font_size)
{
    std::vector<BoundBox> boxes;
    double offset = 0, blank = pdf::text_width(" ", font, font_size);
    for (const std::string& word : split(trim(text), " ")) {
        double width = pdf::text_width(word, font, font_size);
        if (!word.empty()) {
            int begin = static_cast<int>(x + offset), end = static_cast<int>(x + offset + width);
            BoundBox& box = boxes.emplace_back(begin, y, std::max(end, begin + 1), y + std::max(font_size, 1),
                                               TarvikCoreElementLabels::TEXT_ELEMENT, 1.0);
            box.text = word;
            box.text_type = BBoxExtraConstants::TEXT_TYPE_WORD;
        }
        offset += width + blank;
    }
    return boxes;
}

}

PDFTextImageWriter::PDFTextImageWriter(std::filesystem::path source_pdf, int dpi,
                                       std::filesystem::path file_storage)
    : current_(std::move(source_pdf)), dpi_(dpi), file_storage_(std::move(file_storage))
{
    if (!std::filesystem::is_directory(file_storage_))
        throw FileNotFoundError("File storage " + file_storage_.string() + " does not exist");
}

template <class Draw>
void PDFTextImageWriter::change(int page, Draw&& draw)
{
    pdf::File file(current_);
    checked_page(page, file.number_of_pages());
    draw_on_page(file, page, draw(file, file.page_box(page).shown_height()));
    std::filesystem::path changed = file_storage_ / ("modified_" + uuid4() + ".pdf");
    file.save(changed);
    current_ = changed;
    is_modified_ = true;
}

std::vector<BoundBox> PDFTextImageWriter::add_text_to_pdf(const std::string& text, int x, int y,
                                                          PDFTextFonts font, int font_size, int page)
{
    change(page, [&](pdf::File&, double page_height) {
        int size = to_points(font_size, dpi_);
        return pdf::text_drawing(text, to_points(x, dpi_), page_height - to_points(y, dpi_) - size, font,
                                 size);
    });
    return boxes_of_words(text, x, y, font, font_size);
}

void PDFTextImageWriter::add_image_to_pdf(const std::filesystem::path& path, int x, int y,
                                          const PicturePlace& place, int page)
{
    change(page, [&](pdf::File& file, double page_height) {
        pdf::Picture picture(file, path);
        double place_width = to_points(place.width.value_or(picture.width()), dpi_);
        double place_height = to_points(place.height.value_or(picture.height()), dpi_);
        double width = place_width, height = place_height;
        if (place.preserve_ratio) {
            double scale = std::min(place_width / picture.width(), place_height / picture.height());
            width = picture.width() * scale;
            height = picture.height() * scale;
        }
        return picture.drawing(to_points(x, dpi_) + (place_width - width) / 2,
                               page_height - to_points(y, dpi_) - (place_height + height) / 2, width, height);
    });
}

void PDFTextImageWriter::save_pdf(const std::filesystem::path& destination) const
{
    pdf::File(current_).save(destination);
}

}
