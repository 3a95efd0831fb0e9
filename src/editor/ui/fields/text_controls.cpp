/*
 * Builds three controls for text: a line that can be locked as a secret, a large text area and a
 * label that only shows. Their closures capture the widgets by pointer, so the widgets hold the
 * state between a write and the next read. Values that aren't text are shown in their printed form
 * and come back as text.
 */
#include "editor/core/resources/resource_paths.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/fields/control.h"
#include "editor/ui/fields/field_label.h"
#include "editor/ui/look/tinted_icons.h"
#include "editor/ui/support/guarded.h"

#include <QHBoxLayout>
#include <QLabel>
#include <QLineEdit>
#include <QTextEdit>
#include <QToolButton>

namespace tarvik::editor {

namespace {

QString shown(const Value& value)
{
    return QString::fromStdString(value.is_text() ? value.as_text() : printed(value));
}

// The raw text: `toPlainText` makes ordinary blanks out of those that hold words together.
std::string text_of(const QTextEdit& edit)
{
    // Raw text separates paragraphs and lines with Unicode separators of their own. Both become a
    // newline here, so two paragraphs "a" and "b" give "a\nb".
    QString text = edit.document()->toRawText();
    text.replace(QChar::ParagraphSeparator, '\n').replace(QChar::LineSeparator, '\n');
    return text.toStdString();
}

}

// A line, with a lock where the text may be a secret.
Control text_control(const Parameter& parameter, ParameterWidgetContext&)
{
    auto* widget = new QWidget;
    auto* line = new QLineEdit;
    auto* lock = new QToolButton;
    line->setPlaceholderText(placeholder(parameter));
    lock->setIcon(get_themed_icon(Rc_IconsPaths::LOCK));
    lock->setToolTip(T("HideableStringWidget", "Mark as secret"));
    lock->setCheckable(true);
    // A hidden lock still counts: if a secret is written into such a field, the lock is checked
    // and the text reads back as a secret.
    if (!hint(parameter, "can_be_secret").truth())
        lock->hide();
    auto* layout = new QHBoxLayout(widget);
    layout->setContentsMargins({});
    layout->setSpacing(4);
    layout->addWidget(line);
    layout->addWidget(lock);
    widget->setFocusProxy(line);
    // Connected before the lock gets its first state, since the signal is what masks the line. An
    // unchecked lock sends none, and the line starts out readable anyway.
    on(lock, &QToolButton::toggled, line,
       [line](bool is_secret) { line->setEchoMode(is_secret ? QLineEdit::Password : QLineEdit::Normal); });
    const bool is_secret_at_first = hint(parameter, "default_secret_state").truth();
    lock->setChecked(is_secret_at_first);

    return {.widget = widget,
            .read = [=]() -> Value {
                std::string text = line->text().toStdString();
                // An empty text stays a plain value even when the lock is on.
                return lock->isChecked() && !text.empty() ? Value(Secret(text)) : Value(text);
            },
            .write =
                [=](const Value& value) {
                    const bool is_secret = value.is(Value::Kind::secret);
                    // A plain text also gets locked where the field is secret by default, and then
                    // reads back as a secret. The lock comes before the text, so the line is
                    // already masked when the secret arrives.
                    lock->setChecked(is_secret || is_secret_at_first);
                    line->setText(is_secret ? QString::fromStdString(value.as_secret().plain_text())
                                            : shown(value));
                }};
}

Control text_area_control(const Parameter& parameter, ParameterWidgetContext&)
{
    auto* edit = new QTextEdit;
    edit->setAcceptRichText(false);
    // Tab leads to the next field instead of going into the text.
    edit->setTabChangesFocus(true);
    edit->setPlaceholderText(placeholder(parameter));
    edit->setMinimumHeight(6 * edit->fontMetrics().lineSpacing());
    return {.widget = edit,
            .read = [=] { return text_of(*edit); },
            .write = [=](const Value& value) { edit->setPlainText(shown(value)); },
            .is_large = true};
}

Control label_control(const Parameter&, ParameterWidgetContext&)
{
    auto* label = new QLabel;
    // Without this, Qt would guess the format and render a text such as "<b>x</b>" as markup.
    label->setTextFormat(Qt::PlainText);
    label->setWordWrap(true);
    label->setMinimumHeight(field_height());
    return {.widget = label,
            .read = [=] { return label->text().toStdString(); },
            .write = [=](const Value& value) { label->setText(shown(value)); }};
}

}
