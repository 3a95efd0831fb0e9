#pragma once

#include "tarvik/robot/action.h"
#include "tarvik/robot/arguments.h"
#include "tarvik/runner/video_stream_connector.h"

namespace tarvik {

TARVIK_OPAQUE_CODEC(std::shared_ptr<VideoStreamConnector>, "a receiver of the live stream");

// Viewers of the live stream see this robot from now on.
struct SetAsStreamSource : BaseRobotAction<SetAsStreamSource, "core.streaming">
{
    void execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct GetStreamingUrl : BaseRobotAction<GetStreamingUrl, "core.streaming">
{
    // With its access token; nothing while streaming is switched off.
    std::optional<std::string> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct GetVideoStreamConnector : BaseRobotAction<GetVideoStreamConnector, "core.runner_service">
{
    std::shared_ptr<VideoStreamConnector> execute(ServiceFactory& services) const; // not yet started
    static const RecordType& record_type();
};

}
