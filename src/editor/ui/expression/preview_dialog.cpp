/*
 * Shows a long value in a window of its own, reached by a button that looks like a link.
 * set_preview stores a function and shows the button, a click runs the function in the background,
 * and its result opens a VariablePreviewDialog. clear_preview takes all this back. The button
 * starts hidden, so it appears only after set_preview.
 */
#include "editor/ui/expression/preview_dialog.h"

#include "editor/core/texts/translation.h"
#include "editor/ui/look/styles.h"

#include <QClipboard>
#include <QEvent>
#include <QGuiApplication>
#include <QHBoxLayout>
#include <QPlainTextEdit>

namespace tarvik::editor {

VariablePreviewDialog::VariablePreviewDialog(const QString& title, const QString& content, QWidget* parent)
    : QDialog(parent)
{
    setWindowTitle(title);
    setMinimumSize(400, 200);
    setMaximumSize(700, 500);
    resize(500, 300);

    auto* text = new QPlainTextEdit(content, this);
    text->setReadOnly(true);
    text->setLineWrapMode(QPlainTextEdit::NoWrap);
    auto* copy = new QPushButton(T("VariablePreviewDialog", "Copy"), this);
    auto* close = new QPushButton(T("VariablePreviewDialog", "Close"), this);

    auto* buttons = new QHBoxLayout;
    buttons->addStretch();
    buttons->addWidget(copy);
    buttons->addWidget(close);
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins(6, 6, 6, 6);
    layout->setSpacing(4);
    layout->addWidget(text);
    layout->addLayout(buttons);

    // The content is captured by value, since the reference passed to the constructor may be gone
    // when the button is clicked.
    on(copy, &QPushButton::clicked, this, [copy, content] {
        QGuiApplication::clipboard()->setText(content);
        copy->setText(T("VariablePreviewDialog", "Copied!"));
    });
    on(close, &QPushButton::clicked, this, &QDialog::accept);
}

ExpandPreviewButton::ExpandPreviewButton(QWidget* parent) : QPushButton(parent)
{
    retranslate();
    setFlat(true);
    setStyleSheet(STYLE_PREVIEW_LINK);
    setCursor(Qt::PointingHandCursor);
    setFocusPolicy(Qt::NoFocus); // the tab key leads on to the next field
    setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
    hide();
    on(this, &QPushButton::clicked, this, &ExpandPreviewButton::open_dialog);
}

void ExpandPreviewButton::retranslate()
{
    setText(T("ExpandPreviewButton", "Show full preview..."));
}

void ExpandPreviewButton::changeEvent(QEvent* event)
{
    if (event->type() == QEvent::LanguageChange)
        retranslate();
    QPushButton::changeEvent(event);
}

void ExpandPreviewButton::set_preview(MakeText make_text)
{
    // Only stored here; open_dialog calls it, so a preview that nobody opens costs nothing.
    make_text_ = std::move(make_text);
    show();
}

void ExpandPreviewButton::clear_preview()
{
    // Comes first, so that a text still being made doesn't open a dialog for a value that has been
    // cleared.
    background_.drop();
    make_text_ = nullptr;
    hide();
}

void ExpandPreviewButton::open_dialog()
{
    background_.run(make_text_, [this](const std::string& text) {
        auto* dialog = new VariablePreviewDialog(T("ExpandPreviewButton", "Value Preview"),
                                                 QString::fromStdString(text), parentWidget());
        // Nobody keeps a pointer to the dialog, and without this each one would live on, hidden,
        // until its parent is deleted. open returns at once, so the dialog can't be on the stack.
        dialog->setAttribute(Qt::WA_DeleteOnClose);
        dialog->open();
    });
}

}

#include "moc_preview_dialog.cpp"
