/*
 * Screens are looked up by their SHA-1 in a shared RecognitionState, and the boxes known of them
 * are turned into groups of texts or elements for searches. A search locks the entry of its
 * screen, has `fetch` fill in the boxes that are lacking, settles the tilt, and builds groups for
 * its working area unless they are remembered. The private helpers that take an Entry lock nothing
 * themselves, so their caller must hold its mutex. The mutex of the service guards just the
 * pointer to the state and is released before an entry is locked.
 */
#include "tarvik/recognition/recognition_service.h"

#include "tarvik/logging/image.h"
#include "tarvik/recognition/line_grouping.h"
#include "tarvik/recognition/told_controls.h"
#include "tarvik/text/normalize.h"

#include <algorithm>

namespace tarvik {

namespace {

// Searches go to and fro between the whole working area and the parts in which they look for single elements.
constexpr std::size_t REMEMBERED_AREAS = 8;

// Finds the tilt on first use and keeps it in `known`, so the picture is measured once. A level
// page gets the default Tilt in place of the measured one.
const Tilt& tilt_in(std::optional<Tilt>& known, const Screen& screen)
{
    if (!known) {
        known = tilt_of(screen.image());
        if (known->is_level())
            known = Tilt{};
    }
    return *known;
}

UiSize size_of(const Screen& screen)
{
    return {screen.width(), screen.height()};
}

}

RecognitionService::RecognitionService(std::string robot_id, const VisionServerConfig& config,
                                       std::shared_ptr<CloudClient> cloud_client,
                                       std::shared_ptr<const BaseWorkingArea> working_area,
                                       std::shared_ptr<const ObjectTextMatchingService> mapping_service)
    : BaseService("services", std::move(robot_id)), config_(config), cloud_client_(std::move(cloud_client)),
      working_area_(std::move(working_area)), mapping_service_(std::move(mapping_service)),
      state_(std::make_shared<RecognitionState>(config.max_cache))
{
}

std::shared_ptr<RecognitionState> RecognitionService::state() const
{
    std::scoped_lock lock(mutex_);
    return state_;
}

void RecognitionService::set_state(std::shared_ptr<RecognitionState> state)
{
    std::scoped_lock lock(mutex_);
    state_ = std::move(state);
}

RawRecognition RecognitionService::get_raw_data(const Screen& screen, bool call_ocr, bool call_ouir)
{
    auto entry = state()->entry(screen.sha1());
    std::scoped_lock lock(entry->mutex);
    return fetch(*entry, screen, call_ocr, call_ouir);
}

void RecognitionService::tell_controls(const Screen& screen, std::vector<BoundBox> controls)
{
    auto entry = state()->entry(screen.sha1());
    std::scoped_lock lock(entry->mutex);
    if (entry->told == controls)
        return;
    entry->told = std::move(controls);
    // The remembered elements were built with the former controls and must be made anew. The texts
    // are built without any controls and stay valid.
    for (RecognitionState::Groups& groups : entry->groups)
        groups.elements.reset();
}

std::vector<BoundBox> RecognitionService::told_controls(const Screen& screen)
{
    auto entry = state()->entry(screen.sha1());
    std::scoped_lock lock(entry->mutex);
    return entry->told;
}

Tilt RecognitionService::tilt(const Screen& screen)
{
    auto entry = state()->entry(screen.sha1());
    std::scoped_lock lock(entry->mutex);
    return tilt_in(entry->tilt, screen);
}

RawRecognition RecognitionService::fetch(Entry& entry, const Screen& screen, bool call_ocr, bool call_ouir)
{
    // Only what is still unknown remains wanted: with the texts known and both asked for,
    // `call_ocr` becomes false and the request is for the elements alone.
    call_ocr &= !entry.data->call_ocr;
    call_ouir &= !entry.data->call_ouir;
    if (call_ocr || call_ouir) {
        cloud::UIRecognition answer =
            cloud_client_->post_ui_recognition({.image = screen,
                                                .call_ocr = call_ocr,
                                                .call_ouir = call_ouir,
                                                .ocr_model = enum_text(config_.ocr_model),
                                                .ouir_model = enum_text(config_.ouir_model),
                                                .extra = extra_});
        // Others may still hold the former data through a RawRecognition, so a copy is changed and
        // then takes its place. If the request throws, this isn't reached and the entry stays as
        // it was.
        auto data = std::make_shared<StateRecognitionData>(*entry.data);
        if (call_ocr) {
            log_fetched("fetched ocr data", screen, answer.ocr_boxes);
            data->call_ocr = true;
            data->ocr_data = std::move(answer.ocr_boxes);
        }
        if (call_ouir) {
            log_fetched("fetched ouir data", screen, answer.ouir_boxes);
            data->call_ouir = true;
            data->ouir_data = std::move(answer.ouir_boxes);
        }
        entry.data = std::move(data);
    }
    return {entry.data, call_ocr, call_ouir};
}

void RecognitionService::log_fetched(const char* message, const Screen& screen,
                                     const std::vector<BoundBox>& boxes) const
{
    logger().info(message, {.image = logging::Image(screen).draw_boxes(boxes, true, false, false)});
}

std::vector<UIGroupPtr> RecognitionService::get_element_predictions(const Screen& stable_screen,
                                                                    UIElementType hint)
{
    return get_element_predictions(stable_screen, hint, working_area_->settings());
}

std::vector<UIGroupPtr> RecognitionService::get_element_predictions(const Screen& stable_screen,
                                                                    UIElementType hint,
                                                                    const WorkingAreaSettings& area)
{
    auto entry = state()->entry(stable_screen.sha1());
    std::scoped_lock lock(entry->mutex);
    bool is_text = hint == UIElementType::TEXT_ELEMENT;
    fetch(*entry, stable_screen, true, !is_text);

    RecognitionState::Groups& known = groups_in(*entry, area);
    auto& known_groups = is_text ? known.texts : known.elements;
    if (!known_groups) {
        // `lines_of` reads the tilt without checking that it is there, so it has to be settled
        // before.
        tilt_in(entry->tilt, stable_screen);
        known_groups = is_text ? ObjectTextMatchingService::convert_ocr_data_to_ui_groups(
                                     lines_of(*entry, stable_screen, area, {}))
                               : element_groups(*entry, stable_screen, area);
        log_groups(stable_screen, *known_groups, area);
    }
    // The remembered list keeps its icons for a later search with ICON_ELEMENT; they are taken out
    // of this copy. The groups themselves are shared by both lists.
    std::vector<UIGroupPtr> groups = *known_groups;
    if (!is_text && hint != UIElementType::ICON_ELEMENT)
        std::erase_if(groups,
                      [](const UIGroupPtr& group) { return group->type() == UIElementType::ICON_ELEMENT; });
    return groups;
}

void RecognitionService::log_groups(const Screen& screen, const std::vector<UIGroupPtr>& groups,
                                    const WorkingAreaSettings& area) const
{
    if (!logger().is_enabled_for(log_level::DEBUG))
        return;
    auto boxes = get_bbox_from_ui_group_list(groups);
    if (area.working_area)
        boxes.push_back(*area.working_area);
    logger().debug("resulted ui_groups", {.image = logging::Image(screen).draw_boxes(std::move(boxes))});
}

// Finds the groups for this area and these symbols or adds empty ones at the back. With eight
// remembered as a to h, using c leaves a b d e f g h c, and a ninth area then drops a. The
// reference holds until the next call for the same entry.
RecognitionState::Groups& RecognitionService::groups_in(Entry& entry, const WorkingAreaSettings& area) const
{
    std::string symbols = added_unidecode_symbols();
    auto known = std::ranges::find_if(entry.groups, [&](const RecognitionState::Groups& groups) {
        return groups.area == area && groups.symbols == symbols;
    });
    if (known != entry.groups.end()) {
        std::rotate(known, known + 1, entry.groups.end()); // the last one used is the last to go
        return entry.groups.back();
    }
    if (entry.groups.size() == REMEMBERED_AREAS)
        entry.groups.erase(entry.groups.begin());
    return entry.groups.emplace_back(area, std::move(symbols));
}

std::vector<BoundBox> RecognitionService::lines_of(const Entry& entry, const Screen& screen,
                                                   const WorkingAreaSettings& area,
                                                   const std::vector<BoundBox>& controls) const
{
    // Lines are put together as if the page lay level: `undone` turns words and controls back, and
    // `done` returns the finished lines to their place on the screen. The words go in twice, once
    // those within the area and once all of them.
    const std::vector<BoundBox> words = without_told_captions(entry.data->ocr_data, controls);
    const Tilt& tilt = *entry.tilt;
    // The picture is passed on only at angle 0, as its pixels are not turned along with the boxes.
    return tilt.done(LineGroupingService::create_lines(
        tilt.undone(filter_boxes_by_working_area(words, area)), tilt.undone(controls), true, size_of(screen),
        tilt.undone(words), tilt.angle == 0 ? screen.image() : cv::Mat()));
}

std::vector<UIGroupPtr> RecognitionService::element_groups(const Entry& entry, const Screen& screen,
                                                           const WorkingAreaSettings& area) const
{
    const StateRecognitionData& data = *entry.data;
    auto elements = filter_boxes_by_working_area(with_told_controls(data.ouir_data, entry.told), area);
    std::vector<BoundBox> controls = elements;
    // Recognised text elements are no controls for the lines, but they stay in `elements` for the
    // merge.
    std::erase_if(controls,
                  [](const BoundBox& box) { return box.label == TarvikCoreElementLabels::TEXT_ELEMENT; });
    std::vector<BoundBox> lines = lines_of(entry, screen, area, controls);
    // `lines_of` has taken the captions of told controls out of the words, so they come in here as
    // lines of their own, untouched by the grouping.
    std::ranges::move(told_captions(controls), std::back_inserter(lines));
    return mapping_service_->merge_ocr_data_with_prediction_data(lines, elements, screen);
}

}
