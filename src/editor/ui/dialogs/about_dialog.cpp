/*
 * Fills the labels of its form with the version and the product's texts, once, when the dialog is
 * built.
 */
#include "editor/ui/dialogs/about_dialog.h"

#include "editor/core/resources/resource_paths.h"
#include "editor/core/texts/product_info.h"
#include "tarvik/base/version.h"

namespace tarvik::editor {

AboutDialog::AboutDialog(QWidget* parent) : QDialog(parent)
{
    setupUi(this);
    // Lightness runs from 0 to 255, so below 128 the window is dark and gets the inverse logo.
    if (palette().color(QPalette::Window).lightness() < 128)
        logoLabel->setPixmap(QPixmap(Rc_LogosPaths::TARVIK_LOGO_V01_INVERSE_FULLCOLOUR_RGB));
    version_label->setText(VERSION);
    features_label->setText(with_product_info(features_label->text()));
    copyright_label->setText(with_product_info(copyright_label->property("template").toString()));
}

}

#include "moc_about_dialog.cpp"
