#include "tarvik/mail/graph/authentication.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/files.h"
#include "tarvik/base/private_folder.h"
#include "tarvik/base/sleep.h"
#include "tarvik/base/text.h"
#include "tarvik/base/type_name.h"
#include "tarvik/config/paths.h"
#include "tarvik/record/text_in.h"

#include <algorithm>
#include <fmt/format.h>

namespace tarvik {

namespace {

constexpr std::int64_t MARGIN = 300; // seconds; a token that ends sooner counts as ended

std::string& root()
{
    static std::string root = "https://login.microsoftonline.com";
    return root;
}

std::int64_t now()
{
    return DateTime::now_utc().unix_time() / std::chrono::seconds(1);
}

// Of jane.doe@example.com the file outlook_token_jane-doe_public.bin.
std::filesystem::path token_path(const IdentityAccount& account, const char* flow)
{
    std::string name = replace_all(account.username.substr(0, account.username.find('@')), ".", "-");
    std::ranges::replace(name, '/', '_');
    return config_paths().home_dir / fmt::format("{}_token_{}_{}.bin", account.application_name, name, flow);
}

// Who signed in, as the platform says; empty where it does not.
std::string signed_in_user(const Value& answer)
{
    std::vector<std::string> parts = split(text_in(answer, "id_token"), ".");
    if (parts.size() != 3)
        return {};
    parts[1].append((4 - parts[1].size() % 4) % 4, '=');
    std::vector<std::uint8_t> claims = from_base64(parts[1]);
    return text_in(parse_json({reinterpret_cast<const char*>(claims.data()), claims.size()}),
                   "preferred_username");
}

}

const std::string& identity_root()
{
    return root();
}

void set_identity_root(std::string url)
{
    root() = std::move(url);
}

// clang-format off
TARVIK_PLAIN_RECORD(CachedToken, scopes, access_token, expires_at)
TARVIK_PLAIN_RECORD(CachedAccount, username, client_id, authority_url, refresh_token, tokens)
TARVIK_PLAIN_RECORD(TokenCache, accounts)
// clang-format on

BaseAuthentication::BaseAuthentication(const char* flow, IdentityAccount account)
    : account_(std::move(account)), token_path_(token_path(account_, flow))
{
    if (account_.username.empty() || account_.client_id.empty() || account_.authority_url.empty())
        throw RuntimeError("Username, client-id or authority-url is empty");
}

const TarvikLoggerAdapter& BaseAuthentication::logger() const
{
    if (!logger_)
        logger_.emplace(
            get_logger(fmt::format("modules.{}.{}", account_.application_name, type_name(typeid(*this)))));
    return *logger_;
}

const std::string& BaseAuthentication::token()
{
    if (token_.empty())
        token_ = acquire_access_token(true);
    return token_;
}

void BaseAuthentication::refresh_token()
{
    logger().debug("Refreshing token");
    token_ = acquire_access_token(false);
}

std::string BaseAuthentication::scope_text() const
{
    return join(account_.scopes, " ");
}

std::string BaseAuthentication::acquire_access_token(bool may_be_cached)
{
    load();
    CachedAccount& known = cached(account_.username);
    auto found = std::ranges::find(known.tokens, scope_text(), &CachedToken::scopes);
    if (may_be_cached && found != known.tokens.end() && found->expires_at > now() + MARGIN) {
        logger().debug(fmt::format("Valid token found at '{}'", token_path_.string()));
        return found->access_token;
    }
    Value answer;
    if (auto grant = silent_grant(known))
        answer = ask("token", *grant);
    if (text_in(answer, "access_token").empty()) {
        logger().warning("No suitable token exists in cache. Let's get a new one from AAD.");
        answer = sign_in();
    }
    std::string token = text_in(answer, "access_token");
    if (token.empty()) {
        std::string reason = text_in(answer, "error_description");
        throw RuntimeError("Unable to acquire access_token - " +
                           (reason.empty() ? "no error message" : reason));
    }
    remember(answer);
    return token;
}

Value BaseAuthentication::ask(const char* endpoint, UrlParameters parameters)
{
    parameters.emplace_back("client_id", account_.client_id);
    HttpResponse response =
        http_.send({.method = "POST",
                    .url = join_url(account_.authority_url, fmt::format("oauth2/v2.0/{}", endpoint)),
                    .headers = {{"Content-Type", "application/x-www-form-urlencoded"}},
                    .body = url_encoded(parameters)});
    return response.json();
}

void BaseAuthentication::remember(const Value& answer)
{
    std::string user = signed_in_user(answer);
    if (!user.empty() && ascii_lower(user) != ascii_lower(account_.username))
        logger().warning(
            fmt::format("'{}' signed in in place of '{}', who will be asked again the next time.", user,
                        account_.username));
    CachedAccount& account = cached(user.empty() ? account_.username : user);
    if (std::string refresh = text_in(answer, "refresh_token"); !refresh.empty())
        account.refresh_token = refresh;
    std::erase_if(account.tokens, [&](const CachedToken& token) { return token.scopes == scope_text(); });
    std::int64_t lifetime =
        answer["expires_in"].is_number() ? static_cast<std::int64_t>(answer["expires_in"].as_number()) : 0;
    account.tokens.push_back({scope_text(), text_in(answer, "access_token"), now() + lifetime});
    save();
}

CachedAccount& BaseAuthentication::cached(const std::string& username)
{
    auto found = std::ranges::find_if(cache_.accounts, [&](const CachedAccount& account) {
        return ascii_lower(account.username) == ascii_lower(username) &&
               account.client_id == account_.client_id && account.authority_url == account_.authority_url;
    });
    if (found != cache_.accounts.end())
        return *found;
    return cache_.accounts.emplace_back(CachedAccount{username, account_.client_id, account_.authority_url});
}

void BaseAuthentication::load()
{
    cache_ = {};
    if (!exists(token_path_))
        return;
    try {
        cache_ = from_json<TokenCache>(read_file(token_path_));
    } catch (const ValueError& error) {
        logger().warning(fmt::format("The tokens in '{}' cannot be read and will be replaced. {}",
                                     token_path_.string(), error.what()));
    }
}

void BaseAuthentication::save() const
{
    create_private_folder(token_path_.parent_path());
    write_file(token_path_, to_json(cache_), FileAccess::owner_only);
}

GrantedAuth::GrantedAuth(const char* flow, IdentityAccount account, UrlParameters grant)
    : BaseAuthentication(flow, std::move(account)), grant_(std::move(grant))
{
}

std::optional<UrlParameters> GrantedAuth::silent_grant(const CachedAccount& cached) const
{
    if (cached.refresh_token.empty())
        return {};
    UrlParameters grant{
        {"grant_type", "refresh_token"}, {"refresh_token", cached.refresh_token}, {"scope", scope_text()}};
    for (const auto& [name, value] : grant_)
        if (name == "client_secret")
            grant.emplace_back(name, value);
    return grant;
}

Value GrantedAuth::sign_in()
{
    UrlParameters grant = grant_;
    grant.emplace_back("scope", scope_text());
    return ask("token", std::move(grant));
}

PublicAuth::PublicAuth(IdentityAccount account, std::string alias)
    : BaseAuthentication("public", std::move(account)), alias_(std::move(alias))
{
}

std::vector<std::string> PublicAuth::base_path() const
{
    if (alias_.empty())
        return {"me"};
    return {"users", alias_};
}

std::optional<UrlParameters> PublicAuth::silent_grant(const CachedAccount& cached) const
{
    if (cached.refresh_token.empty())
        return {};
    return UrlParameters{{"grant_type", "refresh_token"},
                         {"refresh_token", cached.refresh_token},
                         {"scope", scope_text() + " offline_access openid profile"}};
}

Value PublicAuth::sign_in()
{
    Value flow = ask("devicecode", {{"scope", scope_text() + " offline_access openid profile"}});
    if (text_in(flow, "user_code").empty())
        throw RuntimeError("Fail to create device flow. Error: " + to_json(flow, {.indent = 4}));
    logger().warning(text_in(flow, "message")); // where to sign in, and the code

    auto seconds = [&](const char* key, double otherwise) {
        return flow[key].is_number() ? flow[key].as_number() : otherwise;
    };
    double interval = seconds("interval", 5);
    for (double end = monotonic_time() + seconds("expires_in", 900);;) {
        Value answer = ask("token", {{"grant_type", "urn:ietf:params:oauth:grant-type:device_code"},
                                     {"device_code", text_in(flow, "device_code")}});
        std::string error = text_in(answer, "error");
        if (error == "slow_down")
            interval += 5;
        else if (error != "authorization_pending" || monotonic_time() > end)
            return answer;
        tarvik_sleep(interval);
    }
}

}
