#pragma once

#include "tarvik/constants/ui.h"

#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

namespace tarvik {

using NORMALIZATION_CALL_TYPE = std::function<std::string(const std::string&)>;

// What a scenario sets for all searches of its process. Services ask for each value when they need it, so
// that a change counts from the next search on.
class UserConfig
{
public:
    std::optional<double> text_similarity_threshold() const; // nothing = the matcher's own
    NORMALIZATION_CALL_TYPE text_normalization() const;      // of recognised texts; may be empty
    int implicit_wait() const; // seconds that actions and checks wait for their objects
    std::vector<FindMethod> text_find_strategy() const; // what AUTO tries in turn; empty = the built-in order

    // Each leaves the old value where it throws. A threshold lies between 0 and 1.
    void set_text_similarity_threshold(std::optional<double> threshold);
    void set_text_normalization(NORMALIZATION_CALL_TYPE normalization); // calls it once, to see that it works
    void set_implicit_wait(int seconds);
    void set_text_find_strategy(std::vector<FindMethod> methods);

private:
    mutable std::mutex mutex_;
    std::optional<double> text_similarity_threshold_;
    // Shared, so that nobody copies or destroys a script's function while the lock is held.
    std::shared_ptr<const NORMALIZATION_CALL_TYPE> text_normalization_;
    int implicit_wait_ = 0;
    std::vector<FindMethod> text_find_strategy_;
};

UserConfig& get_user_config();

}
