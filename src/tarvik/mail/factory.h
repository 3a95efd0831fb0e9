#pragma once

#include "tarvik/mail/configs.h"
#include "tarvik/mail/imap_client.h"
#include "tarvik/mail/smtp_client.h"

#include <memory>

namespace tarvik {

// The client that the account needs, not yet connected. What it reads and sends is counted in the metrics.
std::shared_ptr<IMAPClient> create_imap_client(const IMAPConfig& config,
                                               std::shared_ptr<MetricsStorage> metrics = {});
std::shared_ptr<SMTPClient> create_smtp_client(const SMTPConfig& config,
                                               std::shared_ptr<MetricsStorage> metrics = {});

}
