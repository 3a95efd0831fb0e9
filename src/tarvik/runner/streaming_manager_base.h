#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <string>

namespace tarvik {

class FrameStore;

// The live picture of one robot at a time, for viewers. All robots of the process share it. While streaming
// is switched off, nothing here does anything.
class BaseStreamingManager
{
public:
    virtual ~BaseStreamingManager() = default;

    virtual bool is_enabled() const = 0;
    virtual std::string url() const = 0; // with its access token

    // A started robot becomes the source; its streaming images are shown. The first one may wait for a viewer
    // and throw a TimeoutError.
    virtual void activate_robot(const std::string& robot_id, std::shared_ptr<const FrameStore> frames,
                                const std::optional<std::filesystem::path>& logging_folder) = 0;
    virtual void deactivate_robot(const std::string& robot_id) = 0;
    virtual void switch_streaming_source(const std::string& robot_id) = 0;
};

}
