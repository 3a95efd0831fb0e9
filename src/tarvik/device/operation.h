#pragma once

#include "tarvik/actions/arguments.h"
#include "tarvik/geometry/bound_box.h"
#include "tarvik/image/screen_codec.h"
#include "tarvik/record/transfer.h"
#include "tarvik/services/service.h"

#include <optional>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

namespace tarvik {

// A public operation of a robot's service that other processes may call by its name. What no list names
// cannot be called.
struct Operation
{
    std::string_view name;
    Value (*run)(BaseService& service, const ValueList& arguments);
};

const Operation* find_operation(const std::vector<Operation>& operations, std::string_view name);

// A service and what may be called on it.
struct OfferedService
{
    BaseService& service;
    const std::vector<Operation>& operations;
};

// Runs the operation on the first service that offers it; nothing when none does.
std::optional<Value> find_and_run(const std::vector<OfferedService>& services, std::string_view name,
                                  const ValueList& arguments);
// The same; AttributeError when none does.
Value run_operation(const std::vector<OfferedService>& services, std::string_view name,
                    const ValueList& arguments);

namespace operations {

void check_count(const ValueList& arguments, std::size_t expected);

template <class Service, class Result, class... Parameters, std::size_t... I>
Value call(Service& service, Result (Service::*method)(Parameters...), const ValueList& arguments,
           std::index_sequence<I...>)
{
    check_count(arguments, sizeof...(Parameters));
    if constexpr (std::is_void_v<Result>) {
        (service.*method)(received<std::remove_cvref_t<Parameters>>(arguments[I])...);
        return {};
    } else {
        return sent((service.*method)(received<std::remove_cvref_t<Parameters>>(arguments[I])...));
    }
}

template <auto METHOD>
struct Run;

template <class Service, class Result, class... Parameters, Result (Service::*METHOD)(Parameters...)>
struct Run<METHOD>
{
    static Value run(BaseService& service, const ValueList& arguments)
    {
        return call(static_cast<Service&>(service), METHOD, arguments,
                    std::index_sequence_for<Parameters...>());
    }
};

}

#define TARVIK_OPERATION(Service, name)                                                                      \
    ::tarvik::Operation                                                                                      \
    {                                                                                                        \
#name, &::tarvik::operations::Run < &Service::name> ::run                                            \
    }

}
