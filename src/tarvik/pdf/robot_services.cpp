#include "tarvik/pdf/robot_services.h"

#include "tarvik/logging/logger.h"

namespace tarvik {

SwitchStateContext::SwitchStateContext(std::shared_ptr<RecognitionService> recognition_service,
                                       std::shared_ptr<SearchObjectService> search_object_service,
                                       std::shared_ptr<RecognitionState> next_state, std::string state_name,
                                       std::string cache_data_group)
    : recognition_service_(std::move(recognition_service)),
      search_object_service_(std::move(search_object_service)), next_state_(std::move(next_state)),
      state_name_(std::move(state_name)), cache_data_group_(std::move(cache_data_group))
{
}

void SwitchStateContext::_setup()
{
    if (recognition_service_->state() == next_state_)
        return;
    previous_state_ = recognition_service_->state();
    previous_cache_data_group_ = search_object_service_->cache_data_group();
    recognition_service_->set_state(next_state_);
    search_object_service_->set_cache_data_group(cache_data_group_);
    logger().info("Switching to " + state_name_ + " text");
}

void SwitchStateContext::_cleanup()
{
    if (!previous_state_)
        return;
    recognition_service_->set_state(previous_state_);
    search_object_service_->set_cache_data_group(previous_cache_data_group_);
    logger().info("Switching to previous state, from " + state_name_ + " text");
}

void PDFMaskServiceProxy::add_screen_mask(const std::vector<ScreenMask>& masks)
{
    MaskServiceProxy::add_screen_mask(masks);
    on_update.notify();
}

void PDFMaskServiceProxy::remove_screen_mask(const std::vector<ScreenMask>& masks)
{
    MaskServiceProxy::remove_screen_mask(masks);
    on_update.notify();
}

void PDFMaskServiceProxy::clear_screen_masks(const std::vector<std::string>& groups)
{
    MaskServiceProxy::clear_screen_masks(groups);
    on_update.notify();
}

}
