#include "tarvik/mail/graph/graph_session.h"

#include "tarvik/base/retry.h"
#include "tarvik/http/errors.h"
#include "tarvik/logging/retry_log.h"
#include "tarvik/mail/graph/graph_path.h"
#include "tarvik/record/text_in.h"

#include <algorithm>
#include <fmt/format.h>

namespace tarvik {

namespace {

bool may_pass(const std::exception& error)
{
    auto* refused = dynamic_cast<const HttpStatusError*>(&error);
    int status = refused ? refused->response().status : 0;
    return refused ? status == 401 || status == 429 || status >= 500
                   : dynamic_cast<const HttpError*>(&error) != nullptr;
}

}

GraphSession::GraphSession(std::shared_ptr<BaseAuthentication> authentication, double timeout)
    : authentication_(std::move(authentication)), http_({.inactivity = timeout}),
      logger_(get_logger("modules.common.MSALRequests"))
{
}

HttpResponse GraphSession::attempt(HttpRequest& request)
{
    logger_.debug(fmt::format("[{}] request - '{}'", request.method, request.url));
    auto send = [&] {
        request.headers["Authorization"] = "Bearer " + authentication_->token();
        return http_.send(request);
    };
    HttpResponse response = send();
    if (response.status == 401) {
        authentication_->refresh_token();
        response = send();
    }
    if (response.status >= 400)
        throw HttpStatusError(std::move(response));
    return response;
}

HttpResponse GraphSession::send(HttpRequest request)
{
    return retry({.attempts = 5,
                  .wait = [](int failed) { return std::min(2.0 * failed - 1, 5.0); },
                  .again = request.only_once ? left_undone : may_pass,
                  .on_failure = log_retries("modules.ms_graph.retry")},
                 [&] { return attempt(request); });
}

Value GraphSession::get(const std::string& url)
{
    return send({.url = url}).json();
}

std::optional<Value> GraphSession::find(const std::string& url)
{
    try {
        return get(url);
    } catch (const HttpStatusError& error) {
        int status = error.response().status;
        if (status != 404 && status != 400) // 400 = that is not even an id
            throw;
        return {};
    }
}

std::vector<Value> GraphSession::chain_get(const std::string& url, std::size_t most_entries, int max_depth)
{
    std::vector<Value> entries;
    std::string next = url;
    for (int depth = 0; !next.empty() && entries.size() < most_entries; ++depth) {
        if (depth == max_depth) {
            logger_.warning(fmt::format("There is more than {} entries at '{}'; the rest is left out.",
                                        entries.size(), url));
            break;
        }
        Value page = get(next);
        if (page["value"].is_list())
            for (const Value& entry : page["value"].as_list())
                entries.push_back(entry);
        next = text_in(page, "@odata.nextLink");
        if (!next.empty() && !next.starts_with(graph_root() + "/")) // the token is for nobody else
            throw ValueError(fmt::format("'{}' leads to another server.", url_for_messages(next)));
    }
    entries.resize(std::min(entries.size(), most_entries));
    return entries;
}

Value GraphSession::act(const std::string& method, const std::string& url, std::string body,
                        const std::string& content_type)
{
    HttpResponse response = send({.method = method,
                                  .url = url,
                                  .headers = {{"Content-Type", content_type}},
                                  .body = std::move(body),
                                  .only_once = true});
    return response.body.empty() ? Value() : response.json();
}

}
