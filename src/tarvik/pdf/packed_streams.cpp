#include "tarvik/pdf/packed_streams.h"

#include "tarvik/base/content_limit.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/pdf/file.h"

#include <algorithm>
#include <optional>
#include <set>

namespace tarvik::pdf {

const std::string STREAM_TOO_LARGE =
    std::string("A stream of this PDF file is too large: ") + ContentLimit::REASON + ".";

namespace {

constexpr std::size_t MEMORY_FOR_A_BYTE = 10; // of the objects and drawings that a text describes
constexpr std::size_t USUAL_PACKING = 50;     // the most that honest files are packed, in each byte
constexpr std::size_t HARMLESS = 32'768;      // bytes: packed once, they unpack to some 30 MB at most

struct PackedStream
{
    std::string_view dictionary, bytes;
};

// Counts what a stream unpacks to, up to what is too much.
class Count : public Pipeline
{
public:
    explicit Count(std::size_t packed) : Pipeline("count", nullptr), packed_(packed) {}

    void write(const unsigned char*, std::size_t length) override
    {
        unpacked_ += length;
        is_too_large |=
            !ContentLimit::allows(unpacked_ * MEMORY_FOR_A_BYTE, packed_ * USUAL_PACKING * MEMORY_FOR_A_BYTE);
        if (is_too_large)
            throw PDFError(STREAM_TOO_LARGE); // qpdf stops then, but keeps the error
    }
    void finish() override {}

    bool is_too_large = false;

private:
    const std::size_t packed_;
    std::size_t unpacked_ = 0;
};

// The next stream from this place on, which moves behind it.
std::optional<PackedStream> next_stream(std::string_view file, std::size_t& at)
{
    constexpr std::string_view BEGIN = "stream", END = "endstream";
    std::size_t begin = file.find(BEGIN, at);
    if (begin == file.npos)
        return {};
    std::size_t object = file.substr(at, begin - at).rfind("obj");
    std::string_view dictionary =
        object == file.npos ? std::string_view() : file.substr(at + object + 3, begin - at - object - 3);
    begin += BEGIN.size();
    begin += file.substr(begin, 1) == "\r" ? 1 : 0;
    begin += file.substr(begin, 1) == "\n" ? 1 : 0;
    std::size_t end = std::min(file.find(END, begin), file.size());
    at = std::min(end + END.size(), file.size());
    return PackedStream{dictionary, file.substr(begin, end - begin)};
}

bool may_be_too_large(const PackedStream& stream)
{
    std::size_t filter = stream.dictionary.find("/F");
    bool is_packed_twice = stream.dictionary.find('[', filter) != std::string_view::npos;
    return filter != std::string_view::npos && (stream.bytes.size() > HARMLESS || is_packed_twice);
}

// Not so pictures, fonts and attachments.
bool has_objects_or_drawings(QPDFObjectHandle dictionary)
{
    static const std::set<std::string> OTHERS{"Image", "Type1C", "CIDFontType0C", "OpenType"};
    return dictionary.isDictionary() && !OTHERS.contains(name_in(dictionary.getKey("/Subtype"))) &&
           !dictionary.hasKey("/Length1") && name_in(dictionary.getKey("/Type")) != "EmbeddedFile";
}

}

void check_packed_streams(std::string_view file)
{
    QPDF scratch;
    scratch.setSuppressWarnings(true);
    scratch.emptyPDF();
    std::size_t at = 0;
    while (auto stream = next_stream(file, at)) {
        if (!may_be_too_large(*stream))
            continue;
        Count count(stream->bytes.size());
        try {
            QPDFObjectHandle dictionary =
                QPDFObjectHandle::parse(&scratch, std::string(stream->dictionary), "stream");
            if (!has_objects_or_drawings(dictionary))
                continue;
            QPDFObjectHandle object = QPDFObjectHandle::newStream(&scratch);
            object.replaceStreamData(std::string(stream->bytes), dictionary.getKey("/Filter"),
                                     dictionary.getKey("/DecodeParms"));
            bool is_unpacked = false;
            object.pipeStreamData(&count, &is_unpacked, 0, qpdf_dl_specialized, true);
        } catch (const std::exception&) {
            // What is broken, or no stream at all, is the business of those who read the file.
        }
        if (count.is_too_large)
            throw PDFError(STREAM_TOO_LARGE);
    }
}

}
