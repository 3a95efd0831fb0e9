/*
 * Builds robots, mail clients, extractors, notifiers and report builders from the configuration
 * mapping of a scenario. Each builder cuts out a copy of its section, takes out or renames the
 * keys that need special handling, and gives the rest to a typed record, a mail setup or the robot
 * factory. The caller's mapping is therefore left unchanged. A missing robot or mail section and
 * an unsupported type or version end in ValueError. Nothing is kept between calls, so the
 * extractor and the notifier get their mail client from the caller.
 */
#include "tarvik/scenario/service_builder.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/host.h"
#include "tarvik/base/text.h"
#include "tarvik/constants/run_identity.h"
#include "tarvik/robot/robot_factory.h"

#include <fmt/format.h>

namespace tarvik {

namespace {

// The mapping below some keys; empty when there is none.
ValueMap section(const ValueMap& data, std::initializer_list<std::string_view> keys)
{
    // Walks down by pointer and copies only the mapping found at the end. A missing key and a key
    // that holds something other than a mapping both give the empty result.
    const ValueMap* found = &data;
    for (std::string_view key : keys) {
        const Value* below = found->find(key);
        if (!below || !below->is_map())
            return {};
        found = &below->as_map();
    }
    return *found;
}

ValueMap required_section(const ValueMap& data, std::initializer_list<std::string_view> keys,
                          const std::string& message)
{
    // A section that is present but empty counts as missing and throws as well.
    ValueMap found = section(data, keys);
    if (found.empty())
        throw ValueError(message);
    return found;
}

Value take(ValueMap& settings, std::string_view key, Value otherwise = {})
{
    const Value* found = settings.find(key);
    // Copied before the erase, as `found` points into `settings`. A key that is present with null
    // gives null, not `otherwise`.
    Value taken = found ? *found : std::move(otherwise);
    settings.erase(key);
    return taken;
}

std::string shown(const Value& value)
{
    return value.is_text() ? value.as_text() : printed(value);
}

using LocalFolder = std::optional<std::filesystem::path>;

Value shared_path(const Value& path, const LocalFolder& local_folder)
{
    // The placeholder is replaced only when there is a local folder; without one it passes through
    // unchanged, like an ordinary path.
    bool is_temporary = local_folder && path == Value(RDP_AUTO_FOLDER_VALUE);
    return is_temporary ? Value(local_folder->string()) : path;
}

// A path, or a list of a path and an alias.
Value flat_shared_folder(const Value& given, const LocalFolder& local_folder)
{
    if (!given.truth())
        return {};
    // A lone path is treated as a list of one, so both forms end as a path and an alias: "D:/x"
    // gives "D:/x" and null. Parts behind the second are dropped.
    const ValueList parts = given.is_list() ? given.as_list() : ValueList{given};
    return ValueList{shared_path(parts[0], local_folder), parts.size() > 1 ? parts[1] : Value()};
}

Value nested_shared_folder(Value folder, const LocalFolder& local_folder)
{
    // `folder` is a copy owned by this function. Only its path can change; an alias or other
    // entries stay as given.
    if (folder["path"].truth())
        folder.as_map()["path"] = shared_path(folder["path"], local_folder);
    return folder;
}

void complete_rdp_settings(ValueMap& settings, const LocalFolder& local_folder)
{
    // Settings without a version are read as version 1, the flat form. The key is only looked at,
    // so a given version stays in the settings.
    const Value version = settings.contains("version") ? settings["version"] : Value(1);
    if (version == Value(2)) {
        settings["shared_folder"] = nested_shared_folder(settings["shared_folder"], local_folder);
        // A part that is missing or empty gets an explicit empty value, so these three keys are
        // present from here on.
        for (const char* part : {"server", "shared_folder", "gateway"})
            if (!settings[part].truth())
                settings[part] = {};
    } else if (version == Value(1)) {
        warn_deprecated("You're using deprecated version of rdp robot's configuration. Please, update it to "
                        "version 2, see the documentation for more details");
        settings["shared_folder"] = flat_shared_folder(settings["shared_folder"], local_folder);
    } else {
        throw ValueError(fmt::format(
            "Unsupported version of rdp robot's configuration, version={}, select 1 or 2", printed(version)));
    }
}

struct ReportSettings
{
    std::string title;
    ValueMap message_titles;
    std::optional<std::string> logging_level;
    std::vector<std::string> metrics_to_display;

