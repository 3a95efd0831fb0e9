#include "tarvik/runner/streaming_manager.h"

#include "tarvik/base/errors.h"
#include "tarvik/http/url.h"
#include "tarvik/ipc/frame_store.h"
#include "tarvik/logging/logger.h"

#include <algorithm>
#include <fmt/format.h>

namespace tarvik {

namespace {

constexpr double MAX_START = 120; // seconds
constexpr double MAX_END = 60;

Logger& logger()
{
    static Logger& logger = get_logger("core.StreamingManager");
    return logger;
}

std::string stream_url(const StreamingConfig& config, const std::string& token)
{
    return fmt::format("http://{}:{}/?access_token={}", config.ip_address,
                       config.print_port.value_or(config.port.value_or(0)), token);
}

}

StreamingManager::StreamingManager(StreamingConfig config, LoggingConfig logging)
    : config_(std::move(config)), logging_(std::move(logging))
{
    if (config_.enabled && !config_.port)
        config_.port = free_port_.emplace().number();
}

StreamingManager::~StreamingManager()
{
    close();
}

std::string StreamingManager::url() const
{
    return config_.enabled ? stream_url(config_, url_encoded(config_.access_token)) : "";
}

std::string StreamingManager::streaming_source() const
{
    std::lock_guard lock(mutex_);
    return source_;
}

std::vector<StreamingManager::Robot>::iterator StreamingManager::find(const std::string& robot_id)
{
    return std::ranges::find(robots_, robot_id, &Robot::id);
}

void StreamingManager::activate_robot(const std::string& robot_id, std::shared_ptr<const FrameStore> frames,
                                      const std::optional<std::filesystem::path>& logging_folder)
{
    if (!config_.enabled)
        return;
    std::lock_guard lock(mutex_);
    if (find(robot_id) != robots_.end())
        return logger().warning(fmt::format("Robot '{}' was already activated", robot_id));
    if (!helper_)
        start(logging_folder);
    robots_.push_back({robot_id, std::move(frames)});
    show(robots_.back());
}

void StreamingManager::start(const std::optional<std::filesystem::path>& logging_folder)
{
    std::string masked_url = stream_url(config_, "********");
    logger().debug("Starting video streaming server, " + masked_url);
    SharedEvent started, viewer_came;
    auto helper = std::make_unique<Helper>(
        HelperStart{.mode = "streaming",
                    .name = "Streaming",
                    .title = "tarvik_streaming",
                    .process_name = "StreamingProcess",
                    .log_folder = logging_folder,
                    .logging = logging_,
                    .settings = ValueMap{{"port", *config_.port}, {"access_token", config_.access_token}},
                    .shared = {started.descriptor(), viewer_came.descriptor()}});
    if (!helper->wait(started, MAX_START))
        throw TimeoutError("Streaming process did not start in time");
    logger().info("Robot's video-stream: " + masked_url);

    if (config_.pause_until_client) {
        logger().info(fmt::format("Waiting for client's video-stream connection for {} seconds.",
                                  config_.pause_timeout));
        if (!helper->wait(viewer_came, config_.pause_timeout))
            throw TimeoutError("Client didn't connect in time.");
        logger().info("Client connected, resuming execution.");
    }
    helper_ = std::move(helper);
}

void StreamingManager::deactivate_robot(const std::string& robot_id)
{
    if (!config_.enabled)
        return;
    std::lock_guard lock(mutex_);
    auto robot = find(robot_id);
    if (robot == robots_.end())
        return logger().warning(fmt::format("Deactivating unknown robot - '{}'", robot_id));
    robots_.erase(robot);
    show(robots_.empty() ? Robot() : robots_.back());
}

void StreamingManager::switch_streaming_source(const std::string& robot_id)
{
    if (!config_.enabled)
        return;
    std::lock_guard lock(mutex_);
    auto robot = find(robot_id);
    if (robot == robots_.end())
        return logger().warning(fmt::format("Robot '{}' was not activated yet", robot_id));
    show(*robot);
}

// A lost stream is no reason to stop a robot's work; the next robot starts it anew.
void StreamingManager::show(const Robot& robot)
{
    source_ = robot.id;
    if (!helper_)
        return;
    std::vector<int> shared;
    if (robot.frames)
        shared.push_back(robot.frames->descriptor());
    try {
        helper_->call("switch_source", {robot.id}, shared);
    } catch (const ChildProcessError& error) {
        logger().exception("The video-stream has ended", error);
        helper_.reset();
    }
}

void StreamingManager::close()
{
    std::lock_guard lock(mutex_);
    if (helper_) {
        logger().info("-> Closing streaming server");
        if (!helper_->stop(MAX_END))
            logger().error("Streaming process could not be exited safely. Terminating forcefully.");
        helper_.reset();
    }
    robots_.clear();
    source_.clear();
}

}
