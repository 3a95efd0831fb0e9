#include "editor/ui/dialogs/profile_fields.h"

#include "editor/core/session/tarvik_service.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/support/questions.h"
#include "tarvik/base/text.h"
#include "ui_create_robot_with_profiles.h"

#include <QDir>
#include <QGuiApplication>
#include <QIntValidator>

namespace tarvik::editor {

namespace {

using OptionalText = std::optional<std::string>;

QString text_of(const std::string& text)
{
    return QString::fromStdString(text);
}

QString text_of(const OptionalText& text)
{
    return text_of(text.value_or(""));
}

OptionalText optional_text(const QString& text)
{
    return text.isEmpty() ? OptionalText() : text.toStdString();
}

ValueError missing(const QString& what)
{
    return ValueError(what.toStdString());
}

}

ProfileFields::ProfileFields(Ui_CreateRobotDialogWProfiles& fields) : fields_(fields)
{
    QComboBox* types = fields_.robot_type_combo_box;
    for (auto [type, name] : {std::pair(RobotType::DESKTOP, T("CreateRobotDialog", "Desktop")),
                              std::pair(RobotType::WEB, T("CreateRobotDialog", "Web")),
                              std::pair(RobotType::RDP, T("CreateRobotDialog", "RDP"))})
        types->addItem(name, static_cast<int>(type));
    on(types, &QComboBox::currentIndexChanged, fields_.settings_stack, &QStackedWidget::setCurrentIndex);
    fields_.settings_stack->setCurrentIndex(0);

    fields_.rdp_port_line_edit->setValidator(new QIntValidator(0, 65535, fields_.rdp_port_line_edit));
    for (QWidget* background : {fields_.rdp_page->viewport(), fields_.rdp_page_scroll_area_contents})
        background->setAutoFillBackground(false); // that of the box around them
    set_up_displays();
    set_up_shared_folder();
    hide_rare_fields();
    try {
        fields_.chromedriver_path_widget->set_default_text(text_of(find_chromedriver({}).string()));
    } catch (const FileNotFoundError&) {
        // The user has to tell where it is.
    }
}

void ProfileFields::set_up_displays()
{
    for (int display = 1; display <= std::max<int>(1, QGuiApplication::screens().size()); ++display)
        fields_.desktop_display_id_combo_box->addItem(QString::number(display), display);
}

void ProfileFields::set_up_shared_folder()
{
    QLineEdit* path = fields_.rdp_shared_folder_path_line_edit;
    on(fields_.rdp_shared_folder_path_button, &QAbstractButton::clicked, path, [path] {
        if (auto folder = questions().folder(path->window(), {.proposal = path->text().toStdString()}))
            path->setText(text_of(folder->string()));
    });
    on(path, &QLineEdit::textChanged, fields_.shared_folder_name_edit,
       [name = fields_.shared_folder_name_edit](const QString& path) {
           name->setPlaceholderText(path.isEmpty() ? QString() : QDir(path).dirName());
       });
}

void ProfileFields::hide_rare_fields()
{
    for (QWidget* row : std::initializer_list<QWidget*>{
             fields_.rdp_gateway_group, fields_.rdp_enable_auto_reconnect, fields_.rdp_enable_unicode,
             fields_.rdp_connection_file_selector, fields_.rdp_extra_options_line_edit})
        fields_.rdp_inner_layout->setRowVisible(row, false);
}

void ProfileFields::show(const RunProfile& profile)
{
    fields_.profile_name_line_edit->setText(text_of(profile_name(profile)));
    QComboBox* types = fields_.robot_type_combo_box;
    types->setCurrentIndex(types->findData(static_cast<int>(robot_type(profile))));
    std::visit([this](const auto& profile) { show_kind(profile); }, profile);
}

void ProfileFields::show_kind(const DesktopProfile& profile)
{
    QComboBox* displays = fields_.desktop_display_id_combo_box;
    displays->setCurrentIndex(displays->findData(profile.monitor_id));
}

void ProfileFields::show_kind(const WebProfile& profile)
{
    fields_.chromedriver_path_widget->set_text(text_of(profile.chromedriver_path));
    fields_.web_chrome_settings_line_edit->setText(text_of(join(profile.additional_options, " ")));
}

void ProfileFields::show_kind(const RDPProfile& profile)
{
    remote_ = profile;
    fields_.rdp_address_line_edit->setText(text_of(profile.address));
    fields_.rdp_username_line_edit->setText(text_of(profile.username));
    fields_.rdp_password_line_edit->setText(text_of(profile.password));
    fields_.rdp_domain_line_edit->setText(text_of(profile.domain));
    fields_.rdp_port_line_edit->setText(profile.port.value_or(0) ? QString::number(*profile.port)
                                                                 : QString());

    const bool is_shared = !profile.shared_folder_path.value_or("").empty();
    fields_.rdp_shared_folder_group->setChecked(is_shared);
    fields_.rdp_shared_folder_path_line_edit->setText(text_of(profile.shared_folder_path));
    fields_.shared_folder_name_edit->setText(is_shared ? text_of(profile.shared_folder_name) : QString());
}

RunProfile ProfileFields::read() const
{
    switch (static_cast<RobotType>(fields_.robot_type_combo_box->currentData().toInt())) {
    case RobotType::WEB:
        return read_web();
    case RobotType::RDP:
        return read_rdp();
    default:
        return read_desktop();
    }
}

std::string ProfileFields::read_name() const
{
    const QString name = fields_.profile_name_line_edit->text();
    if (name.isEmpty())
        return "undefined";
    if (name.trimmed().isEmpty())
        throw missing(T("CreateRobotDialog", "Name cannot be empty"));
    return name.trimmed().toStdString();
}

DesktopProfile ProfileFields::read_desktop() const
{
    const QVariant display = fields_.desktop_display_id_combo_box->currentData();
    if (!display.isValid())
        throw missing(T("CreateRobotDialog", "Choose a display"));
    return {.name = read_name(), .monitor_id = display.toInt()};
}

WebProfile ProfileFields::read_web() const
{
    WebProfile profile{.name = read_name(),
                       .chromedriver_path = optional_text(fields_.chromedriver_path_widget->get_text())};
    for (const QString& option : fields_.web_chrome_settings_line_edit->text().split(' ', Qt::SkipEmptyParts))
        profile.additional_options.push_back(option.toStdString());
    return profile;
}

RDPProfile ProfileFields::read_rdp() const
{
    RDPProfile profile = remote_;
    profile.name = read_name();
    profile.address = fields_.rdp_address_line_edit->text().toStdString();
    profile.username = fields_.rdp_username_line_edit->text().toStdString();
    profile.password = optional_text(fields_.rdp_password_line_edit->text());
    profile.domain = fields_.rdp_domain_line_edit->text().toStdString();
    const QString port = fields_.rdp_port_line_edit->text();
    profile.port = port.isEmpty() ? std::nullopt : std::optional(port.toInt());

    const bool is_shared = fields_.rdp_shared_folder_group->isChecked();
    auto if_shared = [&](const QLineEdit* field) {
        return is_shared ? optional_text(field->text()) : OptionalText();
    };
    profile.shared_folder_path = if_shared(fields_.rdp_shared_folder_path_line_edit);
    profile.shared_folder_name = if_shared(fields_.shared_folder_name_edit);
    return profile;
}

}
