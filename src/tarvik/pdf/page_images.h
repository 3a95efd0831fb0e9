#pragma once

#include "tarvik/image/screen.h"
#include "tarvik/ipc/file_descriptor.h"
#include "tarvik/pdf/common.h"

#include <deque>
#include <functional>
#include <memory>
#include <mutex>

namespace tarvik {

// The pages of a PDF file as pictures, all with the same number of pixels an inch. Each is drawn when
// somebody looks at it. That is done in processes of their own: drawing is what a stranger's file can do most
// harm with. The file is read at once, and may be changed or removed later.
//
// Throws FileNotFoundError, PDFEncryptionError for a file with a password, PDFError for one that cannot be
// read, PDFTimeoutError for a page that takes a minute.
class PageImages
{
public:
    // The first page decides about the resolution.
    explicit PageImages(const std::filesystem::path& path, double max_size = MAX_PDF_IMAGE_SIZE,
                        int max_dpi = MAX_PDF_DPI);
    explicit PageImages(std::vector<Screen> pictures, int dpi = DEFAULT_PDF_DPI); // ready ones

    int dpi() const { return dpi_; }
    std::size_t size() const { return pages_.size(); }

    // Changes every picture as soon as it is drawn.
    void after_drawing(std::function<Screen(const Screen&)> change) { change_ = std::move(change); }

    Screen page(std::size_t index);
    std::vector<Screen> all(); // drawn on several processors

private:
    void draw(std::vector<std::size_t> indexes);
    void forget_oldest();

    std::mutex mutex_;
    std::shared_ptr<const FileDescriptor> file_; // memory with its contents
    std::vector<Screen> pages_;                  // empty where nobody has looked lately
    std::deque<std::size_t> drawn_;              // those that are not, in the order in which they were drawn
    int dpi_ = DEFAULT_PDF_DPI;
    std::function<Screen(const Screen&)> change_;
};

struct RenderedPages
{
    std::vector<Screen> images;
    int dpi = DEFAULT_PDF_DPI;
};
RenderedPages convert_pdf_to_images(const std::filesystem::path& path, double max_size = MAX_PDF_IMAGE_SIZE,
                                    int max_dpi = MAX_PDF_DPI);

}
