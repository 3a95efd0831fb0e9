#include "cli/test_connection/rdp.h"

#include "cli/test_connection/mail.h"
#include "tarvik/constants/services.h"
#include "tarvik/logging/logger.h"
#include "tarvik/robot/robot_factory.h"
#include "tarvik/run/global_context.h"
#include "tarvik/run/init_logging.h"

namespace tarvik::cli {

namespace {

using Specs = RDPDeviceSpecsV2;

RDPRobotOptions options_of(const Arguments& arguments, std::optional<int> port)
{
    RDPRobotOptions options;
    options.server = Specs::Connection{.host = arguments.text("host"),
                                       .username = arguments.text("username"),
                                       .password = arguments.text("password"),
                                       .domain = arguments.text("domain"),
                                       .port = port};
    if (arguments.has("shared-folder"))
        options.shared_folder = Specs::SharedFolder{.path = arguments.path("shared-folder")};
    options.gateway = Specs::Connection{.host = arguments.text("gt-host"),
                                        .username = arguments.text("gt-username"),
                                        .password = arguments.text("gt-password"),
                                        .domain = arguments.text("gt-domain"),
                                        .port = arguments.integer("gt-port")};
    options.enable_unicode = !arguments.flag("disable-unicode");
    options.options = arguments.texts("extra");
    options.global_context = get_global_context();
    return options;
}

}

void test_rdp(const Arguments& arguments)
{
    const auto context = GlobalContext::instance();
    init_logging({}, context);
    get_logger(RDPDeviceConstants::LOGGER).set_level(log_level::DEBUG);
    Logger& log = get_logger("cli");
    for (const std::optional<int> port : ports_to_test(arguments.integer("port"))) {
        log.info("[RDP] port=" + port_text(port));
        try {
            create_rdp_robot_v2(options_of(arguments, port))->close();
            log.info("OK");
        } catch (const std::exception& error) {
            log.error(std::string("Failed: ") + error.what());
            log.info("Find log files in: " + context->script_run_log_folder().string());
        }
    }
    context->close();
}

}
