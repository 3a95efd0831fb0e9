#pragma once

#include "tarvik/mail/extractor.h"
#include "tarvik/report/report_builder.h"
#include "tarvik/robot/robot_base.h"
#include "tarvik/run/global_context.h"
#include "tarvik/scenario/email_notifier.h"

#include <filesystem>
#include <memory>
#include <optional>
#include <string>

namespace tarvik {

// In place of a path, asks for a temporary folder to share with a remote desktop.
inline constexpr const char* RDP_AUTO_FOLDER_VALUE = "__auto_folder";

// Makes what a scenario works with out of its configuration. Each call gets the whole of it and makes a new
// object. Throws ValueError where something is missing, and what the object's own constructor throws.
struct ServiceBuilder
{
    static std::shared_ptr<BaseRobot> robot(const std::string& name, const ValueMap& data,
                                            const std::optional<std::filesystem::path>& rdp_local_folder = {},
                                            std::shared_ptr<GlobalContext> global_context = {});

    static std::shared_ptr<EmailClient> email_client(const ValueMap& data,
                                                     std::shared_ptr<GlobalContext> global_context = {});
    static IMAPConfig imap_config(const ValueMap& data); // the same accounts for the actions for mail
    static SMTPConfig smtp_config(const ValueMap& data);
    static std::shared_ptr<EmailExtractor> email_extractor(const ValueMap& data,
                                                           std::shared_ptr<EmailClient> email_client,
                                                           mail::Conditions attachment_conditions = {});
    static std::shared_ptr<EmailNotifier>
    email_notifier(const ValueMap& data,
                   std::shared_ptr<EmailClient> email_client); // deprecated

    // From the section "report_builder" or, if asked for, from the older "email" -> "notifier".
    static std::shared_ptr<ReportBuilder> report_builder(const ValueMap& data,
                                                         bool email_notifier_configuration = false);
};

}
