/*
 * Makes the services of one robot on demand and hands out the same shared object at each later
 * request. The getters go through once(), which fills a field under the recursive mutex, so the
 * maker of one service can call the getters of those it depends on. One request for the lookup
 * service thus builds a whole chain: cross validation, the object search, recognition and the
 * cloud client, with their helpers. Closing takes down just the services that hold something
 * outside the factory, and the rest go when their last owner lets go.
 */
#include "tarvik/robot/service_factory.h"

#include "tarvik/cache/hdf5_cache.h"
#include "tarvik/cloud/cloud_client.h"
#include "tarvik/config/tarvik_config.h"
#include "tarvik/lookup/cross_validation.h"
#include "tarvik/lookup/lookup_service.h"
#include "tarvik/lookup/objects.h"
#include "tarvik/lookup/positional_areas.h"
#include "tarvik/lookup/sub_image.h"
#include "tarvik/lookup/texts.h"
#include "tarvik/recognition/line_grouping.h"
#include "tarvik/recognition/recognition_service.h"
#include "tarvik/recognition/text_matching.h"
#include "tarvik/robot/close_all.h"
#include "tarvik/robot/process_service.h"
#include "tarvik/runner/image_collector_proxy.h"
#include "tarvik/runner/mask_service.h"
#include "tarvik/runner/proxy_device.h"

#include <fmt/format.h>

