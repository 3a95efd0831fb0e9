#include "tarvik/http/http_client.h"

#include "tarvik/base/sleep.h"
#include "tarvik/base/text.h"
#include "tarvik/http/errors.h"
#include "tarvik/http/status.h"
#include "tarvik/record/json.h"

#include <chrono>
#include <curl/curl.h>
#include <fcntl.h>
#include <fmt/format.h>
#include <openssl/ssl.h>

namespace tarvik {

namespace {

template <auto RELEASE>
struct Release
{
    template <class T>
    void operator()(T* handle) const
    {
        RELEASE(handle);
    }
};
using Multi = std::unique_ptr<CURLM, Release<curl_multi_cleanup>>;
using Easy = std::unique_ptr<CURL, Release<curl_easy_cleanup>>;
using HeaderList = std::unique_ptr<curl_slist, Release<curl_slist_free_all>>;
using Form = std::unique_ptr<curl_mime, Release<curl_mime_free>>;

using Clock = std::chrono::steady_clock;

void check_header(const std::string& name, const std::string& value)
{
    if (name.empty() || (name + value).find_first_of(std::string("\r\n\0", 3)) != std::string::npos)
        throw ValueError(fmt::format("The HTTP header '{}' must not contain a line break.", name));
}

HeaderList header_list(const HttpRequest& request)
{
    HeaderList list;
    auto add = [&](const std::string& line) {
        curl_slist* longer = curl_slist_append(list.get(), line.c_str()); // the same list, but for the first
        if (!list)
            list.reset(longer);
    };
    for (const auto& [name, value] : request.headers) {
        check_header(name, value);
        add(value.empty() ? name + ";" : name + ": " + value);
    }
    add("Expect:"); // or the library waits for a "continue" before it sends a large picture
    if (request.form.empty() && !request.headers.contains("Content-Type"))
        add("Content-Type:"); // or the library claims that every body is a web form
    return list;
}

Form form_of(CURL* easy, const HttpRequest& request)
{
    Form form(request.form.empty() ? nullptr : curl_mime_init(easy));
    for (const HttpFormPart& part : request.form) {
        curl_mimepart* target = curl_mime_addpart(form.get());
        curl_mime_name(target, part.name.c_str());
        if (part.file.empty())
            curl_mime_data(target, part.content.data(), part.content.size());
        else if (curl_mime_filedata(target, part.file.c_str()) != CURLE_OK)
            throw FileNotFoundError(fmt::format("'{}' cannot be read for the upload.", part.file.string()));
    }
    return form;
}

struct Body
{
    CURL* easy;
    const HttpRequest& request;
    HttpResponse& response;
    std::exception_ptr failure{}; // of the receiver; the library must not be left by an exception
    std::size_t sent = 0;         // of the request's body, where it goes out only once
    bool is_answered = false;     // since it was sent
};

std::size_t send_body(char* data, std::size_t, std::size_t room, void* target)
{
    auto& body = *static_cast<Body*>(target);
    std::size_t size = body.request.body.copy(data, room, body.sent);
    body.sent += size;
    body.is_answered = false;
    return size;
}

// The library wants to send the body again: because the server asked who is there, or because it hung up
// without an answer, and then it may have done already what it was asked for.
int send_body_again(void* target, curl_off_t place, int)
{
    auto& body = *static_cast<Body*>(target);
    if (!body.is_answered)
        return CURL_SEEKFUNC_FAIL;
    body.sent = static_cast<std::size_t>(place);
    return CURL_SEEKFUNC_OK;
}

std::size_t take_body(char* data, std::size_t, std::size_t size, void* target)
{
    auto& body = *static_cast<Body*>(target);
    long status = 0;
    curl_easy_getinfo(body.easy, CURLINFO_RESPONSE_CODE, &status);
    try {
        if (body.request.receive && status < 300)
            body.request.receive({data, size});
        else
            body.response.body.append(data, size);
        return size;
    } catch (...) {
        body.failure = std::current_exception();
        return CURL_WRITEFUNC_ERROR;
    }
}

// Also sees the answers before the last one ("100 Continue"); each status line starts anew.
std::size_t take_header(char* data, std::size_t, std::size_t size, void* target)
{
    auto& body = *static_cast<Body*>(target);
    HttpResponse& response = body.response;
    body.is_answered = true;
    std::string line = trim({data, size});
    if (line.starts_with("HTTP/")) {
        auto words = split(line, " ");
        response.headers.clear();
        response.reason = words.size() > 2 ? trim(line.substr(words[0].size() + 1 + words[1].size())) : "";
        return size;
    }
    auto colon = line.find(':');
    if (colon == line.npos)
        return size;
    std::string& value = response.headers[trim(line.substr(0, colon))];
    value += (value.empty() ? "" : ", ") + trim(line.substr(colon + 1));
    return size;
}

// Or every program that the runtime starts would hold the connections open.
int close_in_children(void*, curl_socket_t socket, curlsocktype)
{
    fcntl(socket, F_SETFD, FD_CLOEXEC);
    return CURL_SOCKOPT_OK;
}

// The library alone does not know the authorities that the variable SSL_CERT_FILE names.
CURLcode trust_as_the_machine(CURL*, void* context, void*)
{
    SSL_CTX_set_default_verify_paths(static_cast<SSL_CTX*>(context));
    return CURLE_OK;
}

[[noreturn]] void throw_failure(CURLcode code, const HttpRequest& request, bool was_sent, std::string reason)
{
    if (reason.empty())
        reason = curl_easy_strerror(code);
    std::string url = url_for_messages(request.url);
    if (code == CURLE_URL_MALFORMAT || code == CURLE_UNSUPPORTED_PROTOCOL)
        throw ValueError(
            fmt::format("'{}' is no address of a web server; it must look like https://host/path.", url));
    std::string message = fmt::format("No answer from '{}': {}.", url, reason);
    if (code == CURLE_OPERATION_TIMEDOUT && was_sent)
        throw HttpTimeoutError(message);
    if (code == CURLE_OPERATION_TIMEDOUT)
        throw HttpConnectTimeoutError(message);
    if (!was_sent)
        throw HttpUnreachableError(message);
    throw HttpConnectionError(message);
}

}

// One transfer at a time, over connections that stay open behind it.
class HttpClient::Line
{
public:
    HttpResponse transfer(const HttpRequest& request, const HttpTimeouts& timeouts, const HttpAccess& access)
    {
        HttpResponse response;
        std::string url = with_query(request.url, request.query);
        response.url = without_password(url);
        HeaderList headers = header_list(request);
        curl_easy_reset(easy_.get());
        Form form = form_of(easy_.get(), request);

        char reason[CURL_ERROR_SIZE] = "";
        set(CURLOPT_ERRORBUFFER, reason);
        set(CURLOPT_URL, url.c_str());
        set(CURLOPT_PROTOCOLS_STR, "http,https");
        if (is_on_this_machine(url))
            set(CURLOPT_PROXY, ""); // the one that the environment names would look on its own machine
        set(CURLOPT_NOSIGNAL, 1L);
        set(CURLOPT_SUPPRESS_CONNECT_HEADERS, 1L);
        if (!is_on_this_machine(url)) // there, packing takes longer than sending
            set(CURLOPT_ACCEPT_ENCODING, "");
        set(CURLOPT_SOCKOPTFUNCTION, &close_in_children);
        set(CURLOPT_HTTPHEADER, headers.get());
        set(CURLOPT_SSL_CTX_FUNCTION, &trust_as_the_machine);
        set(CURLOPT_SSL_VERIFYPEER, access.no_verify ? 0L : 1L);
        set(CURLOPT_SSL_VERIFYHOST, access.no_verify ? 0L : 2L);
        set(CURLOPT_FRESH_CONNECT, request.only_once ? 1L : 0L);
        if (!access.username.empty()) {
            set(CURLOPT_HTTPAUTH, CURLAUTH_BASIC | CURLAUTH_NTLM);
            set(CURLOPT_USERNAME, access.username.c_str());
            set(CURLOPT_PASSWORD, access.password.c_str());
        }
        set(CURLOPT_CONNECTTIMEOUT_MS, static_cast<long>(timeouts.connect * 1000));
        set(CURLOPT_WRITEFUNCTION, &take_body);
        Body body{easy_.get(), request, response};
        set(CURLOPT_WRITEDATA, &body);
        set(CURLOPT_HEADERFUNCTION, &take_header);
        set(CURLOPT_HEADERDATA, &body);
        set_method(request, form.get());
        if (request.only_once && !request.body.empty()) {
            set(CURLOPT_POSTFIELDS, nullptr);
            set(CURLOPT_READFUNCTION, &send_body);
            set(CURLOPT_READDATA, &body);
            set(CURLOPT_SEEKFUNCTION, &send_body_again);
            set(CURLOPT_SEEKDATA, &body);
        }

        CURLcode code = run(request, timeouts.inactivity, reason);
        if (body.failure)
            std::rethrow_exception(body.failure);
        if (code != CURLE_OK)
            throw_failure(code, request, signs_of_life() > 0, reason);
        long status = 0;
        curl_easy_getinfo(easy_.get(), CURLINFO_RESPONSE_CODE, &status);
        response.status = static_cast<int>(status);
        if (response.reason.empty())
            response.reason = reason_phrase(response.status);
        return response;
    }

private:
    template <class T>
    void set(CURLoption option, T value)
    {
        curl_easy_setopt(easy_.get(), option, value);
    }

