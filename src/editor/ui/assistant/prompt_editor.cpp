/*
 * Keeps the prompt within its greatest length and shows how much of it is used. Each change of the
 * text is passed on as the editor's own signal and then checked by keep_limit(), which cuts the
 * end off if needed and updates the counter. The constructor calls it once so that the counter is
 * right from the start.
 */
#include "editor/ui/assistant/prompt_editor.h"

#include "editor/core/resources/resource_paths.h"
#include "editor/ui/look/tinted_icons.h"
#include "editor/ui/support/guarded.h"

namespace tarvik::editor {

PromptEditor::PromptEditor(QWidget* parent) : QWidget(parent)
{
    setupUi(this);
    edit->setAcceptRichText(false);
    edit->setTabChangesFocus(true);
    apply_themed_icons({{clear_button, Rc_IconsPaths::CANCEL_50}});
    on(edit, &QTextEdit::textChanged, this, &PromptEditor::textChanged);
    on(edit, &QTextEdit::textChanged, this, &PromptEditor::keep_limit);
    on(clear_button, &QToolButton::clicked, edit, &QTextEdit::clear);
    keep_limit();
}

// Characters count as people count them; some take two places in a text.
void PromptEditor::keep_limit()
{
    const QString all = text();
    qsizetype end = 0;
    int count = 0;
    // `end` counts UTF-16 units and `count` characters. 59999 letters and one emoji give a count
    // of 60000 and an end of 60001, so nothing is cut and no pair is split.
    for (; end < all.size() && count < MAX_PROMPT_CHARS; ++count)
        end += all[end].isHighSurrogate() ? 2 : 1;
    if (end < all.size()) {
        // Without this, setPlainText() would report a change and call this method again from
        // within itself.
        const QSignalBlocker silence(edit);
        QTextCursor cursor = edit->textCursor();
        // Setting the text loses the cursor's place, so it is put back, or at the new end if it
        // stood in the part cut off.
        const int place = std::min(cursor.position(), static_cast<int>(end));
        edit->setPlainText(all.left(end));
        cursor.setPosition(place);
        edit->setTextCursor(cursor);
    }
    char_count_label->setText(QString("%1/%2").arg(count).arg(MAX_PROMPT_CHARS));
    char_count_label->setStyleSheet(count < MAX_PROMPT_CHARS ? "color: gray; font-size: 10px;"
                                                             : "color: red; font-size: 10px;");
}

}

#include "moc_prompt_editor.cpp"
