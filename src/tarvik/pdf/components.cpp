#include "tarvik/pdf/components.h"

#include "tarvik/base/content_limit.h"
#include "tarvik/base/text.h"
#include "tarvik/pdf/embedded_images.h"
#include "tarvik/pdf/extract_text.h"
#include "tarvik/pdf/page_images.h"
#include "tarvik/recognition/recognition_service.h"
#include "tarvik/robot/service_factory.h"

#include <algorithm>
#include <fmt/format.h>
#include <qpdf/QPDFEmbeddedFileDocumentHelper.hh>
#include <qpdf/QPDFPageObjectHelper.hh>

namespace tarvik {

namespace {

std::string text_in(QPDFObjectHandle object)
{
    return object.isString() ? valid_utf8(object.getUTF8Value()) : std::string();
}

TarvikLoggerAdapter logger()
{
    return get_logger("core.actions.documents.pdf.extract.utils");
}

// Who wants the texts of a file shall get them, whatever else it holds.
std::vector<PDFAttachment> read_attachments(const pdf::File& file, const std::filesystem::path& path)
{
    constexpr std::uint64_t USUAL = 250'000'000, USUAL_PACKING = 50;
    std::uint64_t left = USUAL + USUAL_PACKING * file.size();
    std::vector<PDFAttachment> attachments;
    QPDFEmbeddedFileDocumentHelper embedded(file.objects());
    for (auto& [key, attachment] : embedded.getEmbeddedFiles()) {
        const std::string name = valid_utf8(attachment->getFilename());
        try {
            const ContentLimit limit(left);
            QPDFObjectHandle content = attachment->getEmbeddedFileStream();
            left -= pdf::stream_size(content);
            attachments.push_back({name, OpaqueMember(pdf::stream_bytes(content))});
        } catch (const PDFError&) {
            logger().warning(fmt::format("Left out the attachment '{}' of {}, which would fill the memory.",
                                         name, path.filename().string()));
        }
    }
    return attachments;
}

void read_comments(QPDFObjectHandle page, std::vector<PDFComment>& comments)
{
    QPDFObjectHandle annotations = page.getKey("/Annots");
    if (!annotations.isArray())
        return;
    for (QPDFObjectHandle annotation : annotations.getArrayAsVector())
        if (std::string text = text_in(annotation.getKeyIfDict("/Contents")); !text.empty())
            comments.push_back({std::move(text), text_in(annotation.getKeyIfDict("/T"))});
}

// Reads the pictures of a file and remembers why some were left out.
class ImageReader
{
public:
    std::vector<OpaqueMember<cv::Mat>> read(QPDFObjectHandle page)
    {
        std::vector<OpaqueMember<cv::Mat>> images;
        for (QPDFObjectHandle object :
             pdf::get_images_recursive(QPDFPageObjectHelper(page).getAttribute("/Resources", false))) {
            try {
                if (!ContentLimit::allows(bytes_))
                    throw ValueError(std::string("The pictures of this file are too large: ") +
                                     ContentLimit::REASON);
                cv::Mat image = pdf::decode_image(object);
                bytes_ += image.total() * image.elemSize();
                images.push_back(std::move(image));
            } catch (const Error& error) {
                skip(error_name(error) + ": " + error.message());
            }
        }
        return images;
    }

    void warn_of_skipped(const std::filesystem::path& file) const
    {
        int total = 0;
        std::vector<std::string> reasons;
        for (const auto& [reason, count] : skipped_) {
            total += count;
            reasons.push_back(fmt::format("{} (x{})", reason, count));
        }
        if (total > 0)
            logger().warning(fmt::format("Skipped {} undecodable embedded image(s) in {}: {}", total,
                                         file.filename().string(), join(reasons, ", ")));
    }

private:
    void skip(const std::string& reason)
    {
        auto known = std::ranges::find(skipped_, reason, &std::pair<std::string, int>::first);
        if (known == skipped_.end())
            known = skipped_.insert(known, {reason, 0});
        ++known->second;
    }

