/*
 * Stamps text or a picture on pages of a PDF file, or merges files into one, and returns the path
 * of the new file. Both stamps work out their size in pixels and hand stamped_copy a function that
 * makes the drawing for one page. stamped_copy calls it for each chosen page, after a check of the
 * place, and saves only when all pages are done, so an error on one page means that nothing is
 * saved.
 */
#include "tarvik/pdf/modify.h"

#include "tarvik/base/host.h"
#include "tarvik/base/text.h"
#include "tarvik/pdf/drawing.h"
#include "tarvik/text/normalize.h"

#include <algorithm>
#include <fmt/format.h>

namespace tarvik {

namespace {

std::string printed_pages(const PageSelection& pages)
{
    auto* index = std::get_if<int>(&pages);
    return index ? std::to_string(*index) : std::get<std::string>(pages);
}

std::vector<int> chosen_pages(const PageSelection& pages, int number_of_pages)
{
    std::vector<int> indexes = parse_page_ranges(pages, number_of_pages);
    // Indexes count from 0. Of 10 pages, -1 becomes 9, while -11 becomes -1 and is left to
    // checked_page.
    if (std::holds_alternative<int>(pages) && indexes[0] < 0)
        indexes[0] += number_of_pages; // -1 is the last one
    for (int index : indexes)
        checked_page(index, number_of_pages);
    return indexes;
}

struct Size
{
    double width, height;
};

// All in pixels. Throws ValueError for a stamp that nobody would see.
void check_is_on_page(std::array<int, 2> place, Size stamp, int page, Size page_size)
{
    auto [x, y] = place;
    // A stamp may stick out as long as a part can be on the page: x = -50 passes with a width of
    // 60, but throws with 40.
    if (x >= page_size.width || y >= page_size.height || x + stamp.width < 0 || y + stamp.height < 0)
        throw ValueError(
            fmt::format("The place ({}, {}) is outside of page {}, which has {:.0f} x {:.0f} pixels.", x, y,
                        page + 1, page_size.width, page_size.height));
}

// `size` is that of the stamp in pixels. `draw` gets the resolution in which the page is shown, and its
// height in points.
template <class Stamp, class Draw>
std::filesystem::path stamped_copy(pdf::File& file, const Stamp& stamp, Size size, Draw&& draw)
{
    for (int index : chosen_pages(stamp.page_index, file.number_of_pages())) {
        pdf::PageBox box = file.page_box(index);
        // The resolution depends on the page's area, so the same pixels can mean another place on
        // a page of another size. It has to be worked out anew for each.
        int dpi = calculate_dynamic_dpi(box.area());
        bool is_turned = !stamp.compensate_page_rotation;
        // The measures must fit the `is_turned` that draw_on_page gets: those of the box itself if
        // true, those of the page as shown otherwise.
        Size page = is_turned ? Size{box.width, box.height} : Size{box.shown_width(), box.shown_height()};
        check_is_on_page(stamp.coordinates, size, index, {page.width * dpi / 72, page.height * dpi / 72});
        draw_on_page(file, index, draw(dpi, page.height),
                     stamp.as_underlay ? pdf::Layer::under : pdf::Layer::over, is_turned);
    }
    std::filesystem::path target = generate_modified_pdf_name(
        stamp.output_path ? *stamp.output_path : tmp_file_storage().unique_folder(), stamp.pdf_path);
    file.save(target);
    return target;
}

// The picture's size, made smaller or larger as a whole until it fits. A side without a wish keeps its
// length.
std::array<int, 2> fitted(const pdf::Picture& picture, std::optional<int> width, std::optional<int> height)
{
    // The smaller ratio wins, so that both sides fit: 100 x 50 into 200 x 200 gives min(2, 4) = 2,
    // thus 200 x 100. Fractions of a pixel are dropped.
    double scale = std::min(width ? *width / double(picture.width()) : 1.0,
                            height ? *height / double(picture.height()) : 1.0);
    return {static_cast<int>(picture.width() * scale), static_cast<int>(picture.height() * scale)};
}

}

std::filesystem::path PDFAddText::execute(ServiceFactory&) const
{
    logger().info(fmt::format("-> Add text '{}' to the PDF file '{}' on pages {}", text_to_add.get(),
                              pdf_path.get().string(), printed_pages(page_index)));
    pdf::File file(pdf_path);
    // Converted before it is measured, so that the width belongs to the very text that is drawn.
    std::string text = to_ascii(text_to_add.get());
    Size shown{pdf::text_width(text, font, font_size), static_cast<double>(font_size)};
    return stamped_copy(file, *this, shown, [&](int dpi, double page_height) {
        // The font size is in pixels, like the coordinates, and becomes points for each page's
        // resolution. Coordinates count down from the top, PDF counts up from the bottom: with a
        // page height of 800, a place 50 points down and a size of 12, the text starts at 738.
        int size = to_points(font_size, dpi);
        return pdf::text_drawing(text, to_points(coordinates.get()[0], dpi),
                                 page_height - to_points(coordinates.get()[1], dpi) - size, font, size);
    });
}

std::filesystem::path PDFAddImage::execute(ServiceFactory&) const
{
    logger().info(fmt::format("-> Add image '{}' to the PDF file '{}' on pages {}", image_path.get().string(),
                              pdf_path.get().string(), printed_pages(page_index)));
    pdf::File file(pdf_path);
    // Made once for the file, before the pages are gone through; each page then gets only a
    // drawing of it.
    const pdf::Picture picture(file, image_path);
    // Without preserve_ratio a missing side keeps the picture's own length, even when the other
    // one changes.
    auto size = preserve_ratio
                    ? fitted(picture, width, height)
                    : std::array{width.value_or(picture.width()), height.value_or(picture.height())};
    Size shown{static_cast<double>(size[0]), static_cast<double>(size[1])};
    return stamped_copy(file, *this, shown, [&](int dpi, double page_height) {
        int shown_height = to_points(size[1], dpi);
        return picture.drawing(to_points(coordinates.get()[0], dpi),
                               page_height - to_points(coordinates.get()[1], dpi) - shown_height,
                               to_points(size[0], dpi), shown_height);
    });
}

std::filesystem::path PDFMergeFiles::execute(ServiceFactory&) const
{
    return merge_files_into_pdf(files, output_path ? *output_path : tmp_file_storage().unique_folder());
}

TARVIK_PLAIN_RECORD(PDFAddText, pdf_path, text_to_add, coordinates, font, font_size, page_index, output_path,
                    as_underlay, compensate_page_rotation)
TARVIK_PLAIN_RECORD(PDFAddImage, pdf_path, image_path, coordinates, width, height, page_index, preserve_ratio,
                    output_path, as_underlay, compensate_page_rotation)
TARVIK_PLAIN_RECORD(PDFMergeFiles, files, output_path)

std::filesystem::path merge_files_into_pdf(const std::vector<std::filesystem::path>& files,
                                           const std::filesystem::path& output_path)
{
    pdf::File merged;
    std::vector<std::unique_ptr<pdf::File>> sources; // must live until the end
    for (const std::filesystem::path& path : files) {
        std::string kind = ascii_lower(path.extension().string());
        if (kind == ".pdf") {
            const pdf::File& source = *sources.emplace_back(std::make_unique<pdf::File>(path));
            for (int index = 0; index < source.number_of_pages(); ++index)
                merged.add_page(source.page(index));
        } else if (kind == ".png" || kind == ".jpg" || kind == ".jpeg") {
            pdf::Picture picture(merged, path);
            // The page takes the picture's pixel counts as its measures, and the picture fills it
            // from corner to corner.
            add_page(merged, picture.width(), picture.height(),
                     picture.drawing(0, 0, picture.width(), picture.height()));
        } else {
            // Such a file is left out with a warning, and the merging goes on.
            warn("Unsupported file format: " + path.string());
        }
    }
    // Also guards files.front() below: an empty list has given no pages and ends here. The new
    // name comes from the first file, even if that one was left out.
    if (merged.number_of_pages() == 0)
        throw ValueError("There is nothing to merge: give PDF, PNG or JPEG files.");
    std::filesystem::path target = generate_modified_pdf_name(output_path, files.front());
    merged.save(target);
    return target;
}

}
