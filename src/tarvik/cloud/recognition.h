/*
 * Holds the bodies of recognition requests and of their answers, as plain records without logic. A
 * request carries the picture and, optionally, who asks; the answers bring back boxes. The static
 * RecordType of each type describes its fields to the record library.
 */
#pragma once

#include "tarvik/cloud/record.h"
#include "tarvik/geometry/bound_box.h"
#include "tarvik/image/screen.h"

namespace tarvik::cloud {

struct UIRecognitionRequestExtra // who asks
{
    std::string scenario_name;
    std::string prefect_flow_run_id;
    std::string core_version;
    std::string python_version;

    UIRecognitionRequestExtra(); // of this process

    static const RecordType& record_type();
};

struct UIRecognitionRequest
{
    Screen image;
    // Both switches start off, so a request asks for nothing until the caller sets one.
    bool call_ocr = false;  // find texts
    bool call_ouir = false; // find elements
    std::optional<std::string> ocr_model, ouir_model, ocr_language;
    std::optional<UIRecognitionRequestExtra> extra;

    static const RecordType& record_type();
};

struct UIRecognition
{
    std::vector<BoundBox> ocr_boxes, ouir_boxes;

    static const RecordType& record_type();
};

struct IconBox
{
    int x_min = 0, y_min = 0, x_max = 0, y_max = 0;

    static const RecordType& record_type();
};

struct IconResponse
{
    std::vector<BoundBox> predictions;

    static const RecordType& record_type();
};

}
