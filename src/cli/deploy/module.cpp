/*
 * Ties the words of the deploy commands to the functions that carry them out. The start-env
 * commands go to the restart functions, which read the settings file that the matching start
 * command saved, so an agent or worker has to be started once with its full arguments before
 * start-env can work.
 */
#include "cli/kit/module.h"
#include "cli/deploy/apps.h"
#include "cli/deploy/explorer.h"
#include "cli/deploy/robots.h"
#include "cli/deploy/servers.h"

using namespace tarvik::cli;

TARVIK_COMMANDS({"deploy agent start", start_agent}, {"deploy agent start-env", restart_agent},
                {"deploy agent stop", stop_agent}, {"deploy agent local", run_agent_here},
                {"deploy explorer start", start_explorer}, {"deploy explorer stop", stop_explorer},
                {"deploy explorer local", run_explorer_here}, {"deploy llm-text", serve_text_app},
                {"deploy reader", serve_reader_app}, {"deploy reader-client", serve_reader_client_app},
                {"deploy recognition", serve_recognition_app}, {"deploy toolkit", serve_toolkit},
                {"deploy server start", start_server}, {"deploy server stop", stop_server},
                {"deploy server-v3 start", start_server_v3}, {"deploy server-v3 stop", stop_server_v3},
                {"deploy worker start", start_worker}, {"deploy worker start-env", restart_worker},
                {"deploy worker stop", stop_worker})
