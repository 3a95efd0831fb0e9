/*
 * Takes pictures of a rectangle of the X11 desktop and paints the hidden windows grey in them. A
 * capture first asks whether the server has reported any drawing; if not, and the area is the same
 * and the last look recent, the former picture is returned. Otherwise the pixels come through
 * memory shared with the server or, where that is impossible, in the reply itself, and are
 * converted to three channels.
 */
#include "tarvik/device/desktop/x11_capture.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/sleep.h"
#include "tarvik/constants/beside_editor.h"
#include "tarvik/ipc/frame_store.h"

#include <fmt/format.h>
#include <opencv2/imgproc.hpp>
#include <sys/mman.h>
#include <sys/socket.h>
#include <unistd.h>
#include <xcb/damage.h>
#include <xcb/shm.h>

namespace tarvik {

namespace {

constexpr std::size_t PIXEL_SIZE = 4; // blue, green, red, and a byte that means nothing
constexpr std::uint32_t ALL_PLANES = ~0u;
const cv::Scalar HIDDEN(HIDDEN_GREY, HIDDEN_GREY, HIDDEN_GREY);
constexpr double LOOK_ANYWAY = 0.2; // seconds; some graphics drivers draw without telling

// Passes only when a pixel of the root's depth fills 32 bits, which the conversion in `take`
// relies on. Depth 30 also does, but with ten bits per colour, so it is refused by name.
void check_colours(const X11Connection& connection)
{
    int depth = connection.screen().root_depth;
    const xcb_setup_t* setup = xcb_get_setup(connection);
    for (auto formats = xcb_setup_pixmap_formats_iterator(setup); formats.rem; xcb_format_next(&formats))
        if (formats.data->depth == depth && formats.data->bits_per_pixel == 32 && depth != 30)
            return;
    throw ValueError(fmt::format("The desktop shows its colours in {} bits; set it to 24 bits.", depth));
}

// Only a server on this machine takes memory over.
bool can_share_memory(X11Connection& connection)
{
    // Zeroed, so that a failed getsockname leaves a family other than AF_UNIX and the answer is
    // no.
    sockaddr_storage address{};
    socklen_t size = sizeof address;
    getsockname(xcb_get_file_descriptor(connection), reinterpret_cast<sockaddr*>(&address), &size);
    if (address.ss_family != AF_UNIX || !connection.has(xcb_shm_id))
        return false;
    // Attaching memory by file descriptor came with version 1.2; the pairs compare major first, so
    // 1.1 fails and 2.0 passes.
    auto version = connection.answer(xcb_shm_query_version_reply, xcb_shm_query_version(connection));
    return std::pair(version->major_version, version->minor_version) >=
           std::pair<std::uint16_t, std::uint16_t>(1, 2);
}

}

// Memory into which the server copies the desktop.
class X11Capture::SharedPixels
{
public:
    SharedPixels(X11Connection& connection, std::size_t size)
        : size(size), connection_(connection), segment_(xcb_generate_id(connection))
    {
        FileDescriptor file(
            checked(memfd_create("tarvik_capture", MFD_CLOEXEC), "Making memory for captures"));
        checked(ftruncate(file.number(), static_cast<off_t>(size)), "Making memory for captures");
        int sent = checked(dup(file.number()), "Making memory for captures"); // closed by being sent
        // The last argument is the read-only flag; it is false because the server has to write
        // here.
        connection.check(xcb_shm_attach_fd_checked(connection, segment_, sent, false));
        // MAP_SHARED makes the server's writes visible here; this side only reads.
        start_ = mmap(nullptr, size, PROT_READ, MAP_SHARED, file.number(), 0);
        checked(start_ == MAP_FAILED ? -1 : 0, "Mapping the memory for captures");
    }
    ~SharedPixels()
    {
        xcb_shm_detach(connection_, segment_);
        munmap(start_, size);
    }
    SharedPixels(const SharedPixels&) = delete;
    SharedPixels& operator=(const SharedPixels&) = delete;

    // Waits for the server's reply, since the pixels are complete only then. The result points
    // into the shared memory, so the next call overwrites it.
    const std::uint8_t* fill(const xcb_rectangle_t& area)
    {
        connection_.answer(xcb_shm_get_image_reply,
                           xcb_shm_get_image(connection_, connection_.root(), area.x, area.y, area.width,
                                             area.height, ALL_PLANES, XCB_IMAGE_FORMAT_Z_PIXMAP, segment_,
                                             0));
        return static_cast<const std::uint8_t*>(start_);
    }

