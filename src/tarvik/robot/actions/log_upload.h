#pragma once

#include <filesystem>
#include <optional>
#include <string>

namespace tarvik {

class HttpClient;
struct HttpResponse;
struct TarvikConfig;

// Sends snapshots of the log to the server that hands them out.
class LogUploadClient
{
public:
    explicit LogUploadClient(const TarvikConfig& config);

    const std::string& server() const { return server_; }

    // The address under which the file can be seen; nothing when the server tells none. Throws
    // RequestFailedException for a file that the server will not take, else the last attempt's error.
    std::optional<std::string> upload(const std::filesystem::path& file) const;

private:
    HttpResponse attempt(HttpClient& http, const std::filesystem::path& file) const;

    const std::string server_;
    const std::string authorization_;
};

}
