#pragma once

#include "tarvik/base/exceptions.h"
#include "tarvik/pdf/common.h"

#include <memory>
#include <qpdf/QPDF.hh>
#include <qpdf/QPDFExc.hh>
#include <qpdf/QPDFObjectHandle.hh>
#include <string>

namespace tarvik::pdf {

// The part of a page that is shown, in points of the page's own coordinates, where y grows upwards.
struct PageBox
{
    double x = 0, y = 0, width = 0, height = 0;
    int rotation = 0; // turned clockwise when it is shown: 0, 90, 180 or 270

    double area() const { return width * height; }
    bool is_turned_sideways() const { return rotation % 180 != 0; }
    double shown_width() const { return is_turned_sideways() ? height : width; }
    double shown_height() const { return is_turned_sideways() ? width : height; }
};

// The objects of a PDF file. It is read at once, so it may be written over while this object lives.
//
// All functions throw PDFEncryptionError for a file with a password, PDFError for one that cannot be read.
class File
{
public:
    explicit File(const std::filesystem::path& path, const std::string& password = {});
    File(); // a new document without pages

    std::size_t size() const { return bytes_.size(); }
    int number_of_pages() const { return static_cast<int>(pages_.size()); }
    QPDFObjectHandle page(int index) const { return pages_[static_cast<std::size_t>(index)]; }
    PageBox page_box(int index) const;
    QPDF& objects() const { return *qpdf_; }

    void add_page(QPDFObjectHandle page); // also one of another file, which must live until this one is saved
    void save(const std::filesystem::path& path) const;

private:
    std::string bytes_;
    std::unique_ptr<QPDF> qpdf_;
    std::vector<QPDFObjectHandle> pages_;
};

// Runs `work` and throws the errors of qpdf as those of the runtime.
template <class Work>
auto with_pdf_errors(Work&& work)
{
    try {
        return work();
    } catch (const QPDFExc& error) {
        if (error.getErrorCode() == qpdf_e_password)
            throw PDFEncryptionError(std::string(error.what()) + ". " + WAY_AROUND_PASSWORD);
        throw PDFError(error.what());
    }
}

// What an entry holds, whatever a broken file may have put there.
double number_in(QPDFObjectHandle object, double otherwise = 0);
std::vector<double> numbers_in(QPDFObjectHandle object); // of an array; empty for anything else
std::string name_in(QPDFObjectHandle object);            // without its slash; empty for anything else

// The unpacked bytes of a stream; empty for anything else. Throws PDFError for one that unpacks to gigabytes.
std::string stream_bytes(QPDFObjectHandle object, qpdf_stream_decode_level_e level = qpdf_dl_specialized);
std::size_t stream_size(QPDFObjectHandle object); // of these bytes, without the memory for them

}
