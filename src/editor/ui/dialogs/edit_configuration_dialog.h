#pragma once

#include "ui_configuration_editor.h"

#include <QDialog>

// The credentials of the cloud service and the runtime's settings.
class EditConfigurationDialog : public QDialog, public Ui_configuration_editor_dialog
{
    Q_OBJECT

public:
    explicit EditConfigurationDialog(QWidget* parent = nullptr);

protected:
    void changeEvent(QEvent* event) override;

private:
    void retranslate();
};
