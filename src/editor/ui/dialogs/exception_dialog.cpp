#include "editor/ui/dialogs/exception_dialog.h"

#include "editor/core/texts/translation.h"
#include "editor/ui/support/guarded.h"

#include <QFontDatabase>
#include <QGridLayout>
#include <QPushButton>
#include <QScrollArea>

namespace tarvik::editor {

ExceptionDialog::ExceptionDialog(const QString& error, const QString& trace, QWidget* parent, bool can_retry)
    : QDialog(parent, Qt::Dialog | Qt::WindowStaysOnTopHint)
{
    setupUi(this);
    setMinimumWidth(width());
    error_text->setTextFormat(Qt::PlainText);
    error_text->setText(error);
    textarea->setPlainText(trace);
    if (!can_retry)
        buttons->setStandardButtons(QDialogButtonBox::Ok);
    on(additional_info, &QCheckBox::toggled, this, &ExceptionDialog::toggle_contents);
    on(buttons, &QDialogButtonBox::clicked, this, [this](QAbstractButton* button) {
        result_ = buttons->standardButton(button);
        accept();
    });
    toggle_contents(false);
}

void ExceptionDialog::add_way(const QString& text, std::function<void()> go)
{
    on(buttons->addButton(text, QDialogButtonBox::ActionRole), &QPushButton::clicked, this, std::move(go));
}

// Folded, the dialog is as high as what it says. It grows downwards, so nothing above the fold moves.
void ExceptionDialog::toggle_contents(bool is_unfolded)
{
    frame->setVisible(is_unfolded);
    verticalSpacer->changeSize(0, 0, QSizePolicy::Expanding,
                               is_unfolded ? QSizePolicy::Fixed : QSizePolicy::Expanding);
    layout()->invalidate();
    layout()->activate();
    resize(width(), layout()->totalHeightForWidth(width()));
}

ExceptionBox::ExceptionBox(const QString& trace, QWidget* parent)
    : QMessageBox(Critical, T("ExceptionBox", "Exception occurred"), {}, Ok, parent)
{
    auto* text = new QLabel(trace);
    text->setTextFormat(Qt::PlainText);
    text->setTextInteractionFlags(Qt::TextSelectableByMouse);
    text->setCursor(Qt::IBeamCursor);
    text->setAlignment(Qt::AlignLeft | Qt::AlignTop);
    QFont font("Monospace", 10);
    font.setStyleHint(QFont::TypeWriter);
    text->setFont(font);

    auto* area = new QScrollArea(this);
    area->setWidgetResizable(true);
    area->setMinimumSize(600, 300);
    area->setWidget(text);
    qobject_cast<QGridLayout*>(layout())->addWidget(area, 0, 1);
    exec();
}

}

#include "moc_exception_dialog.cpp"
