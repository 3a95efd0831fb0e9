/*
 * Reads a multipart HTTP stream on a background thread, cuts it at the delimiters, decodes JPEG
 * and PNG parts and hands each picture to a callback. The connector and its thread share one
 * Reader, so reading can go on when a callback destroys the connector. Setting a callback takes
 * the mutex that is also held while callbacks run. However the reading ends, by itself, by a stop
 * or by a logged error, end() then raises the flag and calls the end callback.
 */
#include "tarvik/runner/video_stream_connector.h"

#include "tarvik/http/errors.h"
#include "tarvik/http/http_client.h"
#include "tarvik/image/encoding.h"
#include "tarvik/logging/logger.h"

#include <atomic>
#include <fmt/format.h>
#include <mutex>

namespace tarvik {

namespace {

constexpr std::string_view DELIMITER = "--frame\r\n";

Logger& logger()
{
    static Logger& logger = get_logger("core.VideoStreamConnector");
    return logger;
}

// The picture of one part; empty for other parts.
cv::Mat picture_in(std::string_view part)
{
    for (std::string_view head : {"Content-Type: image/jpeg", "Content-Type: image/png"})
        if (part.starts_with(head)) {
            // Without any content, find_first_not_of gives npos; the minimum turns it into the
            // part's size, so the view becomes empty instead of being cut out of range.
            part.remove_prefix(std::min(part.find_first_not_of("\r\n", head.size()), part.size()));
            return decode_image({reinterpret_cast<const std::uint8_t*>(part.data()), part.size()});
        }
    return {};
}

}

struct VideoStreamConnector::Reader
{
    // Recursive, because a callback may set another callback from the same thread while the lock
    // is held.
    std::recursive_mutex mutex; // guards the callbacks, also while they run
    std::function<void(const Screen&)> on_image;
    std::function<void()> on_end;
    std::atomic<bool> is_end_reached = false;
    bool has_failed = false; // the receiver; a stream has thirty pictures each second

    void read(const std::string& url, const std::stop_token& stop);
    void take(std::string_view part);
    void end();
};

void VideoStreamConnector::Reader::read(const std::string& url, const std::stop_token& stop)
{
    std::string received;
    auto take_bytes = [&](std::string_view bytes) {
        // Steps back by one delimiter, so that one split over two chunks is found: with 100 bytes
        // held and a delimiter of 9, the search starts at 91. The minimum keeps the subtraction
        // from wrapping below zero.
        std::size_t searched = received.size() - std::min(received.size(), DELIMITER.size());
        received += bytes;
        // A part counts as complete once the delimiter after it has arrived. Erasing moves the
        // rest to the front, hence the new search from 0.
        for (std::size_t end; (end = received.find(DELIMITER, searched)) != received.npos; searched = 0) {
            if (!stop.stop_requested())
                take(std::string_view(received).substr(0, end));
            received.erase(0, end + DELIMITER.size());
        }
    };
    try {
        HttpResponse response = HttpClient().send({.url = url, .stop = stop, .receive = take_bytes});
        if (!response.ok())
            logger().error(fmt::format("The video-stream was refused with status {}.", response.status));
    } catch (const HttpStoppedError&) {
    } catch (const std::exception& error) {
        logger().exception("The video-stream broke off", error);
    }
    end();
}

void VideoStreamConnector::Reader::take(std::string_view part)
{
    std::lock_guard lock(mutex);
    if (auto callback = on_image) // a copy, because it may set another one
        try {
            if (cv::Mat picture = picture_in(part); !picture.empty())
                callback(Screen(picture));
        } catch (const std::exception& error) {
            // exchange gives the former value, so the first failure is logged and later ones stay
            // silent. Failed decoding counts too.
            if (!std::exchange(has_failed, true))
                logger().exception("The receiver of the video-stream failed", error);
        }
}

void VideoStreamConnector::Reader::end()
{
    std::lock_guard lock(mutex);
    // Set before the callback, which can therefore already see it.
    is_end_reached = true;
    if (auto callback = on_end)
        try {
            callback();
        } catch (const std::exception& error) {
            logger().exception("The receiver of the video-stream failed", error);
        }
}

VideoStreamConnector::VideoStreamConnector(std::string url)
    : url_(std::move(url)), reader_(std::make_shared<Reader>())
{
}

VideoStreamConnector::~VideoStreamConnector()
{
    stop();
    // A callback that drops the last owner runs this on the reading thread, which cannot join
    // itself. On another thread, the jthread's destructor waits for the reading to end.
    if (thread_.get_id() == std::this_thread::get_id())
        thread_.detach();
}

void VideoStreamConnector::set_image_receive_callback(std::function<void(const Screen&)> callback)
{
    std::lock_guard lock(reader_->mutex);
    reader_->on_image = std::move(callback);
}

void VideoStreamConnector::set_end_reached_callback(std::function<void()> callback)
{
    std::lock_guard lock(reader_->mutex);
    reader_->on_end = std::move(callback);
}

void VideoStreamConnector::start()
{
    // A thread that has finished stays joinable until it is joined, so a second start is refused
    // even after the stream's end.
    if (thread_.joinable())
        throw RuntimeError("A connector reads its video-stream only once; get a new one from the robot");
    // Captures copies and not this, because the thread may outlive the connector.
    thread_ = std::jthread(
        [url = url_, reader = reader_](const std::stop_token& stop) { reader->read(url, stop); });
}

void VideoStreamConnector::stop()
{
    // Only asks and does not wait; before start() it has no effect.
    thread_.request_stop();
}

bool VideoStreamConnector::is_end_reached() const
{
    return reader_->is_end_reached;
}

}
