/*
 * Describes the deploy commands as data: names, help, options and defaults. Small functions build
 * the options that several commands share, with the kind of service as a parameter where the
 * wording depends on it. One function for each larger service gathers its commands, and
 * deploy_commands joins them all under "deploy". Handlers read an option by its long name without
 * the dashes, so a name changed here must change there too.
 */
#include "cli/program/commands.h"

namespace tarvik::cli {

namespace {

// Without it a start command stays attached to its containers until they end; with it "up" gets
// "-d" and returns once they stand.
const Option DETACH{
    .names = "-d, --detach", .takes = Takes::NOTHING, .help = "Run containers in the background"};

// Has no default value of its own: the fall back to the current folder, and the question that may
// come with it, are in validate_deploy_directory.
Option work_dir(const std::string& help = "The working folder, by default the current one.")
{
    return {.names = "--work-dir", .takes = Takes::FOLDER, .help = help};
}

// The default is the loopback address, so other machines can't reach the application unless a host
// is given.
Option host()
{
    return {.names = "--host", .help = "Host name to deploy the application to.", .otherwise = "127.0.0.1"};
}

// Its default is text like that of other options, yet it is read as an integer. Handlers
// dereference the result without a check, so the default must stay.
Option port()
{
    return {.names = "--port",
            .takes = Takes::INTEGER,
            .help = "Server port to deploy the application to.",
            .otherwise = "7860"};
}

// The kind goes into both the option and its help: "agent" gives --agent-name and "must be unique
// between agents".
Option name_of(const std::string& kind)
{
    return {.names = "--" + kind + "-name",
            .help = "The name of the " + kind + ", must be unique between " + kind + "s",
            .is_required = true};
}

// Asked for by the start commands of agent and worker, but not by their start-env commands, which
// take their settings from a file.
Option git_url()
{
    return {.names = "--git-url",
            .help = "The git url with access token to the repository, only read access is required",
            .is_required = true};
}

// Unlike port(), it is not marked as an integer.
Option stream_port(const std::string& kind)
{
    return {.names = "--stream-port",
            .help = "The port used to stream what robot sees from the " + kind,
            .otherwise = "6262"};
}

// The kind changes the help alone; the name and the default are the same for agent and worker.
Option timezone(const std::string& kind)
{
    return {.names = "-tz, --timezone", .help = "Timezone for the " + kind, .otherwise = "Europe/Berlin"};
}

// Belongs to the start-env commands, where a file written earlier may name an older version.
Option update(const std::string& kind)
{
    return {.names = "--update",
            .takes = Takes::NOTHING,
            .help = "Update version of the " + kind + "-container to the current version of tarvik-package"};
}

// Labels and flow limits come in two forms. For "start" both options are repeated, as in --label a
// --max-flows 2 --label b --max-flows 3. For "local" each is given once with commas, as in --label
// a,b --max-flows 2,3, which is why --max-flows is no integer there.
Command agent()
{
    return {.name = "agent",
            .help = "Deploy commands for deploying Agent service",
            .commands = {
                {.name = "start",
                 .help = "Deploy Agent as a docker container.",
                 .options = {work_dir(),
                             name_of("agent"),
                             {.names = "--project-name",
                              .help = "The name of the Prefect project, if not set, will be the same as "
                                      "agent-name"},
                             git_url(),
                             stream_port("agent"),
                             {.names = "--label",
                              .help = "Labels for the agent",
                              .is_required = true,
                              .is_repeatable = true},
                             {.names = "--max-flows",
                              .takes = Takes::INTEGER,
                              .help = "Maximum number of flows to deploy per label",
                              .is_required = true,
                              .is_repeatable = true},
                             DETACH,
                             timezone("agent")}},
                {.name = "start-env",
                 .help = "Deploy Agent as a docker container using existing .env file",
                 .options = {work_dir(), name_of("agent"), update("agent"), DETACH}},
                {.name = "stop",
                 .help = "Stop Agent docker container.",
                 .options = {work_dir(), name_of("agent")}},
                {.name = "local",
                 .help = "Deploy Agent as a local process.",
                 .options = {{.names = "--label",
                              .help = "Labels for the agent, separated by comma",
                              .is_required = true},
                             {.names = "--max-flows",
                              .help = "Maximum number of flows to deploy per label, separated by comma",
                              .is_required = true}}},
            }};
}

// Follows the agent's pattern of start, start-env and stop, but a worker is tied to one work pool
// instead of labels with limits. The name is required for stopping too, as several workers can
// stand side by side.
Command worker()
{
    return {.name = "worker",
            .help = "Deploy commands for deploying Worker service",
            .commands = {
                {.name = "start",
                 .help = "Deploy Tarvik/Prefect worker docker container.",
                 .options = {work_dir(),
                             name_of("worker"),
                             git_url(),
                             stream_port("worker"),
                             DETACH,
                             timezone("worker"),
                             {.names = "-wp, --work-pool",
                              .help = "Name of the work pool to use.",
                              .otherwise = "tarvik-local"}}},
                {.name = "start-env",
                 .help = "Deploy Tarvik/Prefect worker docker container using .env file.",
                 .options = {work_dir(), name_of("worker"), update("worker"), DETACH}},
                {.name = "stop",
                 .help = "Stop Tarvik/Prefect worker docker container.",
                 .options = {work_dir(), name_of("worker")}},
            }};
}

// The same --work-dir as elsewhere, with a help text that tells what the server keeps there.
Option server_dir()
{
    return work_dir("Working directory for the server, where logs and other data are stored, by default "
                    "current directory.");
}

// This server has separate ports for its core and its UI, so neither option is called plain
// --port. The secret key has no default, and the help promises a new one where it is left out.
Command server()
{
    return {
        .name = "server",
        .help = "Deploy commands for deploying orchestration server",
        .commands = {
            {.name = "start",
             .help = "Start Prefect orchestration server as a docker containers.",
             .options = {server_dir(),
                         {.names = "--no-upgrade",
                          .takes = Takes::NOTHING,
                          .help = "Pass this flag to avoid running a database upgrade when the database "
                                  "spins up"},
                         {.names = "--server-host",
                          .help = "The host used to serve the Core server",
                          .otherwise = "localhost"},
                         {.names = "--server-port",
                          .help = "The port used to serve the Core server",
                          .otherwise = "4200"},
                         {.names = "--ui-port", .help = "The port used to serve the UI", .otherwise = "8080"},
                         {.names = "--secret-key",
                          .help = "The secret key used for encryption and decryption of sensitive values. "
                                  "If not provided, a new key will be generated."},
                         DETACH}},
            {.name = "stop",
             .help = "Stop Prefect orchestration server docker containers.",
             .options = {work_dir()}},
        }};
}

// One port serves everything here, hence the short -p and no UI port. It has the default of the
// other server's core port, 4200, so running both side by side takes a different port for one of
// them.
Command server_v3()
{
    return {.name = "server-v3",
            .help = "Deploy commands for deploying Prefect V3 orchestration server",
            .commands = {
                {.name = "start",
                 .help = "Start the Prefect V3 orchestration server as Docker containers.",
                 .options = {server_dir(),
                             {.names = "-p, --port",
                              .help = "The port used to serve the server",
                              .otherwise = "4200"},
                             DETACH}},
                {.name = "stop",
                 .help = "Stop Prefect V3 orchestration server docker containers.",
                 .options = {work_dir()}},
            }};
}

// Two ways to the same explorer: "start" runs it in a container, "local" serves it from this
// process. The container's port is passed on as text in a variable, while the local one is the
// integer option of the web applications.
Command explorer()
{
    // Used by both commands, so they can't drift apart in name or meaning.
    const Option logs{.names = "--logs",
                      .takes = Takes::FOLDER,
                      .help = "Path to the logs directory.",
                      .is_required = true};
    return {
        .name = "explorer",
        .help = "Deploy commands for deploying Explorer service",
        .commands = {
            {.name = "start",
             .help = "Deploy Explorer as a docker container.",
             .options =
                 {work_dir(),
                  logs,
                  {.names = "--port", .help = "Port to deploy the application to.", .otherwise = "8200"},
                  DETACH}},
            {.name = "stop", .help = "Stop Explorer docker container.", .options = {work_dir()}},
            {.name = "local",
             .help = "Deploy Explorer as a web application.",
             .options =
                 {host(),
                  port(),
                  logs,
                  {.names = "-sl, --sub-logs",
                   .takes = Takes::NOTHING,
                   .help = "Flag to enable several sub-logs folders, each sub-log folder is represented as a "
                           "separate project."}}},
        }};
}

// For applications that need no more than an address to listen on.
Command app(const std::string& name, const std::string& help)
{
    return {.name = name, .help = help, .options = {host(), port()}};
}

// Spells out its options because it also takes -h and -p, which host() and port() lack. The long
// names and defaults agree with theirs, so the handler reads them in the same way.
Command reader_client()
{
    return {.name = "reader-client",
            .help = "Deploy reader, client's version, as a web application.",
            .options = {
                {.names = "-h, --host", .help = "Host to run the application on.", .otherwise = "127.0.0.1"},
                {.names = "-p, --port",
                 .takes = Takes::INTEGER,
                 .help = "Port to run the application on.",
                 .otherwise = "7860"}}};
}

}

// The groups stand in alphabetical order of their names, from agent to worker; a new one belongs
// in its place.
Command deploy_commands()
{
    return {
        .name = "deploy",
        .help = "Deploy commands that refer to deployment of Tarvik modules as web applications",
        .commands = {
            agent(), explorer(), app("llm-text", "Deploy LLM text processing as a web application."),
            app("reader", "Deploy reader as a web application."), reader_client(),
            app("recognition", "Deploy elements recognition as a web application."), server(), server_v3(),
            app("toolkit", "Deploy toolkit that includes Reader, Recognition and other tools."), worker()}};
}

}
