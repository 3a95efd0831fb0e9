/*
 * Turns the log records and image ids of a run into a list of screenshots, each with a description
 * and drawings, and marks those that belong to errors and warnings. build_presentation first
 * gathers for each image the records that matter, then lists the screenshots in the order of the
 * given ids, and marks the problems last, because NearestScreenshot looks up positions in the
 * finished list. Positions are indexes into that list, so they hold only while it stays unchanged.
 */
#include "editor/core/archive/screenshot_presentation.h"

#include "editor/core/log/editor_log.h"
#include "tarvik/base/text.h"

#include <algorithm>
#include <map>
#include <set>

namespace tarvik::editor {

namespace {

// The order of the values carries meaning: a smaller one is graver, and NONE has to stay last for
// the comparison in build_presentation.
enum Gravity // the gravest first
{
    ERROR,
    WARNING,
    INFO,
    DEBUG,
    NONE
};

Gravity gravity_of(const LogRow& record)
{
    // Levels are compared in upper case, so "warn" and "Warning" both give WARNING. A level that
    // isn't listed counts as NONE.
    static const std::map<std::string, Gravity> LEVELS{
        {"ERROR", ERROR}, {"WARNING", WARNING}, {"WARN", WARNING}, {"INFO", INFO}, {"DEBUG", DEBUG}};
    const auto level = LEVELS.find(ascii_upper(record.level));
    return level == LEVELS.end() ? NONE : level->second;
}

// Finds the screenshot that shows best what a record tells of.
class NearestScreenshot
{
public:
    NearestScreenshot(const std::vector<LogRow>& records, const ScreenshotPresentation& presentation)
        : records_(records)
    {
        // For an id that occurs twice emplace keeps the first position, the same one that
        // ScreenshotPresentation::position_of finds.
        for (std::size_t i = 0; i < presentation.screenshots.size(); ++i)
            positions_.emplace(presentation.screenshots[i].id, static_cast<int>(i));
        // Filled in ascending order, which the binary search below requires.
        for (std::size_t i = 0; i < records.size(); ++i)
            if (!records[i].image.empty())
                with_image_.push_back(i);
    }

    // Its own one, else that of the nearest record; of two as near the later one.
    std::optional<int> operator()(std::size_t record) const
    {
        if (with_image_.empty())
            return {};
        const auto next = std::ranges::lower_bound(with_image_, record);
        if (next == with_image_.end())
            return position_of(with_image_.back());
        // With images at records 2 and 6, record 4 is 2 away from both and takes 6, while record 3
        // takes 2. A record with an image of its own has distance 0 and so wins. The test for the
        // first entry must come before std::prev, which has nothing to step back to there.
        if (next == with_image_.begin() || *next - record <= record - *std::prev(next))
            return position_of(*next);
        return position_of(*std::prev(next));
    }

private:
    std::optional<int> position_of(std::size_t record) const
    {
        // Gives nothing when the image isn't among the screenshots; no farther record is tried
        // then.
        const auto position = positions_.find(records_[record].image);
        return position == positions_.end() ? std::nullopt : std::optional(position->second);
    }

    const std::vector<LogRow>& records_;
    std::map<std::string, int> positions_;
    std::vector<std::size_t> with_image_; // records, in their order
};

void mark_problems(ScreenshotPresentation& presentation, const std::vector<LogRow>& records)
{
    const NearestScreenshot nearest(records, presentation);
    // Several warnings can share a screenshot; the set keeps each position once and in ascending
    // order.
    std::set<int> warnings;
    for (std::size_t i = 0; i < records.size(); ++i) {
        const Gravity gravity = gravity_of(records[i]);
        // Each error overwrites the one before, so the last one decides.
        if (gravity == ERROR)
            presentation.error_position = nearest(i);
        else if (gravity == WARNING)
            if (const auto position = nearest(i))
                warnings.insert(*position);
    }
    // A screenshot marked for the error isn't marked for a warning too: warnings at 1 and 4 with
    // the error at 4 leave just 1.
    if (presentation.error_position)
        warnings.erase(*presentation.error_position);
    presentation.warning_positions.assign(warnings.begin(), warnings.end());
}

}

std::optional<int> ScreenshotPresentation::position_of(const std::string& id) const
{
    const auto found = std::ranges::find(screenshots, id, &ShownScreenshot::id);
    return found == screenshots.end() ? std::nullopt : std::optional<int>(found - screenshots.begin());
}

ScreenshotPresentation build_presentation(const std::vector<LogRow>& records,
                                          const std::vector<std::string>& images)
{
    struct Told
    {
        const LogRow* gravest = nullptr;
        const LogRow* annotated = nullptr; // the first one
    };
    // Holds pointers into the records, which stay put while this function runs.
    std::map<std::string, Told> told;
    for (const LogRow& record : records) {
        if (record.image.empty())
            continue;
        auto& [gravest, annotated] = told[record.image];
        // Only a strictly graver record replaces the one held, so of INFO, ERROR, ERROR the first
        // ERROR stays. A record of gravity NONE is never taken, as NONE is not less than itself.
        if (gravity_of(record) < (gravest ? gravity_of(*gravest) : NONE))
            gravest = &record;
        if (!annotated && !record.annotation.empty())
            annotated = &record;
    }

    ScreenshotPresentation presentation;
    for (const std::string& id : images) {
        // An image without records gets an empty entry here and is still shown, with no
        // description and no drawings.
        const auto [gravest, annotated] = told[id];
        presentation.screenshots.push_back(
            {.id = id,
             .description = gravest ? describe_log_record(*gravest) : "",
             .annotation = annotated ? annotated->annotation : std::vector<logging::ImageMethod>()});
    }
    mark_problems(presentation, records);
    return presentation;
}

std::string describe_log_record(const LogRow& record)
{
    std::vector<std::string> parts{record.time, "[" + record.level + "]", record.logger_name, "—",
                                   record.summary()};
    // Drops an empty time, logger name or summary, so that join leaves no double spaces. The level
    // stays even when empty, as its brackets remain.
    std::erase(parts, "");
    std::vector<std::string> extras;
    for (const auto& [name, value] : {std::pair("robot_id", record.robot_id),
                                      {"step_id", record.step_id},
                                      {"line_info", record.line_info}})
        if (!value.empty())
            extras.push_back(std::string(name) + "=" + value);
    return join(parts, " ") + (extras.empty() ? "" : "  ·  " + join(extras, ", "));
}

void apply_overlays(cv::Mat& image, const std::vector<logging::ImageMethod>& annotation)
{
    for (const logging::ImageMethod& method : annotation)
        try {
            // Each drawing is passed on alone, so one that fails costs only itself. Later ones are
            // painted over earlier ones.
            logging::draw(image, {method});
        } catch (const std::exception& error) {
            get_editor_logger("logs").debug(std::string("Left out a drawing: ") + error.what());
        }
}

}
