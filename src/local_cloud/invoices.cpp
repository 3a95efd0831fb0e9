/*
 * Answers for one PDF with the data of its invoice, from a stored answer, from the text layer or
 * from recognition, in that order. Either kind of text is gathered as phrases in pixels, on pages
 * turned or straightened so that lines lie flat, and Text::place leads each area back to the page
 * as shown, in inches. A scan is read at two sizes and only what the two readings agree on is
 * kept. A third size is drawn only when a name is still missing.
 */
#include "local_cloud/invoices.h"

#include "local_cloud/invoices/agreement.h"
#include "local_cloud/invoices/reading.h"
#include "local_cloud/pixels/scan.h"
#include "tarvik/base/digest.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/base/files.h"
#include "tarvik/base/text.h"
#include "tarvik/pdf/extract_text.h"
#include "tarvik/pdf/file.h"
#include "tarvik/pdf/page_images.h"
#include "tarvik/run/temporary_file_storage.h"

#include <algorithm>
#include <map>

namespace tarvik::local_cloud {
namespace {

constexpr int DPI = 200;
constexpr double LARGER = 1.5;   // the second picture of a scan
constexpr double BETWEEN = 1.25; // and a third one, where the two spell names differently

// How a page is turned when it is shown. Lines that run up or down then are read as they were written.
class PageTurn
{
public:
    PageTurn() = default;
    // The page stays as it is unless tall words outnumber clearly wide ones; a tie changes
    // nothing. The page's rotation alone is not enough, because text may have been written to lie
    // flat on the turned page.
    PageTurn(const pdf::PageBox& page, const std::vector<BoundBox>& words)
    {
        auto runs_down = [](const BoundBox& word) { return word.height() > word.width(); };
        auto runs_right = [](const BoundBox& word) { return word.width() > 2 * word.height(); };
        if (!page.is_turned_sideways() ||
            std::ranges::count_if(words, runs_down) <= std::ranges::count_if(words, runs_right))
            return;
        rotation_ = page.rotation;
        // From points to pixels: a shown width of 842 points gives 842 * 200 / 72, cut to 2338.
        turned_side_ =
            static_cast<int>((rotation_ == 90 ? page.shown_width() : page.shown_height()) * DPI / 72);
    }

    // With rotation 90 and a side of 2338, a shown box of x 100 to 120 and y 300 to 500 becomes x
    // 300 to 500 and y 2218 to 2238, a flat line. done() leads it back to the same numbers.
    Area undone(const Area& shown) const
    {
        return rotation_ == 0 ? shown : rotation_ == 90 ? turned_left(shown) : turned_right(shown);
    }
    Area done(const Area& written) const
    {
        return rotation_ == 0 ? written : rotation_ == 90 ? turned_right(written) : turned_left(written);
    }

private:
    Area turned_right(const Area& a) const
    {
        return {turned_side_ - a.y_max, a.x_min, turned_side_ - a.y_min, a.x_max};
    }
    Area turned_left(const Area& a) const
    {
        return {a.y_min, turned_side_ - a.x_max, a.y_max, turned_side_ - a.x_min};
    }

    int rotation_ = 0;
    int turned_side_ = 0; // pixels
};

struct Text
{
    std::vector<Phrase> phrases;
    std::map<int, PageTurn> turns;
    std::map<int, Tilt> tilts; // of scans
    int dpi = DPI;

