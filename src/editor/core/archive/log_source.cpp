/*
 * Opens either kind of log for the viewer and brings it into one form. A folder goes to the folder
 * reader; anything else is read as an archive, whose tree of messages is flattened into rows, each
 * with the id of its block, and sorted by time. The rows also know how to shorten their message to
 * one line.
 */
#include "editor/core/archive/log_source.h"

#include "editor/core/archive/folder_log.h"
#include "tarvik/base/text.h"

#include <algorithm>

namespace tarvik::editor {

namespace {

// Compared with the whole name, so loggers below this one are still shown. The messages are left
// out of the rows, not of the tree.
constexpr const char *OF_NO_INTEREST = "tarvik_editor.worker",
                     *TRACEBACK = "Traceback (most recent call last):";

std::string time_text(const DateTime& time) // 2025-01-31 14:05:09.125000+01:00
{
    std::string text = iso_text(time);
    std::ranges::replace(text, 'T', ' ');
    return text;
}

using Logged = std::pair<const LogMsg*, std::string>; // with the id of the block

// Walks depth first and hands down the id of the nearest enclosing block. Nodes that are no
// action, or have no text as id, pass on the id they were given. The pointers lead into the tree,
// which must stay unchanged while they are used.
void collect(const LogRecordNode& node, const std::string& block_id, std::vector<Logged>& messages)
{
    for (const auto& child : node.children)
        if (auto* message = std::get_if<LogMsg>(&child)) {
            if (message->logger_name != OF_NO_INTEREST)
                messages.emplace_back(message, block_id);
        } else {
            const LogRecordNode& inside = *std::get<std::unique_ptr<LogRecordNode>>(child);
            const bool is_block = inside.type == LogNodeType::ACTION && inside.idx.is_text();
            collect(inside, is_block ? inside.idx.as_text() : block_id, messages);
        }
}

// Threads log at the same moment, so the order of the tree is not quite that of time.
std::vector<LogRow> rows_of(const LogRecordNode& root)
{
    std::vector<Logged> messages;
    collect(root, {}, messages);
    // Stable, so messages of the same moment keep the order of the tree.
    std::ranges::stable_sort(messages, {},
                             [](const Logged& logged) { return logged.first->time.unix_time(); });
    std::vector<LogRow> rows;
    for (const auto& [message, block_id] : messages)
        rows.push_back({.time = time_text(message->time),
                        .level = message->level,
                        .logger_name = message->logger_name,
                        .msg = message->msg,
                        .image = message->image,
                        .annotation = message->annotation,
                        .block_id = block_id});
    return rows;
}

LogContext log_of(ScenarioRunStorage storage)
{
    // The rows are copies, but the pictures stay in the RunLog: get_image shares its ownership and
    // keeps it alive as long as the context.
    return {.root_action = std::move(storage.root_action),
            .properties = std::move(storage.properties),
            .contains_unrecognized_data = storage.contains_unrecognized_data,
            .records = rows_of(storage.log_data->root),
            .ordered_images = storage.log_data->images.keys(),
            .get_image = [log = storage.log_data](const std::string& id) { return log->images.get(id); }};
}

}

bool LogRow::has_traceback() const
{
    return msg.find(TRACEBACK) != msg.npos;
}

// "Step failed\nTraceback (most recent call last):\n…\nValueError: bad" becomes "Step failed
// ValueError: bad": what stands before the traceback, then its last line. Trimming first matters,
// since a newline at the end would make that last line empty. Other messages keep their first
// line, with " …" if more follows.
std::string LogRow::summary() const
{
    const std::string text = trim(msg);
    if (has_traceback())
        return replace_all(text.substr(0, text.find(TRACEBACK)), "\n", " ") +
               trim(text.substr(text.rfind('\n') + 1));
    const auto end = text.find('\n');
    return text.substr(0, end) + (end == text.npos ? "" : " …");
}

LogContext load_log_source(const std::filesystem::path& path, const LoadProgress& progress,
                           const FolderOptions& options)
{
    // `progress` is used for archives only, `options` for folders only.
    if (std::filesystem::is_directory(path))
        return load_folder_log(path, options);
    return log_of(ScenarioRunStorage::load_from_zip(path, progress));
}

}
