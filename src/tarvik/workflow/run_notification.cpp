#include "tarvik/workflow/run_notification.h"

#include "tarvik/base/digest.h"
#include "tarvik/base/errors.h"
#include "tarvik/base/text.h"
#include "tarvik/config/load.h"
#include "tarvik/http/http_client.h"
#include "tarvik/record/json.h"

#include <fmt/format.h>

namespace tarvik {

namespace {

constexpr double PATIENCE = 20; // seconds

std::string signed_text(const Value& message)
{
    return to_json(message, {.ascii = true});
}

}

std::string generate_hmac(const Value& message, std::string_view secret_key)
{
    return to_url_safe_base64(hmac_sha256(from_base64(secret_key), signed_text(message)));
}

void send_run_notification(const std::string& url_path, const std::string& secret_key,
                           const std::string& flow_run_id, bool is_successful)
{
    const Value message = ValueMap{{"flow_run_id", flow_run_id}, {"is_successful", is_successful}};
    HttpClient client({.connect = PATIENCE, .inactivity = PATIENCE});
    HttpResponse answer =
        client.send({.method = "POST",
                     .url = join_url(load_default_config().notification.hostname, url_path),
                     .headers = {{"Content-Type", "application/json"},
                                 {"Authorization", "HMAC " + generate_hmac(message, secret_key)}},
                     .body = signed_text(message)});
    if (answer.status != 200)
        throw RuntimeError(
            fmt::format("{} error while sending notification, {}", answer.status, answer.body));
}

}
