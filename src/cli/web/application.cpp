#include "cli/web/application.h"

#include "cli/kit/arguments.h"
#include "cli/kit/console.h"
#include "cli/kit/interruption.h"
#include "http_server/limited_server.h"
#include "tarvik/base/files.h"
#include "tarvik/base/resources.h"
#include "tarvik/base/text.h"
#include "tarvik/http/url.h"
#include "tarvik/image/image_file.h"
#include "tarvik/record/json.h"
#include "tarvik/text/template.h"

#include <thread>

namespace tarvik::cli::web {

namespace {

using std::filesystem::path;

constexpr const char* JSON = "application/json";

class Server
{
public:
    explicit Server(const Application& application) : application_(application), server_(limits())
    {
        for (const auto& [name, action] : application.actions)
            turns_[name]; // made before threads ask for them
        server_.Get("/", [this](const auto&, auto& response) { response.set_content(page(), "text/html"); });
        server_.Get("/files/([0-9a-f-]+)/.*",
                    [this](const auto& request, auto& response) { send_file(request.matches[1], response); });
        server_.Post("/run/([a-z_]+)", [this](const auto& request, auto& response) {
            response.set_content(to_json(run(request)), JSON);
        });
    }

    void listen(const std::string& host, int port)
    {
        if (port < 0 || port > 65'535)
            throw bad_value("--port", std::to_string(port) + " is no port; they end at 65535.");
        if (port ? !server_.bind_to_port(host, port) : (port = server_.bind_to_any_port(host)) < 0)
            throw OSError("The address " + host + ":" + std::to_string(port) +
                          " cannot be used. Another program may have it; choose another --port.");
        server_.set_name(host);
        print(application_.title + ": http://" + host + ":" + std::to_string(port) + "  (Ctrl-C ends it)");
        std::fflush(stdout);
        const Interruptible interruptible;
        std::jthread stopper([&](std::stop_token token) {
            while (!is_interrupted() && !token.stop_requested())
                std::this_thread::sleep_for(std::chrono::milliseconds(100));
            server_.stop();
        });
        server_.listen_after_bind();
    }

private:
    static ServerLimits limits()
    {
        constexpr std::size_t MEBIBYTE = 1 << 20, WAITING = 32;
        return {.body = 500 * MEBIBYTE, .requests = WAITING, .time_to_ask = 300, .time_to_take = 300};
    }

    std::string page() const
    {
        ValueList elements;
        for (const Element& element : application_.page)
            elements.push_back(element.value());
        return Template(read_file(resource_folder() / "web/page.html"))
            .render({{"title", application_.title}, {"elements", to_json(elements, {.ascii = true})}});
    }

    void send_file(const std::string& key, httplib::Response& response)
    {
        const auto file = shared_.find(key);
        if (!file || !std::filesystem::exists(*file)) {
            response.status = 404;
            return;
        }
        const std::string extension = ascii_lower(file->extension().string());
        response.set_content(read_file(*file), extension == ".png"   ? "image/png"
                                               : extension == ".mp4" ? "video/mp4"
                                                                     : "application/octet-stream");
    }

    // Pages of others can send forms here too, but not without saying where they come from.
    static bool is_from_own_page(const httplib::Request& request)
    {
        return !request.has_header("Origin") ||
               request.get_header_value("Origin").ends_with("://" + request.get_header_value("Host"));
    }

    ValueMap run(const httplib::Request& request)
    {
        const auto action = application_.actions.find(request.matches[1]);
        if (action == application_.actions.end() || !is_from_own_page(request))
            return {{"error", "There is no such action."}};
        const TemporaryFileStorage uploads; // gone when the request ends
        Request given(shared_, storage_.unique_folder());
        try {
            take_fields(request, given, uploads);
            std::lock_guard turn(turns_.at(action->first));
            action->second(given);
            return {{"outputs", given.outputs}, {"notices", given.notices}};
        } catch (const std::exception& error) {
            const std::string text = without_folders(error.what(), given);
            print_error(action->first + ": " + text);
            return {{"error", text}, {"notices", given.notices}};
        }
    }

    static void take_fields(const httplib::Request& request, Request& given,
                            const TemporaryFileStorage& uploads)
    {
        for (const auto& [id, part] : request.files) {
            if (part.filename.empty()) {
                given.values[id] = part.content;
                continue;
            }
            const std::string name = replace_all(part.filename, "%22", "\""); // browsers send it so
            const path file = uploads.unique_folder() / path(name).filename();
            write_file(file, part.content, FileAccess::owner_only, FileSync::later);
            given.uploads[id].push_back(file);
        }
    }

    // The user knows his files by their names, not by where they lie here.
    static std::string without_folders(std::string text, const Request& given)
    {
        for (const auto& [id, files] : given.uploads)
            for (const path& file : files)
                text = replace_all(text, file.parent_path().string() + "/", "");
        return text;
    }

    const Application& application_;
    LimitedServer server_;
    SharedFiles shared_;
    const TemporaryFileStorage storage_; // for results
    std::map<std::string, std::mutex> turns_;
};

}

Value SharedFiles::share(const path& file)
{
    const std::string key = uuid4();
    std::lock_guard lock(mutex_);
    files_[key] = file;
    const std::string name = file.filename().string();
    return ValueMap{{"name", name}, {"address", "/files/" + key + "/" + url_encoded(name)}};
}

std::optional<path> SharedFiles::find(const std::string& key) const
{
    std::lock_guard lock(mutex_);
    const auto found = files_.find(key);
    return found == files_.end() ? std::nullopt : std::optional(found->second);
}

std::string Request::text(const std::string& id) const
{
    const auto found = values.find(id);
    return found == values.end() ? "" : found->second;
}

ValueList Request::rows(const std::string& id) const
{
    const std::string json = text(id);
    return json.empty() ? ValueList() : parse_json(json).as_list();
}

std::vector<path> Request::files(const std::string& id) const
{
    const auto found = uploads.find(id);
    return found == uploads.end() ? std::vector<path>() : found->second;
}

std::optional<path> Request::file(const std::string& id) const
{
    const std::vector<path> all = files(id);
    return all.empty() ? std::nullopt : std::optional(all.front());
}

void Request::set_table(const std::string& id, const std::vector<std::string>& columns, ValueList rows)
{
    set(id, ValueMap{{"columns", ValueList(columns.begin(), columns.end())}, {"rows", std::move(rows)}});
}

void Request::set_files(const std::string& id, const std::vector<path>& files)
{
    ValueList shared;
    for (const path& file : files)
        shared.push_back(shared_.share(file));
    set(id, std::move(shared));
}

void Request::set_pictures(const std::string& id, const std::vector<cv::Mat>& pictures)
{
    std::vector<path> files;
    for (const cv::Mat& picture : pictures) {
        files.push_back(results_ / (id + "_" + std::to_string(files.size()) + ".png"));
        save_image(files.back(), picture);
    }
    set_files(id, files);
}

void serve(const Application& application, const std::string& host, int port)
{
    Server(application).listen(host, port);
}

}
