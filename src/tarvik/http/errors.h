#pragma once

#include "tarvik/base/errors.h"
#include "tarvik/http/http_client.h"

namespace tarvik {

// The transport's own failures.
TARVIK_ERROR(HttpError, public virtual Error);
TARVIK_ERROR(HttpConnectionError, public virtual HttpError,
             public virtual ConnectionError); // no whole answer came
TARVIK_ERROR(HttpTimeoutError, public virtual HttpConnectionError, public virtual TimeoutError);
TARVIK_ERROR(HttpUnreachableError, public virtual HttpConnectionError); // the request never left
TARVIK_ERROR(HttpConnectTimeoutError, public virtual HttpTimeoutError, public virtual HttpUnreachableError);
TARVIK_ERROR(HttpStoppedError, public virtual HttpError); // on request of another thread

// An answer whose status counts as a failure of the transport, such as 503 after the last attempt.
class HttpStatusError : public virtual HttpError
{
public:
    explicit HttpStatusError(HttpResponse response);

    const HttpResponse& response() const { return response_; }

private:
    HttpResponse response_;
};

// Whether the server cannot have done what it was asked for, so that it may be asked again even for what must
// not happen twice.
bool left_undone(const std::exception& error);

// The cloud API refused a request.
class HTTPResponseError : public virtual TarvikException
{
public:
    explicit HTTPResponseError(HttpResponse response);

    const HttpResponse& response() const { return response_; }
    int status_code() const { return response_.status; }
    const std::string& detail() const { return detail_; }         // the server's reason
    const std::string& auth_scope() const { return auth_scope_; } // the right that the account lacks

private:
    HttpResponse response_;
    std::string detail_, auth_scope_;
};

// An upload that cannot succeed, however often it is tried.
class RequestFailedException : public virtual TarvikException
{
public:
    RequestFailedException(std::string message, HttpResponse http_response);

    const HttpResponse& http_response() const { return http_response_; }

private:
    HttpResponse http_response_;
};

}
