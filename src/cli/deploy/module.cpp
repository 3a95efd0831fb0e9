#include "cli/kit/module.h"
#include "cli/deploy/robots.h"
#include "cli/deploy/servers.h"

using namespace tarvik::cli;

TARVIK_COMMANDS({"deploy agent start", start_agent}, {"deploy agent start-env", restart_agent},
                {"deploy agent stop", stop_agent}, {"deploy agent local", run_agent_here},
                {"deploy server start", start_server}, {"deploy server stop", stop_server},
                {"deploy server-v3 start", start_server_v3}, {"deploy server-v3 stop", stop_server_v3},
                {"deploy worker start", start_worker}, {"deploy worker start-env", restart_worker},
                {"deploy worker stop", stop_worker})
