#include "editor/ui/dialogs/input_form_dialog.h"

namespace {

constexpr QRgb WHITE = qRgb(255, 255, 255);
constexpr QRgb BLACK = qRgb(0, 0, 0);
constexpr QRgb GREY = qRgb(127, 127, 127);

struct Colour
{
    QPalette::ColorRole role;
    QRgb enabled;
    QRgb disabled;
};

constexpr Colour COLOURS[] = {
    {QPalette::WindowText, BLACK, GREY},
    {QPalette::Button, WHITE, WHITE},
    {QPalette::Light, WHITE, WHITE},
    {QPalette::Midlight, WHITE, WHITE},
    {QPalette::Dark, GREY, GREY},
    {QPalette::Mid, qRgb(170, 170, 170), qRgb(170, 170, 170)},
    {QPalette::Text, BLACK, GREY},
    {QPalette::BrightText, WHITE, WHITE},
    {QPalette::ButtonText, BLACK, GREY},
    {QPalette::Base, WHITE, WHITE},
    {QPalette::Window, WHITE, WHITE},
    {QPalette::Shadow, BLACK, BLACK},
    {QPalette::AlternateBase, WHITE, WHITE},
    {QPalette::ToolTipBase, qRgb(255, 255, 220), qRgb(255, 255, 220)},
    {QPalette::ToolTipText, BLACK, BLACK},
    {QPalette::PlaceholderText, qRgba(0, 0, 0, 127), qRgba(127, 127, 127, 127)},
#if QT_VERSION >= QT_VERSION_CHECK(6, 6, 0)
    {QPalette::Accent, WHITE, WHITE},
#endif
};

QPalette paper()
{
    QPalette palette;
    for (const Colour& colour : COLOURS) {
        palette.setColor(colour.role, QColor::fromRgba(colour.enabled));
        palette.setColor(QPalette::Disabled, colour.role, QColor::fromRgba(colour.disabled));
    }
    return palette;
}

}

InputFormDialog::InputFormDialog(QWidget* parent) : QDialog(parent)
{
    setupUi(this);
    setPalette(paper());
}

#include "moc_input_form_dialog.cpp"
