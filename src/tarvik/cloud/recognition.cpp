/*
 * Defines the records for recognising texts, controls and icons in a picture. Requests carry
 * details of the running script, which UIRecognitionRequestExtra gathers by itself when it is
 * created. Box lists in the answers pass through modernise_boxes before they are read, so later
 * code meets a single format.
 */
#include "tarvik/cloud/recognition.h"

#include "tarvik/base/version.h"
#include "tarvik/constants/run_identity.h"
#include "tarvik/image/screen_codec.h"
#include "tarvik/run/scenario_info.h"

namespace tarvik::cloud {

namespace {

void modernise_boxes(Value& input, Problems&)
{
    // Anything but a list is left alone, for the field's own reading to deal with.
    if (input.is_list())
        input = convert_old_boxes_format(input.as_list());
}

}

// The values are those at the time of construction. The tarvik:: is needed because the member of
// the same name would otherwise hide the function.
UIRecognitionRequestExtra::UIRecognitionRequestExtra()
    : scenario_name(get_running_script_name()), prefect_flow_run_id(tarvik::prefect_flow_run_id()),
      core_version(VERSION), python_version(ScenarioInfo::interpreter_version())
{
}

const RecordType& UIRecognitionRequestExtra::record_type()
{
    static const RecordType type =
        RecordBuilder<UIRecognitionRequestExtra>("UIRecognitionRequestExtra")
            .fields(TARVIK_MEMBERS(UIRecognitionRequestExtra, scenario_name, prefect_flow_run_id,
                                   core_version, python_version));
    return type;
}

// clang-format off
const RecordType& UIRecognitionRequest::record_type()
{
    static const RecordType type = RecordBuilder<UIRecognitionRequest>("UIRecognitionRequest")
        .fields(TARVIK_MEMBERS(UIRecognitionRequest, image, call_ocr, call_ouir)).required()
        .fields(TARVIK_MEMBERS(UIRecognitionRequest, ocr_model, ouir_model, ocr_language, extra));
    return type;
}

const RecordType& UIRecognition::record_type()
{
    // The conversion covers both lists of boxes.
    static const RecordType type = RecordBuilder<UIRecognition>("UIRecognition")
        .fields(TARVIK_MEMBERS(UIRecognition, ocr_boxes, ouir_boxes)).convert(modernise_boxes);
    return type;
}

const RecordType& IconBox::record_type()
{
    static const RecordType type = RecordBuilder<IconBox>("IconBox")
        .fields(TARVIK_MEMBERS(IconBox, x_min, y_min, x_max, y_max)).required();
    return type;
}

const RecordType& IconResponse::record_type()
{
    static const RecordType type = RecordBuilder<IconResponse>("IconResponse")
        .field("predictions", &IconResponse::predictions).convert(modernise_boxes);
    return type;
}
// clang-format on

}
