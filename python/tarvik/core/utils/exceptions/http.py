from .base import TarvikException

__all__ = ["HTTPResponseError", "RequestFailedException"]


class HTTPResponseError(TarvikException):
    """The cloud API answered with an error."""

    response = None
    status_code = 0
    detail = ""
    auth_scope = ""


class RequestFailedException(TarvikException):
    def __init__(self, message, http_response):
        super().__init__(message)
        self.http_response = http_response
