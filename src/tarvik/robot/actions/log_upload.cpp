#include "tarvik/robot/actions/log_upload.h"

#include "tarvik/base/retry.h"
#include "tarvik/config/tarvik_config.h"
#include "tarvik/http/errors.h"
#include "tarvik/http/http_client.h"
#include "tarvik/logging/adapter.h"
#include "tarvik/logging/retry_log.h"
#include "tarvik/record/record.h"

#include <fmt/format.h>

namespace tarvik {

namespace {

struct UploadAnswer
{
    std::string file_url;
    static const RecordType& record_type();
};

const RecordType& UploadAnswer::record_type()
{
    static const RecordType type =
        RecordBuilder<UploadAnswer>("UploadAnswer").field("file_url", &UploadAnswer::file_url).required();
    return type;
}

bool is_final(int status) // forbidden, no upload here, too large
{
    return status == 403 || status == 405 || status == 413;
}

bool may_pass(const std::exception& error)
{
    if (auto* refused = dynamic_cast<const HttpStatusError*>(&error))
        return refused->response().status >= 400;
    return dynamic_cast<const HttpConnectionError*>(&error) != nullptr;
}

}

LogUploadClient::LogUploadClient(const TarvikConfig& config)
    : server_(config.logger.upload_server.hostname),
      authorization_(config.credentials.client_id + " " + config.credentials.api_key)
{
}

std::optional<std::string> LogUploadClient::upload(const std::filesystem::path& file) const
{
    static const RetryPolicy POLICY{.attempts = 10,
                                    .wait = doubling_wait(2, 120),
                                    .again = may_pass,
                                    .on_failure = log_retries("log_upload.retry")};
    HttpClient http({.connect = 6.05, .inactivity = 120});
    HttpResponse response = retry(POLICY, [&] { return attempt(http, file); });
    if (response.status != 200)
        return {};
    return join_url(server_, from_value<UploadAnswer>(response.json(), "the log server's answer").file_url);
}

HttpResponse LogUploadClient::attempt(HttpClient& http, const std::filesystem::path& file) const
{
    HttpResponse response = http.send({.method = "POST",
                                       .url = join_url(server_, "/api/v1/upload-log"),
                                       .headers = {{"Authorization", authorization_}},
                                       .form = {{.name = "file", .file = file}}});
    if (response.status == 200)
        return response;
    const TarvikLoggerAdapter logger = get_logger_advanced("core.logging.LogUploadClient");
    std::string answer = fmt::format("[{}] {} - {}", response.status, response.reason, response.body);
    if (is_final(response.status)) {
        logger.error(answer);
        throw RequestFailedException("Condition to stop request retry was reached", response);
    }
    logger.debug(answer);
    if (!response.ok())
        throw HttpStatusError(response);
    return response;
}

}
