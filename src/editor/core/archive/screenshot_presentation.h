#pragma once

#include "editor/core/archive/log_source.h"

#include <optional>
#include <string>
#include <vector>

namespace tarvik::editor {

struct ShownScreenshot
{
    std::string id;
    std::string description; // the gravest message about it
    std::vector<logging::ImageMethod> annotation;
};

// The screenshots of a run as a film, in which errors and warnings are marked.
struct ScreenshotPresentation
{
    std::vector<ShownScreenshot> screenshots;
    std::optional<int> error_position; // nearest to the last error of the run
    std::vector<int> warning_positions;

    std::optional<int> position_of(const std::string& id) const;
};

ScreenshotPresentation build_presentation(const std::vector<LogRow>& records,
                                          const std::vector<std::string>& images);

// 2025-01-31 14:05:09 [INFO] tarvik.robot — clicked  ·  robot_id=desktop
std::string describe_log_record(const LogRow& record);

// What was logged with the picture, drawn onto it. What cannot be drawn is left out.
void apply_overlays(cv::Mat& image, const std::vector<logging::ImageMethod>& annotation);

}
