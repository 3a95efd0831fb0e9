#include "tarvik/robot/actions/desktop.h"

#include "tarvik/robot/process_service.h"
#include "tarvik/robot/waiting.h"

#include <fmt/format.h>

namespace tarvik {

std::shared_ptr<BaseContextSetter> SwitchDisplay::execute(ServiceFactory& services) const
{
    logger().info(fmt::format("-> Switch to display {}", display_id.get()));
    return switch_display(services, display_id);
}

int StartProcess::execute(ServiceFactory& services) const
{
    const std::vector<MaybeSecret> arguments = args.value_or(std::vector<MaybeSecret>());
    logger().info(fmt::format("-> Start process {} with {}", printed(name.get()), text_form(arguments)));
    constexpr double TIME_TO_APPEAR = 30; // seconds; large programs show nothing for long
    DynamicWaitContext waiting(services.image_collector_service(), {}, IMPLICIT_WAIT, TIME_TO_APPEAR);
    const int process =
        waiting.after([&] { return services.process_service()->start(name, arguments, keep_alive); });
    services.process_service()->check(process);
    return process;
}

void TerminateProcess::execute(ServiceFactory& services) const
{
    logger().info(fmt::format("-> Terminate process {}", ppid.get()));
    services.process_service()->terminate(ppid);
}

TARVIK_PLAIN_RECORD(SwitchDisplay, display_id)
TARVIK_PLAIN_RECORD(StartProcess, name, args, keep_alive)
TARVIK_PLAIN_RECORD(TerminateProcess, ppid)

}
