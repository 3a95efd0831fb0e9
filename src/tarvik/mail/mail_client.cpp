#include "tarvik/mail/mail_client.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/retry.h"
#include "tarvik/base/type_name.h"
#include "tarvik/http/errors.h"
#include "tarvik/logging/retry_log.h"

#include <fmt/format.h>

namespace tarvik {

namespace {

// Also an SMTP server that refuses: some do so only for the moment.
bool may_pass(const std::exception& error)
{
    return dynamic_cast<const OSError*>(&error) || dynamic_cast<const HttpError*>(&error);
}

}

MailClient::MailClient(std::string logger_path, std::shared_ptr<MetricsStorage> metrics)
    : logger_path_(std::move(logger_path)),
      metrics_(metrics ? std::move(metrics) : std::make_shared<MetricsStorage>())
{
}

void MailClient::open()
{
    if (!retry_enabled_)
        return open_connection();
    // Whoever watches the run must learn what it waits for.
    auto tell_failure = [this,
                         log_details = log_retries(logger_path_ + ".retry")](const FailedAttempt& failed) {
        log_details(failed);
        if (failed.wait)
            logger().warning(fmt::format("{} Trying again in {} s.", failed.error.what(), *failed.wait));
    };
    retry({.attempts = 8, .wait = doubling_wait(2, 60), .again = may_pass, .on_failure = tell_failure},
          [this] { open_connection(); });
}

void MailClient::close_quietly() noexcept
{
    try {
        close();
    } catch (...) { // an interrupt; the failure that led here is on its way already
    }
}

const TarvikLoggerAdapter& MailClient::logger() const
{
    if (!logger_)
        logger_.emplace(get_logger(logger_path_ + "." + type_name(typeid(*this))));
    return *logger_;
}

}
