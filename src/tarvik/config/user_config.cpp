#include "tarvik/config/user_config.h"

#include "tarvik/base/errors.h"

namespace tarvik {

std::optional<double> UserConfig::text_similarity_threshold() const
{
    std::lock_guard lock(mutex_);
    return text_similarity_threshold_;
}

NORMALIZATION_CALL_TYPE UserConfig::text_normalization() const
{
    std::unique_lock lock(mutex_);
    auto normalization = text_normalization_;
    lock.unlock();
    return normalization ? *normalization : NORMALIZATION_CALL_TYPE();
}

int UserConfig::implicit_wait() const
{
    std::lock_guard lock(mutex_);
    return implicit_wait_;
}

std::vector<FindMethod> UserConfig::text_find_strategy() const
{
    std::lock_guard lock(mutex_);
    return text_find_strategy_;
}

void UserConfig::set_text_similarity_threshold(std::optional<double> threshold)
{
    if (threshold && !(*threshold > 0 && *threshold < 1))
        throw ValueError("Text similarity value must be in interval (0,1)");
    std::lock_guard lock(mutex_);
    text_similarity_threshold_ = threshold;
}

void UserConfig::set_text_normalization(NORMALIZATION_CALL_TYPE normalization)
{
    if (normalization)
        normalization("TESTING-text-123-Ťčř-=?[];`~");
    auto shared = std::make_shared<const NORMALIZATION_CALL_TYPE>(std::move(normalization));
    std::lock_guard lock(mutex_);
    text_normalization_.swap(shared);
}

void UserConfig::set_implicit_wait(int seconds)
{
    std::lock_guard lock(mutex_);
    implicit_wait_ = seconds;
}

void UserConfig::set_text_find_strategy(std::vector<FindMethod> methods)
{
    std::lock_guard lock(mutex_);
    text_find_strategy_ = std::move(methods);
}

UserConfig& get_user_config()
{
    static auto* config = new UserConfig; // outlives static destruction
    return *config;
}

}
