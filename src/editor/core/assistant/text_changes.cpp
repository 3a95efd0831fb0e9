/*
 * Compares two lists of texts and turns the outcome into changes or marked HTML. text_changes lets
 * a Matcher find the runs that both lists share and reports the gaps between them.
 * generate_diff_html cuts both texts into words, asks for these changes and joins old and new
 * words in reading order. The Matcher indexes the new list once, takes the longest shared run and
 * then searches what lies before and after it in the same way.
 */
#include "editor/core/assistant/text_changes.h"

#include <QHash>
#include <QRegularExpression>

#include <algorithm>

namespace tarvik::editor {

namespace {

struct Run
{
    qsizetype old_begin, new_begin, length;
};

class Matcher
{
public:
    Matcher(const QStringList& before, const QStringList& after, CommonTexts common)
        : before_(before), after_(after)
    {
        // Places are listed in rising order, on which longest_run relies to prefer the earliest
        // place among equals.
        for (qsizetype i = 0; i < after.size(); ++i)
            places_[after[i]].push_back(i);
        constexpr qsizetype LONG = 200;
        // With 200 texts the limit is 200 / 100 + 1 = 3, so a text found four times or more loses
        // its places and can no longer begin a run.
        if (common == CommonTexts::BEGIN_NOTHING && after.size() >= LONG)
            places_.removeIf(
                [&](auto entry) { return qsizetype(entry.value().size()) > after.size() / 100 + 1; });
    }

    // What both lists have, in their order.
    std::vector<Run> runs() const
    {
        std::vector<Run> runs;
        // Parts still to be searched, kept on a stack in place of recursion.
        std::vector<TextChange> left{{0, before_.size(), 0, after_.size()}};
        while (!left.empty()) {
            const TextChange part = left.back();
            left.pop_back();
            const Run run = longest_run(part);
            if (run.length == 0)
                continue;
            runs.push_back(run);
            left.push_back({part.old_begin, run.old_begin, part.new_begin, run.new_begin});
            left.push_back(
                {run.old_begin + run.length, part.old_end, run.new_begin + run.length, part.new_end});
        }
        // The stack yields runs out of order. As each part is split on both sides of its run,
        // sorting by the old list puts the places in the new list in order too.
        std::ranges::sort(runs, {}, &Run::old_begin);
        return runs;
    }

private:
    // Of runs of the same length the one that begins first, in the old list and then in the new one.
    Run longest_run(const TextChange& part) const
    {
        Run best{part.old_begin, part.new_begin, 0};
        QHash<qsizetype, qsizetype> lengths; // of the runs that end at a place of the new list
        for (qsizetype i = part.old_begin; i < part.old_end; ++i) {
            QHash<qsizetype, qsizetype> longer;
            if (auto found = places_.find(before_[i]); found != places_.end())
                for (qsizetype place : *found) {
                    if (place < part.new_begin || place >= part.new_end)
                        continue;
                    // A run that ends here prolongs one that ended a place earlier in both lists.
                    // For "a b" against "x a b", a gives 1 at place 1 and b gives 2 at place 2, so
                    // best becomes {0, 1, 2}.
                    const qsizetype length = longer[place] = lengths.value(place - 1) + 1;
                    if (length > best.length)
                        best = {i - length + 1, place - length + 1, length};
                }
            lengths = std::move(longer);
        }
        return extended(best, part);
    }

    // Over texts that begin no run.
    Run extended(Run run, const TextChange& part) const
    {
        // Frequent texts have no places, so a run may stop short of a blank that both lists share.
        // Even a run of length 0 can grow forwards from the start of the part.
        while (run.old_begin > part.old_begin && run.new_begin > part.new_begin &&
               before_[run.old_begin - 1] == after_[run.new_begin - 1])
            run = {run.old_begin - 1, run.new_begin - 1, run.length + 1};
        while (run.old_begin + run.length < part.old_end && run.new_begin + run.length < part.new_end &&
               before_[run.old_begin + run.length] == after_[run.new_begin + run.length])
            ++run.length;
        return run;
    }

    // References, so both lists have to outlive the Matcher.
    const QStringList &before_, &after_;
    QHash<QString, std::vector<qsizetype>> places_; // in the new list
};

// Words, blanks, and what stands between them.
QStringList words(const QString& text)
{
    // The option lets \w match letters beyond ASCII; without it a word would break at an umlaut.
    static const QRegularExpression WORD(R"(\w+|\s+|[^\w\s]+)",
                                         QRegularExpression::UseUnicodePropertiesOption);
    QStringList words;
    for (auto found = WORD.globalMatch(text); found.hasNext();)
        words.push_back(found.next().captured());
    return words;
}

QString html(const QStringList& words, qsizetype begin, qsizetype end)
{
    // Escaping comes first; done later it would also escape the entities and line breaks put in
    // below.
    QString text = words.mid(begin, end - begin).join("").toHtmlEscaped();
    return text.replace("'", "&#x27;").replace("\n", "<br>").replace(" ", "&nbsp;");
}

QString marked(const char* style, const QString& html)
{
    // An empty side gets no span, which would show as a coloured blot. One call fills in both
    // texts, so a "%1" among the words is not taken for a placeholder.
    return html.isEmpty() ? html : QString("<span style=\"%1\">%2</span>").arg(style, html);
}

constexpr const char* ADDED =
    "background-color: #27AE60; color: white; border-radius: 3px; padding: 2px 4px;";
constexpr const char* REMOVED = "background-color: #C0392B; color: white; text-decoration: line-through; "
                                "border-radius: 3px; padding: 2px 4px; opacity: 0.8;";

}

std::vector<TextChange> text_changes(const QStringList& before, const QStringList& after, CommonTexts common)
{
    std::vector<TextChange> changes;
    std::vector<Run> runs = Matcher(before, after, common).runs();
    // An empty run at the end of both lists makes the loop report what follows the last shared
    // run.
    runs.push_back({before.size(), after.size(), 0});
    qsizetype old_place = 0, new_place = 0;
    for (const Run& run : runs) {
        if (old_place < run.old_begin || new_place < run.new_begin)
            changes.push_back({old_place, run.old_begin, new_place, run.new_begin});
        old_place = run.old_begin + run.length;
        new_place = run.new_begin + run.length;
    }
    return changes;
}

QString generate_diff_html(const QString& before, const QString& after)
{
    const QStringList old_words = words(before), new_words = words(after);
    QString text;
    qsizetype place = 0;
    for (const TextChange& change : text_changes(old_words, new_words, CommonTexts::BEGIN_NOTHING)) {
        // Unchanged words come from the new text, so place counts in that list alone. "hello
        // world" against "goodbye world" gives the change {0, 1, 0, 1}, and the rest is copied
        // from place 1.
        text += html(new_words, place, change.new_begin);
        text += marked(REMOVED, html(old_words, change.old_begin, change.old_end));
        text += marked(ADDED, html(new_words, change.new_begin, change.new_end));
        place = change.new_end;
    }
    return text + html(new_words, place, new_words.size());
}

}
