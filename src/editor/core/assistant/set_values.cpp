#include "editor/core/assistant/set_values.h"

#include "editor/core/assistant/seen.h"
#include "editor/core/texts/translation.h"

#include <QStringList>

namespace tarvik::editor {

QString set_values(const Block* before, const Block& after)
{
    const bool is_other = !before || &before->type() != &after.type();
    const BlockPtr defaults = is_other ? Block::create(after.type()) : nullptr;
    QStringList lines;
    for (const Parameter& parameter : after.type().parameters) {
        const ParameterValue &value = after[parameter.name],
                             &old = (is_other ? *defaults : *before)[parameter.name];
        if (seen(value) == seen(old) && value.type().key() == old.type().key())
            continue;
        QString text = QString::fromStdString(value.text()).simplified();
        if (const QString was = QString::fromStdString(old.text()).simplified(); !is_other && !was.isEmpty())
            text = was + " → " + text;
        const QString label = T("field_name", parameter.label.c_str());
        lines.push_back(label.isEmpty() ? text : label + ": " + text);
    }
    return lines.join('\n');
}

}
