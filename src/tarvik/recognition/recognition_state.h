#pragma once

#include "tarvik/base/limited_size_dict.h"
#include "tarvik/image/tilt.h"
#include "tarvik/recognition/ui_group.h"
#include "tarvik/runner/working_area.h"

#include <limits>
#include <memory>
#include <mutex>

namespace tarvik {

// The boxes of a screen as recognition gave them.
struct StateRecognitionData
{
    bool call_ocr = false; // whether the texts are known: they are never asked for again
    bool call_ouir = false;
    std::vector<BoundBox> ocr_data;
    std::vector<BoundBox> ouir_data;
};

// What is known about the last screens, by their SHA-1. When there are too many, the one that came first
// goes, however often it was used. Services may share one, and whoever has the texts of a screen already
// stores them.
class RecognitionState
{
public:
    explicit RecognitionState(std::size_t max_screens = std::numeric_limits<std::size_t>::max());
    static std::shared_ptr<RecognitionState> of_scans(); // whose pages may lie askew, unlike every display

    void store(const std::string& screen_sha1, StateRecognitionData data);
    void clear();

private:
    friend class RecognitionService;

    // Made for one working area, of the boxes in it.
    struct Groups
    {
        WorkingAreaSettings area;
        std::string symbols;                             // lone signs that scripts had added
        std::optional<std::vector<UIGroupPtr>> texts;    // each line or single word
        std::optional<std::vector<UIGroupPtr>> elements; // with the texts that label them
    };

    struct Entry
    {
        std::mutex mutex; // held while recognition is asked: who comes second waits for the same answer
        std::shared_ptr<const StateRecognitionData> data = std::make_shared<StateRecognitionData>();
        std::optional<Tilt> tilt;   // once it is known
        std::vector<BoundBox> told; // fields and switches that the target itself tells of
        std::vector<Groups> groups; // of the last working areas
    };

    std::shared_ptr<Entry> new_entry() const;
    std::shared_ptr<Entry> entry(const std::string& screen_sha1);

    const std::size_t max_screens_;
    bool holds_scans_ = false;
    std::mutex mutex_;
    LimitedSizeDict<std::string, std::shared_ptr<Entry>> entries_;
};

}
