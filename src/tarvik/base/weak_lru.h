#pragma once

#include "tarvik/base/limited_size_dict.h"

#include <functional>
#include <memory>
#include <mutex>
#include <tuple>

namespace tarvik {

// Remembers what a method gave for an object and arguments, for the latest calls, without keeping the
// object alive. Threads that ask at the same moment may both run the method.
//
//   WeakLru boxes_of(&Picture::find_boxes);
//   boxes_of(picture, 3);
//
template <class T, class Result, class... Arguments>
class WeakLru
{
public:
    using Method = Result (T::*)(Arguments...);

    explicit WeakLru(Method method, std::size_t max_size = 128) : method_(method), results_(max_size) {}

    Result operator()(const std::shared_ptr<T>& object, const std::decay_t<Arguments>&... arguments)
    {
        Call call{object, object.get(), {arguments...}};
        {
            std::lock_guard lock(mutex_);
            if (results_.contains(call))
                return results_.use(call);
        }
        Result result = ((*object).*method_)(arguments...);
        std::lock_guard lock(mutex_);
        results_.store(std::move(call), result);
        return result;
    }

private:
    struct Call
    {
        std::weak_ptr<T> object;
        const void* address; // another object may live there later, so the owner counts too
        std::tuple<std::decay_t<Arguments>...> arguments;

        bool operator==(const Call& other) const
        {
            return !object.owner_before(other.object) && !other.object.owner_before(object) &&
                   address == other.address && arguments == other.arguments;
        }
    };
    struct Hash
    {
        std::size_t operator()(const Call& call) const
        {
            std::size_t hash = std::hash<const void*>()(call.address);
            std::apply([&]<class... A>(
                           const A&... argument) { ((hash = hash * 31 + std::hash<A>()(argument)), ...); },
                       call.arguments);
            return hash;
        }
    };

    Method method_;
    std::mutex mutex_;
    LimitedSizeDict<Call, Result, Hash> results_;
};

}
