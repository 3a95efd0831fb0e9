from tarvik import _core

from .base import TarvikException

__all__ = [
    "HTTPResponseError", "HttpConnectTimeoutError", "HttpConnectionError", "HttpError", "HttpStatusError",
    "HttpTimeoutError", "HttpUnreachableError", "RequestFailedException",
]


class HTTPResponseError(TarvikException):
    """The cloud API refused a request. `detail` is the server's reason, `auth_scope` the right that is missing."""

    def __init__(self, response):
        message, self.detail, self.auth_scope = _core.http_refusal(response)
        super().__init__(message)
        self.response = response
        self.status_code = response.status_code

    def __reduce__(self):
        return type(self), (self.response,)


class RequestFailedException(TarvikException):
    """An upload that cannot succeed, however often it is tried."""

    def __init__(self, message, http_response):
        super().__init__(message)
        self.http_response = http_response

    def __reduce__(self):
        return type(self), (str(self), self.http_response)


class HttpError(Exception):
    """A request got no answer, or a server stayed busy through all attempts."""


class HttpConnectionError(HttpError, ConnectionError):
    """No whole answer came."""


class HttpTimeoutError(HttpConnectionError, TimeoutError):
    """The server was silent for too long."""


class HttpUnreachableError(HttpConnectionError):
    """The request never left."""


class HttpConnectTimeoutError(HttpTimeoutError, HttpUnreachableError):
    """The server did not even take the connection in time."""


class HttpStatusError(HttpError):
    """A status that stands for a failure, such as 503 after the last attempt. `response` is the last answer."""

    response = None
