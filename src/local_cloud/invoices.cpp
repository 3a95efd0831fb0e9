#include "local_cloud/invoices.h"

#include "local_cloud/invoice_reading.h"
#include "tarvik/base/digest.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/base/files.h"
#include "tarvik/base/text.h"
#include "tarvik/pdf/extract_text.h"
#include "tarvik/pdf/file.h"
#include "tarvik/pdf/page_images.h"

namespace tarvik::local_cloud {
namespace {

constexpr int DPI = 200;

// The file of a request, for as long as it is read.
class RequestFile
{
public:
    explicit RequestFile(const std::string& bytes)
        : path_(std::filesystem::temp_directory_path() / ("tarvik-cloud-" + uuid4() + ".pdf"))
    {
        write_file(path_, bytes);
    }
    ~RequestFile()
    {
        std::error_code ignored;
        std::filesystem::remove(path_, ignored);
    }
    RequestFile(const RequestFile&) = delete;
    RequestFile& operator=(const RequestFile&) = delete;

    const std::filesystem::path& path() const { return path_; }

private:
    const std::filesystem::path path_;
};

void add(std::vector<Phrase>& phrases, const std::vector<BoundBox>& words, int page)
{
    for (Phrase& phrase : phrases_of(words, page))
        phrases.push_back(std::move(phrase));
}

// The text layer, or what recognition sees on the pages of a scan. Gives the pixels an inch.
int collect_phrases(const RequestFile& request, const pdf::File& file, Detection& detection,
                    std::vector<Phrase>& phrases)
{
    try {
        for (const auto& [page, words] : extract_text(file, DPI).page_boxes)
            add(phrases, words, page);
    } catch (const PDFTextExtractionError&) {
        phrases.clear();
    }
    if (!phrases.empty())
        return DPI;
    PageImages pages(request.path());
    for (int page = 0; page < file.number_of_pages(); ++page)
        add(phrases, detection.words(pages.page(static_cast<std::size_t>(page)).image()), page);
    return pages.dpi();
}

}

cloud::DocumentInvoiceV2 Invoices::read(const std::string& pdf, Detection& detection) const
{
    if (folder_)
        if (auto known = *folder_ / (sha1_hex(pdf) + ".json"); std::filesystem::exists(known))
            return from_json<cloud::DocumentInvoiceV2>(read_file(known), known.string());
    RequestFile request(pdf);
    pdf::File file(request.path());
    cloud::DocumentInvoiceV2 document;
    for (int page = 0; page < file.number_of_pages(); ++page) {
        pdf::PageBox box = file.page_box(page);
        document.page_size.push_back({0, 0, box.shown_width() / 72, box.shown_height() / 72, page});
    }
    std::vector<Phrase> phrases;
    int dpi = collect_phrases(request, file, detection, phrases);
    document.invoice_data = read_invoice(phrases, dpi);
    return document;
}

}
