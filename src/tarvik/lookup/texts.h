#pragma once

#include "tarvik/lookup/whole_text.h"
#include "tarvik/recognition/ui_group.h"
#include "tarvik/services/service.h"

#include <string>
#include <vector>

namespace tarvik {

// A group that carries a searched text, with a score from 0 to 1 for each of its text boxes.
struct TextMatch
{
    UIGroupPtr group;
    std::vector<double> scores;
    Likeness likeness = Likeness::whole;
};

struct FindMethodArguments
{
    std::string original_t2f;   // the text to find, or a pattern
    std::string normalized_t2f; // as it is compared with the texts of the groups
    const std::vector<UIGroupPtr>& ui_groups;
    bool case_sensitive = false;
    NORMALIZATION_CALL_TYPE user_normalization = {};
    bool only_misread = false; // a similar text with other digits or words is none
};

// Finds the groups that carry a text.
class SearchTextService : public BaseService
{
public:
    explicit SearchTextService(std::string robot_id, const UserConfig& user_config = get_user_config())
        : BaseService("services", std::move(robot_id)), user_config_(user_config)
    {
    }

    // The first of the find method's ways of comparing that finds something. A phrase that was found inside a
    // longer text becomes a text box of its group. Throws ValueError for a method that compares nothing,
    // RegexError for a wrong pattern.
    std::vector<TextMatch> find_element(const std::string& text_to_find,
                                        const std::vector<UIGroupPtr>& ui_groups,
                                        FindMethod find_method) const;

    std::vector<TextMatch> find_by_equal(const FindMethodArguments& arguments) const;
    std::vector<TextMatch> find_by_substring(const FindMethodArguments& arguments) const;
    std::vector<TextMatch> find_by_regex(const FindMethodArguments& arguments) const;

    // Only the groups with the best score, and none when that is below the user's threshold.
    std::vector<TextMatch> find_by_similarity(const FindMethodArguments& arguments) const;

    // Phrases of single words, wherever they stand in a text. Recognition may have joined some of the words.
    std::vector<TextMatch> find_by_dynamic_equal(const FindMethodArguments& arguments) const;
    std::vector<TextMatch> find_by_dynamic_similarity(const FindMethodArguments& arguments) const;

private:
    double similarity_threshold() const;

    const UserConfig& user_config_;
};

}
