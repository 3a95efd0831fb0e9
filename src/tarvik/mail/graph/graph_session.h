#pragma once

#include "tarvik/http/http_client.h"
#include "tarvik/mail/graph/authentication.h"

#include <memory>
#include <string>
#include <vector>

namespace tarvik {

// Talks to Microsoft Graph for one account. A busy server and a broken connection get four more tries, and a
// token that the server does not take is renewed. What is refused is an HttpStatusError.
class GraphSession
{
public:
    GraphSession(std::shared_ptr<BaseAuthentication> authentication, double timeout);

    Value get(const std::string& url);
    std::optional<Value> find(const std::string& url); // nothing for what is not there

    // The entries of all pages, up to so many of them; of later ones nothing, with a warning.
    std::vector<Value> chain_get(const std::string& url, std::size_t most_entries = SIZE_MAX,
                                 int max_depth = 20);

    // Changes something. It is sent again only when it cannot have worked.
    Value act(const std::string& method, const std::string& url, std::string body = {},
              const std::string& content_type = "application/json");

private:
    HttpResponse send(HttpRequest request);
    HttpResponse attempt(HttpRequest& request);

    const std::shared_ptr<BaseAuthentication> authentication_;
    HttpClient http_;
    Logger& logger_;
};

}
