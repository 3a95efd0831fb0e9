/*
 * Answers HTTP requests on the loopback address as the cloud would, with JSON bodies. Each GET,
 * POST or DELETE goes through answer(), which in scripted mode first tries the control paths, then
 * notes the request and looks for an answer laid ready. After that come signing in, the handlers
 * that need a token, and the refusals. What the handlers throw becomes a status there too. bind()
 * has to come before run(), and the kept metrics have a mutex of their own because requests may
 * run side by side.
 */
#include "local_cloud/server.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/base/text.h"
#include "tarvik/cloud/base64_files.h"
#include "tarvik/image/pixels.h"
#include "tarvik/image/screen.h"

#include <fmt/format.h>
#include <map>

namespace tarvik::local_cloud {
namespace {

// A body holds one picture, as text.
constexpr ServerLimits LIMITS{.body = MAX_IMAGE_ELEMENTS / 3 * 4 + (1 << 20), .requests = 16};
constexpr const char* ADDRESS = "127.0.0.1"; // never another: requests are answered without encryption
// The space belongs to it: what follows these seven characters is the token itself.
constexpr const char* BEARER = "Bearer ";

struct DetectRequest
{
    std::string image_base64;

    static const RecordType& record_type()
    {
        static const RecordType type = RecordBuilder<DetectRequest>("DetectRequest")
                                           .field("image_base64", &DetectRequest::image_base64)
                                           .required();
        return type;
    }
};

struct IconRequest
{
    std::string image_base64;
    std::vector<cloud::IconBox> boxes;

    static const RecordType& record_type()
    {
        static const RecordType type = RecordBuilder<IconRequest>("IconRequest")
                                           .fields(TARVIK_MEMBERS(IconRequest, image_base64, boxes))
                                           .required();
        return type;
    }
};

struct InvoiceRequest
{
    std::string file_base64;

