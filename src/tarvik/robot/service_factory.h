#pragma once

#include "tarvik/config/user_config.h"
#include "tarvik/device/device.h"
#include "tarvik/run/global_context.h"
#include "tarvik/runner/runner_manager_base.h"
#include "tarvik/runner/working_area.h"
#include "tarvik/services/mask_service.h"

#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

namespace tarvik {

class BaseCacheService;
class CloudClient;
class CrossValidationService;
class LineGroupingService;
class LookUpService;
class ObjectTextMatchingService;
class PositionalSearchObjectService;
class ProcessService;
class RecognitionService;
class SearchObjectService;
class SearchTextService;
class SubImageSearchService;

// The services of one robot, each made when it is first needed. Who wants another kind of one of them
// overrides its function: all others get it from there.
class ServiceFactory
{
public:
    ServiceFactory(std::shared_ptr<BaseRunnerManager> runner_manager, std::shared_ptr<GlobalContext> context,
                   UserConfig& user_config = get_user_config());
    virtual ~ServiceFactory();
    ServiceFactory(const ServiceFactory&) = delete;
    ServiceFactory& operator=(const ServiceFactory&) = delete;

    const std::shared_ptr<BaseRunnerManager>& runner_manager() const { return runner_manager_; }
    const std::shared_ptr<GlobalContext>& global_context() const { return context_; }
    const std::shared_ptr<const TarvikConfig>& tarvik_config() const { return context_->tarvik_config(); }
    const std::shared_ptr<MetricsStorage>& metrics_storage() const { return context_->metrics_storage(); }
    UserConfig& user_config() const { return user_config_; }
    const std::string& robot_id() const { return runner_manager_->robot_id(); }

    // The robot's device, and what stands beside it.
    virtual std::shared_ptr<BaseDevice> device_service();
    virtual std::shared_ptr<BaseImageCollector> image_collector_service();
    virtual std::shared_ptr<BaseMaskService> mask_service();
    virtual std::shared_ptr<WorkingAreaServiceProxy> working_area_service();
    virtual std::shared_ptr<ProcessService> process_service(); // programs on this machine

    // From a search object to its place on the screen, which actions ask for, back to the recognition.
    virtual std::shared_ptr<LookUpService> lookup_service();
    virtual std::shared_ptr<CrossValidationService> cross_validation_service();
    virtual std::shared_ptr<SearchObjectService> search_object_service();
    virtual std::shared_ptr<SearchTextService> search_text_service();
    virtual std::shared_ptr<SubImageSearchService> sub_image_search_service();
    virtual std::shared_ptr<PositionalSearchObjectService> positional_object_service();
    virtual std::shared_ptr<BaseCacheService> cache_service();
    virtual std::shared_ptr<RecognitionService> recognition_service();
    virtual std::shared_ptr<CloudClient> cloud_client();
    virtual std::shared_ptr<LineGroupingService> line_grouping_service();
    virtual std::shared_ptr<ObjectTextMatchingService> mapping_service();

    virtual std::shared_ptr<UploadCounter> upload_counter();

    // Runs the actions one after the other, up to the first that fails.
    void execute_actions(const std::vector<std::function<void(ServiceFactory&)>>& actions);

    bool is_closed() const { return is_closed_; }
    void close(); // started processes, cache, connections to the cloud; all else ends with the factory

private:
    template <class T, class Make>
    std::shared_ptr<T> once(std::shared_ptr<T>& service, Make&& make)
    {
        std::scoped_lock lock(mutex_);
        if (!service)
            service = make();
        return service;
    }

    StandingOf standing_of();

    const std::shared_ptr<BaseRunnerManager> runner_manager_;
    const std::shared_ptr<GlobalContext> context_;
    UserConfig& user_config_;
    std::atomic<bool> is_closed_ = false;

    std::recursive_mutex mutex_; // of the services: one may ask for others while it is made
    std::shared_ptr<BaseDevice> device_service_;
    std::shared_ptr<BaseImageCollector> image_collector_service_;
    std::shared_ptr<BaseMaskService> mask_service_;
    std::shared_ptr<WorkingAreaServiceProxy> working_area_service_;
    std::shared_ptr<ProcessService> process_service_;
    std::shared_ptr<LookUpService> lookup_service_;
    std::shared_ptr<CrossValidationService> cross_validation_service_;
    std::shared_ptr<SearchObjectService> search_object_service_;
    std::shared_ptr<SearchTextService> search_text_service_;
    std::shared_ptr<SubImageSearchService> sub_image_search_service_;
    std::shared_ptr<PositionalSearchObjectService> positional_object_service_;
    std::shared_ptr<BaseCacheService> cache_service_;
    std::shared_ptr<RecognitionService> recognition_service_;
    std::shared_ptr<CloudClient> cloud_client_;
    std::shared_ptr<LineGroupingService> line_grouping_service_;
    std::shared_ptr<ObjectTextMatchingService> mapping_service_;
    std::shared_ptr<UploadCounter> upload_counter_;
};

}
