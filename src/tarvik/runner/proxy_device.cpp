#include "tarvik/runner/proxy_device.h"

namespace tarvik {

namespace {

template <class Result>
struct Remote
{
    BaseRunnerManager& manager;
    std::string_view operation;

    Result operator()(const auto&... arguments) const
    {
        return call_remote<Result>(manager, operation, arguments...);
    }
};

}

#define TARVIK_FORWARD(result, name, parameters, arguments)                                                  \
    result ProxyDevice::name parameters                                                                      \
    {                                                                                                        \
        return Remote<result>{*runner_manager_, #name} arguments;                                            \
    }
TARVIK_DEVICE_OPERATIONS(TARVIK_FORWARD)
TARVIK_FORWARD(void, close, (), ())
TARVIK_FORWARD(void, reset_modifier_keys, (), ())

}
