#pragma once

#include "tarvik/lookup/objects.h"
#include "tarvik/pdf/subscribers.h"
#include "tarvik/recognition/recognition_service.h"
#include "tarvik/robot/service_factory.h"
#include "tarvik/runner/mask_service.h"

// What a robot needs whose screens are pages of a PDF file.
namespace tarvik {

// Makes searches read the digital texts of a document, or what recognition found on its pages.
class SwitchStateContext : public BaseContextSetter
{
public:
    // The data group keeps apart in the search cache what comes from where.
    SwitchStateContext(std::shared_ptr<RecognitionService> recognition_service,
                       std::shared_ptr<SearchObjectService> search_object_service,
                       std::shared_ptr<RecognitionState> next_state, std::string state_name,
                       std::string cache_data_group = {});

private:
    void _setup() override;
    void _cleanup() override;
    std::string class_name() const override { return "SwitchStateContext"; }

    const std::shared_ptr<RecognitionService> recognition_service_;
    const std::shared_ptr<SearchObjectService> search_object_service_;
    const std::shared_ptr<RecognitionState> next_state_;
    const std::string state_name_, cache_data_group_;
    std::shared_ptr<RecognitionState> previous_state_;
    std::string previous_cache_data_group_;
};

// Tells when masks have changed: digital texts have to be hidden by the robot itself.
class PDFMaskServiceProxy : public MaskServiceProxy
{
public:
    using MaskServiceProxy::MaskServiceProxy;

    void add_screen_mask(const std::vector<ScreenMask>& masks) override;
    void remove_screen_mask(const std::vector<ScreenMask>& masks) override;
    void clear_screen_masks(const std::vector<std::string>& groups) override;

    Subscribers on_update;
};

class PDFServiceFactory : public ServiceFactory
{
public:
    using ServiceFactory::ServiceFactory;

    std::shared_ptr<BaseMaskService> mask_service() override { return pdf_mask_service(); }
    const std::shared_ptr<PDFMaskServiceProxy>& pdf_mask_service() { return masks_; }

private:
    const std::shared_ptr<PDFMaskServiceProxy> masks_ =
        std::make_shared<PDFMaskServiceProxy>(robot_id(), runner_manager());
};

}