    const std::size_t size;

private:
    X11Connection& connection_;
    const xcb_shm_seg_t segment_;
    void* start_;
};

X11Capture::X11Capture(X11Connection& connection, X11HiddenWindows* hidden)
    : connection_(connection), hidden_(hidden), shares_memory_(can_share_memory(connection))
{
    check_colours(connection);
    // Without the extension `drawing_` gets no id, and `was_drawn` then answers yes each time.
    if (!connection.has(xcb_damage_id))
        return;
    connection.answer(xcb_damage_query_version_reply, xcb_damage_query_version(connection, 1, 1));
    drawing_event_ = xcb_get_extension_data(connection, &xcb_damage_id)->first_event + XCB_DAMAGE_NOTIFY;
    drawing_ = xcb_generate_id(connection);
    connection.check(xcb_damage_create_checked(connection, drawing_, connection.root(),
                                               XCB_DAMAGE_REPORT_LEVEL_NON_EMPTY));
}

// Defined here because destroying the shared memory needs the complete SharedPixels type.
X11Capture::~X11Capture() = default;

Screen X11Capture::capture(const Monitor& area)
{
    double now = monotonic_time();
    // `was_drawn` stands first so that it runs on each call: it clears the reported damage before
    // the new picture is taken, and whatever is drawn during the capture is reported again for the
    // next one.
    if (!was_drawn() && area == area_ && now - last_look_ < LOOK_ANYWAY)
        return last_;
    last_ = take(area);
    area_ = area;
    last_look_ = now;
    return last_;
}

bool X11Capture::was_drawn()
{
    if (!drawing_)
        return true;
    // The answer comes after the events of everything that was drawn until now.
    connection_.answer(xcb_get_input_focus_reply, xcb_get_input_focus(connection_));
    bool was_drawn = false;
    // The mask removes the bit that marks events sent by other clients.
    while (auto event = connection_.next_event())
        was_drawn |= (event->response_type & 0x7f) == drawing_event_;
    // At this report level the server tells only when the damage stops being empty. If it were not
    // emptied here, later drawing would go unreported.
    if (was_drawn)
        xcb_damage_subtract(connection_, drawing_, XCB_NONE, XCB_NONE);
    return was_drawn;
}

Screen X11Capture::take(const Monitor& monitor)
{
    // The X11 protocol has 16-bit numbers here, signed for the position and unsigned for the size.
    xcb_rectangle_t area{static_cast<std::int16_t>(monitor.left), static_cast<std::int16_t>(monitor.top),
                         static_cast<std::uint16_t>(monitor.width),
                         static_cast<std::uint16_t>(monitor.height)};
    std::size_t size = PIXEL_SIZE * area.width * area.height;
    // The memory only grows: 1920 x 1080 needs 8,294,400 bytes, and a smaller area later uses the
    // beginning of the same block.
    if (shares_memory_ && (!shared_ || shared_->size < size))
        shared_ = std::make_unique<SharedPixels>(connection_, size);

    const auto hidden = [&] { return hidden_ ? hidden_->on(monitor) : cv::Mat(); };
    const cv::Mat hidden_before = hidden();
    // Declared out here because `pixels` may point into this reply until the conversion is done.
    XMessage<xcb_get_image_reply_t> sent;
    if (!shared_)
        sent = connection_.answer(xcb_get_image_reply,
                                  xcb_get_image(connection_, XCB_IMAGE_FORMAT_Z_PIXMAP, connection_.root(),
                                                area.x, area.y, area.width, area.height, ALL_PLANES));
    const std::uint8_t* pixels = shared_ ? shared_->fill(area) : xcb_get_image_data(sent.get());
    cv::Mat frame = new_frame(area.height, area.width);
    // Copies the pixels out of the shared memory or the reply and drops the fourth byte. The
    // const_cast is needed as cv::Mat takes no const data; the source is only read.
    cv::cvtColor(cv::Mat(area.height, area.width, CV_8UC4, const_cast<std::uint8_t*>(pixels)), frame,
                 cv::COLOR_BGRA2BGR);
    // A window that moves meanwhile may be seen at either place.
    for (const cv::Mat& places : {hidden_before, hidden()})
        if (!places.empty())
            frame.setTo(HIDDEN, places);
    return Screen(frame);
}

}
