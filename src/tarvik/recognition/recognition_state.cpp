/*
 * Entries are looked up by SHA-1 under one mutex, which is held only for the lookup or exchange,
 * while work on an entry goes on under its own.
 */
#include "tarvik/recognition/recognition_state.h"

namespace tarvik {

RecognitionState::RecognitionState(std::size_t max_screens) : max_screens_(max_screens), entries_(max_screens)
{
}

std::shared_ptr<RecognitionState> RecognitionState::of_scans()
{
    auto state = std::make_shared<RecognitionState>();
    state->holds_scans_ = true;
    return state;
}

void RecognitionState::store(const std::string& screen_sha1, StateRecognitionData data)
{
    // The new entry replaces a former one along with its groups, tilt and told controls.
    auto entry = new_entry();
    entry->data = std::make_shared<StateRecognitionData>(std::move(data));
    std::scoped_lock lock(mutex_);
    entries_.store(screen_sha1, std::move(entry));
}

void RecognitionState::clear()
{
    std::scoped_lock lock(mutex_);
    entries_ = LimitedSizeDict<std::string, std::shared_ptr<Entry>>(max_screens_);
}

std::shared_ptr<RecognitionState::Entry> RecognitionState::new_entry() const
{
    auto entry = std::make_shared<Entry>();
    // With the tilt set from the start, `tilt_in` has nothing to measure; only entries of scans
    // begin without one.
    if (!holds_scans_)
        entry->tilt = Tilt{};
    return entry;
}

std::shared_ptr<RecognitionState::Entry> RecognitionState::entry(const std::string& screen_sha1)
{
    std::scoped_lock lock(mutex_);
    if (auto* known = entries_.find(screen_sha1))
        return *known;
    auto entry = new_entry();
    entries_.store(screen_sha1, entry);
    return entry;
}

}
