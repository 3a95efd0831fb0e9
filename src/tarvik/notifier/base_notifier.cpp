/*
 * Keeps the notifications of a run in blocks and turns them into plain text, Markdown and counts.
 * Blocks are found by id, and the default block is there from the start. The reports and the
 * metrics go through `blocks`, which leaves out empty blocks and adds one for the failures of the
 * run, so they agree on what counts. The records at the end describe the events that ask a
 * notifier to act.
 */
#include "tarvik/notifier/base_notifier.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/text.h"
#include "tarvik/logging/console_protocol.h"
#include "tarvik/run/run_failures.h"

#include <algorithm>
#include <fmt/format.h>

namespace tarvik {

// The default block copies log_ and titles_, which works because both members are declared before
// blocks_. An empty logging level means no log at all, so blocks that get none of their own stay
// silent.
BaseNotifier::BaseNotifier(std::string report_title, const std::string& logging_level,
                           NotificationTitles titles)
    : report_title(std::move(report_title)),
      log_(logging_level.empty() ? std::nullopt : std::optional(NotifierLog{logging_level})),
      titles_(std::move(titles)), blocks_{std::make_shared<NotificationBlock>(DEFAULT_BLOCK_NAME, "", false,
                                                                              std::nullopt, log_, titles_)}
{
}

std::vector<BaseNotifier::BlockPtr> BaseNotifier::blocks() const
{
    // A copy of the list, but of pointers to the same blocks: dropping the empty ones leaves them
    // in the notifier, where they can still be filled.
    auto filled = blocks_;
    std::erase_if(filled, [](const BlockPtr& block) { return block->num_notifications() == 0; });
    const std::vector<StepRunException> failures =
        failures_ ? failures_->so_far() : std::vector<StepRunException>();
    // Built anew on each call and not stored, so repeated reports do not double the failures, and
    // `get_block` does not find this block. It gets no log, or each report would log the failures
    // again.
    if (!failures.empty()) {
        filled.push_back(
            std::make_shared<NotificationBlock>("failures", "", false, std::nullopt, std::nullopt, titles_));
        for (const StepRunException& failure : failures)
            filled.back()->add(failure.warning ? NotificationType::WARNING : NotificationType::ERROR,
                               sentence_of(failure));
    }
    return filled;
}

BaseNotifier::BlockPtr BaseNotifier::get_block(const std::string& blk_id) const
{
    auto found = std::ranges::find(blocks_, blk_id, [](const BlockPtr& block) { return block->blk_id; });
    if (found == blocks_.end())
        throw ValueError(fmt::format("Block with id '{}' do not exist, in notifier with a title '{}'", blk_id,
                                     report_title));
    return *found;
}

// When the id is taken, the given block is dropped, so callers must go on with the returned one.
// The block must not be null.
BaseNotifier::BlockPtr BaseNotifier::add_block(BlockPtr block)
{
    auto present =
        std::ranges::find(blocks_, block->blk_id, [](const BlockPtr& block) { return block->blk_id; });
    return present == blocks_.end() ? blocks_.emplace_back(std::move(block)) : *present;
}

// Without an id the title serves as one: two calls with the title "Orders" give the same block,
// and the style, log and titles of the second call are ignored. The title "default" alone leads to
// the default block.
BaseNotifier::BlockPtr BaseNotifier::create_block(const std::string& title, const std::string& blk_id,
                                                  bool sort_notifications,
                                                  const std::optional<Style>& item_style,
                                                  const std::optional<NotifierLog>& log,
                                                  const NotificationTitles& titles)
{
    return add_block(std::make_shared<NotificationBlock>(blk_id.empty() ? title : blk_id, title,
                                                         sort_notifications, item_style, log ? log : log_,
                                                         titles.empty() ? titles_ : titles));
}

// Looks just at the titles given to the notifier. Blocks fall back on a default title where this
// throws.
std::string BaseNotifier::get_notification_title(NotificationType type) const
{
    auto title = titles_.find(type);
    if (title == titles_.end())
        throw KeyError("The notifier was given no title for " + printed(type) + ".");
    return title->second;
}

NotificationMetrics BaseNotifier::metrics() const
{
    std::map<NotificationType, int> counts;
    for (const BlockPtr& block : blocks())
        for (const auto& notification : block->notifications())
            ++counts[notification->notification_type()];
    using enum NotificationType;
    // Asking the map for a type that did not occur adds it with 0. The values are passed by
    // position, so their order matters. A run with one failure and one warning, and no other
    // notifications, gives 0, 0, 0, 1, 1.
    return {counts[INACTIVE], counts[SUCCESS], counts[INFO], counts[WARNING], counts[ERROR]};
}

// The form is a pointer to a method of the block, so both kinds of report share the choice and
// order of blocks, with the failures last.
std::string BaseNotifier::joined(const char* separator, std::string (NotificationBlock::*form)() const) const
{
    std::vector<std::string> texts;
    for (const BlockPtr& block : blocks())
        texts.push_back(((*block).*form)());
    return join(texts, separator);
}

std::string BaseNotifier::report_plain_text() const
{
    return joined("\n--------------------\n", &NotificationBlock::plain_text);
}

std::string BaseNotifier::report_markdown() const
{
    return joined("\n\n---\n", &NotificationBlock::markdown);
}

void BaseNotifier::log_plain_text() const
{
    logger().info(report_plain_text());
}

void BaseNotifier::log_prefect_markdown_text() const
{
    // Without the namespace the name would mean this method itself, which takes no argument.
    tarvik::log_prefect_markdown_text(report_markdown());
}

const RecordType& BaseEvent::record_type()
{
    // Built at the first call and shared afterwards, so it does not depend on the order in which
    // static objects of other source files are set up.
    static const RecordType type = RecordBuilder<BaseEvent>("BaseEvent", "Asks a notifier for something.")
                                       .fields(TARVIK_MEMBERS(BaseEvent, scope, propagate))
                                       .required();
    return type;
}

const RecordType& SendMessageEvent::record_type()
{
    // Names BaseEvent as its base, so that the fields described there are not repeated here.
    static const RecordType type =
        RecordBuilder<SendMessageEvent>("SendMessageEvent", "Asks a notifier to send its report.")
            .base<BaseEvent>()
            .fields(TARVIK_MEMBERS(SendMessageEvent, recipients, logging_info, prefect_artifact,
                                   email_subject, email_attachments));
    return type;
}

}
