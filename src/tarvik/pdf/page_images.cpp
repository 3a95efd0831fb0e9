#include "tarvik/pdf/page_images.h"

#include "tarvik/base/error_registry.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/base/files.h"
#include "tarvik/ipc/helper.h"

#include <algorithm>
#include <atomic>
#include <cstdlib>
#include <fcntl.h>
#include <future>
#include <numeric>
#include <opencv2/core.hpp>
#include <sys/mman.h>
#include <thread>
#include <unistd.h>

namespace tarvik {

namespace {

constexpr double PATIENCE = 60; // seconds for a page
constexpr std::size_t PAGES_WORTH_A_PROCESS = 4;

std::size_t free_processors()
{
    double busy = 0;
    getloadavg(&busy, 1);
    return static_cast<std::size_t>(std::max(1.0, std::thread::hardware_concurrency() - busy));
}

// Memory that other processes can read.
FileDescriptor shared_memory(std::string_view bytes)
{
    FileDescriptor file(checked(memfd_create("tarvik_pdf", MFD_CLOEXEC), "Making memory for a PDF file"));
    while (!bytes.empty()) {
        ssize_t written = ::write(file.number(), bytes.data(), bytes.size());
        checked(static_cast<int>(std::min<ssize_t>(written, 1)), "Making memory for a PDF file");
        bytes.remove_prefix(static_cast<std::size_t>(written));
    }
    return file;
}

// A picture in new memory, which comes much quicker in huge pages, where the system has them.
cv::Mat new_picture(int height, int width)
{
    constexpr std::uintptr_t HUGE_PAGE = 1 << 21;
    cv::Mat picture(height, width, CV_8UC3);
    auto begin =
        (reinterpret_cast<std::uintptr_t>(picture.datastart) + HUGE_PAGE - 1) / HUGE_PAGE * HUGE_PAGE;
    auto end = reinterpret_cast<std::uintptr_t>(picture.dataend) / HUGE_PAGE * HUGE_PAGE;
    if (begin < end)
        madvise(reinterpret_cast<void*>(begin), end - begin, MADV_HUGEPAGE);
    return picture;
}

struct Pipe
{
    Pipe()
    {
        int ends[2];
        checked(pipe2(ends, O_CLOEXEC), "Making a pipe for pages");
        out = FileDescriptor(ends[0]);
        in = FileDescriptor(ends[1]);
        fcntl(in.number(), F_SETPIPE_SZ, 1 << 20); // as much as the system allows without asking
    }

    FileDescriptor out, in;
};

}

// A process that draws pages of the file.
class PageImages::Drawer
{
public:
    explicit Drawer(const FileDescriptor& file)
        : helper_({.mode = "pdf",
                   .name = "PDF",
                   .title = "tarvik_pdf",
                   .process_name = "PDF",
                   .shared = {file.number(), pixels_.in.number()}})
    {
        pixels_.in.close(); // so that the end of the process ends the pipe
        document_ = call("open");
    }

    std::size_t pages() const { return static_cast<std::size_t>(document_["pages"].as_integer()); }
    double area_of_first() const { return document_["area_of_first"].as_number(); }

    Screen draw(std::size_t page, int dpi)
    {
        Value size = call("draw", {page, dpi});
        cv::Mat picture = new_picture(static_cast<int>(size["height"].as_integer()),
                                      static_cast<int>(size["width"].as_integer()));
        helper_.tell("send");
        read_pixels(picture);
        return Screen(picture);
    }

private:
    Value call(std::string_view command, const ValueList& arguments = {})
    {
        try {
            Value answer = helper_.call(command, arguments, {}, PATIENCE);
            if (answer.is_list())
                raise_error(answer.as_list()[0].as_text(), answer.as_list()[1].as_text());
            return answer;
        } catch (const TimeoutError&) {
            helper_.stop(0);
            throw PDFTimeoutError("Drawing a page of the PDF file takes too long.");
        } catch (const ChildProcessError& error) {
            throw PDFError("The PDF file cannot be drawn. " + error.message());
        }
    }

    void read_pixels(cv::Mat& picture)
    {
        int pipe = pixels_.out.number();
        std::size_t size = picture.total() * picture.elemSize();
        for (std::size_t received = 0; received < size;) {
            ssize_t count = wait_readable({&pipe, 1}, PATIENCE)
                                ? read(pipe, picture.data + received, size - received)
                                : 0;
            if (count <= 0)
                throw PDFError("The process that draws the PDF file has ended.");
            received += static_cast<std::size_t>(count);
        }
    }

    Pipe pixels_;
    Helper helper_;
    Value document_;
};

PageImages::PageImages(const std::filesystem::path& path, double max_size, int max_dpi)
    : file_(shared_memory(read_file(path))), drawer_(std::make_unique<Drawer>(file_)),
      pages_(drawer_->pages())
{
    if (int dpi = calculate_dynamic_dpi(drawer_->area_of_first(), max_size, max_dpi); dpi > 0)
        dpi_ = dpi;
}

PageImages::PageImages(std::vector<Screen> pictures, int dpi) : pages_(std::move(pictures)), dpi_(dpi) {}

PageImages::~PageImages() = default;

Screen PageImages::page(std::size_t index)
{
    std::scoped_lock lock(mutex_);
    draw({index});
    return pages_.at(index);
}

std::vector<Screen> PageImages::all()
{
    std::scoped_lock lock(mutex_);
    std::vector<std::size_t> indexes(pages_.size());
    std::iota(indexes.begin(), indexes.end(), 0);
    draw(std::move(indexes));
    return pages_;
}

void PageImages::draw(std::vector<std::size_t> indexes)
{
    std::erase_if(indexes, [&](std::size_t index) { return !pages_.at(index).empty(); });
    if (indexes.empty())
        return;
    std::atomic<std::size_t> next = 0;
    auto work = [&](Drawer& drawer) {
        try {
            for (std::size_t i = next++; i < indexes.size(); i = next++)
                if (Screen page = drawer.draw(indexes[i], dpi_); change_)
                    pages_[indexes[i]] = change_(page);
                else
                    pages_[indexes[i]] = page;
        } catch (...) {
            next = indexes.size(); // for the others too
            throw;
        }
    };

    std::vector<std::future<void>> helpers;
    std::size_t drawers = std::min(indexes.size() / PAGES_WORTH_A_PROCESS, free_processors());
    for (std::size_t i = 1; i < drawers; ++i)
        helpers.push_back(std::async(std::launch::async, [&] {
            Drawer drawer(file_);
            work(drawer);
        }));
    try {
        if (!drawer_)
            drawer_ = std::make_unique<Drawer>(file_);
        work(*drawer_);
    } catch (...) {
        drawer_.reset(); // it may be gone, or still at work on that page
        throw;
    }
    for (auto& helper : helpers)
        helper.get();
}

RenderedPages convert_pdf_to_images(const std::filesystem::path& path, double max_size, int max_dpi)
{
    PageImages pages(path, max_size, max_dpi);
    return {pages.all(), pages.dpi()};
}

}
