/*
 * Lists the entries of a vault in a table and lets the user add, edit, delete, import and export
 * them. Reading, deleting and file work run as jobs on working_, with one callback for success and
 * one for failure. show_busy(true) locks the table and its buttons before a job, and the callbacks
 * unlock them again. A successful change ends in on_changed(), which emits the signal and reads
 * the whole list afresh. Rows and entries_ are replaced together, so a row number is also an index
 * into entries_.
 */
#include "editor/ui/dialogs/vault_dialog.h"

#include "editor/core/resources/resource_paths.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/look/status_label.h"
#include "editor/ui/look/tinted_icons.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/support/questions.h"
#include "editor/ui/widgets/secret_field.h"

#include <QClipboard>
#include <QShortcut>
#include <QToolButton>

namespace tarvik::editor {

namespace {

// Unscoped, so that the names convert to the int column numbers which the table's methods and
// signals use.
enum Column
{
    KEY,
    VALUE,
    ACTIONS,
};

constexpr int DEFAULT_SECTION_SIZE = 40, LEAST_WIDTH = 800;

// Runs inside the job of refresh_list(), away from the window, so it must not touch widgets. An
// exception here ends in that job's failure callback.
std::vector<VaultEntry> read_entries(const VaultManager& vault)
{
    std::vector<VaultEntry> entries;
    for (const std::string& key : vault.export_keys()) {
        auto [type, value] = vault.get_typed(key);
        entries.push_back({key, std::move(type), std::move(value)});
    }
    return entries;
}

// "Email Account · mail.example.com", never with a part that is secret.
QString summary(const VaultEntry& entry)
{
    // An email account keeps its fields one level down. The imap part is used if it is filled in,
    // otherwise smtp; other types have their fields at the top.
    Value fields = entry.value;
    if (entry.type == EMAIL_ACCOUNT_ENTRY)
        fields = entry.value["imap"].truth() ? entry.value["imap"] : entry.value["smtp"];
    // authority_url stands in for a missing server. If the one chosen is not a text either, the
    // label of the type stands alone.
    const Value& server = fields["server"].truth() ? fields["server"] : fields["authority_url"];
    const QString label = entry_type_label(entry.type);
    return server.is_text() && server.truth() ? label + " · " + QString::fromStdString(server.as_text())
                                              : label;
}

// The layout makes the widgets children of the cell, and setCellWidget() gives the cell to the
// table. Removing the row therefore deletes them too.
QWidget* make_cell(std::initializer_list<QWidget*> widgets)
{
    auto* cell = new QWidget;
    auto* layout = new QHBoxLayout(cell);
    layout->setContentsMargins(10, 0, 5, 0);
    for (QWidget* widget : widgets)
        layout->addWidget(widget);
    return cell;
}

}

VaultDialog::VaultDialog(Vault vault, std::string scenario_id, QWidget* parent)
    : QDialog(parent), vault_(std::move(vault)), scenario_id_(std::move(scenario_id)), working_(this)
{
    setupUi(this);
    setMinimumWidth(LEAST_WIDTH);
    problem_ = new StatusLabel(this, StatusLabelStyleState::ERROR);
    verticalLayout->insertWidget(verticalLayout->indexOf(table_widget) + 1, problem_);
    set_up_table();
    set_up_buttons();
    // Comes last, because show_busy() already uses problem_ and the buttons.
    refresh_list();
}

void VaultDialog::set_up_table()
{
    QHeaderView* columns = table_widget->horizontalHeader();
    columns->setSectionResizeMode(KEY, QHeaderView::Stretch);
    columns->setSectionResizeMode(VALUE, QHeaderView::Stretch);
    // Its width is set in show_entries(), once there are buttons to measure.
    columns->setSectionResizeMode(ACTIONS, QHeaderView::Fixed);
    table_widget->verticalHeader()->setDefaultSectionSize(DEFAULT_SECTION_SIZE);
    table_widget->verticalHeader()->hide();
    table_widget->setSelectionBehavior(QAbstractItemView::SelectRows);
    table_widget->setSelectionMode(QAbstractItemView::SingleSelection);
    table_widget->setEditTriggers(QAbstractItemView::NoEditTriggers);
    table_widget->setTabKeyNavigation(false); // so that the tab key gets out again
    table_widget->setStyleSheet(
        "selection-background-color: palette(alternate-base);"); // texts stay as they are

    on(table_widget, &QTableWidget::cellDoubleClicked, this,
       [this](int row, int column) { edit(entries_[row], column == KEY ? Focus::KEY : Focus::VALUE); });
    // WidgetShortcut limits the keys to the moments when the table itself has the focus. There
    // Return edits the current row; elsewhere it can still reach the default Close button.
    auto does = [this](Qt::Key key, auto handler) {
        on(new QShortcut(key, table_widget, nullptr, nullptr, Qt::WidgetShortcut), &QShortcut::activated,
           this, [=, this] {
               // The current row is -1 when no cell is current, as in an empty table, and must not
               // be used as an index.
               if (table_widget->currentRow() >= 0)
                   handler(table_widget->currentRow());
           });
    };
    // Key_Enter is the one on the number pad.
    for (Qt::Key key : {Qt::Key_Return, Qt::Key_Enter})
        does(key, [this](int row) { edit(entries_[row], Focus::VALUE); });
    does(Qt::Key_Delete, [this](int row) { remove(entries_[row].key); });
}

void VaultDialog::set_up_buttons()
{
    apply_themed_icons({{add_button, Rc_IconsPaths::ADD}});
    // No entry means a new secret, so typing starts at the key.
    on(add_button, &QAbstractButton::clicked, this, [this] { edit({}, Focus::KEY); });
    on(export_button, &QAbstractButton::clicked, this, &VaultDialog::export_entries);
    on(import_button, &QAbstractButton::clicked, this, &VaultDialog::import_entries);
    on(close_button, &QAbstractButton::clicked, this, &QDialog::accept);
    close_button->setDefault(true);
}

void VaultDialog::add_row(const VaultEntry& entry)
{
    const int row = table_widget->rowCount();
    table_widget->insertRow(row);
    table_widget->setCellWidget(row, KEY, make_key_cell(entry));
    table_widget->setCellWidget(row, VALUE, make_value_cell(entry));
    table_widget->setCellWidget(row, ACTIONS, make_actions_cell(entry));
}

QWidget* VaultDialog::make_key_cell(const VaultEntry& entry)
{
    const QString key = QString::fromStdString(entry.key);
    auto* label = new QLabel(key);
    // Keys are free text. Without this, a key such as "<b>x</b>" would be taken for markup and
    // shown as a bold x.
    label->setTextFormat(Qt::PlainText);
    auto* copy = new QToolButton;
    copy->setAutoRaise(true);
    copy->setIcon(get_themed_icon(Rc_IconsPaths::COPY));
    copy->setToolTip(T("VaultDialog", "Copy key"));
    on(copy, &QAbstractButton::clicked, this, [key] { QGuiApplication::clipboard()->setText(key); });
    QWidget* cell = make_cell({label, copy});
    // The label takes the spare width, which keeps the copy button at the right edge.
    static_cast<QHBoxLayout*>(cell->layout())->setStretch(0, 1);
    return cell;
}

QWidget* VaultDialog::make_value_cell(const VaultEntry& entry)
{
    if (entry.type != PLAIN_ENTRY) {
        auto* label = new QLabel(summary(entry));
        label->setTextFormat(Qt::PlainText);
        label->setStyleSheet("color: palette(link);");
        return make_cell({label});
    }
    // A plain entry whose value is not a text gives an empty field.
    auto* field = new SecretField(entry.value.is_text() ? QString::fromStdString(entry.value.as_text()) : "");
    field->line()->setReadOnly(true);
    // Tab passes over the field, but a click still allows selecting its text.
    field->line()->setFocusPolicy(Qt::ClickFocus);
    field->line()->setFrame(false);
    field->line()->setStyleSheet("background: transparent; border: none;");
    return make_cell({field});
}

QWidget* VaultDialog::make_actions_cell(const VaultEntry& entry)
{
    auto* change = new QPushButton(get_themed_icon(Rc_IconsPaths::PENCIL), T("VaultDialog", "Edit"));
    change->setToolTip(T("VaultDialog", "Edit secret value"));
    // The handler keeps its own copy, since the entry passed in lives in entries_, which the next
    // refresh replaces.
    on(change, &QAbstractButton::clicked, this, [this, entry] { edit(entry, Focus::VALUE); });
    auto* erase =
        new QPushButton(get_colorized_icon(Rc_IconsPaths::DELETE, "#ff4444"), T("VaultDialog", "Delete"));
    erase->setToolTip(T("VaultDialog", "Delete secret"));
    on(erase, &QAbstractButton::clicked, this, [this, key = entry.key] { remove(key); });
    return make_cell({change, erase});
}

void VaultDialog::edit(std::optional<VaultEntry> entry, Focus focus)
{
    auto* dialog = new SecretDialog(vault_, std::move(entry), this);
    // open() returns at once, so the dialog has to outlive this method and delete itself when
    // closed. The list is refreshed only if it was accepted.
    dialog->setAttribute(Qt::WA_DeleteOnClose);
    focus == Focus::KEY ? dialog->focus_on_key() : dialog->focus_on_value();
    on(dialog, &QDialog::accepted, this, &VaultDialog::on_changed);
    dialog->open();
}

void VaultDialog::remove(const std::string& key)
{
    const QString text = T("VaultDialog", "Are you sure you want to delete the secret '{key}'?");
    if (questions().ask(this, {.title = T("VaultDialog", "Confirm Delete"),
                               .text = fill(text, {{"key", key}}),
                               .preferred = QMessageBox::No}) != QMessageBox::Yes)
        return;
    show_busy(true);
    // The job owns a copy of the key and a share of the vault. Success needs no show_busy(false)
    // here, because on_changed() starts a refresh that ends with it.
    working_.run([vault = vault_, key] { vault->delete_secret(key); }, [this] { on_changed(); },
                 [this](std::exception_ptr failure) { show_failure(failure); });
}

// The task refers to working_ rather than copying it, so it must not outlive this window. Locking
// waits for `begun`: if the user backs out of the first questions, there is nothing to unlock.
VaultFileTask VaultDialog::file_task()
{
    return {.parent = this,
            .background = working_,
            .vault = vault_,
            .begun = [this] { show_busy(true); },
            .failed = [this](std::exception_ptr failure) { show_failure(failure); }};
}

void VaultDialog::export_entries()
{
    // An export leaves the vault as it was, so the list is not read again.
    export_vault(file_task(), scenario_id_, [this] { show_busy(false); });
}

void VaultDialog::import_entries()
{
    // This tests the optional, not the list in it. An import that reports an empty list still
    // refreshes; no list at all means that the user gave up at the passphrase.
    import_vault(file_task(), [this](const NewKeys& keys) { keys ? on_changed() : show_busy(false); });
}

void VaultDialog::on_changed()
{
    Q_EMIT secrets_changed();
    refresh_list();
}

void VaultDialog::refresh_list()
{
    show_busy(true);
    working_.run([vault = vault_] { return read_entries(*vault); },
                 [this](std::vector<VaultEntry> entries) {
                     // Has to come before show_entries(), because a disabled table would ignore
                     // setFocus().
                     show_busy(false);
                     show_entries(std::move(entries));
                 },
                 [this](std::exception_ptr failure) { show_failure(failure); });
}

void VaultDialog::show_entries(std::vector<VaultEntry> entries)
{
    // Taken before the rows are cleared, since clearing them loses the current row.
    const int row = std::max(0, table_widget->currentRow()); // there the user goes on
    entries_ = std::move(entries);
    table_widget->setRowCount(0);
    for (const VaultEntry& entry : entries_)
        add_row(entry);
    table_widget->resizeColumnToContents(ACTIONS);
    // After the last of three rows is deleted, row is 2 and two rows remain, so min(2, 1) selects
    // row 1. In an empty table the result is -1, which selects nothing.
    table_widget->setCurrentCell(std::min(row, table_widget->rowCount() - 1), KEY);
    table_widget->setFocus();
}

void VaultDialog::show_busy(bool is_busy)
{
    // Hidden both when work starts and when it ends, so an old message does not outlast the next
    // attempt. The Close button is not in the list below and stays usable meanwhile.
    problem_->hide();
    for (QWidget* widget :
         std::initializer_list<QWidget*>{table_widget, add_button, export_button, import_button})
        widget->setDisabled(is_busy);
}

void VaultDialog::show_failure(std::exception_ptr failure)
{
    // Must come first, as it hides the label that the next line fills.
    show_busy(false);
    problem_->show_failure(failure);
}

}

#include "moc_vault_dialog.cpp"
