#include "bind.h"
#include "python/border/errors.h"

#include "tarvik/http/errors.h"
#include "tarvik/http/url.h"

namespace tarvik::python {

namespace {

template <class E>
void keep_response(const char* field, const HttpResponse& (E::*response)() const)
{
    add_error_fields([=](const Error& error, py::object exception) {
        if (auto* known = dynamic_cast<const E*>(&error))
            exception.attr(field) = (known->*response)();
    });
}

}

void bind_http(py::module_& module)
{
    py::class_<HttpResponse>(module, "HttpResponse", "The answer of a web server.")
        .def(py::init([](int status_code, std::string reason, std::string url,
                         const std::map<std::string, std::string>& headers, std::string text) {
                 return HttpResponse{status_code, std::move(reason), std::move(url),
                                     HttpHeaders(headers.begin(), headers.end()), std::move(text)};
             }),
             py::kw_only(), py::arg("status_code"), py::arg("reason") = "", py::arg("url") = "",
             py::arg("headers") = std::map<std::string, std::string>(), py::arg("text") = "")
        .def_readonly("status_code", &HttpResponse::status)
        .def_readonly("reason", &HttpResponse::reason, "The server's word for the status: \"Not Found\".")
        .def_readonly("url", &HttpResponse::url)
        .def_readonly("text", &HttpResponse::body)
        .def_property_readonly("headers",
                               [](const HttpResponse& response) {
                                   return std::map<std::string, std::string>(response.headers.begin(),
                                                                             response.headers.end());
                               })
        .def("json", &HttpResponse::json, "The body as data; ValueError when it is no JSON.")
        .def("__reduce__",
             [](const py::object& self) {
                 py::dict fields;
                 for (const char* name : {"status_code", "reason", "url", "headers", "text"})
                     fields[name] = self.attr(name);
                 return py::make_tuple(imported("tarvik._pickle", "response"), py::make_tuple(fields));
             })
        .def("__repr__", [](const HttpResponse& response) {
            return "<HttpResponse " + std::to_string(response.status) + " " + response.reason + ">";
        });
    keep_response("response", &HTTPResponseError::response);
    keep_response("response", &HttpStatusError::response);
    keep_response("http_response", &RequestFailedException::http_response);
    add_error_fields([](const Error& error, py::object exception) {
        if (auto* refused = dynamic_cast<const HTTPResponseError*>(&error)) {
            exception.attr("status_code") = refused->status_code();
            exception.attr("detail") = refused->detail();
            exception.attr("auth_scope") = refused->auth_scope();
        }
    });
    module.def("http_refusal", [](const HttpResponse& response) {
        HTTPResponseError error(response);
        return std::tuple(error.message(), error.detail(), error.auth_scope());
    });
    module.def("validate_url", &validate_url, py::arg("url"),
               "Whether the text has a scheme and a host or a path.");
}

}