    void set_method(const HttpRequest& request, curl_mime* form)
    {
        if (form) {
            set(CURLOPT_MIMEPOST, form);
        } else if (request.method == "HEAD") {
            set(CURLOPT_NOBODY, 1L);
        } else if (request.method != "GET" || !request.body.empty()) {
            set(CURLOPT_POSTFIELDS, request.body.data());
            set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
        }
        if (request.method != "HEAD")
            set(CURLOPT_CUSTOMREQUEST, request.method.c_str());
    }

    CURLcode run(const HttpRequest& request, double inactivity, char* reason)
    {
        struct Attached
        {
            CURLM* multi;
            CURL* easy;
            Attached(CURLM* multi, CURL* easy) : multi(multi), easy(easy)
            {
                curl_multi_add_handle(multi, easy);
            }
            ~Attached() { curl_multi_remove_handle(multi, easy); }
        } attached(multi_.get(), easy_.get());
        std::stop_callback wake(request.stop, [this] { curl_multi_wakeup(multi_.get()); });

        auto last_sign = Clock::now(), asked = last_sign;
        std::int64_t seen = 0;
        for (int running = 1;;) {
            if (request.stop.stop_requested())
                throw HttpStoppedError("The request was stopped.");
            if (Clock::now() - asked >= std::chrono::seconds(1)) {
                tarvik_sleep(0);
                if (request.while_waiting)
                    request.while_waiting();
                asked = Clock::now();
            }
            curl_multi_perform(multi_.get(), &running);
            if (!running)
                break;
            std::int64_t now_seen = signs_of_life();
            if (now_seen != seen || now_seen == 0)
                last_sign = Clock::now();
            seen = now_seen;
            std::chrono::duration<double> quiet = Clock::now() - last_sign;
            if (quiet.count() >= inactivity) {
                fmt::format_to_n(reason, CURL_ERROR_SIZE - 1, "nothing came or went for {} s", inactivity);
                return CURLE_OPERATION_TIMEDOUT;
            }
            auto wait = std::min(1000.0, (inactivity - quiet.count()) * 1000 + 1);
            curl_multi_poll(multi_.get(), nullptr, 0, static_cast<int>(wait), nullptr);
        }
        int left = 0;
        CURLMsg* message = curl_multi_info_read(multi_.get(), &left);
        return message ? message->data.result : CURLE_FAILED_INIT;
    }

