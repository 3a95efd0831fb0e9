/*
 * Reads text and page images out of PDF files, with recognition as the fallback when the text
 * layer gives nothing. Some actions hand their fields straight to the shared PDF functions. The
 * structured ones first gather the characters of each chosen page, from the text layer or from
 * recognition, and then build texts, words and lines from them in the same way. The choice between
 * the two sources is made once for the whole document, not page by page.
 */
#include "tarvik/pdf/extract.h"

#include "tarvik/base/text.h"
#include "tarvik/pdf/extract_text.h"
#include "tarvik/pdf/straighten.h"
#include "tarvik/recognition/recognition_service.h"

#include <algorithm>
#include <numeric>

namespace tarvik {

using structured::Char;

ByPage<std::vector<BoundBox>> PDFExtractTextBoxes::execute(ServiceFactory& services) const
{
    // An empty result means that there is no usable text layer, and it leads to recognition just
    // as the flag does.
    if (!force_ocr)
        if (auto words = extract_digital_texts(services, pdf::File(pdf_path), dpi); !words.empty())
            return words;
    return extract_ocr_texts(services, pdf_path, dpi);
}

PDFComponents PDFExtractComponents::execute(ServiceFactory& services) const
{
    return extract_pdf_data(services, pdf_path);
}

std::vector<Screen> PDFConvertToImage::execute(ServiceFactory&) const
{
    return convert_pdf_to_images(pdf_path, max_size, max_dpi).images;
}

std::vector<Screen> PDFAutoRotatePages::execute(ServiceFactory&) const
{
    PageImages pages(pdf_path);
    // The step is set before all() asks for the pages, so that it applies to them.
    pages.after_drawing(straightened);
    return pages.all();
}

namespace {

struct PageCharacters
{
    int index;
    int width, height; // pixels of the page's picture
    std::vector<Char> characters;
};

// Gives indexes from 0: without a selection, a file of 3 pages yields 0, 1, 2. A selection keeps
// the order in which it was parsed.
std::vector<int> chosen_pages(const std::optional<PageSelection>& pages, int number_of_pages)
{
    std::vector<int> indexes;
    if (pages) {
        indexes = parse_page_ranges(*pages, number_of_pages);
    } else {
        indexes.resize(static_cast<std::size_t>(number_of_pages));
        std::iota(indexes.begin(), indexes.end(), 0);
    }
    for (int index : indexes)
        checked_page(index, number_of_pages);
    return indexes;
}

// Nothing when the document has no text layer that can be used.
ByPage<std::vector<Char>> digital_characters(const pdf::File& file, int dpi,
                                             const StructuredTextOptions& options)
{
    ByPage<std::vector<Char>> pages;
    try {
        // The whole file is read, not just the chosen pages, so text on a page outside the
        // selection also counts as a text layer. The strategy is lent as a plain pointer and stays
        // owned by the options.
        pages = extract_text(file, dpi,
                             {.strategy = options.strategy.get(),
                              .skip_chars = options.skip_chars.value_or(std::vector<std::string>()),
                              .collect_chars = true})
                    .page_chars;
    } catch (const PDFError&) {
    } catch (const ValueError&) {
    }
    // Entries without characters do not count, so a map full of empty pages is returned as an
    // empty one. A single character on one page is enough to keep them all.
    bool has_text = std::ranges::any_of(pages, [](const auto& page) { return !page.second.empty(); });
    return has_text ? std::move(pages) : ByPage<std::vector<Char>>();
}

std::vector<PageCharacters> characters_of_pages(ServiceFactory& services,
                                                const std::filesystem::path& pdf_path,
                                                const StructuredTextOptions& options)
{
    // Needed even when the text layer is used, since the number of pages and the resolution come
    // from here.
    PageImages images(pdf_path, MAX_PDF_IMAGE_SIZE, options.dpi);
    const std::vector<int> indexes = chosen_pages(options.pages, static_cast<int>(images.size()));
    ByPage<std::vector<Char>> digital;
    std::optional<pdf::File> file;
    // The same resolution, images.dpi() and not options.dpi, places the characters and measures
    // the pages below; with two different values the characters would not fit their page. The file
    // is opened only here, so it is set whenever the map has entries.
    if (!options.force_ocr && !indexes.empty())
        digital = digital_characters(file.emplace(pdf_path), images.dpi(), options);

    std::vector<PageCharacters> pages;
    for (int index : indexes) {
        // Decided by the map as a whole: once it holds text, a scanned page in the same document
        // stays without characters instead of being recognised.
        if (digital.empty()) {
            Screen image = images.page(static_cast<std::size_t>(index));
            auto words = services.recognition_service()->get_raw_data(image, true, false).data->ocr_data;
            pages.push_back({index, image.width(), image.height(), structured::ocr_boxes_to_chars(words)});
        } else {
            pdf::PageBox box = file->page_box(index); // whose picture nobody needs
            auto pixels = [&](double points) {
                // A point is 1/72 inch. At 200 dpi, 595 points are 1652.8 pixels, rounded to 1653;
                // a tiny page still gets 1 pixel.
                return std::max(1, static_cast<int>(points * images.dpi() / 72 + 0.5));
            };
            pages.push_back(
                {index, pixels(box.shown_width()), pixels(box.shown_height()), std::move(digital[index])});
        }
    }
    return pages;
}

}

std::vector<std::string> extract_text_per_page(ServiceFactory& services,
                                               const std::filesystem::path& pdf_path,
                                               const StructuredTextOptions& options)
{
    std::vector<std::string> texts;
    // A page without characters still adds an entry, so the results line up with the chosen pages.
    for (const PageCharacters& page : characters_of_pages(services, pdf_path, options))
        texts.push_back(structured::extract_text(page.characters, true));
    return texts;
}

std::vector<structured::PageText> build_pages_from_pdf(ServiceFactory& services,
                                                       const std::filesystem::path& pdf_path,
                                                       const StructuredTextOptions& options)
{
    std::vector<structured::PageText> pages;
    for (const PageCharacters& page : characters_of_pages(services, pdf_path, options))
        pages.push_back({page.index, page.width, page.height, structured::extract_text(page.characters),
                         structured::extract_words(page.characters),
                         structured::extract_lines(page.characters)});
    return pages;
}

std::string PDFExtractStructuredText::execute(ServiceFactory& services) const
{
    // The action is itself the options, through its second base. Three pages give two form feeds,
    // and empty pages keep theirs, so splitting at them finds each page again.
    return join(extract_text_per_page(services, pdf_path, *this), "\f");
}

TARVIK_PLAIN_RECORD(PDFExtractTextBoxes, pdf_path, force_ocr, dpi)
TARVIK_PLAIN_RECORD(PDFExtractComponents, pdf_path)
TARVIK_PLAIN_RECORD(PDFConvertToImage, pdf_path, max_size, max_dpi)
TARVIK_PLAIN_RECORD(PDFAutoRotatePages, pdf_path)
const RecordType& PDFExtractStructuredText::record_type()
{
    // Built once, at the first call. The inherited options are listed by name, so a new one has to
    // be added here to become part of the record.
    static const RecordType type = RecordBuilder<PDFExtractStructuredText>("PDFExtractStructuredText")
                                       .fields(TARVIK_MEMBERS(PDFExtractStructuredText, pdf_path, dpi,
                                                              skip_chars, strategy, force_ocr, pages));
    return type;
}

}
