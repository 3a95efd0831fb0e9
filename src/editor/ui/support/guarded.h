#pragma once

#include <QObject>

#include <exception>
#include <functional>
#include <string>
#include <tuple>
#include <type_traits>
#include <utility>

// An exception that leaves a slot or an event handler ends the program. So every connection is made with
// `on`, and every event handler that may fail does its work inside `guarded`.
namespace tarvik::editor {

// Logs the failure and tells the user of it, as the main window set it up.
void report_failure(std::exception_ptr failure);
void log_failure(const std::string& text, std::exception_ptr failure); // tells only the log

using FailureReporter = std::function<void(std::exception_ptr)>;
void set_failure_reporter(FailureReporter reporter); // an empty one: only the log hears of failures

// What the work returns, or the default of that type when it fails.
template <class Work>
auto guarded(Work&& work) -> std::invoke_result_t<Work>
{
    try {
        return std::forward<Work>(work)();
    } catch (...) {
        report_failure(std::current_exception());
    }
    return std::invoke_result_t<Work>();
}

namespace detail {

// Signals carry more than many handlers ask for.
template <std::size_t COUNT, class Handler, class Arguments>
void call_with_first(Handler& handler, Arguments& arguments)
{
    auto call = [&]<std::size_t... I>(std::index_sequence<I...>)
    {
        if constexpr (std::is_invocable_v<Handler&, std::tuple_element_t<I, Arguments>...>)
            std::invoke(handler, std::get<I>(arguments)...);
        else {
            static_assert(COUNT > 0, "The handler takes other arguments than the signal gives.");
            call_with_first<COUNT - 1>(handler, arguments);
        }
    };
    call(std::make_index_sequence<COUNT>());
}

template <class Receiver, class Handler>
auto bound_to(Receiver* receiver, Handler handler)
{
    if constexpr (std::is_member_function_pointer_v<Handler>)
        return [=]<class... A>(const A&... arguments) -> decltype((receiver->*handler)(arguments...)) {
            return (receiver->*handler)(arguments...);
        };
    else
        return handler;
}

}

// Calls the handler, a function or a method of the receiver, for each signal until one of the two is gone.
template <class Sender, class Signal, class Receiver, class Handler>
QMetaObject::Connection on(const Sender* sender, Signal signal, Receiver* receiver, Handler handler,
                           Qt::ConnectionType type = Qt::AutoConnection)
{
    auto bound = detail::bound_to(receiver, handler);
    return QObject::connect(
        sender, signal, receiver,
        [bound]<class... A>(const A&... arguments) mutable -> void {
            guarded([&] {
                std::tuple<const A&...> all(arguments...);
                detail::call_with_first<sizeof...(A)>(bound, all);
            });
        },
        type);
}

}