    void add(const std::vector<BoundBox>& words, int page, const Gaps& gaps)
    {
        for (Phrase& phrase : phrases_of(words, page, gaps))
            phrases.push_back(std::move(phrase));
    }
    // A page has a turn if it came from the text layer and a tilt if it came from a scan, never
    // both. Dividing by the dpi of this text makes areas from pictures of different sizes
    // comparable.
    cloud::PageBoundBox place(const Area& area, int page) const
    {
        auto turn = turns.find(page);
        auto tilt = tilts.find(page);
        Area shown = turn != turns.end()   ? turn->second.done(area)
                     : tilt != tilts.end() ? tilt->second.done(area)
                                           : area;
        auto inches = [this](int pixels) { return static_cast<double>(pixels) / dpi; };
        return {inches(shown.x_min), inches(shown.y_min), inches(shown.x_max), inches(shown.y_max), page};
    }
};

Text text_layer(const pdf::File& file)
{
    Text text;
    try {
        for (auto& [page, words] : extract_text(file, DPI).page_boxes) {
            const PageTurn& turn = text.turns[page] = PageTurn(file.page_box(page), words);
            for (BoundBox& word : words)
                static_cast<Area&>(word) = turn.undone(word);
            text.add(words, page, GAPS_IN_TEXT_LAYER);
        }
    } catch (const PDFTextExtractionError&) {
        // An empty text, not a partial one, sends read() on to recognition.
        return {};
    }
    return text;
}

// What recognition sees on the pages of a scan, drawn so many times as large as usual.
Text recognised_text(const std::filesystem::path& request, Detection& detection, double scale)
{
    // The limit on the image size grows with the square of the scale, the resolution with the
    // scale itself: 1.5 allows 2.25 times the size at 1.5 times the dpi.
    PageImages pages(request, scale * scale * MAX_PDF_IMAGE_SIZE, static_cast<int>(scale * MAX_PDF_DPI));
    Text text{.dpi = pages.dpi()};
    for (int page = 0; page < static_cast<int>(pages.size()); ++page) {
        const CleanScan scan = clean_scan(pages.page(static_cast<std::size_t>(page)).image(), pages.dpi());
        text.tilts[page] = scan.tilt;
        text.add(detection.words(scan.picture), page, GAPS_ON_PICTURE);
    }
    return text;
}

}

cloud::DocumentInvoiceV2 Invoices::read(const std::string& pdf, Detection& detection) const
{
    // A stored answer is returned before the PDF is opened, and detection is not used.
    if (folder_)
        if (auto known = *folder_ / (sha1_hex(pdf) + ".json"); std::filesystem::exists(known))
            return from_json<cloud::DocumentInvoiceV2>(read_file(known), known.string());
    // Declared before the file that is opened in it, so it is destroyed after that file.
    const TemporaryFileStorage folder;
    const std::filesystem::path request = folder.root_path() / "invoice.pdf";
    write_file(request, pdf);
    pdf::File file(request);
    cloud::DocumentInvoiceV2 document;
    for (int page = 0; page < file.number_of_pages(); ++page) {
        pdf::PageBox box = file.page_box(page);
        // Points become inches, the unit of Text::place.
        document.page_size.push_back({0, 0, box.shown_width() / 72, box.shown_height() / 72, page});
    }
    // The inner function refers to the text it was given, so that text has to live as long as the
    // lines may ask for places.
    auto lines_of = [](const Text& text) {
        return InvoiceLines(text.phrases, [&](const Area& area, int page) { return text.place(area, page); });
    };
    // One phrase in the text layer is enough to do without recognition.
    if (const Text text = text_layer(file); !text.phrases.empty()) {
        document.invoice_data = read_invoice(lines_of(text));
        return document;
    }
    const Text small = recognised_text(request, detection, 1),
               large = recognised_text(request, detection, LARGER);
    const InvoiceLines one = lines_of(small), other = lines_of(large);
    Spellings spellings;
    // Runs anew at each call, with the spellings gathered by then. Both sets of lines must
    // therefore be added before the first call.
    auto read = [&] { return agreed(read_invoice(one, &spellings), read_invoice(other, &spellings)); };
    spellings.add(one);
    spellings.add(other);
    document.invoice_data = read();
    if (!document.invoice_data->vendor->name || !document.invoice_data->customer->name) {
        // The third picture only adds spellings. The invoice is still read from the first two, now
        // with one more witness for each name.
        const Text between = recognised_text(request, detection, BETWEEN);
        spellings.add(lines_of(between));
        document.invoice_data = read();
    }
    return document;
}

}
