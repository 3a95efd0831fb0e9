/*
 * Draws the pages of a PDF file in helper processes and keeps the pictures. The file is copied
 * into shared memory, whose descriptor goes to each process; commands and answers pass through the
 * helper, pixels through a separate pipe. Processes are taken from an idle pool and given back
 * only after success, so one that failed or was interrupted is not used again. Pages are drawn
 * when first asked for, by several threads if there are many, and the oldest pictures are dropped
 * beyond a limit.
 */
#include "tarvik/pdf/page_images.h"

#include "tarvik/base/error_registry.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/base/files.h"
#include "tarvik/base/sleep.h"
#include "tarvik/ipc/helper.h"
#include "tarvik/pdf/packed_streams.h"

#include <algorithm>
#include <atomic>
#include <cerrno>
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

constexpr double PATIENCE = 60;     // seconds for a page
constexpr double MAX_IDLE_TIME = 8; // seconds; a process ends after ten
constexpr std::size_t PAGES_WORTH_A_PROCESS = 4;
constexpr std::size_t MOST_KEPT = 50; // pages, of more than 10 MB each

// The processors less the load of the last minute, but at least one: 8 processors with a load of
// 2.5 give 5. If the load cannot be read, busy stays 0.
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
        // The count is cut to 1 so that a large one survives the cast to int, while -1 still
        // reaches the check. A write may take only part of the bytes, hence the loop.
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
    // The start is rounded up and the end down, so the advice covers only whole huge pages inside
    // the picture. A small picture may hold none, and then begin is not below end.
    auto begin =
        (reinterpret_cast<std::uintptr_t>(picture.datastart) + HUGE_PAGE - 1) / HUGE_PAGE * HUGE_PAGE;
    auto end = reinterpret_cast<std::uintptr_t>(picture.dataend) / HUGE_PAGE * HUGE_PAGE;
    if (begin < end)
        madvise(reinterpret_cast<void*>(begin), end - begin, MADV_HUGEPAGE);
    return picture;
}

// Carries raw pixels from a drawing process, apart from its commands and answers.
struct Pipe
{
    Pipe()
    {
        int ends[2];
        checked(pipe2(ends, O_CLOEXEC), "Making a pipe for pages");
        out = FileDescriptor(ends[0]);
        in = FileDescriptor(ends[1]);
        // The result is not checked, because a smaller pipe only means more reads.
        fcntl(in.number(), F_SETPIPE_SZ, 1 << 20); // as much as the system allows without asking
    }

    FileDescriptor out, in;
};

// A process that draws pages, of one file after the other.
class DrawingProcess
{
public:
    // One that has this file open, or has nothing to do, or a new one.
    static std::unique_ptr<DrawingProcess> take(const std::shared_ptr<const FileDescriptor>& file);
    static void give_back(std::unique_ptr<DrawingProcess> process);

    std::size_t pages() const { return static_cast<std::size_t>(document_["pages"].as_integer()); }
    double area_of_first() const { return document_["area_of_first"].as_number(); }

    // Works in two steps: the process first answers with the size, and sends the pixels only when
    // told, once there is a picture to read them into.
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
    DrawingProcess()
        : helper_({.mode = "pdf",
                   .name = "PDF",
                   .title = "tarvik_pdf",
                   .process_name = "PDF",
                   .shared = {pixels_.in.number()}})
    {
        pixels_.in.close(); // so that the end of the process ends the pipe
    }

    // A file is known by its shared pointer, not its content. file_ changes only after the call
    // has succeeded, so it never names a file that failed to open.
    void open(const std::shared_ptr<const FileDescriptor>& file)
    {
        if (file_ == file)
            return;
        document_ = call("open", {}, {file->number()});
        file_ = file;
    }

