#pragma once

#include "tarvik/record/codec.h"
#include "tarvik/services/image_collector.h"

#include <concepts>
#include <memory>
#include <optional>
#include <string>
#include <type_traits>

namespace tarvik {

// Stands for the ordinary wait after an input: until the target has dealt with it.
#define TARVIK_IMPLICIT_WAIT(X) X(IMPLICIT_WAIT)
TARVIK_ENUMERATION(ImplicitWait, TARVIK_IMPLICIT_WAIT)
inline constexpr ImplicitWait IMPLICIT_WAIT = ImplicitWait::IMPLICIT_WAIT;

// What a robot does after an input: the ordinary wait, one for a screen that has changed and settled (true),
// so many seconds of rest, or nothing.
class Wait
{
public:
    Wait(ImplicitWait = IMPLICIT_WAIT) {}
    Wait(std::same_as<bool> auto screen) : is_implicit_(false), for_screen_(screen) {}
    template <class T>
    requires(std::is_arithmetic_v<T> && !std::same_as<T, bool>) Wait(T seconds)
        : is_implicit_(false), for_screen_(false), seconds_(static_cast<double>(seconds))
    {
        check_seconds();
    }

    bool is_implicit() const { return is_implicit_; }
    bool for_screen() const { return for_screen_; }
    double seconds() const { return seconds_; }
    std::string text_form() const; // True, False or the number
    bool operator==(const Wait&) const = default;

private:
    void check_seconds() const; // throws ValueError

    bool is_implicit_ = true;
    bool for_screen_ = true;
    double seconds_ = 0;
};

template <>
struct CodecOf<Wait> final : TypedCodec<Wait>
{
    void read(const Value& input, Wait& member, Problems& problems) const override;
    Value write(const Wait& member, const WriteStyle& style) const override;
    std::string type_text() const override { return "flag or number of seconds"; }
};

// Sends inputs and waits after each of them:
//
//   DynamicWaitContext waiting(services.image_collector_service(), skip_waiting, wait);
//   waiting.after([&] { services.device_service()->release(); });
//
class DynamicWaitContext
{
public:
    // `skip_waiting` is deprecated: the opposite of `wait`, which counts more when both are given. The
    // ordinary wait gives the first change on the screen at least so many seconds to appear.
    explicit DynamicWaitContext(std::shared_ptr<BaseImageCollector> image_collector,
                                std::optional<bool> skip_waiting = {}, Wait wait = IMPLICIT_WAIT,
                                double time_to_appear = 0);

    // When the input fails, its error passes at once: the screen would never change.
    template <class Input>
    auto after(Input&& input) const
    {
        prepare();
        if constexpr (std::is_void_v<std::invoke_result_t<Input>>) {
            input();
            wait();
        } else {
            auto result = input();
            wait();
            return result;
        }
    }

    bool is_waiting() const { return wait_ != Wait(false); }
    std::string text_form() const; // DynamicWaitContext(wait=1.5)

private:
    void prepare() const;
    void wait() const;

    const std::shared_ptr<BaseImageCollector> image_collector_;
    Wait wait_;
    const double time_to_appear_;
};

}
