#pragma once

#include "tarvik/base/type_name.h"
#include "tarvik/logging/adapter.h"

#include <cstddef>
#include <string>
#include <type_traits>
#include <utility>

namespace tarvik {

// Refuses wrong arguments before anything is done. For actions that have a function `check`.
template <class Action>
void check_arguments(const Action& action)
{
    if constexpr (requires { action.check(); })
        action.check();
}

template <std::size_t SIZE>
struct LoggerPath
{
    consteval LoggerPath(const char (&path)[SIZE])
    {
        for (std::size_t i = 0; i < SIZE; ++i)
            text[i] = path[i];
    }
    char text[SIZE] = {};
};

// An action is a plain struct: its members are the arguments with their defaults, and `execute` does the
// work. Calling it logs the start and the end of the work, below the logger path and the action's own name.
//
//   struct ReadTable : BaseAction<ReadTable, "actions.tables">
//   {
//       std::filesystem::path file;
//       Table execute() const;
//   };
//   Table prices = ReadTable{.file = "prices.csv"}();
//
template <class Self, LoggerPath PATH>
class BaseAction
{
public:
    template <class... Arguments>
    auto operator()(Arguments&&... arguments) const
    {
        const Self& self = static_cast<const Self&>(*this);
        check_arguments(self);
        logger().debug("[ACTION] [start] " + name());
        if constexpr (std::is_void_v<decltype(self.execute(std::forward<Arguments>(arguments)...))>) {
            self.execute(std::forward<Arguments>(arguments)...);
            logger().debug("[ACTION] [end] " + name());
        } else {
            auto result = self.execute(std::forward<Arguments>(arguments)...);
            logger().debug("[ACTION] [end] " + name());
            return result;
        }
    }

protected:
    static std::string name() { return type_name(typeid(Self)); }
    TarvikLoggerAdapter logger() const
    {
        static Logger& own = get_logger(std::string(PATH.text) + "." + name());
        return {own, robot_id_};
    }
    void attach_robot_id(std::string robot_id) const { robot_id_ = std::move(robot_id); }

private:
    mutable std::string robot_id_;
};

template <class Execute>
struct ResultOfExecute;
template <class Action, class Result, class... Arguments>
struct ResultOfExecute<Result (Action::*)(Arguments...) const>
{
    using type = Result;
};
template <class Action>
using ActionResult = typename ResultOfExecute<decltype(&Action::execute)>::type;

}
