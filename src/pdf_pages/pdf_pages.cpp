/*
 * Draws PDF pages with Poppler in a helper process, one command at a time, until no further
 * command comes. The drawer keeps the open document and the last image between commands, so a file
 * must be opened before a page is drawn, and a page drawn before its pixels are sent. Sizes and
 * errors go back as answers, the pixels through the pipe. The memory limit is set anew for each
 * file and page, and running out of it becomes an answer, too.
 */
#include "tarvik/base/exceptions.h"
#include "tarvik/ipc/helper_program.h"
#include "tarvik/pdf/common.h"

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <fmt/format.h>
#include <limits>
#include <malloc.h>
#include <memory>
#include <poppler-document.h>
#include <poppler-global.h>
#include <poppler-page-renderer.h>
#include <poppler-page.h>
#include <sys/mman.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <unistd.h>

namespace tarvik {

namespace {

constexpr rlim_t MAX_MEMORY = rlim_t(3) << 30, MEMORY_FOR_ERRORS = 64 << 20;
constexpr rlim_t USUAL_MEMORY = 1 << 30, MEMORY_FOR_A_PIXEL = 10, USUAL_PACKING = 500;
constexpr double MAX_IDLE_TIME = 10; // seconds
constexpr double MAX_PIXELS = 100e6;
constexpr std::size_t MEMORY_FOR_PAGES = 96 << 20;

// A drawing without end shall not take the memory of everybody else.
void limit_memory(rlim_t bytes)
{
    // The hard limit is the same in every call, as an ordinary process cannot raise it again once
    // lowered. Only the soft limit moves, and it may go beyond MAX_MEMORY by the part kept for
    // errors.
    const rlimit memory{std::min(bytes, MAX_MEMORY + MEMORY_FOR_ERRORS), MAX_MEMORY + MEMORY_FOR_ERRORS};
    setrlimit(RLIMIT_DATA, &memory);
}

// The file as the parent process has laid it into memory.
class SharedFile
{
public:
    explicit SharedFile(const FileDescriptor& file)
    {
        struct stat status;
        checked(fstat(file.number(), &status), "Reading the PDF file");
        size_ = static_cast<std::size_t>(status.st_size);
        // Poppler takes the length as an int, so size() must not cut anything off. Nothing is
        // mapped yet, so this throw leaves nothing to unmap.
        if (status.st_size > std::numeric_limits<int>::max())
            throw PDFError("PDF files of more than 2 GB cannot be read.");
        // mmap refuses a length of zero. An empty file therefore keeps a null start, which the
        // destructor skips.
        start_ = size_ == 0 ? nullptr : mmap(nullptr, size_, PROT_READ, MAP_SHARED, file.number(), 0);
        // MAP_FAILED is not null but the address -1, so it has to be told apart from the empty
        // file.
        checked(start_ == MAP_FAILED ? -1 : 0, "Reading the PDF file");
    }
    ~SharedFile()
    {
        if (start_)
            munmap(start_, size_);
    }
    // A copy would unmap the same memory a second time.
    SharedFile(const SharedFile&) = delete;
    SharedFile& operator=(const SharedFile&) = delete;

    const char* bytes() const { return static_cast<const char*>(start_); }
    int size() const { return static_cast<int>(size_); }

private:
    std::size_t size_ = 0;
    void* start_ = nullptr;
};

// Draws pages for the parent process, of one file after the other. Pixels go through a pipe: on their way
// they need no memory, and new memory takes longer than drawing.
class PageDrawer
{
public:
    explicit PageDrawer(FileDescriptor pixels) : pixels_(std::move(pixels))
    {
        // Three bytes a pixel, which send_pixels counts on for the length of a row.
        renderer_.set_image_format(poppler::image::format_bgr24);
        renderer_.set_render_hints(poppler::page_renderer::antialiasing |
                                   poppler::page_renderer::text_antialiasing);
    }

    Value execute(const Command& command)
    {
        if (command.name == "open")
            return open(command.shared.at(0));
        if (command.name == "draw")
            return draw(static_cast<int>(command.arguments.at(0).as_integer()),
                        static_cast<int>(command.arguments.at(1).as_integer()));
        send_pixels();
        return {};
    }

private:
    Value open(const FileDescriptor& file)
    {
        // The last page drawn may have left a lower limit.
        limit_memory(MAX_MEMORY);
        // Poppler does not copy the raw data, so the old document has to go before the mapping it
        // reads from.
        document_.reset();
        file_ = std::make_unique<SharedFile>(file);
        document_.reset(poppler::document::load_from_raw_data(file_->bytes(), file_->size()));
        if (!document_)
            throw PDFError("It is no PDF file, or it is damaged.");
        // A file with a password still loads, but its pages cannot be used.
        if (document_->is_locked())
            throw PDFEncryptionError(std::string("Incorrect password. ") + WAY_AROUND_PASSWORD);
        // A document without pages gives an area of 0 instead of an error.
        poppler::rectf first = document_->pages() > 0 ? page(0)->page_rect() : poppler::rectf();
        return ValueMap{{"pages", document_->pages()}, {"area_of_first", first.width() * first.height()}};
    }

    std::unique_ptr<poppler::page> page(int index) const
    {
        // The caller owns what create_page returns. Indexes count from 0, the pages in messages
        // from 1.
        std::unique_ptr<poppler::page> page(document_->create_page(index));
        if (!page)
            throw PDFError(fmt::format("Page {} is damaged.", index + 1));
        return page;
    }