    Value call(std::string_view command, const ValueList& arguments = {}, const std::vector<int>& shared = {})
    {
        try {
            // A list as answer stands for an error, with its kind first and its message second.
            Value answer = helper_.call(command, arguments, shared, PATIENCE);
            if (answer.is_list())
                raise_error(answer.as_list()[0].as_text(), answer.as_list()[1].as_text());
            return answer;
        } catch (const TimeoutError&) {
            // A process that did not answer in time is stopped at once, as a late answer could be
            // mistaken for that of the next command.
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
        // A picture of 1000 by 800 has 2,400,000 bytes, more than the pipe holds, so it arrives in
        // pieces. The patience applies to each wait, not to the whole picture. A wait that runs
        // out counts as 0 bytes, like the end of the pipe.
        for (std::size_t received = 0; received < size;) {
            ssize_t count = wait_readable({&pipe, 1}, PATIENCE)
                                ? read(pipe, picture.data + received, size - received)
                                : 0;
            if (count < 0 && errno == EINTR)
                continue;
            if (count <= 0)
                throw PDFError("The process that draws the PDF file has ended.");
            received += static_cast<std::size_t>(count);
        }
    }

    // Must stand before helper_, whose construction already needs the writing end.
    Pipe pixels_;
    Helper helper_;
    std::shared_ptr<const FileDescriptor> file_;
    Value document_;
    double idle_since_ = 0;
};

// Processes that wait for more work. They end by themselves soon, and with this one.
struct IdleProcesses
{
    const pid_t owner = getpid();
    std::mutex mutex;
    std::vector<std::unique_ptr<DrawingProcess>> processes;
};

// Never destroyed: nobody waits for them at the end of this process, and a fork of it leaves them to its
// parent.
IdleProcesses& idle_processes()
{
    static std::atomic<IdleProcesses*> idle = new IdleProcesses;
    // After a fork the child finds the pid of its parent here and starts an empty pool with a
    // fresh mutex, since the old one may have been locked during the fork.
    if (idle.load()->owner != getpid())
        idle = new IdleProcesses;
    return *idle;
}

std::unique_ptr<DrawingProcess> DrawingProcess::take(const std::shared_ptr<const FileDescriptor>& file)
{
    std::unique_ptr<DrawingProcess> process;
    // Declared outside the locked block, so that the old processes are destroyed after the mutex
    // is released.
    std::vector<std::unique_ptr<DrawingProcess>> ended;
    {
        auto& [owner, mutex, processes] = idle_processes();
        std::scoped_lock lock(mutex);
        // One that has idled for 9 seconds is given up though it may still run, as it could end
        // just when it gets work.
        double oldest = monotonic_time() - MAX_IDLE_TIME;
        auto first_ended =
            std::ranges::partition(processes, [&](auto& p) { return p->idle_since_ > oldest; });
        std::ranges::move(first_ended, std::back_inserter(ended));
        processes.erase(first_ended.begin(), first_ended.end());
        // A process that already has the file is moved to the back, where the next step takes it,
        // which saves opening the file again.
        if (auto own = std::ranges::find(processes, file, [](auto& p) { return p->file_; });
            own != processes.end())
            std::swap(*own, processes.back());
        if (!processes.empty()) {
            process = std::move(processes.back());
            processes.pop_back();
        }
    }
    if (!process)
        process.reset(new DrawingProcess);
    process->open(file);
    return process;
}

// Call it only when the process has finished its work. If the pool is full, the process is
// destroyed with the pointer.
void DrawingProcess::give_back(std::unique_ptr<DrawingProcess> process)
{
    auto& [owner, mutex, processes] = idle_processes();
    std::scoped_lock lock(mutex);
    process->idle_since_ = monotonic_time();
    if (processes.size() < std::thread::hardware_concurrency())
        processes.push_back(std::move(process));
}

}

PageImages::PageImages(const std::filesystem::path& path, double max_size, int max_dpi)
{
    try {
        const std::string bytes = read_file(path);
        pdf::check_packed_streams(bytes);
        file_ = std::make_shared<FileDescriptor>(shared_memory(bytes));
        // Opening the file here yields the page count and the area for the resolution. The process
        // then waits in the pool with the file open, ready for the first page.
        auto process = DrawingProcess::take(file_);
        pages_.resize(process->pages());
        if (int dpi = calculate_dynamic_dpi(process->area_of_first(), max_size, max_dpi); dpi > 0)
            dpi_ = dpi;
        DrawingProcess::give_back(std::move(process));
    } catch (PDFError& error) {
        error.set_message("The PDF file '" + path.string() + "' cannot be opened. " + error.message());
        throw;
    }
}

PageImages::PageImages(std::vector<Screen> pictures, int dpi) : pages_(std::move(pictures)), dpi_(dpi) {}

Screen PageImages::page(std::size_t index)
{
    std::scoped_lock lock(mutex_);
    draw({index});
    Screen page = pages_.at(index);
    forget_oldest();
    return page;
}

std::vector<Screen> PageImages::all()
{
    std::scoped_lock lock(mutex_);
    std::vector<std::size_t> indexes(pages_.size());
    std::iota(indexes.begin(), indexes.end(), 0);
    draw(std::move(indexes));
    // Copied before the oldest are forgotten: of 60 newly drawn pages all 60 are returned, but
    // only the last 50 stay here.
    std::vector<Screen> pages = pages_;
    forget_oldest();
    return pages;
}

// Whoever looks at such a page again gets the same picture, drawn anew.
void PageImages::forget_oldest()
{
    for (; drawn_.size() > MOST_KEPT; drawn_.pop_front())
        pages_[drawn_.front()] = {};
}

// Draws those of the pages that have no picture yet. The caller holds mutex_; the threads need no
// lock among themselves, because next gives each index to one of them and they write to different
// elements. change_ may run in several threads at once.
void PageImages::draw(std::vector<std::size_t> indexes)
{
    std::erase_if(indexes, [&](std::size_t index) { return !pages_.at(index).empty(); });
    if (indexes.empty())
        return;
    std::atomic<std::size_t> next = 0;
    auto work = [&] {
        try {
            auto process = DrawingProcess::take(file_);
            for (std::size_t i = next++; i < indexes.size(); i = next++) {
                Screen page = process->draw(indexes[i], dpi_);
                pages_[indexes[i]] = change_ ? change_(page) : page;
            }
            DrawingProcess::give_back(std::move(process));
        } catch (...) { // the process may still be at work: nobody else gets it
            // Makes the other threads stop after their current page.
            next = indexes.size();
            throw;
        }
    };
    // Declared after next and work, which the threads use: if an error leaves this method, the
    // futures are destroyed first and wait for their threads.
    std::vector<std::future<void>> others;
    // This thread is the first worker, so the loop starts at 1. With 20 pages and 3 free
    // processors, 2 others join; with fewer than 8 pages, none.
    std::size_t processes = std::min(indexes.size() / PAGES_WORTH_A_PROCESS, free_processors());
    for (std::size_t i = 1; i < processes; ++i)
        others.push_back(std::async(std::launch::async, work));
    work();
    for (auto& other : others)
        other.get();
    drawn_.insert(drawn_.end(), indexes.begin(), indexes.end());
}

RenderedPages convert_pdf_to_images(const std::filesystem::path& path, double max_size, int max_dpi)
{
    PageImages pages(path, max_size, max_dpi);
    return {pages.all(), pages.dpi()};
}

}
