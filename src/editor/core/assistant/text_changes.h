#pragma once

#include <QStringList>

#include <vector>

namespace tarvik::editor {

// Texts from `old_begin` on have given way to those from `new_begin` on; one of the two may be none.
struct TextChange
{
    qsizetype old_begin, old_end, new_begin, new_end;
    bool operator==(const TextChange&) const = default;
};

// What turns one list into the other, as people would tell it: what stays are the longest runs that both
// have. In a long list, texts that occur all the time may not begin such a run, so that words count and not
// the blanks between them.
enum class CommonTexts
{
    COUNT,
    BEGIN_NOTHING,
};
std::vector<TextChange> text_changes(const QStringList& before, const QStringList& after,
                                     CommonTexts common = CommonTexts::COUNT);

// The new text as HTML, with the words that were taken out struck through and the added ones marked.
QString generate_diff_html(const QString& before, const QString& after);

}
