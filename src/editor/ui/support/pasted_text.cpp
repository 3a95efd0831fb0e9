#include "editor/ui/support/pasted_text.h"

#include "editor/ui/support/guarded.h"

#include <QLineEdit>

#include <algorithm>
#include <memory>

namespace tarvik::editor {

QString without_last_breaks(QString text)
{
    text.replace("\r\n", "\n").replace('\r', '\n');
    while (text.endsWith('\n'))
        text.chop(1);
    return text;
}

// What stood there before keeps its breaks: somebody may have stored them on purpose.
void keep_pasted_text_in_one_line(QLineEdit* line)
{
    const auto before = std::make_shared<QString>(line->text());
    on(line, &QLineEdit::textChanged, line, [before](const QString& text) { *before = text; });
    on(line, &QLineEdit::textEdited, line, [line, before](const QString& text) {
        // Up to the cursor stands what was pasted, behind what is as it was.
        const qsizetype start =
                            std::mismatch(text.begin(), text.end(), before->begin(), before->end()).first -
                            text.begin(),
                        end = std::max<qsizetype>(start, line->cursorPosition());
        const QString pasted = text.sliced(start, end - start);
        const QString kept = without_last_breaks(pasted).replace('\n', ' ');
        if (kept == pasted)
            return;
        line->setText(text.first(start) + kept + text.sliced(end));
        line->setCursorPosition(static_cast<int>(start + kept.size()));
    });
}

}