    Value draw(int index, int dpi)
    {
        auto page = this->page(index);
        poppler::rectf size = page->page_rect();
        // Page sizes are in points, 72 to an inch. A page of 595 x 842 points at 200 dpi has about
        // 3.9 million pixels.
        const double pixels = size.width() * size.height() * dpi * dpi / 72 / 72;
        if (pixels > MAX_PIXELS)
            throw PDFError(
                fmt::format("Page {} is too large to be drawn with {} pixels an inch.", index + 1, dpi));
        // Those 3.9 million pixels add about 39 MB, and a file of 1 MB adds 500 MB, to the usual 1
        // GiB. Large files reach MAX_MEMORY, where the sum is cut.
        limit_memory(std::min(MAX_MEMORY, USUAL_MEMORY + static_cast<rlim_t>(pixels) * MEMORY_FOR_A_PIXEL +
                                              static_cast<rlim_t>(file_->size()) * USUAL_PACKING));
        image_ = poppler::image(); // gives its memory to the next one
        image_ = renderer_.render_page(page.get(), dpi, dpi);
        if (!image_.is_valid())
            throw PDFError(fmt::format("Page {} cannot be drawn.", index + 1));
        return ValueMap{{"height", image_.height()}, {"width", image_.width()}};
    }

    void send_pixels()
    {
        auto row = static_cast<std::size_t>(image_.width()) * 3,
             rows = static_cast<std::size_t>(image_.height());
        auto step = static_cast<std::size_t>(image_.bytes_per_row());
        // Closes the padding at the ends of rows in place, from the top down, so that a row only
        // overwrites bytes already moved. With 5 pixels a row has 15 bytes but may take 16: row 1
        // then moves from 16 to 15. The two places overlap, hence memmove.
        for (std::size_t y = 1; step != row && y < rows; ++y)
            std::memmove(image_.data() + y * row, image_.data() + y * step, row);
        for (std::size_t sent = 0; sent < row * rows;) {
            // A pipe may take less than it is offered, so the rest is offered again. MAX_PIXELS
            // keeps the whole at about 300 million bytes, which the cast to int below can hold.
            ssize_t count = write(pixels_.number(), image_.data() + sent, row * rows - sent);
            if (count < 0 && errno == EINTR)
                continue;
            sent += static_cast<std::size_t>(checked(static_cast<int>(count), "Sending a page"));
        }
    }

    const FileDescriptor pixels_;
    // Declared before the document, and so destroyed after it, as the document reads from this
    // memory.
    std::unique_ptr<const SharedFile> file_;
    std::unique_ptr<poppler::document> document_;
    poppler::page_renderer renderer_;
    poppler::image image_;
};

// Lets pages be drawn in huge pages of memory, where the system has them, and always in the same.
void prepare_memory()
{
    // Blocks below 32 MiB now come from the heap, which grows with 96 MiB to spare and hardly ever
    // shrinks. Freed memory thus stays with the process for the next page.
    mallopt(M_MMAP_THRESHOLD, 32 << 20);
    mallopt(M_TRIM_THRESHOLD, std::numeric_limits<int>::max());
    mallopt(M_TOP_PAD, MEMORY_FOR_PAGES);
    void* first = std::malloc(1 << 20);
    constexpr std::uintptr_t HUGE_PAGE = 1 << 21;
    // Goes on to the next boundary of 2 MiB, even from an address that is on one: both 4 MiB and 5
    // MiB become 6 MiB. As this skips up to 2 MiB, the length below is shorter by as much.
    auto begin = (reinterpret_cast<std::uintptr_t>(first) + HUGE_PAGE) / HUGE_PAGE * HUGE_PAGE;
    // Only advice: if the system refuses it, ordinary pages serve as well, so the result is not
    // looked at.
    madvise(reinterpret_cast<void*>(begin), MEMORY_FOR_PAGES - HUGE_PAGE, MADV_HUGEPAGE);
    std::free(first);
}

}

// The whole life of a process that draws pages.
extern "C" void tarvik_draw_pdf_pages(ParentProcess& parent)
{
    limit_memory(MAX_MEMORY);
    prepare_memory();
    // Poppler would otherwise print its complaints about damaged files to the error output.
    poppler::set_debug_error_function([](const std::string&, void*) {}, nullptr);
    PageDrawer drawer(parent.take_shared(0));
    const SharedEvent nothing;
    while (auto command = parent.next_command(MAX_IDLE_TIME, nothing)) {
        try {
            parent.answer(*command, drawer.execute(*command));
        } catch (const std::bad_alloc&) {
            // The next "open" or "draw" lowers the limit again.
            limit_memory(MAX_MEMORY + MEMORY_FOR_ERRORS); // the answer needs some too
            // For index 4 the answer reads "Page 5 cannot be drawn: it would take gigabytes of
            // memory."
            const std::string what =
                command->name == "draw"
                    ? fmt::format("Page {} cannot be drawn: it", command->arguments[0].as_integer() + 1)
                    : "It";
            parent.answer(*command, ValueList{"PDFError", what + " would take gigabytes of memory."});
        } catch (const PDFError& error) { // tells about the file, not about this program
            parent.answer(*command, ValueList{error_name(error), error.message()});
        }
    }
}

}
