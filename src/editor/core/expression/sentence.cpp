/*
 * Turns typed text with values in it into a call of sentence(), and takes such a call apart again.
 * Writing collects words and values in turn; reading splits the arguments at their outer commas
 * and tells words from values by whether they are string literals.
 */
#include "editor/core/expression/sentence.h"

#include "editor/core/expression/code_reader.h"
#include "editor/core/expression/string_literal.h"

#include <QStringList>

namespace tarvik::editor {

namespace {
constexpr QStringView CALL = u"sentence(";
}

QString sentence_script(QStringView text, int level)
{
    QStringList parts;
    qsizetype start = 0; // of the words before the next value
    auto add_words = [&](qsizetype end) {
        if (start < end)
            parts << string_literal(text.sliced(start, end - start).toString());
    };
    // For "Is $name there?" the value is found at 3 and ends at 8: the words before it are 0 to 3,
    // and the next ones start at 8. The place goes to the end less one because the loop adds one.
    for (qsizetype place = 0; place < text.size(); ++place)
        if (const auto value = read_value(text, place, level)) {
            add_words(place);
            parts << value->script;
            start = value->end;
            place = value->end - 1;
        }
    // A value ends behind at least one character, so a start of 0 proves that there was none.
    if (start == 0) // no value at all
        return string_literal(text.toString());
    add_words(text.size());
    return CALL.toString() + parts.join(", ") + ")";
}

std::optional<std::vector<SentencePart>> parts_of_sentence(const QString& script)
{
    // The search begins at the opening bracket, the last character of CALL. Any end inside CALL
    // means that no whole call was found.
    const qsizetype end = script.startsWith(CALL) ? end_of_brackets(script, CALL.size() - 1) : 0;
    const QStringView behind = QStringView(script).sliced(end).trimmed();
    if (end < CALL.size() || !(behind.isEmpty() || behind.startsWith('#')))
        return {};
    const QStringView content = QStringView(script).first(end - 1).sliced(CALL.size());
    std::vector<SentencePart> parts;
    qsizetype start = 0;
    // Runs one step past the content so that the last argument is stored like those before a
    // comma. Quotes and brackets are skipped whole: 'a, b', f(x, y) gives two parts.
    for (qsizetype place = 0; place <= content.size(); ++place)
        if (place == content.size() || content[place] == ',') {
            const QString part = content.sliced(start, place - start).trimmed().toString();
            const auto words = text_of_literal(part);
            parts.push_back({!words, words.value_or(part)});
            start = place + 1;
        } else if (begins_quotes(content, place))
            place = std::max(place, end_of_quotes(content, place) - 1);
        else if (QStringView(u"([{").contains(content[place]))
            place = std::max(place, end_of_brackets(content, place) - 1);
    return parts;
}

}
