#pragma once

#include "tarvik/cloud/cloud_client.h"
#include "tarvik/config/tarvik_config.h"
#include "tarvik/recognition/recognition_state.h"
#include "tarvik/recognition/text_matching.h"

namespace tarvik {

struct RawRecognition
{
    std::shared_ptr<const StateRecognitionData> data;
    bool ocr_fetched = false; // by this call; otherwise it was known or not wanted
    bool ouir_fetched = false;
};

// The only one who asks the cloud what is on a screen. For each screen it asks once for the texts and once
// for the elements, and only when a search needs them. A failed request leaves the screen unknown.
class RecognitionService : public BaseService
{
public:
    RecognitionService(std::string robot_id, const VisionServerConfig& config,
                       std::shared_ptr<CloudClient> cloud_client,
                       std::shared_ptr<const BaseWorkingArea> working_area,
                       std::shared_ptr<const ObjectTextMatchingService> mapping_service);

    // What lies in the working area: for TEXT_ELEMENT the texts, otherwise the elements with their texts,
    // icons only for ICON_ELEMENT. Searches add the phrases that they find to these groups, so one thread at
    // a time may work with them.
    std::vector<UIGroupPtr> get_element_predictions(const Screen& stable_screen, UIElementType hint);
    std::vector<UIGroupPtr> get_element_predictions(const Screen& stable_screen, UIElementType hint,
                                                    const WorkingAreaSettings& area);

    // The fields and switches of that screen, where its target knows them: they complete what is recognised.
    void tell_controls(const Screen& screen, std::vector<BoundBox> controls);
    std::vector<BoundBox> told_controls(const Screen& screen);

    // How the page on that screen lies, when it is a scan. Boxes are where they stand on the screen; rows and
    // columns are to be looked for among those that it gives `undone`.
    Tilt tilt(const Screen& screen);

    // The whole screen. May be called from any thread.
    RawRecognition get_raw_data(const Screen& screen, bool call_ocr, bool call_ouir);

    std::shared_ptr<RecognitionState> state() const;
    void set_state(std::shared_ptr<RecognitionState> state);

private:
    using Entry = RecognitionState::Entry;
    RawRecognition fetch(Entry& entry, const Screen& screen, bool call_ocr, bool call_ouir);
    void log_fetched(const char* message, const Screen& screen, const std::vector<BoundBox>& boxes) const;
    void log_groups(const Screen& screen, const std::vector<UIGroupPtr>& groups,
                    const WorkingAreaSettings& area) const;
    RecognitionState::Groups& groups_in(Entry& entry, const WorkingAreaSettings& area) const;
    std::vector<BoundBox> lines_of(const Entry& entry, const Screen& screen, const WorkingAreaSettings& area,
                                   const std::vector<BoundBox>& controls) const;
    std::vector<UIGroupPtr> element_groups(const Entry& entry, const Screen& screen,
                                           const WorkingAreaSettings& area) const;

    const VisionServerConfig config_;
    const std::shared_ptr<CloudClient> cloud_client_;
    const std::shared_ptr<const BaseWorkingArea> working_area_;
    const std::shared_ptr<const ObjectTextMatchingService> mapping_service_;
    const cloud::UIRecognitionRequestExtra extra_;

    mutable std::mutex mutex_;
    std::shared_ptr<RecognitionState> state_;
};

}
