/*
 * Brings the robot's screen into a model and turns a picture into a list of screen elements.
 * ScreenshotUpdater does the former and DetectionTask the latter, and both signal their end after
 * a failure too. detect_elements runs the recognition, keeps what lies in the working area, joins
 * the texts into lines and merges these with the controls.
 */
#include "editor/core/screen/detection.h"

#include "editor/core/log/editor_log.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/recognition/line_grouping.h"
#include "tarvik/recognition/recognition_service.h"
#include "tarvik/robot/service_factory.h"
#include "tarvik/runner/only_looking.h"

namespace tarvik::editor {

namespace {

using Element = ScreenElementListModel::Element;

Element detected(BoundBox box, std::vector<std::string> texts)
{
    return std::make_shared<ScreenElementModel>(std::move(box), std::move(texts), ZERO_BOX,
                                                ScreenElementOrigin::DETECTION);
}

// What stands in a field may be another text tomorrow. Its label stays, so that alone names the field.
std::vector<std::string> naming_texts(const UIGroup& group)
{
    // Texts that do not intersect the control stand beside it. A field with "Status" to its left
    // and "open" inside is named by "Status" alone; "open" would name it if nothing stood beside.
    std::vector<std::string> beside, all;
    for (const BoundBox& text : group.text_boxes()) {
        all.push_back(text.text);
        if (!text.is_intersecting(group.bbox(), true))
            beside.push_back(text.text);
    }
    // "Status" and "12" leave "Status", while a lone "12" is kept, since erasing it would leave
    // nothing beside the field.
    if (std::ranges::any_of(beside, has_letter)) // a number beside it is no label
        std::erase_if(beside, std::not_fn(has_letter));
    return beside.empty() ? all : beside;
}

Element detected(const UIGroup& group)
{
    BoundBox box = group.bbox();
    std::vector<std::string> texts = naming_texts(group);
    if (!texts.empty()) {
        // The longest text becomes that of the box, while the whole list goes to the element.
        // Without texts the box stays as the group gave it.
        box.text = longest_text(texts);
        box.text_type = BBoxExtraConstants::TEXT_TYPE_WORD;
    }
    return detected(std::move(box), std::move(texts));
}

}

ScreenshotUpdater::ScreenshotUpdater(std::shared_ptr<BaseImageCollector> image_collector,
                                     std::shared_ptr<ScreenshotModel> model)
    : image_collector_(std::move(image_collector)), model_(std::move(model))
{
}

bool ScreenshotUpdater::update_image()
{
    const OnlyLooking only_looking;
    bool is_new = false;
    try {
        model_->set_image(image_collector_->get_current_screen());
        // Set last, so that a failure in fetching the screen or in setting it leaves false.
        is_new = true;
    } catch (const ChildProcessRunnerError&) {
        // The exception skips the signal at the end, so it is sent here before the caller gets the
        // error.
        Q_EMIT update_finished();
        throw;
    } catch (const std::exception& error) {
        get_editor_logger("screen").debug("No new screen: " + std::string(error.what()));
    }
    Q_EMIT update_finished();
    return is_new;
}

std::vector<Element> detect_elements(ServiceFactory& services, const Screen& picture)
{
    const UiSize size(picture.width(), picture.height());
    const auto area = services.working_area_service();
    const auto data = services.recognition_service()->get_raw_data(picture, true, true).data;
    const auto controls = area->filter_boxes_by_working_area(data->ouir_data);
    const auto lines =
        LineGroupingService::create_lines(area->filter_boxes_by_working_area(data->ocr_data), controls, true,
                                          size, data->ocr_data, picture.image());

    // A text can turn up twice in the result: as a line of its own and among the texts of a
    // control.
    std::vector<Element> elements;
    for (const BoundBox& line : lines)
        elements.push_back(detected(line, {line.text}));
    for (const UIGroupPtr& group :
         services.mapping_service()->merge_ocr_data_with_prediction_data(lines, controls, picture))
        elements.push_back(detected(*group));
    return elements;
}

DetectionTask::DetectionTask(Screen picture, std::shared_ptr<TarvikService> session,
                             std::shared_ptr<ScreenElementListModel> elements)
    : picture_(std::move(picture)), session_(std::move(session)), elements_(std::move(elements))
{
}

void DetectionTask::run()
{
    // Emptied before the detection starts, so that after a failure no elements of an earlier
    // picture remain.
    elements_->clear();
    try {
        elements_->extend(detect_elements(*session_->robot()->ser_fact(), picture_));
    } catch (const std::exception& error) {
        // Reported by a signal because run is called by a thread pool, where nobody could catch
        // the exception. finished still follows.
        Q_EMIT exception(QString::fromStdString(error_name(error)), QString::fromUtf8(error.what()),
                         QString::fromStdString(exception_text(error)));
    }
    Q_EMIT finished();
}

}

#include "moc_detection.cpp"
