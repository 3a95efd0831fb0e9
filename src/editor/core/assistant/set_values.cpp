/*
 * Lists in words which parameters of a block differ from an earlier state, one line for each.
 * Differences are found through `seen`, but the lines show the texts that `text_of` gets for
 * users.
 */
#include "editor/core/assistant/set_values.h"

#include "editor/core/assistant/seen.h"
#include "editor/core/block/base_blocks.h"
#include "editor/core/texts/translation.h"

#include <QStringList>

namespace tarvik::editor {

namespace {

QString text_of(const Block& block, const std::string& parameter)
{
    // An unset parameter gives an empty text. `simplified` also turns line breaks into blanks,
    // which keeps each parameter on its line.
    try {
        return QString::fromStdString(text_shown(block, parameter)).simplified();
    } catch (const ValueNotSetError&) {
        return {};
    }
}

}

QString set_values(const Block* before, const Block& after)
{
    const bool is_other = !before || &before->type() != &after.type();
    // A new block, or one of another type, is compared with a fresh one, so only what deviates
    // from the defaults is listed.
    const BlockPtr defaults = is_other ? Block::create(after.type()) : nullptr;
    QStringList lines;
    for (const Parameter& parameter : after.type().parameters) {
        const Block& older = is_other ? *defaults : *before;
        const ParameterValue &value = after[parameter.name], &old = older[parameter.name];
        // The types are compared as well, because unset values of different types can look the
        // same.
        if (seen(value) == seen(old) && value.type().key() == old.type().key())
            continue;
        QString text = text_of(after, parameter.name);
        // A change from 5 to 10 reads "5 → 10". For a new block the default is left out, and so is
        // a former text that was empty.
        if (const QString was = text_of(older, parameter.name); !is_other && !was.isEmpty())
            text = was + " → " + text;
        const QString label = T("field_name", parameter.label.c_str());
        lines.push_back(label.isEmpty() ? text : label + ": " + text);
    }
    return lines.join('\n');
}

}
