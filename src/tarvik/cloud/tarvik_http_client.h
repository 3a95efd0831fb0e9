#pragma once

#include "tarvik/cloud/account.h"
#include "tarvik/http/http_client.h"

#include <mutex>
#include <set>

namespace tarvik {

struct HttpRequestHeaders
{
    static constexpr const char* USER_AGENT = "User-Agent";
    static constexpr const char* TARVIK_SCENARIO_RUN_ID = "Tarvik-Scenario-Run-ID";
    static constexpr const char* TARVIK_CORE_VERSION = "Tarvik-Core-Version";
    static constexpr const char* TARVIK_SCENARIO_NAME = "Tarvik-Scenario-Name";
};

// The road to the cloud API: says who asks, keeps a valid token at hand, and tries again what may pass.
class TarvikHttpClient
{
public:
    static const std::set<int> RETRIED_STATUSES;

    explicit TarvikHttpClient(CloudClientOptions options, HttpTimeouts timeouts = {});

    // The URL is a path below the host. Gives any answer but those with a retried status: after ten of them,
    // or of network failures, it throws the last HttpError; at once where a request that must be carried out
    // only once may have been.
    HttpResponse send(HttpRequest request, const std::set<int>& retry_code = RETRIED_STATUSES);

    void clean_token(); // the next request gets a new one; the file stays
    void close() { http_.close(); }

    static void save_token(const BearerToken& token, const std::filesystem::path& file);
    static std::optional<BearerToken> load_token(const std::filesystem::path& file);

private:
    HttpResponse attempt(HttpRequest& request, const std::set<int>& retry_code);
    std::string access_token();
    BearerToken request_token();
    void keep_token() const;

    const CloudClientOptions options_;
    HttpClient http_;
    std::mutex token_mutex_; // held while a new token is fetched, so that two threads don't both fetch one
    std::optional<BearerToken> token_;
};

}
