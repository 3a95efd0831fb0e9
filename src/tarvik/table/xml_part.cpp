#include "tarvik/table/xml_part.h"

#include "tarvik/base/content_limit.h"
#include "tarvik/table/errors.h"

#include <array>
#include <cstring>

namespace tarvik {

namespace {

std::string_view view(const xmlChar* text)
{
    return reinterpret_cast<const char*>(text);
}

zip_t* open_archive(const std::string& bytes)
{
    zip_source_t* source = zip_source_buffer_create(bytes.data(), bytes.size(), 0, nullptr);
    zip_t* zip = source ? zip_open_from_source(source, ZIP_RDONLY, nullptr) : nullptr;
    if (!zip)
        zip_source_free(source);
    return zip;
}

}

std::string_view XmlAttributes::operator[](std::string_view name) const
{
    for (int i = 0; i < count_; ++i) {
        const xmlChar** attribute = five_each_ + 5 * i; // name, prefix, namespace, start and end of the value
        if (view(attribute[0]) == name)
            return {reinterpret_cast<const char*>(attribute[3]),
                    static_cast<std::size_t>(attribute[4] - attribute[3])};
    }
    return {};
}

XmlPart::XmlPart(std::shared_ptr<const std::string> archive, std::string name)
    : archive_(std::move(archive)), name_(std::move(name)), zip_(open_archive(*archive_), zip_discard),
      file_(zip_ ? zip_fopen(zip_.get(), name_.c_str(), ZIP_FL_NOCASE) : nullptr,
            [](zip_file_t* file) { zip_fclose(file); }),
      parser_(nullptr, xmlFreeParserCtxt)
{
    if (!zip_)
        fail("it is no zip archive");
    if (!file_)
        fail("it is missing");
    static xmlSAXHandler handler = [] {
        xmlSAXHandler handler{};
        handler.initialized = XML_SAX2_MAGIC;
        handler.startElementNs = [](void* part, const xmlChar* name, const xmlChar*, const xmlChar*, int,
                                    const xmlChar**, int count, int, const xmlChar** attributes) {
            auto& self = *static_cast<XmlPart*>(part);
            self.guarded([&] { self.start(view(name), {attributes, count}); });
        };
        handler.endElementNs = [](void* part, const xmlChar* name, const xmlChar*, const xmlChar*) {
            auto& self = *static_cast<XmlPart*>(part);
            self.guarded([&] { self.end(view(name)); });
        };
        handler.characters = [](void* part, const xmlChar* text, int size) {
            auto& self = *static_cast<XmlPart*>(part);
            std::string_view part_of_text(reinterpret_cast<const char*>(text),
                                          static_cast<std::size_t>(size));
            self.guarded([&] { self.text(part_of_text); });
        };
        handler.cdataBlock = handler.ignorableWhitespace = handler.characters;
        return handler;
    }();
    parser_.reset(xmlCreatePushParserCtxt(&handler, this, nullptr, 0, nullptr));
    xmlCtxtUseOptions(parser_.get(), XML_PARSE_NOENT | XML_PARSE_NONET); // entities of its own it has none
}

template <class Action>
void XmlPart::guarded(Action action)
{
    if (failure_)
        return;
    try {
        action();
    } catch (...) {
        failure_ = std::current_exception();
        xmlStopParser(parser_.get());
    }
}

bool XmlPart::read_more()
{
    std::array<char, 8192> bytes; // few, because each short row in them can be 16,384 cells long
    zip_int64_t count = zip_fread(file_.get(), bytes.data(), bytes.size());
    if (count < 0)
        fail("it is damaged");
    int error = xmlParseChunk(parser_.get(), bytes.data(), static_cast<int>(count), count == 0);
    if (failure_)
        std::rethrow_exception(failure_);
    if (error != XML_ERR_OK)
        fail("it is no valid XML");
    return count > 0;
}

void XmlPart::keep(std::size_t bytes)
{
    kept_ += bytes;
    if (!ContentLimit::allows(kept_))
        fail(ContentLimit::REASON);
}

void XmlPart::read_all()
{
    while (read_more())
        ;
}

void XmlPart::fail(const std::string& reason) const
{
    throw TablesException("The Excel file cannot be read: '" + name_ + "' in it: " + reason + ".");
}

}
