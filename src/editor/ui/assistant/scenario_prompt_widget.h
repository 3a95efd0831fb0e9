#pragma once

#include "ui_scenario_prompt_widget.h"

#include "editor/core/assistant/client.h"
#include "editor/core/assistant/described_blocks.h"
#include "editor/core/assistant/prompt_sync.h"
#include "editor/core/run/action_events.h"
#include "editor/core/session/profile.h"
#include "editor/core/tree/command_tree.h"
#include "editor/ui/support/background.h"

#include <QPointer>
#include <QTimer>
#include <QWidget>

namespace tarvik::editor {

class ActionsMenu;
class PromptSettingsMenu;

// The scenario in words. What the user changes here, the AI service turns into changes of the blocks; what
// changes in the blocks, it describes anew. All changes of blocks go through their model, so that the other
// views and the project hear of them there, and one step back undoes all that came with one answer.
class ScenarioPromptWidget : public QWidget, private Ui_ScenarioPromptWidget
{
    Q_OBJECT

public:
    explicit ScenarioPromptWidget(QWidget* parent = nullptr);

    // Null: no robot is connected, so that nothing can be asked.
    void set_cloud_client(std::shared_ptr<CloudClient> client);
    void set_robot_type(RobotType type);
    void set_variables(const PyRef& variables); // VariableDict::mapping()

    // Each time that another tree of blocks is shown, also after an undone step, with what is stored of its
    // descriptions, as `descriptions_updated` told it. Null: none.
    void set_action_model(CommandTreeViewModel* model, const Descriptions& descriptions = {},
                          const Descriptions& before_edits = {});

    void set_tab_active(bool active);                             // builds nothing that nobody sees
    void set_executing(bool is_executing);                        // offers to stop the run
    void set_running(bool locked);                                // as in CommandsWidget
    void highlight_actions(const std::vector<std::string>& uids); // what is selected in the other views
    void show_scoped_preview(ActionOperationsResponse proposal);  // to be applied or discarded

Q_SIGNALS:
    void text_edited();                            // by the user, so that there is something to save
    void prompt_text_changed(const QString& text); // the whole scenario in words
    // All, to be stored with it, and what they were before edits that the blocks don't follow yet.
    void descriptions_updated(const Descriptions& descriptions, const Descriptions& before_edits);
    void action_focused(const std::string& uid); // to be selected elsewhere too
    // While the user edits descriptions, the blocks shall not change in other views.
    void tree_edit_locked(bool locked);
    void action_event_signal(const ActionEvent& event); // edit a block, run some
    void run_all_requested();
    void stop_requested();

protected:
    void changeEvent(QEvent* event) override;
    void paintEvent(QPaintEvent* event) override;

private:
    using Ids = PromptSync::Ids;

    // scenario_prompt_widget.cpp: what the tab shows
    void connect_cards();
    std::vector<BlockPtr> blocks() const; // all that the service hears of, in their order
    BlockPtr find(const std::string& uid) const;
    ActionDescription description_of(const std::string& uid) const;
    SyncState state() const { return sync_.state(); }
    bool can_edit() const;
    CardsLook look() const;
    void rebuild();
    void tell_text();
    void present();
    void show_loading();
    void show_banner();
    std::pair<QString, QString> banner_text() const; // with its style
    struct Choice
    {
        QPushButton* button;
        QString text;
        bool is_enabled = true;
    };
    std::vector<Choice> choices() const; // what the user can do now
    void show_buttons();
    void show_run_button();
    void show_in_inspector(const std::string& uid);
    void note(const QString& text); // for the user, until something else happens
    void note_failure(const QString& text, bool is_wanted = true); // until the service answers again
    void forget_failure();
    void log(const std::string& text);

    // scenario_prompt_requests.cpp: what the AI service is asked, and what becomes of its answers
    Surroundings surroundings() const;
    void sync_from_tree();
    // What the tab asks for by itself is not `wanted`: nobody needs to be alarmed when it fails.
    void fetch_missing_descriptions(bool is_wanted = true);
    void describe_changes();
    std::vector<BlockPtr> missing_descriptions() const;
    void describe(const std::vector<BlockPtr>& blocks, bool is_awaited, bool is_wanted = true);
    void end_describing(int request, bool has_answer, bool is_wanted);
    void send_text();
    void sync_single_action(const std::string& uid);
    void send_instruction(const QString& text, const InsertionPlace& place);
    void send(OperationsRequest request, const Ids& edits, bool is_previewed = true);
    void take_answer(ActionOperationsResponse answer, bool is_previewed);
    void fail(std::exception_ptr failure, bool is_wanted = true);
    void end_request();
    void cancel();
    void apply();
    void discard();
    void tick();

    // scenario_prompt_gestures.cpp: what the user does on the cards and beside them
    void focus(const std::string& uid);
    void select(const Ids& uids, const std::string& highlighted, const std::string& scroll_to = {});
    std::optional<Ids> context() const; // what the cards show as such; nothing: all
    void edit_text(const std::string& uid, const ActionDescription& description, const char* where);
    void fold(const std::string& uid, bool folded);
    void remove(const std::string& uid);
    void move(const std::string& uid, const std::string& target, DropPosition position);
    void pick(const InsertionPlace& place);
    void insert(const BlockType& type, const InsertionPlace& place);
    void run(const std::string& uid, RunMode mode);
    bool change_blocks(const std::function<bool(Block& root)>& change);
    void mark_actions_outdated();

    PromptSync sync_;
    QPointer<CommandTreeViewModel> model_;
    std::string scenario_; // the id of the root
    std::shared_ptr<CloudClient> client_;
    RobotType robot_type_ = RobotType::NONE;
    PyRef variables_;

    PromptSettingsMenu* const settings_;
    ActionsMenu* const actions_menu_;
    QString note_;
    SyncState note_state_ = SyncState::FREE; // in which it is shown
    bool is_failure_noted_ = false, is_note_calm_ = false;
    bool is_active_ = true, is_executing_ = false, is_locked_ = false, has_locked_tree_ = false,
         is_rebuild_due_ = false;

    Ids folded_, selected_, shown_loading_;
    std::string highlighted_; // of the selected blocks; further ones are selected from here
    std::string inspected_;

    struct Known // of the blocks, when somebody last looked
    {
        Fingerprints fingerprints;
        std::vector<std::pair<std::string, std::string>> order; // with the blocks around them
    };
    Known look_at_blocks() const;
    static std::pair<Ids, Ids> differences(const Known& before,
                                           const Known& now); // what changed; what is gone
    Known known_;

    // A description is of use also when something else was asked meanwhile.
    Background asking_{this, Background::STOPS}, describing_{this, Background::STOPS};
    bool has_failed_to_describe_ = false; // the service, when it was last asked
    struct Instruction
    {
        QString text;
        InsertionPlace place;
    };
    std::optional<Instruction> instruction_;                // that is being carried out
    std::optional<Instruction> failed_;                     // goes back to where it was typed
    std::map<tarvik::cloud::ActionsOperation, int> counts_; // of what is proposed

    QTimer presenting_, refreshing_, fetching_, counting_;
};

}
