#include "cli/deploy/servers.h"

#include "cli/deploy/compose.h"
#include "cli/kit/console.h"
#include "cli/kit/interruption.h"
#include "tarvik/base/ascii.h"
#include "tarvik/base/errors.h"
#include "tarvik/base/text.h"
#include "tarvik/base/version.h"
#include "tarvik/http/errors.h"
#include "tarvik/http/graphql.h"
#include "tarvik/record/json.h"

#include <algorithm>
#include <cstdlib>

namespace tarvik::cli {

namespace {

std::string secret_key_from(const std::string& given)
{
    constexpr std::size_t BYTES = 8;
    if (given.empty())
        return ascii_upper(to_hex(random_bytes(BYTES)));
    const bool fits = given.size() == 2 * BYTES && std::ranges::all_of(given, [](char sign) {
                          return ascii::is_capital(sign) || ascii::is_digit(sign);
                      });
    if (!fits)
        throw bad_value("--secret-key", "Secret key has invalid format, must be 16 characters long and only "
                                        "contain uppercase letters and numbers");
    return given;
}

DotEnv former_settings(const std::filesystem::path& file)
{
    return std::filesystem::exists(file) ? load_dot_env_file(file) : DotEnv();
}

// The database keeps the password it was made with.
std::string database_password(const DotEnv& former)
{
    const char* given = std::getenv("POSTGRES_PASSWORD");
    if (given && *given)
        return given;
    const std::string known = former.get("POSTGRES_PASSWORD");
    return known.empty() ? to_hex(random_bytes(16)) : known;
}

Value ask_graphql(const std::string& port, const std::string& query)
{
    return execute_graphql_query("http://localhost:" + port + "/graphql", query);
}

void check_containers(const ChildProcess& containers)
{
    if (!containers.is_running() && !containers.has_succeeded())
        throw RuntimeError("Docker Compose could not start the server: " + containers.ending() + ".");
}

// Asks until the server answers.
template <class IsReady>
void wait_until(const ChildProcess& containers, const std::string& message, IsReady is_ready)
{
    constexpr double BETWEEN = 2; // seconds
    for (;; pause(BETWEEN)) {
        check_containers(containers);
        if (is_ready())
            return;
        print(message);
        std::fflush(stdout);
    }
}

bool greets(const std::string& port)
{
    try {
        print("Hello world from GraphQL - " + to_json(ask_graphql(port, "query{hello}")));
        return true;
    } catch (const HttpConnectionError&) {
        return false;
    }
}

void add_tenant_where_none_is(const std::string& port)
{
    if (ask_graphql(port, "query{tenant{id}}")["tenant"].truth())
        return;
    ask_graphql(port, "mutation{create_tenant(input:{name:\"default\",slug:\"default\"}){id}}");
}

bool is_healthy(const std::string& port)
{
    try {
        const HttpTimeouts quick{.connect = 1, .inactivity = 1};
        return HttpClient(quick).send({.url = "http://localhost:" + port + "/api/health"}).status == 200;
    } catch (const HttpError&) {
        return false;
    }
}

}

void start_server(const Arguments& arguments)
{
    const std::filesystem::path folder = validate_deploy_directory(arguments.path("work-dir"));
    const std::filesystem::path compose_file = setup_compose_file(folder, "server");
    const std::string port = arguments.text("server-port"), ui_port = arguments.text("ui-port");
    const std::string key = secret_key_from(arguments.text("secret-key"));
    const DotEnv settings{
        {"APOLLO_HOST_PORT", port},
        {"POSTGRES_USER", "prefect"},
        {"POSTGRES_PASSWORD", database_password(former_settings(folder / ENV_SERVER_FILE))},
        {"POSTGRES_DB", "prefect_server"},
        {"PREFECT_SERVER_DB_CMD", arguments.flag("no-upgrade") ? "echo 'DATABASE MIGRATIONS SKIPPED'"
                                                               : "prefect-server database upgrade -y"},
        {"UI_HOST_PORT", ui_port},
        {"APOLLO_URL", "http://" + arguments.text("server-host") + ":" + port + "/graphql"},
        {"TARVIK_SECRET_KEY", key},
    };
    save_dot_env_file(settings, folder / ENV_SERVER_FILE);

    const bool is_detached = arguments.flag("detach");
    ComposeProject(compose_file, {}, settings).run(is_detached, [&](const ChildProcess& containers) {
        wait_until(containers, "Waiting for graphql backend to start..., this may take a few minutes.",
                   [&] { return greets(port); });
        add_tenant_where_none_is(port);
        print(styled("\n Prefect is ready: http://localhost:" + ui_port + "\n", Style::GREEN));
        while (!is_detached)
            pause(1); // until the user stops it
    });
}

void start_server_v3(const Arguments& arguments)
{
    const std::filesystem::path folder = validate_deploy_directory(arguments.path("work-dir"));
    const std::filesystem::path compose_file = setup_compose_file(folder, "server_v3");
    const std::string port = arguments.text("port");
    const DotEnv settings{{"SERVER_PORT", port}, {"TARVIK_VERSION", VERSION}};
    // Nothing else keeps the key and the password of the other server.
    if (const DotEnv former = former_settings(folder / ENV_SERVER_FILE); former.contains("TARVIK_SECRET_KEY"))
        save_dot_env_file(former, folder / (std::string(ENV_SERVER_FILE) + ".old"));
    save_dot_env_file(settings, folder / ENV_SERVER_FILE);

    const bool is_detached = arguments.flag("detach");
    ComposeProject(compose_file, {}, settings).run(is_detached, [&](const ChildProcess& containers) {
        wait_until(containers, "Waiting for backend server to start..., this may take a few seconds.",
                   [&] { return is_healthy(port); });
        print(styled("\n Prefect V3 server is ready! Running at http://localhost:" + port + "\n",
                     Style::GREEN));
        while (!is_detached && !containers.wait(0.2))
            pause(0);
    });
}

void stop_server(const Arguments& arguments)
{
    ComposeProject::stop(arguments.path("work-dir"), "server", {},
                         "No server docker-compose file found. Cannot stop it.");
}

void stop_server_v3(const Arguments& arguments)
{
    ComposeProject::stop(arguments.path("work-dir"), "server_v3", {},
                         "No server docker-compose file found. No operation performed.");
}

}