    std::size_t bytes_ = 0;
    std::vector<std::pair<std::string, int>> skipped_; // in the order of their first occurrence
};

void check_pages(PDFComponents& components, Problems& problems)
{
    if (!std::ranges::equal(components.page_boxes, components.images, {},
                            &std::pair<const int, std::vector<BoundBox>>::first,
                            [](const auto& page) { return page.first; }))
        problems.add("Page indexes for boxes and images do not match");
    else if (components.page_boxes.size() != static_cast<std::size_t>(components.number_of_pages))
        problems.add("Number of pages does not match number of extracted pages");
}

Value texts_of(const PDFComponents& components)
{
    ValueMap texts;
    for (const auto& [page, boxes] : components.page_boxes) {
        ValueList list;
        for (const BoundBox& box : boxes)
            list.push_back(box.text);
        texts.set(page, std::move(list));
    }
    return texts;
}

}

std::string PDFAttachment::text_form() const
{
    return fmt::format("PDFAttachment(name={}, size={})", name, (*content).size());
}

ByPage<std::vector<BoundBox>> extract_ocr_texts(ServiceFactory& services,
                                                const std::filesystem::path& pdf_path, int max_dpi)
{
    PageImages pages(pdf_path, MAX_PDF_IMAGE_SIZE, max_dpi);
    ByPage<std::vector<BoundBox>> words;
    int index = 0;
    for (const Screen& page : pages.all())
        words[index++] = services.recognition_service()->get_raw_data(page, true, false).data->ocr_data;
    ++services.metrics_storage()->pdf_ocr;
    return words;
}

ByPage<std::vector<BoundBox>> extract_digital_texts(ServiceFactory& services, const pdf::File& file, int dpi,
                                                    const DigitalTextOptions& options)
{
    ByPage<std::vector<BoundBox>> words;
    try {
        words =
            extract_text(file, dpi, {.strategy = options.strategy.get(), .skip_chars = options.skip_chars})
                .page_boxes;
    } catch (const PDFError&) {
        return {};
    } catch (const ValueError&) {
        return {};
    }
    if (std::ranges::all_of(words, [](const auto& page) { return page.second.empty(); }))
        return {};
    ++services.metrics_storage()->pdf_digital;
    return words;
}

PDFComponents extract_digital_data(ServiceFactory& services, const std::filesystem::path& pdf_path,
                                   const ExtractOptions& options)
{
    pdf::File file(pdf_path);
    PDFComponents found{.number_of_pages = file.number_of_pages()};
    ImageReader images;
    pdf::with_pdf_errors([&] {
        found.file_attachments = read_attachments(file, pdf_path);
        for (int page = 0; page < found.number_of_pages; ++page) {
            read_comments(file.page(page), found.comments);
            auto& own = found.images[page];
            if (options.with_images)
                own = images.read(file.page(page));
        }
    });
    images.warn_of_skipped(pdf_path);

    int dpi = options.dpi.value_or(0);
    if (dpi == 0)
        dpi = found.number_of_pages > 0 ? calculate_dynamic_dpi(file.page_box(0).area()) : MAX_PDF_DPI;
    found.page_boxes = extract_digital_texts(services, file, dpi, options);
    found.is_digital = !found.page_boxes.empty();
    for (int page = 0; page < found.number_of_pages; ++page)
        found.page_boxes[page];
    return found;
}

PDFComponents extract_pdf_data(ServiceFactory& services, const std::filesystem::path& pdf_path,
                               const ExtractOptions& options)
{
    PDFComponents found = extract_digital_data(services, pdf_path, options);
    if (!found.is_digital && options.no_ocr_fallback)
        throw PDFError("Digital text extraction failed and OCR fallback is disabled.");
    if (!found.is_digital) {
        int dpi = options.dpi.value_or(0);
        found.page_boxes = extract_ocr_texts(services, pdf_path, dpi > 0 ? dpi : MAX_PDF_DPI);
    }
    return found;
}

TARVIK_PLAIN_RECORD(PDFComment, text, author)
TARVIK_PLAIN_RECORD(PDFAttachment, name, content)

const RecordType& PDFComponents::record_type()
{
    static const RecordType type =
        RecordBuilder<PDFComponents>("PDFComponents")
            .fields(TARVIK_MEMBERS(PDFComponents, page_boxes, comments, file_attachments, images))
            .field("number_of_pages", &PDFComponents::number_of_pages)
            .min(0)
            .field("is_digital", &PDFComponents::is_digital)
            .computed("texts", texts_of)
            .after(check_pages);
    return type;
}

}
