#include "editor/ui/dialogs/create_robot_dialog.h"

#include "editor/core/resources/resource_paths.h"
#include "editor/core/session/tarvik_service.h"
#include "editor/core/settings/storage.h"
#include "editor/core/texts/names.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/look/status_label.h"
#include "editor/ui/look/tinted_icons.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/support/questions.h"

#include <QMenu>
#include <QPushButton>
#include <QToolButton>

namespace tarvik::editor {

namespace {

QLatin1StringView icon_of(RobotType type)
{
    return type == RobotType::WEB   ? Rc_IconsPaths::CHROME
           : type == RobotType::RDP ? Rc_IconsPaths::INTERNET_CONNECT
                                    : Rc_IconsPaths::COMPUTER;
}

}

CreateRobotDialog::CreateRobotDialog(ProfileStore profiles, QWidget* parent)
    : QDialog(parent), store_(std::move(profiles)), storing_(this)
{
    setupUi(this);
    fields_.emplace(*this);
    set_up_buttons();
    set_up_list();
    robot_type_combo_box->setFocus();
    store([](ProfileStore& profiles) { profiles.adopt(storage().old_profiles); });
}

void CreateRobotDialog::set_up_buttons()
{
    problem_ = new StatusLabel(this, StatusLabelStyleState::ERROR);
    problem_->setObjectName("problem");
    problem_->setWordWrap(true);
    problem_->setTextInteractionFlags(Qt::TextSelectableByMouse);
    verticalLayout_3->insertWidget(verticalLayout_3->indexOf(buttonBox), problem_);
    trust_button_ =
        buttonBox->addButton(T("CreateRobotDialog", "Trust this certificate"), QDialogButtonBox::ActionRole);
    trust_button_->hide();
    on(trust_button_, &QAbstractButton::clicked, this, &CreateRobotDialog::trust_certificate);

    const QIcon save_icon = get_themed_icon(Rc_IconsPaths::SAVE);
    save_button_ = new QToolButton(this);
    save_button_->setText(T("CreateRobotDialog", "Save Profile"));
    save_button_->setIcon(save_icon);
    save_button_->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    save_button_->setPopupMode(QToolButton::MenuButtonPopup);
    auto* ways = new QMenu(save_button_);
    on(ways->addAction(save_icon, T("CreateRobotDialog", "Save with password")), &QAction::triggered, this,
       [this] { save_profile(true); });
    on(ways->addAction(save_icon, T("CreateRobotDialog", "Save without password")), &QAction::triggered, this,
       [this] { save_profile(false); });
    save_button_->setMenu(ways);
    on(save_button_, &QAbstractButton::clicked, this, [this] { save_profile(false); });

    buttonBox->addButton(save_button_, QDialogButtonBox::ActionRole);
    buttonBox->addButton(T("CreateRobotDialog", "Connect"), QDialogButtonBox::AcceptRole)->setDefault(true);
    buttonBox->addButton(T("CreateRobotDialog", "Cancel"), QDialogButtonBox::RejectRole);
    on(buttonBox, &QDialogButtonBox::accepted, this, &CreateRobotDialog::accept);
    on(buttonBox, &QDialogButtonBox::rejected, this, &QDialog::reject);
}

void CreateRobotDialog::set_up_list()
{
    auto show_selected = [this] {
        if (const auto rows = saved_profiles->selectionModel()->selectedRows(); !rows.isEmpty())
            fields_->show(profiles_[rows.first().row()].profile);
    };
    on(saved_profiles, &QListWidget::itemClicked, this, show_selected);
    on(saved_profiles, &QListWidget::itemSelectionChanged, this, show_selected); // with the arrow keys
    on(saved_profiles, &QListWidget::itemDoubleClicked, this,
       [this] { handle_item_connect(profiles_[saved_profiles->currentRow()].profile); });
    saved_profiles->setContextMenuPolicy(Qt::CustomContextMenu);
    on(saved_profiles, &QWidget::customContextMenuRequested, this,
       &CreateRobotDialog::show_item_context_menu);
}

void CreateRobotDialog::show_item_context_menu(const QPoint& place)
{
    const QModelIndex index = saved_profiles->indexAt(place);
    if (!index.isValid())
        return;
    const StoredProfile stored = profiles_[index.row()];
    auto* menu = new QMenu(this);
    menu->setAttribute(Qt::WA_DeleteOnClose);
    auto entry = [&](const QString& text, auto handler) {
        on(menu->addAction(text), &QAction::triggered, this, handler);
    };
    entry(T("CreateRobotDialog", "Connect"), [=, this] { handle_item_connect(stored.profile); });
    entry(T("CreateRobotDialog", "Duplicate"), [=, this] { handle_duplicate_profile(stored.profile); });
    entry(T("CreateRobotDialog", "Delete"), [=, this] { handle_item_delete(stored); });
    menu->popup(saved_profiles->viewport()->mapToGlobal(place));
}

void CreateRobotDialog::accept()
{
    try {
        const Profile profile = fields_->read();
        if (const auto* remote = std::get_if<RDPProfile>(&profile); remote && remote->address.empty())
            throw ValueError(
                T("CreateRobotDialog", "Type in the address of the remote computer").toStdString());
        Q_EMIT create_robot(profile);
        QDialog::accept();
    } catch (const ValueError&) {
        show_problem(std::current_exception());
    }
}

void CreateRobotDialog::show_again(const RunProfile& profile, std::exception_ptr problem)
{
    fields_->show(profile);
    show_problem(problem);
}

// From now on: its fingerprint belongs to the profile, also to a saved one.
void CreateRobotDialog::trust_certificate()
{
    auto trusting = [option = "/cert:fingerprint:" + fingerprint_](RDPProfile profile) {
        std::erase_if(profile.extra_options,
                      [](const std::string& other) { return other.starts_with("/cert:"); });
        profile.extra_options.push_back(option);
        return profile;
    };
    const RDPProfile profile = trusting(std::get<RDPProfile>(fields_->read()));
    fields_->show(profile);
    const auto saved = std::ranges::find(
        profiles_, profile.name, [](const StoredProfile& stored) { return profile_name(stored.profile); });
    const auto* remote = saved == profiles_.end() ? nullptr : std::get_if<RDPProfile>(&saved->profile);
    if (!remote)
        return accept();
    store([changed = trusting(*remote)](
              ProfileStore& profiles) { profiles.save(changed, changed.password.has_value()); },
          profile.name, [this] { accept(); });
}

void CreateRobotDialog::handle_item_connect(const Profile& profile)
{
    fields_->show(profile);
    if (const auto* remote = std::get_if<RDPProfile>(&profile)) {
        RDPProfile complete = *remote;
        auto is_known = [this](std::optional<std::string>& password, const QString& title) {
            if (password)
                return true;
            const auto answer = questions().password(this, title, T("CreateRobotDialog", "Password:"));
            if (answer)
                password = answer->toStdString();
            return answer.has_value();
        };
        if (!is_known(complete.password, T("CreateRobotDialog", "Input password")) ||
            (complete.gateway_address &&
             !is_known(complete.gateway_password, T("CreateRobotDialog", "Input gateway password"))))
            return;
        fields_->show(complete);
    }
    accept();
}

void CreateRobotDialog::save_profile(bool with_passwords)
{
    std::optional<Profile> profile;
    try {
        profile = fields_->read();
    } catch (const ValueError&) {
        return show_problem(std::current_exception());
    }
    const std::string& name = profile_name(*profile);
    const QString text = T("CreateRobotDialog", "Profile '{}' already exists. Do you want to overwrite it?");
    if (is_listed(name) && questions().ask(this, {.title = T("CreateRobotDialog", "Profile already exists"),
                                                  .text = fill(text, {name}),
                                                  .preferred = QMessageBox::No}) != QMessageBox::Yes)
        return;
    store([=](ProfileStore& profiles) { profiles.save(*profile, with_passwords); }, name);
}

void CreateRobotDialog::handle_duplicate_profile(Profile profile)
{
    std::vector<std::string> taken;
    for (const StoredProfile& stored : profiles_)
        taken.push_back(profile_name(stored.profile));
    const std::string name = find_new_usable_name(taken, profile_name(profile) + "_copy");
    std::visit([&](auto& profile) { profile.name = name; }, profile);
    store([=](ProfileStore& profiles) { profiles.save(profile, true); }, name);
}

void CreateRobotDialog::handle_item_delete(const StoredProfile& stored)
{
    const QString text = T("CreateRobotDialog", "Are you sure you want to delete profile {}?");
    if (questions().ask(this, {.title = T("CreateRobotDialog", "Delete profile"),
                               .text = fill(text, {profile_name(stored.profile)}),
                               .preferred = QMessageBox::No}) == QMessageBox::Yes)
        store([file = stored.file](ProfileStore& profiles) { profiles.remove(file); });
}

bool CreateRobotDialog::is_listed(const std::string& name) const
{
    return std::ranges::any_of(profiles_,
                               [&](const auto& stored) { return profile_name(stored.profile) == name; });
}

void CreateRobotDialog::store(std::function<void(ProfileStore&)> change, const std::string& selected,
                              std::function<void()> then)
{
    show_storing(true);
    problem_->hide();
    trust_button_->hide();
    storing_.run(
        [store = store_, change = std::move(change)]() mutable {
            change(store);
            return store.list();
        },
        [=, this](std::vector<StoredProfile> profiles) {
            show_profiles(std::move(profiles), selected);
            if (then)
                then();
        },
        [this](std::exception_ptr problem) {
            show_storing(false);
            show_problem(problem);
        });
}

// One change after the other; a locked password store may keep the user waiting.
void CreateRobotDialog::show_storing(bool is_storing)
{
    saved_profiles->setDisabled(is_storing);
    save_button_->setDisabled(is_storing);
}

void CreateRobotDialog::show_profiles(std::vector<StoredProfile> profiles, const std::string& selected)
{
    show_storing(false);
    const QSignalBlocker keep_fields(saved_profiles);
    profiles_ = std::move(profiles);
    saved_profiles->clear();
    for (const auto& [file, profile] : profiles_) {
        const std::string& name = profile_name(profile);
        auto* item = new QListWidgetItem(get_themed_icon(icon_of(robot_type(profile))),
                                         QString::fromStdString(name), saved_profiles);
        if (name == selected)
            saved_profiles->setCurrentItem(item);
    }
}

void CreateRobotDialog::show_problem(std::exception_ptr problem)
{
    fingerprint_.clear();
    try {
        std::rethrow_exception(problem);
    } catch (const RDPConnectionError& error) {
        fingerprint_ = error.fingerprint();
        const std::string detail =
            error.detail().substr(0, error.detail().find(" If it is the right one")); // for scripts
        problem_->setText(QString::fromStdString(error.what() + ("\n" + detail)));
    } catch (const std::exception& error) {
        problem_->setText(QString::fromStdString(error.what()));
    }
    problem_->show();
    trust_button_->setVisible(!fingerprint_.empty());
}

}

#include "moc_create_robot_dialog.cpp"
