#pragma once

#include <functional>
#include <memory>
#include <vector>

namespace tarvik {

// Calls functions when something has happened, in the order in which they came. A subscription ends with the
// object that `add` gives, so nobody is called who is gone.
class Subscribers
{
public:
    using Subscription = std::shared_ptr<const std::function<void()>>;

    [[nodiscard]] Subscription add(std::function<void()> function)
    {
        auto subscription = std::make_shared<const std::function<void()>>(std::move(function));
        subscribers_.push_back(subscription);
        return subscription;
    }

    void notify()
    {
        std::erase_if(subscribers_, [](const auto& subscriber) { return subscriber.expired(); });
        for (const auto& subscriber : std::vector(subscribers_)) // one may subscribe others
            if (auto function = subscriber.lock())
                (*function)();
    }

private:
    std::vector<std::weak_ptr<const std::function<void()>>> subscribers_;
};

}