    static const RecordType& record_type();
};

const RecordType& ReportSettings::record_type()
{
    // Since unknown keys are refused, a key that has no member here must be taken out of the
    // section before it is read into this record.
    static const RecordType type =
        RecordBuilder<ReportSettings>("report_builder")
            .field("title", &ReportSettings::title)
            .required()
            .fields(TARVIK_MEMBERS(ReportSettings, message_titles, logging_level, metrics_to_display))
            .refuse_unknown();
    return type;
}

ValueMap notifier_section(const ValueMap& data)
{
    return required_section(data, {"email", "notifier"}, "Email notifier is not defined in the config");
}

// One side of the mail client.
struct MailAccount
{
    std::string protocol; // "imap" or "smtp"
    ValueMap settings;

    bool is_given() const { return !settings.empty(); }

    // Removes `auth` from the settings, so that what is left belongs to the setup itself; a second
    // call on the same account therefore throws. With the protocol "imap" and the auth "x" it
    // looks for the setup named "setup_imap_x".
    const MailSetup& take_setup()
    {
        const Value auth = take(settings, "auth");
        if (!auth.truth())
            throw ValueError(ascii_upper(protocol) + " setup must contain 'auth' key");
        for (const MailSetup& setup : mail_setups())
            if (setup.name == "setup_" + protocol + "_" + shown(auth))
                return setup;
        throw ValueError("Unsupported email auth type '" + shown(auth) + "'");
    }
};

MailAccount mail_account(const ValueMap& data, const std::string& protocol)
{
    return {protocol, section(data, {"email", "client", protocol})};
}

template <class Config>
Config mail_config(const ValueMap& data, const std::string& protocol)
{
    MailAccount account = mail_account(data, protocol);
    const std::string subject = ascii_upper(protocol) + " configuration";
    if (!account.is_given())
        throw ValueError(subject + " is not defined in the config");
    // The setup is not run here. It is looked up for its `kind`, which goes into the settings
    // where `auth` was, for `of_kind` to read.
    std::string kind = account.take_setup().kind;
    account.settings["kind"] = kind;
    return of_kind<Config>(account.settings, subject);
}

struct ExtractorSection
{
    Value source_dir, processed_dir, unprocessed_dir; // texts, or lists of names
    int max_valid_emails = 0;
    std::optional<int> max_fetch_emails = 50;

    static const RecordType& record_type();
};

const RecordType& ExtractorSection::record_type()
{
    static const RecordType type =
        RecordBuilder<ExtractorSection>("email.extractor")
            .fields(TARVIK_MEMBERS(ExtractorSection, source_dir, processed_dir))
            .required()
            .fields(TARVIK_MEMBERS(ExtractorSection, unprocessed_dir, max_valid_emails, max_fetch_emails))
            .refuse_unknown();
    return type;
}

EmailDir email_dir(const Value& dir)
{
    // The form of the value decides: a list becomes a list of names, a text one FolderPath. A
    // directory that was left out is null and becomes an empty path.
    if (!dir.is_list())
        return FolderPath(dir.is_null() ? "" : dir.as_text());
    std::vector<std::string> names;
    for (const Value& name : dir.as_list())
        names.push_back(name.as_text());
    return names;
}

struct NotifierSection
{
    std::string report_title;
    Mailboxes recipients;
    std::optional<std::string> logging_level;
    ValueMap notification_titles;

