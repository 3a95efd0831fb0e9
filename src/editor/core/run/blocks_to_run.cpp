/*
 * Builds a run that begins inside a surrounding block, and checks before the start that its first
 * block still hangs below that one.
 */
#include "editor/core/run/blocks_to_run.h"

namespace tarvik::editor {

BlocksToRun BlocksToRun::from(const BlockPtr& first, bool to_end_of_scenario)
{
    // `first` must have a parent.
    Block* around = first->parent();
    while (to_end_of_scenario && around->parent())
        around = around->parent();
    BlocksToRun rest{around->shared_from_this()};
    rest.first_ = first;
    return rest;
}

bool BlocksToRun::are_there() const
{
    const Block* around = first_ ? first_->parent() : nullptr;
    while (around && around != blocks_.front().get())
        around = around->parent();
    return !first_ || around;
}

}
