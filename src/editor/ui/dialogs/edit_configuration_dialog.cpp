#include "editor/ui/dialogs/edit_configuration_dialog.h"

#include "editor/core/texts/product_info.h"

#include <QEvent>

using namespace tarvik::editor;

EditConfigurationDialog::EditConfigurationDialog(QWidget* parent) : QDialog(parent)
{
    setupUi(this);
    retranslate();
}

void EditConfigurationDialog::changeEvent(QEvent* event)
{
    if (event->type() == QEvent::LanguageChange)
        retranslate();
    QDialog::changeEvent(event);
}

void EditConfigurationDialog::retranslate()
{
    retranslateUi(this);
    label->setText(with_product_info(label->text()));
}

#include "moc_edit_configuration_dialog.cpp"
