#pragma once

#include <QString>

#include <optional>
#include <vector>

// A text with values in it. Users type "Is $name there?", scripts say sentence('Is ', name, ' there?').
namespace tarvik::editor {

// The script for what is typed; for a text without values a string. The level counts the brackets around it.
QString sentence_script(QStringView text, int level = 0);

struct SentencePart
{
    bool is_value;
    QString content; // words, or the script of the value
};
// Nothing for a script that is no sentence.
std::optional<std::vector<SentencePart>> parts_of_sentence(const QString& script);

}
