#include "local_cloud/detection.h"
#include "local_cloud/server.h"
#include "tarvik/base/errors.h"
#include "tarvik/base/files.h"
#include "tarvik/base/text.h"

#include <csignal>
#include <cstdio>
#include <fmt/format.h>
#include <thread>
#include <unistd.h>

namespace tarvik::local_cloud {
namespace {

constexpr const char* USAGE = R"(tarvik-cloud: the cloud API on this machine, for work without an account

  tarvik-cloud [--port PORT] [--configuration FILE] [--until-stdin-closes] [--scripted]
      Serves on 127.0.0.1 and prints the address on one line. Without PORT, or with 0, it takes a free port.
      Clients sign in with an account of FILE (YAML: accounts, each with client_id and api_key; token_life in
      seconds) or with the environment variables TARVIK_CLOUD_CLIENT_ID and TARVIK_CLOUD_API_KEY.
      --until-stdin-closes   ends when the program that started it ends or closes its standard input
      --scripted             lets tests lay answers ready: POST /control/answers, GET /control/requests,
                             DELETE /control

  tarvik-cloud --picture FILE [--json]
      Prints what it recognises on the picture: a line for each box, or the answer that clients get.
)";

struct Options
{
    int port = 0;
    std::optional<std::filesystem::path> configuration, picture;
    bool until_stdin_closes = false, scripted = false, json = false, help = false;
};

Options parse(const std::vector<std::string>& arguments)
{
    Options options;
    for (std::size_t i = 0; i < arguments.size(); ++i) {
        const std::string& name = arguments[i];
        auto value = [&] {
            if (i + 1 == arguments.size())
                throw ValueError("A value is missing behind " + name + ".");
            return arguments[++i];
        };
        if (name == "--port") {
            std::string text = value();
            if (text.empty() || text.size() > 5 ||
                text.find_first_not_of("0123456789") != std::string::npos ||
                (options.port = std::stoi(text)) > 65535)
                throw ValueError("'" + text + "' is no port: it must be a number from 0 to 65535.");
        } else if (name == "--configuration")
            options.configuration = value();
        else if (name == "--picture")
            options.picture = value();
        else if (name == "--until-stdin-closes")
            options.until_stdin_closes = true;
        else if (name == "--scripted")
            options.scripted = true;
        else if (name == "--json")
            options.json = true;
        else if (name == "--help" || name == "-h")
            options.help = true;
        else
            throw ValueError("There is no option " + name + ". --help tells which there are.");
    }
    return options;
}

void print_recognition(const Options& options)
{
    const cv::Mat picture = read_picture(as_bytes(read_file(*options.picture)));
    cloud::UIRecognition found = api_boxes(Recogniser().recognise(picture));
    if (options.json) {
        fmt::print("{}\n", to_json(found));
        return;
    }
    for (const auto* boxes : {&found.ouir_boxes, &found.ocr_boxes})
        for (const BoundBox& box : *boxes)
            fmt::print("{:<12} {:>5},{:<5} {:>4} x {:<4} {}\n", enum_text(box.label), box.x_min, box.y_min,
                       box.x_max - box.x_min, box.y_max - box.y_min,
                       box.icon_info ? enum_text(box.icon_info->category) : box.text);
}

// At once: nothing is kept beyond this process, and open connections would hold up an orderly end.
void end(int)
{
    _exit(0);
}

void end_with_input()
{
    char ignored[256];
    while (read(STDIN_FILENO, ignored, sizeof ignored) > 0)
        ;
    end(0);
}

void serve(const Options& options)
{
    Server server(load_configuration(options.configuration), options.scripted);
    int port = server.bind(options.port);
    std::signal(SIGTERM, end);
    std::signal(SIGINT, end);
    if (options.until_stdin_closes)
        std::thread(end_with_input).detach();
    fmt::print("http://127.0.0.1:{}\n", port);
    std::fflush(stdout);
    server.run();
}

}
}

int main(int count, char** arguments)
{
    using namespace tarvik::local_cloud;
    try {
        Options options = parse({arguments + 1, arguments + count});
        if (options.help)
            fmt::print("{}", USAGE);
        else if (options.picture)
            print_recognition(options);
        else
            serve(options);
        return 0;
    } catch (const std::exception& error) {
        fmt::print(stderr, "tarvik-cloud: {}\n", error.what());
        return 1;
    }
}
