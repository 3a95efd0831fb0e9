/*
 * Shows the blocks of a scenario as cards with descriptions in words and keeps cards, banner,
 * buttons and inspector in step with sync_. Changes of sync_ start presenting_, whose timeout runs
 * present() to derive what is visible from state(). rebuild() makes the cards anew, and is put off
 * while the tab is inactive or a slot waits for an answer, which is_rebuild_due_ remembers.
 * Editing the tree needs a model from set_action_model(), and asking the AI service needs a client
 * from set_cloud_client(); either may be absent or replaced at any time.
 */
#include "editor/ui/assistant/scenario_prompt_widget.h"

#include "editor/core/assistant/operations.h"
#include "editor/core/assistant/view_text.h"
#include "editor/core/log/editor_log.h"
#include "editor/core/resources/resource_paths.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/assistant/insertion_slot_widget.h"
#include "editor/ui/assistant/prompt_settings_menu.h"
#include "editor/ui/look/styles.h"
#include "editor/ui/look/tinted_icons.h"
#include "editor/ui/menu/actions_menu.h"
#include "editor/ui/support/guarded.h"

#include <QPainter>
#include <QTime>

#include <algorithm>
#include <chrono>

namespace tarvik::editor {

using namespace std::chrono_literals;
using cloud::ActionsOperation;

namespace {

// As a single shot, a timer that is started again before its timeout begins anew, so many starts
// in a row lead to one call. It is returned so that it can be set up and connected in one line.
QTimer& set_up(QTimer& timer, std::chrono::milliseconds interval)
{
    timer.setInterval(interval);
    timer.setSingleShot(true);
    return timer;
}

// "+2 new, −1 deleted"
QString summary(const std::map<ActionsOperation, int>& counts)
{
    // The parts follow the order of the list below and not that of the map. Operations without an
    // entry are left out.
    QStringList parts;
    for (const auto& [operation, text] :
         {std::pair(ActionsOperation::CREATE, T("ScenarioPromptWidget", "+{0} new")),
          std::pair(ActionsOperation::UPDATE, T("ScenarioPromptWidget", "~{0} updated")),
          std::pair(ActionsOperation::DELETE, T("ScenarioPromptWidget", "−{0} deleted"))})
        if (auto found = counts.find(operation); found != counts.end())
            parts.push_back(fill(text, {found->second}));
    return parts.isEmpty() ? T("ScenarioPromptWidget", "No changes") : parts.join(", ");
}

}

ScenarioPromptWidget::ScenarioPromptWidget(QWidget* parent)
    : QWidget(parent), settings_(new PromptSettingsMenu(this)), actions_menu_(new ActionsMenu(this))
{
    // Creates the buttons and panels of the form, so nothing that uses them, log() included, may
    // come earlier.
    setupUi(this);
    settings_button->setMenu(settings_);
    apply_themed_icons({{run_all_button, Rc_IconsPaths::DEBUG_START},
                        {settings_button, Rc_IconsPaths::GEAR},
                        {inspector_button, Rc_IconsPaths::INFO_CIRCLE},
                        {debug_button, Rc_IconsPaths::BUG}});
    for (QPushButton* button : {run_all_button, settings_button, inspector_button, debug_button})
        button->setStyleSheet(button->styleSheet() + "QPushButton { " + STYLE_TOOLBAR_SMALL + " }");
    debug_panel->setStyleSheet(STYLE_DEBUG_PANEL);
    // Beyond 1000 lines the oldest ones are dropped, so a long session doesn't fill the memory.
    debug_panel->setMaximumBlockCount(1000);
    for (QWidget* later : std::initializer_list<QWidget*>{debug_panel, banner, descriptions_panel})
        later->hide();
    splitter->setStretchFactor(0, 1);
    splitter->setSizes({700, 260});

    // One button both starts and stops. What it does is decided at the click, by the same flag
    // that sets its text in show_run_button().
    on(run_all_button, &QPushButton::clicked, this,
       [this] { is_executing_ ? Q_EMIT stop_requested() : Q_EMIT run_all_requested(); });
    on(inspector_button, &QPushButton::toggled, descriptions_panel, &QWidget::setVisible);
    on(debug_button, &QPushButton::toggled, debug_panel, &QWidget::setVisible);
    // This button and the two below have different meanings in different states. These handlers
    // must agree with the texts that choices() gives them.
    on(generate_button, &QPushButton::clicked, this,
       [this] { state() == SyncState::TREE_DIRTY ? sync_from_tree() : send_text(); });
    on(regenerate_button, &QPushButton::clicked, this,
       [this] { state() == SyncState::FREE ? fetch_missing_descriptions() : discard(); });
    on(accept_button, &QPushButton::clicked, this, &ScenarioPromptWidget::apply);
    on(cancel_button, &QPushButton::clicked, this,
       [this] { state() == SyncState::LOADING ? cancel() : discard(); });
    on(settings_, &PromptSettingsMenu::changed, this, [this] {
        // A countdown of zero counts as none, so switching automatic mode off also stops one that
        // is running.
        if (!settings_->is_automatic())
            sync_.start_countdown(0ms);
        refreshing_.start();
    });
    connect_cards();

    // With an interval of 0 ms, several changes within one pass of the event loop are presented
    // once.
    on(&sync_, &PromptSync::changed, &presenting_, qOverload<>(&QTimer::start));
    on(&sync_, &PromptSync::descriptions_changed, this, [this](const Descriptions& changed) {
        // The existing cards take the new words, without a rebuild. The inspector is refreshed
        // only if its own block is among those changed.
        cards->update_descriptions(changed);
        if (changed.contains(inspected_))
            show_in_inspector(inspected_);
        if (model_)
            Q_EMIT descriptions_updated(sync_.descriptions(), sync_.before_edits());
        tell_text();
    });
    on(&set_up(presenting_, 0ms), &QTimer::timeout, this, &ScenarioPromptWidget::present);
    on(&set_up(refreshing_, 200ms), &QTimer::timeout, this, &ScenarioPromptWidget::rebuild);
    // A new client and a new model both start this timer, so setting one shortly after the other
    // leads to one fetch.
    on(&set_up(fetching_, 1200ms), &QTimer::timeout, this, &ScenarioPromptWidget::describe_changes);
    // Unlike the others this timer repeats. present() starts and stops it, and tick() counts in
    // steps of the same length.
    counting_.setInterval(250ms);
    on(&counting_, &QTimer::timeout, this, &ScenarioPromptWidget::tick);
    rebuild();
    // Needed in addition, because rebuild() returns early while the tab is inactive, and banner
    // and buttons would keep the form's texts.
    present();
}

void ScenarioPromptWidget::connect_cards()
{
    using Requests = CardRequests;
    CardRequests& requests = cards->requests();
    on(&requests, &Requests::action_focused, this, &ScenarioPromptWidget::focus);
    on(&requests, &Requests::text_edited, this, [this](const std::string& uid, const QString& text) {
        // A card edits only the high text. The low one is taken from the stored description, or
        // the edit would erase it.
        edit_text(uid, {text.toStdString(), description_of(uid).low}, "Block text");
    });
    on(&requests, &Requests::instruction_submitted, this, &ScenarioPromptWidget::send_instruction);
    on(&requests, &Requests::fold_toggled, this, &ScenarioPromptWidget::fold);
    on(&requests, &Requests::delete_requested, this, &ScenarioPromptWidget::remove);
    on(&requests, &Requests::edit_requested, this, [this](const std::string& uid) {
        // The block may have left the tree since its card was made, in which case nothing happens.
        if (BlockPtr block = find(uid))
            Q_EMIT action_event_signal(EditEventData{block});
    });
    on(&requests, &Requests::run_requested, this, &ScenarioPromptWidget::run);
    on(&requests, &Requests::action_moved, this, &ScenarioPromptWidget::move);
    on(&requests, &Requests::pick_action_requested, this, &ScenarioPromptWidget::pick);
    on(&requests, &Requests::rebuild_requested, this, &ScenarioPromptWidget::rebuild);

    using Panel = ActionDescriptionsPanel;
    on(descriptions_panel, &Panel::description_changed, this,
       [this](const std::string& uid, const QString& high, const QString& low) {
           edit_text(uid, {high.toStdString(), low.toStdString()}, "Inspector");
       });
    on(descriptions_panel, &Panel::sync_action_requested, this, &ScenarioPromptWidget::sync_single_action);
    on(actions_menu_, &ActionsMenu::action_triggered, this,
       [this](const BlockType& type, const std::any& place) {
           // The place is the one that pick() gave to init_menu(). Any other type in it would make
           // the cast throw.
           insert(type, std::any_cast<const InsertionPlace&>(place));
       });
}

void ScenarioPromptWidget::set_cloud_client(std::shared_ptr<CloudClient> client)
{
    if (client_ == client)
        return;
    client_ = std::move(client);
    // An earlier failure says nothing about the new client, so describing by itself is allowed
    // again.
    has_failed_to_describe_ = false;
    forget_failure();
    // Nobody waits for the former robot's account any more. What the user has not decided yet stays.
    asking_.drop();
    describing_.drop();
    // With both tasks dropped no answer will end the request, so it is done here, and an
    // instruction under way returns to its slot.
    end_request();
    // A pending tree change is not kept for a new client. Blocks still without a description are
    // fetched after the delay of fetching_. Edited text and a preview stay.
    if (state() == SyncState::TREE_DIRTY)
        sync_.discard();
    if (client_)
        fetching_.start();
    present();
}

void ScenarioPromptWidget::set_robot_type(RobotType type)
{
    robot_type_ = type;
    actions_menu_->set_robot_type(type);
}

void ScenarioPromptWidget::set_variables(const PyRef& variables)
{
    variables_ = variables;
}

void ScenarioPromptWidget::set_action_model(CommandTreeViewModel* model, const Descriptions& descriptions,
                                            const Descriptions& before_edits)
{
    // Otherwise changes of the former model would still reach mark_actions_outdated() and be
    // compared with the new tree.
    if (model_)
        model_->disconnect(this);
    model_ = model;
    asking_.drop();
    // Reads model_, so it must follow the assignment. It gives an empty result for a null model.
    const Known known = look_at_blocks();
    const std::string scenario = model ? model->root()->unique_id() : std::string();
    // The same root id means that the same scenario was loaded again. Folds, selection and
    // inspector then stay, and only the differences are passed to sync_.
    if (model && scenario == scenario_) {
        // known_ still describes the former tree here, which is why it is replaced only after this
        // branch.
        const auto [changed, gone] = differences(known_, known);
        if (instruction_)
            failed_ = std::exchange(instruction_, {});
        sync_.reload(descriptions, changed, gone);
    } else {
        // Another scenario, or none: everything that refers to blocks by id is cleared, as is an
        // instruction meant for the old tree. The texts from before the edits are loaded too, so
        // unsent edits are still known as such.
        instruction_.reset();
        failed_.reset();
        folded_.clear();
        descriptions_panel->clear();
        inspected_.clear();
        select({}, {});
        describing_.drop();
        sync_.load(descriptions, before_edits);
    }
    known_ = known;
    scenario_ = scenario;
    if (model) {
        on(model, &CommandTreeViewModel::model_changed, this, &ScenarioPromptWidget::mark_actions_outdated);
        on(model, &QAbstractItemModel::dataChanged, this, [this] { cards->update_execution_states(); });
    }
    rebuild();
    if (client_)
        fetching_.start();
}

void ScenarioPromptWidget::set_tab_active(bool active)
{
    is_active_ = active;
    // Makes up for a rebuild that was put off. The flag must be set before, since rebuild() checks
    // it, and the slots below must be those of the new cards.
    if (is_active_ && is_rebuild_due_)
        rebuild();
    if (is_active_ && can_edit() && blocks().empty())
        for (InsertionSlotWidget* slot : cards->insertion_slots())
            slot->expand(); // so that the user can type at once
}

void ScenarioPromptWidget::set_executing(bool is_executing)
{
    // exchange() returns the former value, so a repeated call with the same value ends here.
    if (std::exchange(is_executing_, is_executing) == is_executing)
        return;
    apply_themed_icons(
        {{run_all_button, is_executing ? Rc_IconsPaths::DEBUG_STOP : Rc_IconsPaths::DEBUG_START}});
    show_run_button();
}

void ScenarioPromptWidget::show_run_button()
{
    run_all_button->setText(is_executing_ ? T("CommandsWidget", "Stop")
                                          : T("ScenarioPromptWidget", "Run all"));
    run_all_button->setToolTip(is_executing_
                                   ? T("CommandsWidget", "Stop execution")
                                   : T("ScenarioPromptWidget", "Execute the whole scenario from the start"));
    // Stopping must be possible at any time, even when locked or without a client. Starting needs
    // a client and no lock.
    run_all_button->setEnabled(is_executing_ || (client_ && !is_locked_));
}

void ScenarioPromptWidget::set_running(bool locked)
{
    if (std::exchange(is_locked_, locked) == locked)
        return;
    // Only unlocking needs new cards, and only in these two cases: failed text waits until editing
    // is allowed, and an empty scenario needs its slot. Otherwise present() is enough.
    if (!locked && (failed_ || blocks().empty())) // a place to type in appears
        rebuild();
    present();
}

std::vector<BlockPtr> ScenarioPromptWidget::blocks() const
{
    // The walking order is the one in which ranges, the context and the number in the inspector
    // are counted.
    return model_ ? walk_actions(model_->root()->children()) : std::vector<BlockPtr>();
}

BlockPtr ScenarioPromptWidget::find(const std::string& uid) const
{
    // An empty id, as used for no selection, is answered with null without a search.
    return model_ && !uid.empty() ? model_->root()->find_unique_id(uid) : nullptr;
}

ActionDescription ScenarioPromptWidget::description_of(const std::string& uid) const
{
    return description_in(sync_.descriptions(), uid);
}

bool ScenarioPromptWidget::can_edit() const
{
    // Editing goes on while text is dirty, so that more descriptions can be changed before they
    // are sent. A pending tree change, a request or a preview must be settled first.
    return !is_locked_ && (state() == SyncState::FREE || state() == SyncState::TEXT_DIRTY);
}

CardsLook ScenarioPromptWidget::look() const
{
    return {.descriptions = sync_.descriptions(),
            .folded = folded_,
            .loading = sync_.loading(),
            .context = context(),
            .show_details = settings_->shows_details()};
}

// All cards anew. Hundreds of them take a moment, so frequent changes are shown on the cards that there are.
void ScenarioPromptWidget::rebuild()
{
    // This rebuild covers one that is still waiting, which would otherwise make the cards twice.
    refreshing_.stop();
    // The slot that tells of a block on its way stays until the answer is there.
    const bool is_generating =
        state() == SyncState::LOADING &&
        std::ranges::any_of(cards->insertion_slots(), &InsertionSlotWidget::is_generating);
    // When it is put off, set_tab_active() or end_request() catches up on it.
    is_rebuild_due_ = !is_active_ || is_generating;
    if (is_rebuild_due_)
        return;
    log("Rebuilding view...");
    const std::vector<BlockPtr> top = model_ ? model_->root()->children() : std::vector<BlockPtr>();
    const CardsLook look = this->look();
    cards->set_read_only(!can_edit());
    if (sync_.proposal() && model_) {
        // Computed anew from the tree as it is now, so that the counts in the banner match the
        // cards.
        const OperationsPreview preview = preview_operations(*sync_.proposal(), *model_->root());
        counts_ = count_operations(preview.result);
        cards->show_diff(preview, *model_->root(), look, sync_.before_edits());
    } else
        cards->rebuild(top, look);
    // The new cards already show what is loading. Without this, show_loading() would report it to
    // them again.
    shown_loading_ = look.loading;
    // The text waits until it can be typed in again. It is taken out of failed_ first, so it is
    // restored once and not with each rebuild.
    if (failed_ && can_edit()) {
        const Instruction failed = *std::exchange(failed_, {});
        if (!cards->restore_failed_instruction(failed.text, failed.place)) // the blocks around it are gone
            cards->restore_failed_instruction(failed.text, {TOP_ANCHOR_UID, {}});
    }
    // The inspector must not go on showing a block that has left the tree.
    if (!inspected_.empty() && !find(inspected_)) {
        inspected_.clear();
        descriptions_panel->clear();
    }
    tell_text();
    present();
}

void ScenarioPromptWidget::tell_text()
{
    if (model_)
        Q_EMIT prompt_text_changed(build_view_text(model_->root()->children(), sync_.descriptions(), {}, {},
                                                   settings_->shows_details())
                                       .lines.join('\n'));
}

// What follows from the state. Runs often, and so changes only what differs.
void ScenarioPromptWidget::present()
{
    const bool locks_tree = state() == SyncState::TEXT_DIRTY;
    // The signal is sent only when the lock really changes, although this method runs often.
    if (std::exchange(has_locked_tree_, locks_tree) != locks_tree)
        Q_EMIT tree_edit_locked(locks_tree);
    cards->set_read_only(!can_edit());
    descriptions_panel->set_read_only(!can_edit());
    descriptions_panel->set_sync_enabled(client_ && can_edit());
    show_loading();
    show_banner();
    show_buttons();
    // The timer is touched only if it has to change: starting a running one restarts its interval,
    // so frequent calls would hold up the countdown.
    if (const bool counts = sync_.countdown() > 0ms; counts != counting_.isActive())
        counts ? counting_.start() : counting_.stop();
    // Nothing may move while a robot works on this screen.
    if (const bool waits = state() == SyncState::LOADING && !is_locked_; waits != spinner->isVisibleTo(this))
        waits ? spinner->start() : spinner->stop();
    update(); // the frame
}

void ScenarioPromptWidget::show_loading()
{
    Ids begun, ended;
    // set_difference needs both sets sorted. With A and B shown and B and C loading now, C has
    // begun and A has ended, while the card of B is left alone.
    std::ranges::set_difference(sync_.loading(), shown_loading_, std::inserter(begun, begun.end()));
    std::ranges::set_difference(shown_loading_, sync_.loading(), std::inserter(ended, ended.end()));
    // Replaced only after both comparisons, which need the former value.
    shown_loading_ = sync_.loading();
    if (!begun.empty())
        cards->set_loading(begun, true);
    if (!ended.empty())
        cards->set_loading(ended, false);
}

void ScenarioPromptWidget::note(const QString& text)
{
    // simplified() joins lines and runs of spaces into single spaces. An empty text removes the
    // note.
    note_ = text.simplified();
    // Ties the note to the present state. It disappears from the banner as soon as the state is
    // another.
    note_state_ = state();
    is_failure_noted_ = is_note_calm_ = false;
    presenting_.start();
}

void ScenarioPromptWidget::note_failure(const QString& text, bool is_wanted)
{
    // Comes first because note() resets both flags set below.
    note(text);
    is_failure_noted_ = true;
    is_note_calm_ = !is_wanted;
}

void ScenarioPromptWidget::forget_failure()
{
    // Only a failure is taken back. Other notes, such as warnings from apply(), stay.
    if (is_failure_noted_)
        note({});
}

void ScenarioPromptWidget::show_banner()
{
    if (note_state_ != state())
        note_.clear();
    const auto [text, style] = banner_text();
    banner->setVisible(!text.isEmpty());
    // Setting a style sheet makes Qt compute the style again, so it is skipped when nothing
    // differs.
    if (banner->styleSheet() != style)
        banner->setStyleSheet(style);
    // The text may come from the service, so it is escaped to be shown literally. The tooltip has
    // all of it, the banner at most 400 characters.
    banner->setToolTip("<p>" + text.toHtmlEscaped() + "</p>"); // which lines break in
    banner->setText(truncate_for_display(text, 400));
}

std::pair<QString, QString> ScenarioPromptWidget::banner_text() const
{
    // A note goes before everything else, then comes the missing client, and only then the state.
    // Failures the user did not ask about get the quieter style.
    if (!note_.isEmpty())
        return {note_, is_note_calm_ ? STYLE_BANNER_LOADING : STYLE_BANNER_ERROR};
    if (!client_)
        return {T("ScenarioPromptWidget", "AI unavailable — click \"Connect\" first."), STYLE_BANNER_ERROR};
    const bool counts = sync_.countdown() > 0ms;
    // Divided as a floating-point number: 2500 ms become "2.5", where whole numbers would give 2.
    const QString seconds = QString::number(static_cast<double>(sync_.countdown().count()) / 1000, 'f', 1);
    switch (state()) {
    case SyncState::TREE_DIRTY:
        return {counts ? fill(T("ScenarioPromptWidget", "Tree changed — auto-sync in {0}s…"), {seconds})
                       : T("ScenarioPromptWidget", "Tree changed — sync or discard."),
                STYLE_BANNER_TREE_DIRTY};
    case SyncState::TEXT_DIRTY:
        return {counts ? fill(T("ScenarioPromptWidget", "Text edited — auto-send in {0}s…"), {seconds})
                       : T("ScenarioPromptWidget", "Text edited — preview or discard."),
                STYLE_BANNER_TEXT_DIRTY};
    case SyncState::LOADING:
        return {T("ScenarioPromptWidget", "Processing…"), STYLE_BANNER_LOADING};
    case SyncState::PREVIEW:
        return {fill(T("ScenarioPromptWidget", "Preview: {0} — Apply / Discard"), {summary(counts_)}),
                STYLE_BANNER_PREVIEW};
    case SyncState::FREE:
        break;
    }
    return {};
}

std::vector<ScenarioPromptWidget::Choice> ScenarioPromptWidget::choices() const
{
    const bool is_connected = client_ != nullptr;
    // Buttons not listed for a state are hidden by show_buttons(). The order counts too, as the
    // first enabled one may get the focus.
    switch (state()) {
    case SyncState::FREE:
        // Descriptions can be on their way while the state is FREE, so a live request has to be
        // checked for separately.
        return {{regenerate_button, T("ScenarioPromptWidget", "Fetch descriptions"),
                 is_connected && !sync_.has_live() && !missing_descriptions().empty()}};
    case SyncState::TREE_DIRTY:
        return {{generate_button, T("ScenarioPromptWidget", "Sync from tree"), is_connected},
                {regenerate_button, T("ScenarioPromptWidget", "Discard tree changes")}};
    case SyncState::TEXT_DIRTY:
        return {{generate_button, T("ScenarioPromptWidget", "Preview changes"), is_connected},
                {regenerate_button, T("ScenarioPromptWidget", "Discard text changes")}};
    case SyncState::LOADING:
        return {{cancel_button, T("ScenarioPromptWidget", "Cancel")}};
    case SyncState::PREVIEW:
        return {{accept_button, T("ScenarioPromptWidget", "Apply"), !is_locked_},
                {cancel_button, T("ScenarioPromptWidget", "Discard")}};
    }
    return {};
}

void ScenarioPromptWidget::show_buttons()
{
    const std::vector<Choice> choices = this->choices();
    const QList<QPushButton*> all{generate_button, regenerate_button, accept_button, cancel_button};
    // Asked before anything is hidden or disabled, since Qt takes the focus away from such a
    // button.
    const bool has_focus = std::ranges::any_of(all, &QWidget::hasFocus);
    QWidget* next = cards;
    for (const auto& [button, text, is_enabled] : choices) {
        button->setText(text);
        // The width follows the text but is at least 80: a text 90 pixels wide gives 122, one of
        // 40 pixels gives 80.
        button->setMinimumWidth(std::max(80, button->fontMetrics().horizontalAdvance(text) + 32));
        button->show();
        if (!is_enabled)
            continue;
        // Enabled already here, because a disabled button can't take the focus.
        button->setEnabled(true);
        // The first enabled button is the choice, unless a later one has the focus already and may
        // keep it.
        if (next == cards || button->hasFocus())
            next = button;
    }
    if (has_focus)
        next->setFocus(); // else the first card gets it, with its text ready to be overwritten
    // Hiding comes last, after the focus has moved. When text is sent, Cancel is shown and focused
    // before the button that was clicked disappears.
    for (QPushButton* button : all) {
        const auto choice = std::ranges::find(choices, button, &Choice::button);
        button->setVisible(choice != choices.end());
        button->setEnabled(choice == choices.end() || choice->is_enabled);
    }
    show_run_button();
}

void ScenarioPromptWidget::show_in_inspector(const std::string& uid)
{
    const std::vector<BlockPtr> blocks = this->blocks();
    const auto block = std::ranges::find(blocks, uid, &Block::unique_id);
    // An unknown or empty id leaves the inspector as it is.
    if (block == blocks.end())
        return;
    inspected_ = uid;
    // Positions are shown from 1: the block at index 2 is number 3.
    descriptions_panel->set_active_action(**block, description_of(uid),
                                          QString::number(block - blocks.begin() + 1));
}

void ScenarioPromptWidget::log(const std::string& text)
{
    debug_panel->appendPlainText(QTime::currentTime().toString("[HH:mm:ss] ") + QString::fromStdString(text));
    get_editor_logger("llm.scenario").debug(text);
}

void ScenarioPromptWidget::paintEvent(QPaintEvent*)
{
    if (state() != SyncState::PREVIEW)
        return;
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(QColor("#16a34a"), 2));
    // The pen is 2 wide and centred on the line, so moving the line in by 1 keeps the whole stroke
    // inside the widget.
    painter.drawRoundedRect(QRectF(rect()).adjusted(1, 1, -1, -1), 6, 6);
}

void ScenarioPromptWidget::changeEvent(QEvent* event)
{
    if (event->type() == QEvent::LanguageChange)
        guarded([this] {
            // This brings back the texts of the form, so rebuild() has to follow: through
            // present() it sets those that depend on the state.
            retranslateUi(this);
            rebuild();
        });
    QWidget::changeEvent(event);
}

}

#include "moc_scenario_prompt_widget.cpp"
