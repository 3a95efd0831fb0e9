#pragma once

#include "tarvik/base/files.h"

#include <filesystem>
#include <fmt/format.h>
#include <string>
#include <vector>

namespace tarvik::testing_support {

// Writes PDF files, object by object, so that a test can put anything into them.
//
//   PdfDocument document;
//   document.page("BT /F1 12 Tf 72 700 Td (Hello) Tj ET");
//   document.write(folder.path() / "hello.pdf");
//
class PdfDocument
{
public:
    // The fonts of all pages; F1 is Helvetica, F2 Times.
    std::string fonts =
        "/F1 << /Type /Font /Subtype /Type1 /BaseFont /Helvetica /Encoding /WinAnsiEncoding >> "
        "/F2 << /Type /Font /Subtype /Type1 /BaseFont /Times-Roman >>";
    std::string catalog; // more entries of the document's root
    std::string resources;

    int object(const std::string& content) // gives its number
    {
        objects_.push_back(content);
        return static_cast<int>(objects_.size()) + RESERVED;
    }
    int stream(const std::string& bytes, const std::string& entries = {})
    {
        return object(
            fmt::format("<< /Length {} {} >>\nstream\n{}\nendstream", bytes.size(), entries, bytes));
    }

    // An A4 page, if the entries don't say something else.
    PdfDocument& page(const std::string& content, const std::string& entries = "/MediaBox [0 0 595 842]")
    {
        pages_.push_back(
            object(fmt::format("<< /Type /Page /Parent 2 0 R /Contents {} 0 R /Resources 3 0 R {} >>",
                               stream(content), entries)));
        return *this;
    }

    std::string text() const
    {
        std::string kids;
        for (int page : pages_)
            kids += fmt::format("{} 0 R ", page);
        std::vector<std::string> all{
            fmt::format("<< /Type /Catalog /Pages 2 0 R {} >>", catalog),
            fmt::format("<< /Type /Pages /Kids [{}] /Count {} >>", kids, pages_.size()),
            fmt::format("<< /Font << {} >> {} >>", fonts, resources)};
        all.insert(all.end(), objects_.begin(), objects_.end());

        std::string file = "%PDF-1.7\n", table;
        for (std::size_t i = 0; i < all.size(); ++i) {
            table += fmt::format("{:010} 00000 n \n", file.size());
            file += fmt::format("{} 0 obj\n{}\nendobj\n", i + 1, all[i]);
        }
        std::size_t place = file.size();
        return file + fmt::format("xref\n0 {0}\n0000000000 65535 f \n{1}trailer << /Size {0} /Root 1 0 R >>\n"
                                  "startxref\n{2}\n%%EOF\n",
                                  all.size() + 1, table, place);
    }

    std::filesystem::path write(const std::filesystem::path& path) const
    {
        write_file(path, text());
        return path;
    }

private:
    static constexpr int RESERVED = 3; // the root, the list of pages, their resources
    std::vector<std::string> objects_;
    std::vector<int> pages_;
};

}