    static const RecordType& record_type()
    {
        static const RecordType type = RecordBuilder<InvoiceRequest>("InvoiceRequest")
                                           .field("file_base64", &InvoiceRequest::file_base64)
                                           .required();
        return type;
    }
};

// Gives refusals one shape, such as {"detail": "The token has expired."}.
Answer failure(int status, const std::string& detail)
{
    return {.status = status, .body = to_json(Value(ValueMap{{"detail", detail}}))};
}

// What the cloud offers and this one does not.
std::optional<Answer> not_offered(const std::string& path)
{
    static const std::vector<std::pair<std::string, std::string>> missing{
        {"/v1/invoice", "the older invoice reader"},
        {"/v1/llm/", "a language model"},
        {"/v1/report/", "run reports"}};
    // Only the beginning counts: /v1/llm/ covers whatever lies below it, while /v2/invoice matches
    // none of these.
    for (const auto& [beginning, what] : missing)
        if (path.starts_with(beginning))
            return failure(501, "The local cloud does not offer " + what + ".");
    return {};
}

// Pictures are named by a digest, and what signs in is hidden.
ReceivedRequest noted(const httplib::Request& request)
{
    ReceivedRequest note{.method = request.method, .path = request.path};
    for (const auto& [name, value] : request.headers)
        if (!name.starts_with("REMOTE_") && !name.starts_with("LOCAL_")) // added by the library
            note.headers[name] = name == "Authorization" ? BEARER + std::string("********") : value;
    // The fields of a posted form arrive here together with those of the query, so the password of
    // a sign-in passes through this loop.
    for (const auto& [name, value] : request.params)
        note.query[name] = name == "password" ? "********" : value;
    try {
        note.body = parse_json(request.body);
        // This is the same digest that scripted_answer compares with ScriptedAnswer::picture, so a
        // test can take it from a noted request.
        if (note.body.is_map())
            for (auto& [name, value] : note.body.as_map())
                if (name.is_text() && name.as_text() == "image_base64" && value.is_text())
                    value = "sha1_hash_img " + sha1_hash_img(decode_image_base64(value.as_text()));
    } catch (const ValueError&) {
        // Forms are in the query, and other bodies tell tests nothing.
    }
    return note;
}

}

// Members are initialised in the order of their declaration in the class, not of this list.
// invoices_ has to stay declared before accounts_, or it would read a configuration that has
// already been moved away.
Server::Server(Configuration configuration, bool scripted)
    : http_(LIMITS), invoices_(configuration.invoices), accounts_(std::move(configuration)),
      scripted_(scripted)
{
    auto handle = [this](const httplib::Request& request, httplib::Response& response) {
        Answer given = answer(request);
        response.status = given.status;
        for (const auto& [name, value] : given.headers)
            response.set_header(name, value);
        if (!given.body.empty())
            response.set_content(given.body, "application/json");
    };
    // The patterns match any path, since answer() does the routing itself; that way unknown paths
    // get a JSON refusal too. The handler holds `this`, so the server must stay where it was made.
    http_.Get(".*", handle).Post(".*", handle).Delete(".*", handle);
    http_.set_tcp_nodelay(true);
}

int Server::bind(int port)
{
    // The library gives a port or -1 in the first case but only true or false in the second, so
    // both are brought to one form: the port, or -1 for failure.
    int bound = port == 0 ? http_.bind_to_any_port(ADDRESS) : http_.bind_to_port(ADDRESS, port) ? port : -1;
    if (bound < 0)
        throw ConnectionError(
            fmt::format("Port {} of this machine is taken. Choose another, or 0 for a free one.", port));
    return bound;
}

void Server::run()
{
    http_.listen_after_bind();
}

Answer Server::answer(const httplib::Request& request)
{
    static const std::map<std::pair<std::string, std::string>, Handler> handlers{
        {{"GET", "/v1/auth/profile"}, &Server::profile},
        {{"POST", "/v1/metrics"}, &Server::keep_metrics},
        {{"GET", "/v1/metrics"}, &Server::kept_metrics},
        {{"POST", "/v1/detect"}, &Server::detect},
        {{"POST", "/v1/icon-categories"}, &Server::icon_categories},
        {{"POST", "/v2/invoice"}, &Server::invoice},
    };
    try {
        // The order matters. Control requests are dealt with before noting, so they do not show up
        // among the noted ones. Noting comes before the scripted answer, so requests that a script
        // answers are noted as well. Both come before the token check, so a test can script a
        // refused sign-in or an answer for a path that has no handler.
        if (scripted_) {
            if (auto controlled = control(request))
                return *controlled;
            script_.note(noted(request));
            if (auto scripted = scripted_answer(request))
                return *scripted;
        }
        // Signing in is what gives a token, so it stays out of the table, whose handlers all
        // require one.
        if (request.method == "POST" && request.path == "/v1/auth/token")
            return sign_in(request);
        // Method and path must both match exactly: GET /v1/detect finds nothing here and ends as a
        // 404.
        if (auto handler = handlers.find({request.method, request.path}); handler != handlers.end())
            return answer_for_account(request, handler->second);
        if (auto missing = not_offered(request.path))
            return *missing;
        return failure(404, "The cloud has no " + request.method + " " + request.path + ".");
    } catch (const ValueError& error) {
        // The first clause that fits is taken, so the general one has to stay last; otherwise bad
        // input would be reported as 500 instead of 422.
        return failure(422, error.message());
    } catch (const PDFError& error) {
        return failure(422, error.message());
    } catch (const std::exception& error) {
        return failure(500, error.what());
    }
}

// 403 makes clients ask for a new token, so they get over a restart of this program.
Answer Server::answer_for_account(const httplib::Request& request, Handler handler)
{
    std::string authorization = request.get_header_value("Authorization");
    Answer refused;
    if (!authorization.starts_with(BEARER))
        refused = failure(401, "Sign in first: the request carries no token.");
    else if (!accounts_.holder(authorization.substr(std::string(BEARER).size())))
        refused = failure(403, "The token is unknown or has expired.");
    else
        return (this->*handler)(request);
    refused.headers.emplace("WWW-Authenticate", "Bearer");
    return refused;
}

// Empty means that the request is none of these three, and answer() goes on with it as with any
// other, even if its path begins with /control.
std::optional<Answer> Server::control(const httplib::Request& request)
{
    if (request.method == "POST" && request.path == "/control/answers") {
        script_.add(from_json<ScriptedAnswer>(request.body));
        return Answer{.status = 204};
    }
    if (request.method == "GET" && request.path == "/control/requests") {
        std::vector<ReceivedRequest> requests = script_.requests();
        return Answer{.body =
                          to_json(codec<std::vector<ReceivedRequest>>().write(&requests, {.json = true}))};
    }
    if (request.method == "DELETE" && request.path == "/control") {
        script_.clear();
        return Answer{.status = 204};
    }
    return {};
}

std::optional<Answer> Server::scripted_answer(const httplib::Request& request)
{
    // Handed over as a function because the body is parsed and the picture decoded only if an
    // answer for this path names a picture.
    auto picture = [&] {
        return sha1_hash_img(decode_image_base64(from_json<DetectRequest>(request.body).image_base64));
    };
    auto scripted = script_.take(request.path, picture);
    if (!scripted)
        return {};
    // A null body becomes no body at all rather than the JSON text "null", and the response then
    // gets no content type from the constructor's handler.
    Answer answer{.status = scripted->status,
                  .body = scripted->body.is_null() ? "" : to_json(scripted->body)};
    for (const auto& [name, value] : scripted->headers)
        answer.headers.emplace(name, value);
    return answer;
}

Answer Server::sign_in(const httplib::Request& request)
{
    // A field that is absent reads as empty, so both cases are refused alike.
    for (const char* field : {"username", "password", "grant_type"})
        if (request.get_param_value(field).empty())
            return failure(422, fmt::format("The form field '{}' is missing.", field));
    if (request.get_param_value("grant_type") != "password")
        return failure(400, "The only grant_type is 'password'.");
    auto token = accounts_.sign_in(request.get_param_value("username"), request.get_param_value("password"));
    if (!token)
        return failure(401, "The client id is unknown or the API key is wrong.");
    return {.body = to_json(Value(ValueMap{{"access_token", token->access_token},
                                           {"expiration", iso_text(token->expiration)},
                                           {"token_type", "Bearer"}}))};
}

// Relies on answer_for_account having checked the prefix: without it, cutting off seven characters
// would throw on a shorter header. The holder is looked up again because handlers receive only the
// request, and the token may expire between the two looks.
Answer Server::profile(const httplib::Request& request)
{
    const Account* account =
        accounts_.holder(request.get_header_value("Authorization").substr(std::string(BEARER).size()));
    if (!account)
        return failure(403, "The token has expired.");
    ValueList scopes(account->scopes.begin(), account->scopes.end());
    return {.body = to_json(Value(ValueMap{
                {"username", account->client_id},
                {"email", account->email.empty() ? account->client_id + "@localhost" : account->email},
                {"role", account->role ? Value(*account->role) : Value()},
                {"scopes", scopes},
                {"connection_limit", account->connection_limit}}))};
}

Answer Server::keep_metrics(const httplib::Request& request)
{
    // The entry is complete before the lock is taken, so a body that cannot be parsed throws
    // without leaving anything behind, and other threads do not wait for the parsing.
    ValueMap entry{{"scenario_name", request.get_header_value("Tarvik-Scenario-Name")},
                   {"received", iso_text(DateTime::now_utc())},
                   {"metrics", parse_json(request.body)}};
    std::lock_guard lock(metrics_mutex_);
    metrics_.push_back(std::move(entry));
    return {.status = 204};
}

Answer Server::kept_metrics(const httplib::Request&)
{
    std::lock_guard lock(metrics_mutex_);
    return {.body = to_json(Value(metrics_))};
}

Answer Server::detect(const httplib::Request& request)
{
    // Only the exact text "true" switches a part on; "1" or "True" counts as off.
    bool words = request.get_param_value("ocr") == "true",
         controls = request.get_param_value("ouir") == "true";
    if (!words && !controls)
        return failure(422, "At least one of the query parameters 'ocr' and 'ouir' must be 'true'.");
    auto asked = from_json<DetectRequest>(request.body);
    Detection::Answer found = detection_.detect(asked.image_base64);
    // Both parts are JSON already and are pasted in unquoted; doubled braces stand for single
    // ones. Detection is not told which part was asked for, so the other one is replaced by an
    // empty list here. With only ocr=true, ouir_boxes is [].
    return {.body = fmt::format(R"({{"ocr_boxes": {}, "ouir_boxes": {}}})", words ? found.words : "[]",
                                controls ? found.controls : "[]")};
}

Answer Server::icon_categories(const httplib::Request& request)
{
    auto asked = from_json<IconRequest>(request.body);
    return {.body = to_json(detection_.icons(asked.image_base64, asked.boxes))};
}

// Passes on the detection that detect and icon_categories use too, so all three share one
// instance.
Answer Server::invoice(const httplib::Request& request)
{
    std::vector<std::uint8_t> pdf = from_base64(from_json<InvoiceRequest>(request.body).file_base64);
    return {.body = to_json(invoices_.read({pdf.begin(), pdf.end()}, detection_))};
}

}
