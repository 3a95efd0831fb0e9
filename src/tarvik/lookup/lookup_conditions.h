#pragma once

#include "tarvik/lookup/cross_validation.h"

namespace tarvik {

struct ConditionResult
{
    Screen screen;
    std::optional<std::vector<std::vector<BoundBox>>> boxes; // what it means depends on the condition
};

// What a wait watches on the screen: whether its elements are there. One object serves one wait.
class BaseCondition
{
public:
    BaseCondition(std::string robot_id, std::shared_ptr<BaseImageCollector> image_collector,
                  std::shared_ptr<CrossValidationService> cross_validation,
                  std::vector<SearchTarget> elements)
        : elements_(std::move(elements)), image_collector_(std::move(image_collector)),
          cross_validation_(std::move(cross_validation)), robot_id_(std::move(robot_id)),
          last_found_(elements_.size())
    {
    }
    virtual ~BaseCondition() = default;

    // Looks at the screen every 2 seconds until no further look is needed, and once more after the time-out,
    // then whether it has settled or not.
    virtual ConditionResult evaluate_in_cycle(double timeout);

    virtual ConditionResult one_evaluation() = 0;
    virtual bool repeat_condition(const ConditionResult& result) const = 0; // another look is needed

    bool is_new_screen_different(const Screen& new_screen); // from the one of the last call; not if empty

    // One list of boxes for each element, also when some of them were not there.
    const std::vector<std::vector<BoundBox>>& last_found() const { return last_found_; }

protected:
    Screen stable_screen() const; // empty when the target showed none until the time was up

    // Searches the elements on a stable screen. Nothing when they moved; then the same screen counts as new
    // the next time, because nobody knows yet what is on it.
    std::optional<FoundBoxes> search(const Screen& stable_screen,
                                     std::optional<int> cross_validation_retries = {});
    TarvikLoggerAdapter logger() const; // tarvik.core.lookup_conditions.<name of the class>

    const std::vector<SearchTarget> elements_;
    const std::shared_ptr<BaseImageCollector> image_collector_;

private:
    const std::shared_ptr<CrossValidationService> cross_validation_;
    const std::string robot_id_;
    Screen last_screen_;
    std::vector<std::vector<BoundBox>> last_found_;
};

// All elements are there. The result has their boxes, or none while one is missing.
class SeeElementCondition : public BaseCondition
{
public:
    using BaseCondition::BaseCondition;

    ConditionResult one_evaluation() override;
    bool repeat_condition(const ConditionResult& result) const override
    {
        return !result.boxes || result.boxes->empty();
    }
};

// None of the elements is there any more. Then the result has no boxes, before that one empty list.
class DisappearElementCondition : public BaseCondition
{
public:
    using BaseCondition::BaseCondition;

    ConditionResult one_evaluation() override;
    bool repeat_condition(const ConditionResult& result) const override
    {
        return result.boxes && !result.boxes->empty();
    }
};

}
