#include "tarvik/mail/factory.h"

#include "tarvik/base/errors.h"
#include "tarvik/mail/basic.h"

namespace tarvik {

namespace {

std::shared_ptr<IMAPClient> make(const IMAPBasicConfig& config, std::shared_ptr<MetricsStorage> metrics)
{
    return std::make_shared<IMAPBasic>(config, std::move(metrics));
}
std::shared_ptr<SMTPClient> make(const SMTPBasicConfig& config, std::shared_ptr<MetricsStorage> metrics)
{
    return std::make_shared<SMTPBasic>(config, std::move(metrics));
}
std::nullptr_t make(const auto& config, const std::shared_ptr<MetricsStorage>&)
{
    throw NotImplementedError("There is no client for '" + config.kind + "' yet.");
}

}

std::shared_ptr<IMAPClient> create_imap_client(const IMAPConfig& config,
                                               std::shared_ptr<MetricsStorage> metrics)
{
    return std::visit([&](const auto& kind) -> std::shared_ptr<IMAPClient> { return make(kind, metrics); },
                      config);
}

std::shared_ptr<SMTPClient> create_smtp_client(const SMTPConfig& config,
                                               std::shared_ptr<MetricsStorage> metrics)
{
    return std::visit([&](const auto& kind) -> std::shared_ptr<SMTPClient> { return make(kind, metrics); },
                      config);
}

}
