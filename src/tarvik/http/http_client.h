#pragma once

#include "tarvik/http/url.h"
#include "tarvik/record/value.h"

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <stop_token>
#include <string>
#include <vector>

namespace tarvik {

struct IgnoringCase
{
    bool operator()(const std::string& left, const std::string& right) const;
};
using HttpHeaders = std::map<std::string, std::string, IgnoringCase>;

// Neither limits how long a whole transfer takes.
struct HttpTimeouts
{
    double connect = 6.05;  // seconds until the connection stands
    double inactivity = 60; // seconds without a byte in either direction
};

struct HttpFormPart // of a multipart form
{
    std::string name;
    std::string content;
    std::filesystem::path file; // sent from the disk, with its file name, in place of the content
};

struct HttpRequest
{
    std::string method = "GET";
    std::string url;
    UrlParameters query;
    HttpHeaders headers;
    std::string body;
    std::vector<HttpFormPart> form;       // in place of the body
    std::optional<HttpTimeouts> timeouts; // in place of the client's
    // Gets a connection of its own. One that was kept may have ended, and then the request would be sent
    // again.
    bool only_once = false;
    std::stop_token stop;                // ends the request from another thread, with HttpStoppedError
    std::function<void()> while_waiting; // called every second; what it throws ends the request
    // Takes the body of a success as it comes, for answers without an end; the response has none then.
    std::function<void(std::string_view)> receive;
};

struct HttpResponse
{
    int status = 0;
    std::string reason; // "Not Found"
    std::string url;
    HttpHeaders headers; // several of one name are joined by ", "
    std::string body;

    bool ok() const { return status >= 200 && status < 300; }
    std::string header(const std::string& name) const; // empty when it is missing
    Value json() const; // throws ValueError that names the address when the body is no JSON
};

// How a client gets in where a bearer token does not do.
struct HttpAccess
{
    std::string username, password; // for NTLM or Basic, as the server asks for
    bool no_verify = false;         // trusts any certificate
};

// The HTTP client of the whole system. It keeps connections open for the next request, trusts the
// certificates of the machine, follows no redirects and repeats nothing: see retry. Any thread may send.
class HttpClient
{
public:
    explicit HttpClient(HttpTimeouts timeouts = {}, HttpAccess access = {});
    ~HttpClient();

    // Gives every answer, whatever its status; no answer is an HttpConnectionError.
    HttpResponse send(const HttpRequest& request);

    void close(); // lets go of the open connections; the client stays usable

private:
    class Line;
    std::unique_ptr<Line> take_line();

    const HttpTimeouts timeouts_;
    const HttpAccess access_;
    std::mutex mutex_;
    std::vector<std::unique_ptr<Line>> idle_; // one per thread that ever sent at the same time as others
};

}
