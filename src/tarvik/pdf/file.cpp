/*
 * Opens PDF files through qpdf, or starts empty ones, and hands out their pages, page boxes and
 * unpacked streams. A File keeps the bytes, the qpdf object and a list of pages, which has to be
 * fetched again whenever the document changes. The free functions read single entries and give a
 * default or nothing for a wrong type, so callers need not check types first. Streams go through a
 * pipeline that stops at the content limit.
 */
#include "tarvik/pdf/file.h"

#include "tarvik/base/content_limit.h"
#include "tarvik/base/files.h"
#include "tarvik/pdf/packed_streams.h"

#include <algorithm>
#include <qpdf/Buffer.hh>
#include <qpdf/Pipeline.hh>
#include <qpdf/QPDFPageObjectHelper.hh>
#include <qpdf/QPDFWriter.hh>

namespace tarvik::pdf {

namespace {

constexpr PageBox LETTER{0, 0, 612, 792, 0}; // what readers show when a page does not tell its size

// Unpacked streams can be a thousand times as large as the file.
class BoundedBytes : public Pipeline
{
public:
    // With `are_kept` false the bytes are only counted, but the limit holds all the same.
    explicit BoundedBytes(bool are_kept = true) : Pipeline("bytes", nullptr), are_kept_(are_kept) {}

    void write(const unsigned char* data, std::size_t length) override
    {
        // Counted before anything is stored, so the piece that goes over the limit is never
        // appended.
        size += length;
        is_too_large |= !ContentLimit::allows(size);
        if (is_too_large)
            throw PDFError(STREAM_TOO_LARGE); // qpdf stops then, but keeps the error
        if (are_kept_)
            bytes.append(reinterpret_cast<const char*>(data), length);
    }
    void finish() override {}

    std::string bytes;
    std::size_t size = 0;
    bool is_too_large = false;

private:
    const bool are_kept_;
};

// False means that the object is no stream or that qpdf could not apply its filters up to `level`.
// In the second case `unpacked` may hold the bytes still packed, so callers must not use them.
bool unpack(QPDFObjectHandle object, qpdf_stream_decode_level_e level, BoundedBytes& unpacked)
{
    if (!object.isStream())
        return false;
    bool is_unpacked = false;
    with_pdf_errors([&] { object.pipeStreamData(&unpacked, &is_unpacked, 0, level, true); });
    if (unpacked.is_too_large)
        throw PDFError(STREAM_TOO_LARGE);
    return is_unpacked;
}

// Any two opposite corners will do: [612 792 0 0] gives x 0, y 0, width 612, height 792. A box
// without an area counts as missing.
std::optional<PageBox> rectangle(QPDFObjectHandle object)
{
    auto sides = numbers_in(object);
    if (sides.size() != 4)
        return {};
    auto [left, right] = std::minmax({sides[0], sides[2]});
    auto [bottom, top] = std::minmax({sides[1], sides[3]});
    if (left == right || bottom == top)
        return {};
    return PageBox{left, bottom, right - left, top - bottom};
}

// Boxes that only touch have no common part. From 0 to 612 and from 500 to 700 leave 500 to 612, a
// width of 112.
std::optional<PageBox> common_part(const PageBox& a, const PageBox& b)
{
    double left = std::max(a.x, b.x), right = std::min(a.x + a.width, b.x + b.width);
    double bottom = std::max(a.y, b.y), top = std::min(a.y + a.height, b.y + b.height);
    if (left >= right || bottom >= top)
        return {};
    return PageBox{left, bottom, right - left, top - bottom};
}

}

// qpdf reads from `bytes_` without copying it, so the string must stay unchanged and outlive
// `qpdf_`. The order of the members sees to that, as the last one is destroyed first.
File::File(const std::filesystem::path& path, const std::string& password)
    : bytes_(read_file(path)), qpdf_(std::make_unique<QPDF>())
{
    check_packed_streams(bytes_);
    with_pdf_errors([&] {
        qpdf_->setSuppressWarnings(true);
        qpdf_->processMemoryFile(path.c_str(), bytes_.data(), bytes_.size(), password.c_str());
        pages_ = qpdf_->getAllPages();
    });
}

File::File() : qpdf_(std::make_unique<QPDF>())
{
    qpdf_->emptyPDF();
}

// The crop box counts only where it lies on the paper; if it is missing, empty or wholly outside,
// the whole paper is shown.
PageBox File::page_box(int index) const
{
    QPDFPageObjectHelper page(this->page(index));
    PageBox paper = rectangle(page.getAttribute("/MediaBox", false)).value_or(LETTER);
    PageBox box =
        common_part(paper, rectangle(page.getAttribute("/CropBox", false)).value_or(paper)).value_or(paper);
    // Clamped first, because converting a double that does not fit into an int is undefined.
    int rotation = static_cast<int>(std::clamp(number_in(page.getAttribute("/Rotate", false)), -1e6, 1e6));
    // Brings any turn into 0 to 270: -90 gives -1, then 3, so 270; 450 gives 5, then 1, so 90. Odd
    // angles such as 45 become 0.
    box.rotation = (rotation / 90 % 4 + 4) % 4 * 90;
    return box;
}

void File::add_page(QPDFObjectHandle page)
{
    with_pdf_errors([&] {
        qpdf_->addPage(page, false);
        pages_ = qpdf_->getAllPages();
    });
}

// The document is written to memory first, so an error of qpdf leaves a file already at `path` as
// it was.
void File::save(const std::filesystem::path& path) const
{
    with_pdf_errors([&] {
        QPDFWriter writer(*qpdf_);
        writer.setOutputMemory();
        writer.write();
        auto buffer = writer.getBufferSharedPointer();
        write_file(path, {reinterpret_cast<const char*>(buffer->getBuffer()), buffer->getSize()});
    });
}

double number_in(QPDFObjectHandle object, double otherwise)
{
    double number = otherwise;
    return object.getValueAsNumber(number) ? number : otherwise;
}

// An item that is no number becomes 0 instead of being left out, so the others keep their places.
std::vector<double> numbers_in(QPDFObjectHandle object)
{
    std::vector<double> numbers;
    if (object.isArray())
        for (QPDFObjectHandle item : object.getArrayAsVector())
            numbers.push_back(number_in(item));
    return numbers;
}

std::string name_in(QPDFObjectHandle object)
{
    return object.isName() ? object.getName().substr(1) : std::string();
}

std::string stream_bytes(QPDFObjectHandle object, qpdf_stream_decode_level_e level)
{
    BoundedBytes unpacked;
    return unpack(object, level, unpacked) ? std::move(unpacked.bytes) : std::string();
}

std::size_t stream_size(QPDFObjectHandle object)
{
    BoundedBytes unpacked(false);
    return unpack(object, qpdf_dl_specialized, unpacked) ? unpacked.size : 0;
}

}
