#pragma once

#include "tarvik/config/tarvik_config.h"
#include "tarvik/ipc/free_port.h"
#include "tarvik/ipc/helper.h"
#include "tarvik/runner/streaming_manager_base.h"

#include <memory>
#include <mutex>
#include <vector>

namespace tarvik {

// Starts the stream's process with the first robot and tells it whose pictures to show.
class StreamingManager : public BaseStreamingManager
{
public:
    StreamingManager(StreamingConfig config, LoggingConfig logging);
    ~StreamingManager() override;

    bool is_enabled() const override { return config_.enabled; }
    std::string url() const override;
    void activate_robot(const std::string& robot_id, std::shared_ptr<const FrameStore> frames,
                        const std::optional<std::filesystem::path>& logging_folder) override;
    void deactivate_robot(const std::string& robot_id) override;
    void switch_streaming_source(const std::string& robot_id) override;

    std::string streaming_source() const; // the robot's id; empty without one
    void close();

private:
    struct Robot
    {
        std::string id;
        std::shared_ptr<const FrameStore> frames;
    };
    std::vector<Robot>::iterator find(const std::string& robot_id);
    void start(const std::optional<std::filesystem::path>& logging_folder);
    void show(const Robot& robot);

    StreamingConfig config_;
    std::optional<FreePort> free_port_; // where none is configured
    const LoggingConfig logging_;
    mutable std::mutex mutex_; // guards the rest
    std::unique_ptr<Helper> helper_;
    std::vector<Robot> robots_; // in the order of their activation
    std::string source_;
};

}
