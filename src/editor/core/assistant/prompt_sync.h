#pragma once

#include "editor/core/assistant/records.h"
#include "tarvik/record/enumeration.h"

#include <QObject>

#include <chrono>
#include <optional>
#include <set>

namespace tarvik::editor {

#define EDITOR_SYNC_STATES(X)                                                                                \
    X(FREE, "FREE")                                                                                          \
    X(TREE_DIRTY, "TREE_DIRTY") X(TEXT_DIRTY, "TEXT_DIRTY") X(LOADING, "LOADING") X(PREVIEW, "PREVIEW")
TARVIK_TEXT_ENUMERATION(SyncState, EDITOR_SYNC_STATES)

// How the descriptions of a scenario and its blocks stand to each other:
//
//   FREE        they agree, or the AI service is describing blocks meanwhile
//   TREE_DIRTY  blocks have changed and wait to be described, in auto mode
//   TEXT_DIRTY  the user has changed descriptions, and the blocks shall follow
//   LOADING     the user waits for an answer of the service
//   PREVIEW     its proposal waits to be applied or discarded
//
// The state follows from what is open, so whatever ends or fails leads back to what was open before. It knows
// neither widgets nor threads: whoever owns it sends the requests and tells what became of them.
class PromptSync final : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;
    using Ids = std::set<std::string>; // of blocks
    using Milliseconds = std::chrono::milliseconds;

    SyncState state() const;
    const Descriptions& descriptions() const { return descriptions_; }
    Descriptions before_edits() const;              // of the blocks whose descriptions the user has changed
    const Ids& loading() const { return loading_; } // whose descriptions are on their way
    bool is_stale(const std::string& id) const { return stale_.contains(id); }
    bool is_stale_since(int request) const; // whether blocks have changed that it knew otherwise

    // Another scenario, with what `before_edits` gave when it was stored. Nothing that was open for the
    // former one counts any more.
    void load(Descriptions descriptions, Descriptions before_edits = {});
    // The same one after a step back or forward, with what was stored then. These of its blocks are others
    // now. Edits go and come with these steps.
    void reload(Descriptions descriptions, const Ids& changed, const Ids& gone);

    void edit(const std::string& id, const ActionDescription& description);
    void blocks_changed(const Ids& changed, const Ids& gone, bool shall_wait);
    void discard(); // what the present state offers to discard

    // Requests have numbers. Only the newest one is live; the answer to another comes too late.
    int describe(const Ids& ids, bool is_awaited);
    int ask(const Ids& edits = {}); // for changes of blocks, which carry out these edits
    bool is_live(int request) const { return live_ && live_->number == request; }
    bool has_live() const { return live_.has_value(); }
    void take_descriptions(int request, const Descriptions& descriptions); // counts also when it comes late
    void end_request();                                                    // answered, failed or cancelled

    void propose(ActionOperationsResponse proposal, bool ends_request);
    const ActionOperationsResponse* proposal() const { return proposal_ ? &proposal_->operations : nullptr; }
    void applied(const OperationResult& result); // the proposal

    // In auto mode, what is open is carried out when nothing has changed for a while.
    void start_countdown(Milliseconds delay);
    Milliseconds countdown() const { return countdown_; }
    bool tick(Milliseconds passed); // whether it is time

Q_SIGNALS:
    void changed(); // the state, the countdown, what is loading
    // Or what they were before an edit. Empty ones for those that are gone.
    void descriptions_changed(const tarvik::editor::Descriptions& changed);

private:
    struct Request
    {
        int number;
        bool is_awaited;
        Ids edits;
    };
    struct Proposal
    {
        ActionOperationsResponse operations;
        Ids edits;
    };

    bool is_edited(const std::string& id) const;
    int start(Request request, Ids loading);
    void close_all();
    void set(const std::string& id, const ActionDescription& description, Descriptions& changed);
    void take(const std::string& id, const ActionDescription& description, Descriptions& changed);
    void tell(const Descriptions& changed);

    Descriptions descriptions_;
    Descriptions fitting_;             // what blocks do, of those that the user once described otherwise
    Ids carried_out_;                  // whose blocks followed such an edit
    std::map<std::string, int> stale_; // with the number of the last request that knew less of the block
    Ids loading_;
    bool is_tree_dirty_ = false;
    Milliseconds countdown_{0};

    int newest_ = 0, first_ = 1; // requests, of this scenario
    std::optional<Request> live_;
    std::optional<Proposal> proposal_;
};

}