    // Grows with every byte sent or received; zero until the connection stands, which has its own limit.
    std::int64_t signs_of_life() const
    {
        curl_off_t connected = 0, sent = 0, received = 0;
        long headers = 0;
        curl_easy_getinfo(easy_.get(), CURLINFO_PRETRANSFER_TIME_T, &connected);
        curl_easy_getinfo(easy_.get(), CURLINFO_SIZE_UPLOAD_T, &sent);
        curl_easy_getinfo(easy_.get(), CURLINFO_SIZE_DOWNLOAD_T, &received);
        curl_easy_getinfo(easy_.get(), CURLINFO_HEADER_SIZE, &headers);
        return connected == 0 ? 0 : 1 + sent + received + headers;
    }

    Multi multi_{curl_multi_init()};
    Easy easy_{curl_easy_init()}; // goes before the multi handle that keeps its connections
};

bool IgnoringCase::operator()(const std::string& left, const std::string& right) const
{
    return ascii_lower(left) < ascii_lower(right);
}

std::string HttpResponse::header(const std::string& name) const
{
    auto found = headers.find(name);
    return found == headers.end() ? "" : found->second;
}

Value HttpResponse::json() const
{
    try {
        return parse_json(body);
    } catch (const ValueError& error) {
        throw ValueError(
            fmt::format("The answer of '{}' cannot be read. {}", url_for_messages(url), error.message()));
    }
}

HttpClient::HttpClient(HttpTimeouts timeouts, HttpAccess access)
    : timeouts_(timeouts), access_(std::move(access))
{
    [[maybe_unused]] static const CURLcode STARTED = curl_global_init(CURL_GLOBAL_DEFAULT);
}

HttpClient::~HttpClient() = default;

std::unique_ptr<HttpClient::Line> HttpClient::take_line()
{
    std::lock_guard lock(mutex_);
    if (idle_.empty())
        return std::make_unique<Line>();
    auto line = std::move(idle_.back());
    idle_.pop_back();
    return line;
}

HttpResponse HttpClient::send(const HttpRequest& request)
{
    std::unique_ptr<Line> line = take_line();
    HttpResponse response = line->transfer(request, request.timeouts.value_or(timeouts_), access_);
    std::lock_guard lock(mutex_);
    idle_.push_back(std::move(line));
    return response;
}

void HttpClient::close()
{
    std::lock_guard lock(mutex_);
    idle_.clear();
}

}
