#include "tarvik/mail/factory.h"

#include "tarvik/mail/basic.h"
#include "tarvik/mail/ews/exchange_client.h"
#include "tarvik/mail/graph/outlook_client.h"

namespace tarvik {

namespace {

// The client of each kind of account.
template <class Config>
struct ClientOf;
#define TARVIK_MAIL_CLIENT(Config, Client)                                                                   \
    template <>                                                                                              \
    struct ClientOf<Config>                                                                                  \
    {                                                                                                        \
        using type = Client;                                                                                 \
    }
TARVIK_MAIL_CLIENT(IMAPBasicConfig, IMAPBasic);
TARVIK_MAIL_CLIENT(SMTPBasicConfig, SMTPBasic);
TARVIK_MAIL_CLIENT(IMAPOutlookOAuth2PublicConfig, IMAPOutlookOAuth2Public);
TARVIK_MAIL_CLIENT(SMTPOutlookOAuth2PublicConfig, SMTPOutlookOAuth2Public);
TARVIK_MAIL_CLIENT(IMAPOutlookOAuth2ConfidentialConfig, IMAPOutlookOAuth2Confidential);
TARVIK_MAIL_CLIENT(SMTPOutlookOAuth2ConfidentialConfig, SMTPOutlookOAuth2Confidential);
TARVIK_MAIL_CLIENT(IMAPExchangelibConfig, IMAPExchangelib);
TARVIK_MAIL_CLIENT(SMTPExchangelibConfig, SMTPExchangelib);

template <class Client, class Union>
std::shared_ptr<Client> create(const Union& config, const std::shared_ptr<MetricsStorage>& metrics)
{
    return std::visit(
        [&]<class Config>(const Config& kind) -> std::shared_ptr<Client> {
            return std::make_shared<typename ClientOf<Config>::type>(kind, metrics);
        },
        config);
}

}

std::shared_ptr<IMAPClient> create_imap_client(const IMAPConfig& config,
                                               std::shared_ptr<MetricsStorage> metrics)
{
    return create<IMAPClient>(config, metrics);
}

std::shared_ptr<SMTPClient> create_smtp_client(const SMTPConfig& config,
                                               std::shared_ptr<MetricsStorage> metrics)
{
    return create<SMTPClient>(config, metrics);
}

}
