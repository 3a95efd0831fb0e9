/*
 * Compares the old and new lines of a scenario's text and writes each difference as a DELETE,
 * INSERT or UPDATE line. HintWriter goes from an old line to the id of its block and from there to
 * its number in the outline, so the lines and ids of the ViewText must run in step.
 * build_llm_prompt makes the table of numbers by turning round the map that comes with the
 * outline. A block without a number gets no DELETE or UPDATE and is passed over in the search for
 * an anchor.
 */
#include "editor/core/assistant/change_hints.h"

#include "editor/core/assistant/outline.h"
#include "editor/core/assistant/text_changes.h"

#include <algorithm>

namespace tarvik::editor {

namespace {

class HintWriter
{
public:
    HintWriter(const ViewText& before, const QStringList& after, const BlockNumbers& numbers)
        : before_(before), after_(after), numbers_(numbers)
    {
    }

    QStringList write()
    {
        for (const TextChange& change : text_changes(before_.lines, after_)) {
            const QStringList old = old_blocks(change), labels = new_labels(change);
            // The ranges exclude their ends. No new lines means a deletion, no old lines an
            // insertion, and lines on both sides a replacement.
            if (change.new_begin == change.new_end)
                for (const QString& number : old)
                    add_delete(number);
            else if (change.old_begin == change.old_end)
                add_inserts(labels, change.old_begin);
            else
                add_replacement(old, labels, change.old_end);
        }
        return hints_;
    }

private:
    // The numbers of the blocks whose first lines are gone; empty for those that the service doesn't hear of.
    QStringList old_blocks(const TextChange& change) const
    {
        QStringList numbers;
        // A block without a number is entered as an empty text rather than skipped, since
        // add_replacement pairs blocks and labels by position.
        for (qsizetype i = change.old_begin; i < change.old_end; ++i)
            if (extract_bullet_label(before_.lines[i]))
                numbers.push_back(number_at(i));
        return numbers;
    }

    QStringList new_labels(const TextChange& change) const
    {
        QStringList labels;
        for (qsizetype i = change.new_begin; i < change.new_end; ++i)
            if (auto label = extract_bullet_label(after_[i]))
                labels.push_back(*label);
        return labels;
    }

    void add_delete(const QString& number)
    {
        if (!number.isEmpty())
            hints_.push_back("- DELETE id=" + number);
    }

    void add_insert(const QString& anchor, const QString& label)
    {
        hints_.push_back("- INSERT new action" + anchor + ": \"" + label + "\"");
    }

    void add_inserts(const QStringList& labels, qsizetype place)
    {
        // The nearest numbered block above is preferred; one below serves only at the top of the
        // text. If neither exists the hint has no anchor.
        QString anchor = after_nearest(place);
        if (anchor.isEmpty())
            anchor = before_nearest(place);
        // All labels get the same anchor, so their order in the text shows only in the order of
        // the hints.
        for (const QString& label : labels)
            add_insert(anchor, label);
    }

    // Old blocks and new labels belong together in their order.
    void add_replacement(const QStringList& old, const QStringList& labels, qsizetype end)
    {
        // Sought from the end of the replaced lines, so that surplus labels follow the last
        // numbered block there.
        const QString anchor = after_nearest(end);
        // Blocks 2 and 3 against labels A, B and C give an UPDATE of 2, an UPDATE of 3 and an
        // INSERT of C after 3. Against A alone they give an UPDATE of 2 and a DELETE of 3.
        for (qsizetype i = 0; i < std::max(old.size(), labels.size()); ++i) {
            // Past the end of the list value gives an empty text, which makes the old block count
            // as deleted.
            const QString label = labels.value(i);
            if (i >= old.size()) {
                if (!label.isEmpty())
                    add_insert(anchor, label);
            } else if (label.isEmpty())
                add_delete(old[i]);
            else if (!old[i].isEmpty())
                hints_.push_back("- UPDATE id=" + old[i] + ": changed to \"" + label + "\"");
        }
    }

    QString after_nearest(qsizetype place) const
    {
        // The decrement comes first, so the line at the place itself is left out: new lines go in
        // above it. before_nearest starts with that very line.
        while (--place >= 0)
            if (const QString number = number_at(place); !number.isEmpty())
                return " after_id=" + number;
        return {};
    }

    QString before_nearest(qsizetype place) const
    {
        for (; place < before_.lines.size(); ++place)
            if (const QString number = number_at(place); !number.isEmpty())
                return " before_id=" + number;
        return {};
    }

    // Of the block that a line shows.
    QString number_at(qsizetype line) const
    {
        const auto found = numbers_.find(before_.ids[std::size_t(line)]);
        return found == numbers_.end() ? QString() : QString::fromStdString(found->second);
    }

    // The writer keeps references only, so it must not outlive the arguments of
    // detect_change_hints, which uses it as a temporary.
    const ViewText& before_;
    const QStringList& after_;
    const BlockNumbers& numbers_;
    QStringList hints_;
};

}

std::string build_llm_prompt(const std::vector<BlockPtr>& context, const ViewText& before,
                             const QStringList& after)
{
    // Without blocks there are no numbers to refer to, hence no hints.
    if (context.empty())
        return strip_debug_ids(after.join('\n').trimmed()).toStdString();
    BlockNumbers numbers;
    // The outline maps numbers to ids; the hints need the opposite direction.
    for (const auto& [number, id] : get_action_list_text_with_id_map(context).ids)
        numbers.emplace(id, number);
    const QStringList hints = detect_change_hints(before, after, numbers);
    return hints.empty() ? std::string() : ("Requested changes:\n" + hints.join('\n')).toStdString();
}

QStringList detect_change_hints(const ViewText& before, const QStringList& after, const BlockNumbers& numbers)
{
    return HintWriter(before, after, numbers).write();
}

std::optional<QString> extract_bullet_label(const QString& line)
{
    const QString text = line.trimmed();
    if (text.isEmpty() || text.startsWith(DETAIL_PIPE))
        return {};
    // The space is part of the test, so a bullet sign directly followed by a word counts as
    // ordinary text.
    for (const QString& bullet : {BULLET_LEAF, BULLET_EXPANDED, BULLET_COLLAPSED})
        if (text.startsWith(bullet + " "))
            return strip_debug_ids(text.mid(bullet.size())).remove(LOADING_SUFFIX).trimmed();
    // A line typed without a bullet is taken for a block as well, with its whole text as the
    // label.
    return text;
}

}
