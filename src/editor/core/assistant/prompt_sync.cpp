#include "editor/core/assistant/prompt_sync.h"

#include <algorithm>

namespace tarvik::editor {

SyncState PromptSync::state() const
{
    return proposal_                    ? SyncState::PREVIEW
           : live_ && live_->is_awaited ? SyncState::LOADING
           : !before_edits().empty()    ? SyncState::TEXT_DIRTY
           : is_tree_dirty_             ? SyncState::TREE_DIRTY
                                        : SyncState::FREE;
}

Descriptions PromptSync::before_edits() const
{
    Descriptions before = fitting_;
    std::erase_if(before, [this](const auto& entry) { return !is_edited(entry.first); });
    return before;
}

bool PromptSync::is_edited(const std::string& id) const
{
    const auto fitting = fitting_.find(id), present = descriptions_.find(id);
    return fitting != fitting_.end() && present != descriptions_.end() && present->second != fitting->second;
}

bool PromptSync::is_stale_since(int request) const
{
    return std::ranges::any_of(stale_, [=](const auto& entry) { return entry.second >= request; });
}

void PromptSync::load(Descriptions descriptions, Descriptions before_edits)
{
    descriptions_ = std::move(descriptions);
    fitting_ = std::move(before_edits);
    carried_out_.clear();
    stale_.clear();
    first_ = newest_ + 1;
    close_all();
}

void PromptSync::reload(Descriptions descriptions, const Ids& changed, const Ids& gone)
{
    for (const std::string& id : changed) {
        fitting_.erase(id);
        if (carried_out_.contains(id))
            stale_[id] = newest_; // its words may be those that it followed, and follows no more
    }
    for (const auto& [id, description] : fitting_)
        descriptions.try_emplace(id, description); // it came from the service, and so was not stored
    for (const auto& [id, description] : descriptions_)
        if (!gone.contains(id) && !changed.contains(id) && !fitting_.contains(id))
            descriptions[id] = description;
    descriptions_ = std::move(descriptions);
    close_all();
}

void PromptSync::close_all()
{
    is_tree_dirty_ = false;
    countdown_ = {};
    proposal_.reset();
    end_request();
    Q_EMIT descriptions_changed(descriptions_);
}

void PromptSync::edit(const std::string& id, const ActionDescription& description)
{
    const ActionDescription old = description_in(descriptions_, id);
    if (old == description)
        return;
    fitting_.try_emplace(id, old);
    Descriptions changed;
    set(id, description, changed);
    tell(changed);
}

void PromptSync::blocks_changed(const Ids& changed, const Ids& gone, bool shall_wait)
{
    for (const std::string& id : changed)
        stale_[id] = newest_;
    is_tree_dirty_ |= shall_wait && !changed.empty();
    Descriptions lost;
    for (const std::string& id : gone) {
        stale_.erase(id);
        loading_.erase(id);
        if (descriptions_.contains(id))
            set(id, {}, lost);
    }
    tell(lost);
}

void PromptSync::discard()
{
    const SyncState state = this->state();
    Descriptions restored;
    for (const auto& [id, before] : before_edits())
        if (state == SyncState::TEXT_DIRTY || (proposal_ && proposal_->edits.contains(id)))
            set(id, before, restored);
    proposal_.reset();
    if (state == SyncState::TREE_DIRTY)
        is_tree_dirty_ = false;
    countdown_ = {};
    tell(restored);
}

int PromptSync::describe(const Ids& ids, bool is_awaited)
{
    return start({.is_awaited = is_awaited}, ids);
}

int PromptSync::ask(const Ids& edits)
{
    return start({.is_awaited = true, .edits = edits}, edits);
}

int PromptSync::start(Request request, Ids loading)
{
    request.number = ++newest_;
    if (request.is_awaited) {
        is_tree_dirty_ = false;
        countdown_ = {};
    }
    live_ = std::move(request);
    loading_ = std::move(loading);
    Q_EMIT changed();
    return newest_;
}

void PromptSync::take_descriptions(int request, const Descriptions& descriptions)
{
    if (request < first_)
        return; // blocks of another scenario
    Descriptions changed;
    for (const auto& [id, description] : descriptions) {
        loading_.erase(id);
        if (auto stale = stale_.find(id); stale != stale_.end() && stale->second < request)
            stale_.erase(stale);
        take(id, description, changed);
    }
    tell(changed);
}

void PromptSync::end_request()
{
    live_.reset();
    loading_.clear();
    Q_EMIT changed();
}

void PromptSync::propose(ActionOperationsResponse proposal, bool ends_request)
{
    proposal_ = {.operations = std::move(proposal),
                 .edits = ends_request && live_ ? std::move(live_->edits) : Ids()};
    countdown_ = {};
    if (ends_request)
        end_request();
    else
        Q_EMIT changed();
}

void PromptSync::applied(const OperationResult& result)
{
    Descriptions changed;
    for (const std::string& id : proposal_->edits) {
        fitting_.erase(id);
        carried_out_.insert(id);
        changed[id] = description_in(descriptions_, id);
    }
    proposal_.reset();

    for (const BlockPtr& top : result.created)
        top->visit([&](const Block& block) {
            if (auto found = result.descriptions.find(block.unique_id()); found != result.descriptions.end())
                take(found->first, found->second, changed);
        });
    for (const BlockPtr& block : result.updated) {
        const std::string& id = block->unique_id();
        if (!result.descriptions.contains(id))
            stale_[id] = newest_; // and without the words for what it was
        take(id, description_in(result.descriptions, id), changed);
    }
    tell(changed);
}

void PromptSync::start_countdown(Milliseconds delay)
{
    countdown_ = delay;
    Q_EMIT changed();
}

bool PromptSync::tick(Milliseconds passed)
{
    if (countdown_ == Milliseconds())
        return false;
    countdown_ = std::max(countdown_ - passed, Milliseconds());
    Q_EMIT changed();
    return countdown_ == Milliseconds();
}

void PromptSync::set(const std::string& id, const ActionDescription& description, Descriptions& changed)
{
    if (description == ActionDescription())
        descriptions_.erase(id);
    else
        descriptions_[id] = description;
    changed[id] = description;
}

// From the service, which knows nothing of what the user has typed meanwhile.
void PromptSync::take(const std::string& id, const ActionDescription& description, Descriptions& changed)
{
    const bool is_edited = this->is_edited(id);
    if (auto fitting = fitting_.find(id); fitting != fitting_.end())
        fitting->second = description;
    set(id, is_edited ? description_in(descriptions_, id) : description, changed);
}

void PromptSync::tell(const Descriptions& changed)
{
    if (!changed.empty())
        Q_EMIT descriptions_changed(changed);
    Q_EMIT this->changed();
}

}
