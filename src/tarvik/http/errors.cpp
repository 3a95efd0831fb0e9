#include "tarvik/http/errors.h"

#include "tarvik/base/error_registry.h"
#include "tarvik/base/text.h"
#include "tarvik/record/json.h"

#include <fmt/format.h>

namespace tarvik {

namespace {

const bool REGISTERED = register_errors<HttpError, HttpConnectionError, HttpTimeoutError,
                                        HttpUnreachableError, HttpConnectTimeoutError, HttpStoppedError,
                                        HttpStatusError, HTTPResponseError, RequestFailedException>();

std::string detail_of(const HttpResponse& response)
{
    Value body;
    try {
        body = response.json();
    } catch (const ValueError&) {
        return response.body;
    }
    const Value* detail = body.is_map() ? body.as_map().find("detail") : nullptr;
    if (!detail)
        return response.body;
    return detail->is_text() ? detail->as_text() : to_json(*detail);
}

std::string scope_of(const HttpResponse& response)
{
    std::string header =
        response.status == 401 || response.status == 403 ? response.header("WWW-Authenticate") : "";
    auto scope = header.find("scope=");
    return scope == header.npos ? "" : replace_all(header.substr(scope + 6), "\"", "");
}

}

HttpStatusError::HttpStatusError(HttpResponse response) : response_(std::move(response))
{
    set_message(fmt::format("'{}' answered {} {}.", url_for_messages(response_.url), response_.status,
                            response_.reason));
}

bool left_undone(const std::exception& error)
{
    if (const auto* refused = dynamic_cast<const HttpStatusError*>(&error)) {
        const int status = refused->response().status;
        return status == 408 || status == 429 || status == 500 || status == 503;
    }
    return dynamic_cast<const HttpUnreachableError*>(&error) != nullptr;
}

HTTPResponseError::HTTPResponseError(HttpResponse response)
    : response_(std::move(response)), detail_(detail_of(response_)), auth_scope_(scope_of(response_))
{
    set_message(fmt::format("Error '{} {}' for '{}'{}{}", response_.status, response_.reason, response_.url,
                            detail_.empty() ? "" : ": ", detail_));
}

RequestFailedException::RequestFailedException(std::string message, HttpResponse http_response)
    : http_response_(std::move(http_response))
{
    set_message(std::move(message));
}

}