    static const RecordType& record_type();
};

const RecordType& NotifierSection::record_type()
{
    static const RecordType type = RecordBuilder<NotifierSection>("email.notifier")
                                       .fields(TARVIK_MEMBERS(NotifierSection, report_title, recipients,
                                                              logging_level, notification_titles))
                                       .refuse_unknown();
    return type;
}

// The keys are the numbers of the members.
template <Enumeration E>
std::map<E, std::string> titles_by_number(const ValueMap& titles)
{
    // The entry `2: "Done"` gives its title to the member with the number 2. Members without a
    // title are absent from the result, not present with an empty text.
    std::map<E, std::string> found;
    for (const auto& [number, title] : titles)
        found[enum_from<E>(number)] = title.as_text();
    return found;
}

}

std::shared_ptr<BaseRobot> ServiceBuilder::robot(const std::string& name, const ValueMap& data,
                                                 const LocalFolder& rdp_local_folder,
                                                 std::shared_ptr<GlobalContext> global_context)
{
    ValueMap settings =
        required_section(data, {"robot", name}, "Robot '" + name + "' is not defined in the config");
    // Taken out because the factory gets the type separately, as `robot_type`, and not among the
    // data of the robot.
    const Value type = take(settings, "type");
    if (!type.truth())
        throw ValueError("Robot's configuration must contain 'type' key in the config");
    // Stops other values before `enum_from` sees them, so a configuration can ask for these three
    // types only.
    if (type != Value("desktop") && type != Value("web") && type != Value("rdp"))
        throw ValueError("Unsupported robot type: " + shown(type));
    if (type == Value("rdp"))
        complete_rdp_settings(settings, rdp_local_folder);
    return create_robot_by_type({.robot_type = enum_from<DeviceConstants>(type),
                                 .robot_data = settings,
                                 .global_context = std::move(global_context)});
}

std::shared_ptr<EmailClient> ServiceBuilder::email_client(const ValueMap& data,
                                                          std::shared_ptr<GlobalContext> global_context)
{
    // Called for its error alone, which tells a missing client section from one that has neither
    // of the two protocols.
    required_section(data, {"email", "client"}, "Email client is not defined in the config");
    std::vector<MailAccount> accounts{mail_account(data, "imap"), mail_account(data, "smtp")};
    // One side may be left out: with `smtp` alone the client gets just that setup.
    std::erase_if(accounts, [](const MailAccount& account) { return !account.is_given(); });
    if (accounts.empty())
        throw ValueError("Email client must have at least one protocol setup");
    auto client = std::make_shared<EmailClient>(*create_global_context(std::move(global_context)));
    for (MailAccount& account : accounts) {
        // Must come before the settings are handed over, as it removes `auth` from them. An
        // unknown auth throws here, and the half-prepared client is dropped.
        const MailSetup& set_up = account.take_setup();
        set_up(*client, account.settings);
    }
    return client;
}

IMAPConfig ServiceBuilder::imap_config(const ValueMap& data)
{
    return mail_config<IMAPConfig>(data, "imap");
}

SMTPConfig ServiceBuilder::smtp_config(const ValueMap& data)
{
    return mail_config<SMTPConfig>(data, "smtp");
}

std::shared_ptr<EmailExtractor> ServiceBuilder::email_extractor(const ValueMap& data,
                                                                std::shared_ptr<EmailClient> email_client,
                                                                mail::Conditions attachment_conditions)
{
    // The conditions for attachments come from the caller, not from this section. The first three
    // values of ExtractorSettings are positional, so source, processed and unprocessed must keep
    // this order.
    auto settings = from_value<ExtractorSection>(
        required_section(data, {"email", "extractor"}, "Email extractor is not defined in the config"));
    return std::make_shared<EmailExtractor>(
        std::move(email_client),
        ExtractorSettings{email_dir(settings.source_dir), email_dir(settings.processed_dir),
                          email_dir(settings.unprocessed_dir), std::move(attachment_conditions),
                          settings.max_valid_emails, settings.max_fetch_emails});
}

std::shared_ptr<EmailNotifier> ServiceBuilder::email_notifier(const ValueMap& data,
                                                              std::shared_ptr<EmailClient> email_client)
{
    warn_deprecated("Email notifier is deprecated and will be removed in future version. Please use instead "
                    "`report_builder` to create and send reports.");
    // A given client without SMTP makes the constructor of the notifier throw RuntimeError, while
    // a null client is accepted. A missing logging level is passed on as an empty text.
    auto settings = from_value<NotifierSection>(notifier_section(data));
    return std::make_shared<EmailNotifier>(std::move(email_client), settings.report_title,
                                           settings.recipients, settings.logging_level.value_or(""),
                                           titles_by_number<NotificationType>(settings.notification_titles));
}

std::shared_ptr<ReportBuilder> ServiceBuilder::report_builder(const ValueMap& data,
                                                              bool email_notifier_configuration)
{
    // The name is qualified because the variable declared here already hides the function. A
    // missing section gives an empty mapping, which then lacks the required `title`.
    ValueMap section = tarvik::section(data, {"report_builder"});
    if (email_notifier_configuration) {
        section = notifier_section(data);
        // Reshapes the notifier's section into one that ReportSettings accepts. `recipients` has
        // no member there and would be refused, the two kinds of titles change their keys, and
        // `logging_level` has the same name in both. The default "" stands in when the notifier
        // has no title, as `title` is required.
        take(section, "recipients");
        section["title"] = take(section, "report_title", "");
        section["message_titles"] = take(section, "notification_titles", ValueMap());
    }
    auto settings = from_value<ReportSettings>(section);
    return std::make_shared<ReportBuilder>(settings.title, tarvik_run_id(), DateTime::now_local(),
                                           titles_by_number<LogStatus>(settings.message_titles),
                                           settings.logging_level, settings.metrics_to_display);
}

}
