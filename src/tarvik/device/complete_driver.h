#pragma once

#include "tarvik/device/device.h"

#include <algorithm>
#include <string_view>
#include <type_traits>

namespace tarvik {

template <class Owner, class Result, class... Parameters>
constexpr bool is_left_to_base(Result (Owner::*)(Parameters...))
{
    return std::is_same_v<Owner, BaseDevice>;
}

// Names all operations that a driver does not offer. The compiler names those that were forgotten, in the
// driver or here.
//
//   TARVIK_DRIVER_WITHOUT(RDPDevice, "switch_display", "get_display_id")
//
#define TARVIK_DRIVER_WITHOUT(DRIVER, ...)                                                                   \
    struct Complete##DRIVER                                                                                  \
    {                                                                                                        \
        using Driver = DRIVER;                                                                               \
        static constexpr std::string_view WITHOUT[]{__VA_ARGS__};                                            \
        TARVIK_DEVICE_OPERATIONS(TARVIK_CHECK_OPERATION)                                                     \
    };
#define TARVIK_CHECK_OPERATION(result, name, parameters, arguments)                                          \
    static_assert(is_left_to_base(&Driver::name) == (std::ranges::count(WITHOUT, #name) > 0),                \
                  "this driver must either override `" #name "` or say that it is without it");

}
