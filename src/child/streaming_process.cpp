/*
 * Serves the robot's screen over HTTP as an endless multipart stream of JPEG pictures. The thread
 * in run takes commands from the parent and, while somebody watches, publishes a picture up to 30
 * times a second; the server's threads hand the latest one to the viewers. Both sides meet under
 * mutex_: publish swaps part_ and raises round_, and send_next waits until round_ differs from the
 * round its viewer had.
 */
#include "streaming_process.h"

#include "tarvik/base/sleep.h"
#include "tarvik/image/encoding.h"
#include "tarvik/logging/logger.h"

#include <fmt/format.h>
#include <opencv2/core.hpp>

namespace tarvik {

namespace {

constexpr double PERIOD = 1.0 / 30; // seconds between two parts
constexpr double MAX_WAIT_FOR_PORT = 300;

Logger& logger()
{
    static Logger& logger = get_logger("core.services.runner_service.StreamingProcess");
    return logger;
}

}

StreamingProcess::StreamingProcess(ParentProcess& parent)
    : parent_(parent), started_(parent.take_shared(0)), viewer_came_to_parent_(parent.take_shared(1)),
      access_token_(parent.settings()["access_token"].as_text()),
      black_(cv::Mat(1080, 1920, CV_8UC3, cv::Scalar::all(0)))
{
    server_.Get("/", [this](const httplib::Request& request, httplib::Response& response) {
        accept(request, response);
    });
    serving_ = std::async(std::launch::async, [this] { serve(); });
    logger().debug("Streaming server has started");
}

StreamingProcess::~StreamingProcess()
{
    {
        // Set under the mutex, so that a waiter that has just tested is_ending_ cannot miss the
        // notification.
        std::lock_guard lock(mutex_);
        is_ending_ = true;
    }
    new_round_.notify_all();
    while (serving_.wait_for(std::chrono::milliseconds(10)) != std::future_status::ready)
        server_.stop(); // does nothing in the moment before the server listens
    logger().debug("Streaming process has ended");
}

void StreamingProcess::run()
{
    for (double next = 0; !parent_.wants_end();) {
        std::optional<double> patience; // without viewers nothing is to do
        {
            std::lock_guard lock(mutex_);
            if (viewers_ > 0)
                patience = std::max(next - monotonic_time(), 0.0);
        }
        if (auto command = parent_.next_command(patience, viewer_came_))
            execute(*command);
        // Cleared before viewers_ is read again: accept counts a viewer before it sets the event,
        // so one who comes just now is seen in the next pass.
        viewer_came_.clear();
        // A command can end the wait early, so the clock is checked again.
        if (patience && monotonic_time() >= next) {
            next = monotonic_time() + PERIOD;
            publish();
        }
    }
    logger().debug("Stop event triggered - closing streaming");
}

void StreamingProcess::serve()
{
    int port = static_cast<int>(parent_.settings()["port"].as_integer());
    double end = monotonic_time() + MAX_WAIT_FOR_PORT;
    // Tries again about once a second for up to 300 seconds. started_ is set at the first failure
    // already, and the error is logged only while it is unset.
    while (!server_.bind_to_port("0.0.0.0", port)) {
        if (!started_.is_set())
            logger().error(fmt::format("The port {} of the video-stream is used by another program.", port));
        started_.set();
        std::unique_lock lock(mutex_);
        if (new_round_.wait_for(lock, std::chrono::seconds(1), [this] { return is_ending_; }) ||
            monotonic_time() > end)
            return;
    }
    started_.set();
    server_.listen_after_bind();
}

void StreamingProcess::accept(const httplib::Request& request, httplib::Response& response)
{
    logger().debug("Client has connected " + request.remote_addr);
    if (!request.has_param("access_token")) {
        response.status = 400;
    } else if (request.get_param_value("access_token") != access_token_) {
        response.status = 403;
    } else {
        {
            std::lock_guard lock(mutex_);
            ++viewers_;
        }
        viewer_came_.set();
        viewer_came_to_parent_.set();
        // Each viewer's callback has its own round, starting at 0. The second callback runs when
        // the response is done and takes the viewer off the count.
        response.set_content_provider(
            "multipart/x-mixed-replace; boundary=frame",
            [this, round = std::uint64_t(0)](std::size_t, httplib::DataSink& viewer) mutable {
                return send_next(round, viewer);
            },
            [this](bool) {
                std::lock_guard lock(mutex_);
                --viewers_;
            });
    }
}

bool StreamingProcess::send_next(std::uint64_t& round, httplib::DataSink& viewer)
{
    std::shared_ptr<const std::string> part;
    {
        std::unique_lock lock(mutex_);
        new_round_.wait(lock, [&] { return round_ != round || is_ending_; });
        if (is_ending_)
            return false;
        // Jumps to the newest round: a viewer that got round 5 and comes back at 9 is sent 9, and
        // 6 to 8 are skipped.
        round = round_;
        part = part_;
    }
    return viewer.write(part->data(), part->size());
}

void StreamingProcess::execute(Command& command)
{
    if (command.name == "switch_source")
        source_ =
            command.shared.empty() ? nullptr : std::make_unique<FrameStore>(std::move(command.shared[0]));
    parent_.answer(command, Value());
}

void StreamingProcess::publish()
{
    Screen screen = source_ ? source_->latest(FramePlace::streaming_image).screen : Screen();
    if (screen.empty())
        screen = black_;
    std::shared_ptr<const std::string> part;
    // A picture at the same address is not encoded again: part stays null, part_ keeps the old
    // bytes and round_ still rises, so viewers get the same picture once more.
    if (screen.image().data != shown_.image().data) {
        std::vector<std::uint8_t> picture = encode_image(screen.image(), ".jpg");
        part = std::make_shared<const std::string>("--frame\r\nContent-Type: image/jpeg\r\n\r\n" +
                                                   std::string(picture.begin(), picture.end()) + "\r\n\r\n");
        shown_ = screen;
    }
    {
        std::lock_guard lock(mutex_);
        if (part)
            part_ = std::move(part);
        ++round_;
    }
    new_round_.notify_all();
}

void run_streaming(ParentProcess& parent)
{
    StreamingProcess(parent).run();
}

}
