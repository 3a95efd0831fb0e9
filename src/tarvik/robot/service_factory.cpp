#include "tarvik/robot/service_factory.h"

#include "tarvik/cloud/cloud_client.h"
#include "tarvik/lookup/text_search.h"
#include "tarvik/recognition/line_grouping.h"
#include "tarvik/recognition/text_matching.h"
#include "tarvik/runner/image_collector_proxy.h"
#include "tarvik/runner/mask_service.h"
#include "tarvik/runner/proxy_device.h"

namespace tarvik {

ServiceFactory::ServiceFactory(std::shared_ptr<BaseRunnerManager> runner_manager,
                               std::shared_ptr<GlobalContext> context, UserConfig& user_config)
    : runner_manager_(std::move(runner_manager)), context_(std::move(context)), user_config_(user_config)
{
}

ServiceFactory::~ServiceFactory() = default;

std::shared_ptr<BaseDevice> ServiceFactory::device_service()
{
    return once(device_service_, [&] { return std::make_shared<ProxyDevice>(robot_id(), runner_manager_); });
}

std::shared_ptr<BaseImageCollector> ServiceFactory::image_collector_service()
{
    return once(image_collector_service_,
                [&] { return std::make_shared<ImageCollectorProxy>(robot_id(), runner_manager_); });
}

std::shared_ptr<BaseMaskService> ServiceFactory::mask_service()
{
    return once(mask_service_,
                [&] { return std::make_shared<MaskServiceProxy>(robot_id(), runner_manager_); });
}

std::shared_ptr<WorkingAreaServiceProxy> ServiceFactory::working_area_service()
{
    return once(working_area_service_,
                [&] { return std::make_shared<WorkingAreaServiceProxy>(robot_id(), runner_manager_); });
}

std::shared_ptr<CloudClient> ServiceFactory::cloud_client()
{
    return once(cloud_client_, [&] {
        return std::make_shared<CloudClient>(CloudClientOptions::from_tarvik_config(*tarvik_config()),
                                             metrics_storage());
    });
}

std::shared_ptr<LineGroupingService> ServiceFactory::line_grouping_service()
{
    return once(line_grouping_service_, [&] { return std::make_shared<LineGroupingService>(robot_id()); });
}

std::shared_ptr<ObjectTextMatchingService> ServiceFactory::mapping_service()
{
    return once(mapping_service_, [&] { return std::make_shared<ObjectTextMatchingService>(robot_id()); });
}

std::shared_ptr<SearchTextService> ServiceFactory::search_text_service()
{
    return once(search_text_service_,
                [&] { return std::make_shared<SearchTextService>(robot_id(), user_config_); });
}

std::shared_ptr<UploadCounter> ServiceFactory::upload_counter()
{
    return once(upload_counter_, [] { return std::make_shared<UploadCounter>(); });
}

void ServiceFactory::execute_actions(const std::vector<std::function<void(ServiceFactory&)>>& actions)
{
    for (const auto& action : actions)
        action(*this);
}

void ServiceFactory::close()
{
    is_closed_ = true;
}

}
