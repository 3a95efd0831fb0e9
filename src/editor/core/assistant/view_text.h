#pragma once

#include "editor/core/assistant/records.h"

#include <QStringList>

#include <set>

// The scenario as its descriptions tell it, a line or more for each block:
//
//   ▼ Repeat for each invoice
//     • Enter the invoice number
//       │ text=$number
//
// Nobody sees this text. Two of them, before and after an edit, show what the user wants changed.
namespace tarvik::editor {

inline const QString BULLET_LEAF = "•", BULLET_EXPANDED = "▼", BULLET_COLLAPSED = "▶";
inline const QString DETAIL_PIPE = "│"; // begins the lines with details
inline const QString LOADING_SUFFIX = " (loading…)";
inline constexpr qsizetype MAX_LOW_CHARS_CARD = 220;

struct ViewText
{
    QStringList lines;
    std::vector<std::string> ids; // of the block that each line shows; empty for a blank line
};
ViewText build_view_text(const std::vector<BlockPtr>& blocks, const Descriptions& descriptions,
                         const std::set<std::string>& folded = {}, const std::set<std::string>& loading = {},
                         bool show_details = true);

// For texts that may hold anything, such as a picture in letters. They count characters, not bytes.
QString truncate_for_display(const QString& text, qsizetype cap);
QString break_long_tokens(const QString& text, qsizetype cap = 40); // lets lines break inside them

QString strip_debug_ids(QString text); // "[ID=12]", which the service may leave in a description

}
