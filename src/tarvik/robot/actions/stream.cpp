#include "tarvik/robot/actions/stream.h"

#include "tarvik/http/url.h"

namespace tarvik {

void SetAsStreamSource::execute(ServiceFactory& services) const
{
    logger().info("-> Switch stream source to " + services.robot_id());
    services.runner_manager()->set_as_streaming_source();
}

std::optional<std::string> GetStreamingUrl::execute(ServiceFactory& services) const
{
    logger().info("-> Get stream url");
    std::optional<std::string> url;
    if (services.runner_manager()->streaming_enabled())
        url = services.runner_manager()->streaming_manager()->url();
    logger().debug("[result] streaming_url: " + (url ? url_for_messages(*url) : "None"));
    return url;
}

std::shared_ptr<VideoStreamConnector> GetVideoStreamConnector::execute(ServiceFactory& services) const
{
    logger().info("-> Get video stream connector");
    const auto& manager = services.runner_manager()->streaming_manager();
    return std::make_shared<VideoStreamConnector>(manager ? manager->url() : std::string());
}

TARVIK_NO_ARGUMENTS(SetAsStreamSource)
TARVIK_NO_ARGUMENTS(GetStreamingUrl)
TARVIK_NO_ARGUMENTS(GetVideoStreamConnector)

}
