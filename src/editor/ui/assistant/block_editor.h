#pragma once

#include "editor/core/assistant/records.h"
#include "editor/ui/assistant/card_requests.h"

#include <QScrollArea>

#include <memory>
#include <optional>
#include <set>

class QVBoxLayout;

namespace tarvik::editor {

class ActionBlockWidget;
class InsertionSlotWidget;

class ShownProposal;
struct OperationsPreview;

using BlockIds = std::set<std::string>;

// How the cards of a scenario look.
struct CardsLook
{
    Descriptions descriptions;
    BlockIds folded, loading;
    std::optional<BlockIds> context; // of which the AI service would hear; nothing: all of them
    bool show_details = true;
};

// The scenario as nested cards, in words, with places for new blocks between them. It changes no block: what
// the user asks for comes as signals of `requests`, and whoever answers them tells the cards.
class BlockEditor : public QScrollArea
{
    Q_OBJECT

public:
    explicit BlockEditor(QWidget* parent = nullptr);
    ~BlockEditor() override;

    CardRequests& requests() { return requests_; }

    // Shows everything anew, but for what the user is typing. While a card is dragged, it asks for this again
    // later.
    void rebuild(const std::vector<BlockPtr>& blocks, const CardsLook& look);

    // What a proposal would make of the scenario, beside what stands, until the next rebuild. The user may
    // have edited descriptions for it; `before_edits` holds what they were.
    void show_diff(const OperationsPreview& preview, const Block& root, const CardsLook& look,
                   const Descriptions& before_edits = {});

    // Changes of single cards. Ids without a card are passed over.
    void set_read_only(bool is_read_only);
    void set_loading(const BlockIds& uids, bool is_loading);
    void update_descriptions(const Descriptions& descriptions);
    void update_execution_states(); // after a run has changed some
    void update_context(const std::optional<BlockIds>& uids);
    void highlight_actions(const BlockIds& uids, const std::string& scroll_to = {});

    // False when there is no such card, so that only a rebuild can show it.
    bool toggle_fold(const std::string& uid, bool folded, const CardsLook& look);
    bool refresh_children(const std::string& uid, const CardsLook& look); // unfolds it too
    bool remove_action(const std::string& uid);

    // An instruction that the AI service couldn't carry out goes back to where it was typed.
    bool restore_failed_instruction(const QString& text, const InsertionPlace& place);
    void finish_pick(); // the list of blocks has closed

    std::vector<ActionBlockWidget*> cards() const; // from top to bottom
    ActionBlockWidget* card(const std::string& uid) const;
    std::vector<InsertionSlotWidget*> insertion_slots() const;

protected:
    void dragEnterEvent(QDragEnterEvent* event) override;
    void dragMoveEvent(QDragMoveEvent* event) override;
    void dragLeaveEvent(QDragLeaveEvent* event) override;
    void dropEvent(QDropEvent* event) override;

private:
    // What the user is at: the label of a card, and instructions that are not sent yet.
    struct Typing;
    Typing take_typing();
    void put_back(const Typing& typing);

    void show_cards(const std::vector<BlockPtr>& blocks, const CardsLook& look);
    void add_cards(QVBoxLayout& layout, const std::vector<BlockPtr>& blocks, const CardsLook& look,
                   bool has_slots);
    void add_children(ActionBlockWidget& card, const CardsLook& look);
    void add_slot(QVBoxLayout& layout, InsertionPlace place);
    void scroll_to(QWidget* widget); // once it has its place
    void navigate(const std::string& uid, int direction);

    // Where a dragged card would land.
    struct DropTarget
    {
        ActionBlockWidget* card;
        DropPosition position;
    };
    void drag(const std::string& uid);
    std::optional<DropTarget> drop_target(const QDropEvent& event) const;
    void show_drop_indicator(const std::optional<DropTarget>& target);

    CardRequests requests_;
    QWidget* drop_indicator_ = nullptr;
    BlockIds highlighted_;
    std::unique_ptr<ShownProposal> proposal_; // null when there is none
    bool can_change() const { return !is_read_only_ && !proposal_; }
    bool is_read_only_ = false;
    bool is_dragging_ = false, must_rebuild_ = false;
};

}
