#pragma once

#include <exception>
#include <libxml/parser.h>
#include <memory>
#include <string>
#include <string_view>
#include <zip.h>

namespace tarvik {

// The attributes of an element, without their namespaces.
class XmlAttributes
{
public:
    XmlAttributes(const xmlChar** five_each, int count) : five_each_(five_each), count_(count) {}
    std::string_view operator[](std::string_view name) const; // empty when it is missing

private:
    const xmlChar** five_each_;
    int count_;
};

// One XML file of a zip archive, read piece by piece. Names come without their namespaces.
class XmlPart
{
public:
    // The archive's bytes stay in memory, so that its file may change or go meanwhile.
    XmlPart(std::shared_ptr<const std::string> archive, std::string name);
    virtual ~XmlPart() = default;
    XmlPart(const XmlPart&) = delete;
    XmlPart& operator=(const XmlPart&) = delete;

    // Reads one piece; false when there was none left. Throws TablesException for what is missing or broken.
    bool read_more();
    void read_all();

protected:
    virtual void start(std::string_view element, const XmlAttributes& attributes) = 0;
    virtual void end(std::string_view) {}
    virtual void text(std::string_view) {}

    void keep(std::size_t bytes); // counts what stays in memory, up to the limit for a file

private:
    template <class Action>
    void guarded(Action action); // no exception passes through the parser
    [[noreturn]] void fail(const std::string& reason) const;

    const std::shared_ptr<const std::string> archive_;
    const std::string name_;
    std::unique_ptr<zip_t, void (*)(zip_t*)> zip_;
    std::unique_ptr<zip_file_t, void (*)(zip_file_t*)> file_;
    std::unique_ptr<xmlParserCtxt, void (*)(xmlParserCtxt*)> parser_;
    std::exception_ptr failure_;
    std::uint64_t kept_ = 0;
};

}