namespace tarvik {

namespace {

// Keeps apart in the cache what the models read; the stable ones are the nameless rule.
std::string data_group_of(const VisionServerConfig& server)
{
    // Stays empty when both models are stable. If only the text model differs, the result is
    // "|ocr=" and that model's name; if both differ, the "|ouir=" part follows. The fixed order
    // matters, since the same pair of models must give the same group each time.
    std::string group;
    for (auto [kind, model] : {std::pair("ocr", server.ocr_model), std::pair("ouir", server.ouir_model)})
        if (model != RecognitionModel::STABLE)
            group += fmt::format("|{}={}", kind, enum_text(model));
    return group;
}

// The returned function shares ownership of the manager and asks it anew at each call, so nothing
// is fetched while the services are being made. For static specs it is empty, and calling an empty
// std::function throws, so its user has to test it first.
std::function<std::vector<BoundBox>()> shown_controls_of(std::shared_ptr<BaseRunnerManager> manager)
{
    if (std::holds_alternative<StaticSpecs>(manager->specs())) // still pictures tell nothing
        return {};
    return [manager = std::move(manager)] {
        return call_remote<std::vector<BoundBox>>(*manager, "get_shown_controls");
    };
}

}

// Makes no service yet. The user configuration is kept by reference and must outlive the factory
// and the services that are handed it.
ServiceFactory::ServiceFactory(std::shared_ptr<BaseRunnerManager> runner_manager,
                               std::shared_ptr<GlobalContext> context, UserConfig& user_config)
    : runner_manager_(std::move(runner_manager)), context_(std::move(context)), user_config_(user_config)
{
}

// Does not call close(): destruction by itself just drops the factory's references.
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

std::shared_ptr<ProcessService> ServiceFactory::process_service()
{
    return once(process_service_, [&] { return std::make_shared<ProcessService>(robot_id()); });
}

std::shared_ptr<LookUpService> ServiceFactory::lookup_service()
{
    // The arguments are fetched inside the maker, while this thread already holds the mutex. The
    // field stays null until the maker returns, so the dependencies must not form a circle: a
    // service asking back for this one would start making it again, without end.
    return once(lookup_service_, [&] {
        return std::make_shared<LookUpService>(robot_id(), image_collector_service(),
                                               cross_validation_service(), user_config_);
    });
}

std::shared_ptr<CrossValidationService> ServiceFactory::cross_validation_service()
{
    // The number of retries is read once, when the service is made.
    return once(cross_validation_service_, [&] {
        return std::make_shared<CrossValidationService>(robot_id(), tarvik_config()->cross_validation_retries,
                                                        image_collector_service(), search_object_service());
    });
}

std::shared_ptr<SearchObjectService> ServiceFactory::search_object_service()
{
    return once(search_object_service_, [&] {
        // This is where most of the chain comes together: seven other services are made here if
        // nobody has asked for them before, the device among them through standing_of() unless the
        // specs are static.
        auto service = std::make_shared<SearchObjectService>(
            robot_id(),
            SearchServices{.recognition = recognition_service(),
                           .working_area = working_area_service(),
                           .cache = cache_service(),
                           .text_search = search_text_service(),
                           .sub_image_search = sub_image_search_service(),
                           .positional = positional_object_service(),
                           .standing_of = standing_of(),
                           .shown_controls = shown_controls_of(runner_manager_)},
            user_config_);
        // Set before once() stores the service, so no caller can get one that still lacks its
        // group.
        service->set_cache_data_group(data_group_of(tarvik_config()->vision_server));
        return service;
    });
}

// Still pictures tell nothing.
StandingOf ServiceFactory::standing_of()
{
    if (std::holds_alternative<StaticSpecs>(runner_manager_->specs()))
        return {};
    // Calling device_service() here makes the device together with the search service. The
    // callback holds the device and not the factory, so it does not depend on the factory's
    // lifetime.
    return
        [device = device_service()](const std::vector<Area>& places) { return device->get_standing(places); };
}

std::shared_ptr<SearchTextService> ServiceFactory::search_text_service()
{
    return once(search_text_service_,
                [&] { return std::make_shared<SearchTextService>(robot_id(), user_config_); });
}

std::shared_ptr<SubImageSearchService> ServiceFactory::sub_image_search_service()
{
    return once(sub_image_search_service_,
                [&] { return std::make_shared<SubImageSearchService>(robot_id()); });
}

std::shared_ptr<PositionalSearchObjectService> ServiceFactory::positional_object_service()
{
    return once(positional_object_service_,
                [&] { return std::make_shared<PositionalSearchObjectService>(robot_id()); });
}

std::shared_ptr<BaseCacheService> ServiceFactory::cache_service()
{
    // The return type is spelled out because the two branches return pointers to different
    // classes, from which a lambda cannot deduce one type.
    return once(cache_service_, [&]() -> std::shared_ptr<BaseCacheService> {
        const CacheConfig& cache = tarvik_config()->cache;
        // A disabled cache is still an object, so the search service gets one in either case and
        // needs no null check.
        if (!cache.enabled)
            return std::make_shared<NullCacheService>(robot_id());
        return std::make_shared<HDF5CacheService>(robot_id(), cache.folder, metrics_storage());
    });
}

std::shared_ptr<RecognitionService> ServiceFactory::recognition_service()
{
    // Shares the working area service with the object search, as both ask the same getter.
    return once(recognition_service_, [&] {
        return std::make_shared<RecognitionService>(robot_id(), tarvik_config()->vision_server,
                                                    cloud_client(), working_area_service(),
                                                    mapping_service());
    });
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

std::shared_ptr<UploadCounter> ServiceFactory::upload_counter()
{
    // Needs nothing from the factory; what matters is that all callers get the same counter.
    return once(upload_counter_, [] { return std::make_shared<UploadCounter>(); });
}

// The mutex is not held while the actions run, so a long action does not keep other threads from
// the getters.
void ServiceFactory::execute_actions(const std::vector<std::function<void(ServiceFactory&)>>& actions)
{
    for (const auto& action : actions)
        action(*this);
}

void ServiceFactory::close()
{
    // The exchange lets one caller through. Another call returns at once, even while the first is
    // still closing, and is_closed() is true from this moment on, not from the end of the work.
    if (is_closed_.exchange(true))
        return;
    // Getters on other threads wait until closing is done. A service that calls a getter on this
    // thread while it closes is not blocked, as the mutex is recursive.
    std::scoped_lock lock(mutex_);
    // Empties the field before closing, so that a service is not closed twice even if its close()
    // throws or leads back here. A null field, for a service nobody asked for, is skipped.
    auto close = [](auto& service) {
        if (auto closed = std::exchange(service, nullptr))
            closed->close();
    };
    // Looks at the field and not at cloud_client(), which would make a client just to close it.
    // The field keeps the closed client, unlike the two below.
    if (cloud_client_)
        cloud_client_->close(); // the context keeps closed robots until its own end
    close_all({[&] { close(process_service_); }, [&] { close(cache_service_); }});
}

}
