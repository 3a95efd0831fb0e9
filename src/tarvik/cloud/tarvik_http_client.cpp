/*
 * Sends requests to the cloud API with identifying headers and a bearer token, and repeats those
 * that fail in a way that may pass. Each request runs through send, which completes it once, and
 * attempt, which is repeated and asks access_token for a token each time. A missing or nearly
 * expired token is fetched through send again, on a path that needs no token itself, and then
 * written to a file for the next run. The token is shared between threads and guarded by a mutex.
 */
#include "tarvik/cloud/tarvik_http_client.h"

#include "tarvik/base/files.h"
#include "tarvik/base/printed.h"
#include "tarvik/base/retry.h"
#include "tarvik/base/text.h"
#include "tarvik/config/tarvik_config.h"
#include "tarvik/constants/run_identity.h"
#include "tarvik/http/errors.h"
#include "tarvik/http/retry_after.h"
#include "tarvik/logging/logger.h"
#include "tarvik/logging/retry_log.h"

#include <chrono>
#include <fmt/format.h>

namespace tarvik {

namespace {

// Also the mark by which attempt knows a token request, so the URL must keep this ending.
constexpr const char* TOKEN_PATH = "/v1/auth/token";
// A token must live longer than the request it serves.
constexpr auto TOKEN_RESERVE = std::chrono::minutes(15);
constexpr int SILENCE_TO_TELL = 30; // seconds, of those that a server may take for a long document

Logger& logger()
{
    static Logger& instance = get_logger("api_client.TarvikHttpClient");
    return instance;
}

// Decides by the dynamic type: network failures and statuses that attempt turned into
// HttpStatusError are tried again, while a ValueError about a missing account ends the retries at
// once.
bool may_pass(const std::exception& error)
{
    return dynamic_cast<const HttpConnectionError*>(&error) || dynamic_cast<const HttpStatusError*>(&error);
}

// The attempts take up to an hour: whoever watches the run must learn what it waits for.
void tell_failure(const FailedAttempt& failed)
{
    // Built at the first failure and shared by all later ones.
    static const auto LOG_DETAILS = log_retries("api_client.retry");
    LOG_DETAILS(failed);
    // A failure without a further wait is not announced as one to be tried again.
    if (failed.wait)
        logger().warning(fmt::format("{} Trying again in {} s.", failed.error.what(), *failed.wait));
}

}

const std::set<int> TarvikHttpClient::RETRIED_STATUSES = {408, 429, 500, 502, 503, 504};

// The token file is named by options_, not by the moved-from parameter. This works because
// options_ is declared before token_ and so is initialized first.
TarvikHttpClient::TarvikHttpClient(CloudClientOptions options, HttpTimeouts timeouts)
    : options_(std::move(options)), http_(timeouts), token_(load_token(options_.token_file()))
{
}

HttpResponse TarvikHttpClient::send(HttpRequest request, const std::set<int>& retry_code)
{
    // Done once, outside the retried part: attempt gets the full URL, and joining it there would
    // add the host anew with each try.
    request.url = join_url(options_.host, request.url);
    request.headers[HttpRequestHeaders::USER_AGENT] =
        fmt::format("tarvik-{}/{}", options_.user_agent_env, options_.user_agent_version);
    request.headers[HttpRequestHeaders::TARVIK_SCENARIO_RUN_ID] = tarvik_run_id();
    request.headers[HttpRequestHeaders::TARVIK_CORE_VERSION] = VERSION;

    std::string url = without_password(request.url);
    logger().debug(fmt::format("sending request {} {}", request.method, url));
    auto start = std::chrono::steady_clock::now();
    // A request marked only_once is repeated just where left_undone agrees, since a second try
    // might carry it out twice.
    const RetryPolicy policy{.attempts = 10,
                             .wait = doubling_wait(2, 180),
                             .again = request.only_once ? left_undone : may_pass,
                             .on_failure = tell_failure};
    // The request is captured by reference, so each try overwrites the same headers and callback
    // instead of piling them up.
    HttpResponse response = retry(policy, [&] { return attempt(request, retry_code); });
    std::chrono::duration<double> took = std::chrono::steady_clock::now() - start;
    logger().debug(fmt::format("request time: {:.4f} s | {}", took.count(), url));
    return response;
}

HttpResponse TarvikHttpClient::attempt(HttpRequest& request, const std::set<int>& retry_code)
{
    // A token request must not ask for a token: access_token holds token_mutex_ while it fetches
    // one, and the same thread would lock it a second time. Other requests ask at each try,
    // because the token may run out during the waits between them.
    if (!request.url.ends_with(TOKEN_PATH))
        request.headers["Authorization"] = "Bearer " + access_token();
    // The counter starts at 0 for each attempt, and the equality lets the warning out once, at the
    // 30th call, not at each call after it.
    request.while_waiting = [url = url_for_messages(request.url), waited = 0]() mutable {
        if (++waited == SILENCE_TO_TELL)
            logger().warning(fmt::format("Still waiting for the answer of '{}'.", url));
    };
    HttpResponse response = http_.send(request);
    // The wait that the server asks for is slept here, before the status is thrown, so the wait of
    // the retry policy comes on top of it. A time that Patience does not allow is skipped, and the
    // policy's wait alone applies.
    if (response.status == 429 || response.status == 503)
        if (auto seconds = retry_after(response); seconds && Patience::allows(*seconds)) {
            logger().warning(
                fmt::format("Received response.status_code={} from {}. Retrying after {} seconds.",
                            response.status, response.url, printed(*seconds)));
            tarvik_sleep(*seconds);
        }
    // Only these statuses become exceptions. Others, such as 404 with the default set, go back to
    // the caller as answers.
    if (retry_code.contains(response.status))
        throw HttpStatusError(std::move(response));
    return response;
}

std::string TarvikHttpClient::access_token()
{
    std::lock_guard lock(token_mutex_);
    // A token that expires at 12:00 is replaced from just after 11:45.
    if (!token_ || DateTime::now_utc() + TOKEN_RESERVE > token_->expiration) {
        // If the request throws, token_ keeps its former value. Saving comes second because
        // keep_token writes what token_ holds.
        token_ = request_token();
        keep_token();
    }
    return token_->access_token;
}

BearerToken TarvikHttpClient::request_token()
{
    // A host equal to the default of the configuration counts as not configured, so the user gets
    // a hint instead of a network error.
    if (options_.host == VisionServerConfig().hostname)
        throw ValueError("No recognition server is configured. Name it and your account in config.yaml: "
                         "vision_server.hostname, credentials.client_id and credentials.api_key.");
    UrlParameters form = {
        {"username", options_.client_id}, {"password", options_.api_key}, {"grant_type", "password"}};
    HttpResponse response = send({.method = "POST",
                                  .url = TOKEN_PATH,
                                  .headers = {{"Content-Type", "application/x-www-form-urlencoded"}},
                                  .body = url_encoded(form)});
    // Retried statuses have already been thrown by send, so what arrives here is a plain refusal
    // such as 401. Without a client id the hint about the account is more useful than the server's
    // answer, so this test comes first.
    if (response.status != 200 && options_.client_id.empty())
        throw ValueError(
            "The recognition server wants an account. Name yours with 'tarvik config login', or in "
            "config.yaml: credentials.client_id and credentials.api_key.");
    if (response.status != 200) {
        // A server may quote what it refuses.
        response.body = replace_all(std::move(response.body), options_.api_key, "********");
        throw HTTPResponseError(std::move(response));
    }
    return from_json<BearerToken>(response.body, "the answer to " + response.url);
}

void TarvikHttpClient::keep_token() const
{
    // A failed write costs only a new sign-in at the next run, so the current request goes on.
    try {
        save_token(*token_, options_.token_file());
    } catch (const OSError& error) { // the token itself is good
        logger().warning("The token of the cloud API is not kept for the next run: " + error.message());
    }
}

void TarvikHttpClient::clean_token()
{
    // Waits while another thread fetches a token, then drops that one too.
    std::lock_guard lock(token_mutex_);
    token_.reset();
}

void TarvikHttpClient::save_token(const BearerToken& token, const std::filesystem::path& file)
{
    // The token grants access to the account, hence the restricted file.
    write_file(file, to_json(token), FileAccess::owner_only);
}

std::optional<BearerToken> TarvikHttpClient::load_token(const std::filesystem::path& file)
{
    // A missing file and one that does not parse both count as no token, and access_token then
    // fetches one.
    try {
        return from_json<BearerToken>(read_file(file));
    } catch (const FileNotFoundError&) {
        return {};
    } catch (const ValueError&) {
        return {};
    }
}

}
