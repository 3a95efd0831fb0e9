/*
 * Two editable combo boxes for seconds, one for whole numbers and one for decimals, which share
 * the helpers for their list, their validator and their error. The validator limits what can be
 * typed, but it lets unfinished input stand, so both get_value() methods still have to parse the
 * text and may throw. In WaitTimeCombo the "Default" entry is itself the state: whether row 0
 * carries the DEFAULT data decides if no choice is allowed, and retranslate() derives the pattern
 * and the visible name from that.
 */
#include "editor/ui/widgets/wait_time_combo.h"

#include "editor/core/texts/translation.h"
#include "editor/ui/support/guarded.h"
#include "tarvik/base/errors.h"

#include <QEvent>
#include <QRegularExpressionValidator>

namespace tarvik::editor {

namespace {

constexpr const char* DEFAULT = "Default";

void accept(QComboBox& combo, const QString& pattern)
{
    // setValidator() does not delete the validator it replaces, which would otherwise stay a child
    // of the combo box until that goes.
    delete combo.validator();
    combo.setValidator(new QRegularExpressionValidator(QRegularExpression(pattern), &combo));
}

// What is typed stays as it is: Qt would make "120" of "12". A number from the list becomes the current
// entry, from which the arrow keys go on.
void offer_numbers(QComboBox& combo, const QStringList& numbers)
{
    combo.setEditable(true);
    combo.setCompleter(nullptr);
    combo.setInsertPolicy(QComboBox::NoInsert);
    combo.addItems(numbers);
    on(&combo, &QComboBox::editTextChanged, &combo, [&combo](const QString& text) {
        // On the way to "12" the text "1" is found and becomes current; "12" itself is not in the
        // list and simply stays as text.
        if (const int entry = combo.findText(text); entry >= 0)
            combo.setCurrentIndex(entry);
    });
}

ValueError not_a_number(const QString& text)
{
    return ValueError("'" + text.toStdString() + "' is no number of seconds.");
}

}

WaitTimeCombo::WaitTimeCombo(QWidget* parent) : QComboBox(parent)
{
    offer_numbers(*this, {"0", "1", "2", "3", "4", "5", "10", "15", "20", "30", "60", "120", "300", "600"});
    retranslate();
}

bool WaitTimeCombo::is_default_allowed() const
{
    // The data is not translated, so this holds in each language.
    return itemData(0).toString() == DEFAULT;
}

void WaitTimeCombo::set_default_allowed(bool is_allowed)
{
    if (is_allowed == is_default_allowed())
        return;
    if (is_allowed) {
        // The text stays empty until retranslate() below fills in the name; the data must be there
        // first, as that method looks for it.
        insertItem(0, QString(), DEFAULT);
        setCurrentIndex(0);
    } else {
        // The entry is about to go, so a combo box that stands on it moves to 30 seconds first. A
        // number that was chosen is kept.
        if (!get_value())
            setCurrentIndex(findText("30"));
        removeItem(0);
    }
    retranslate();
}

std::optional<int> WaitTimeCombo::get_value() const
{
    if (is_default_allowed() && currentText() == itemText(0))
        return {};
    bool is_number = false;
    const int seconds = currentText().toInt(&is_number);
    if (!is_number)
        throw not_a_number(currentText());
    return seconds;
}

void WaitTimeCombo::set_value(std::optional<int> seconds)
{
    if (seconds)
        setCurrentText(QString::number(*seconds));
    else
        setCurrentIndex(findData(DEFAULT));
}

void WaitTimeCombo::changeEvent(QEvent* event)
{
    if (event->type() == QEvent::LanguageChange)
        retranslate();
    QComboBox::changeEvent(event);
}

void WaitTimeCombo::retranslate()
{
    // An optional digit up to 5 and one or two more digits reach from 0 to 599, and 600 is added
    // by itself. "700" does not fit.
    const QString seconds = "[0-5]?\\d{1,2}|600";
    if (!is_default_allowed())
        return accept(*this, seconds);
    const QString name = T("WaitTimeCombo", "Default");
    // The name is escaped because a translation may hold characters that mean something in a
    // pattern.
    accept(*this, QRegularExpression::escape(name) + "|" + seconds);
    setItemText(0, name);
}

WaitAfterCombo::WaitAfterCombo(QWidget* parent) : QComboBox(parent)
{
    offer_numbers(*this, {"0.1", "0.3", "0.5", "1.0", "2.0", "4.0", "5.0", "10.0", "15.0", "30.0", "60.0",
                          "120.0", "300.0", "600.0"});
    accept(*this,
           "[0-5]?\\d{1,2}([.,]\\d?)?|600([.,]0?)?"); // whatever the language writes between the digits
}

double WaitAfterCombo::get_value() const
{
    bool is_number = false;
    const double seconds = currentText().replace(',', '.').toDouble(&is_number);
    if (!is_number)
        throw not_a_number(currentText());
    return seconds;
}

void WaitAfterCombo::set_value(double seconds)
{
    // The text must look like the entries of the list to be found there: 0.3 gives "0.3", while 2
    // gives "2" and needs the ".0".
    const QString text = QLocale::c().toString(seconds, 'f', QLocale::FloatingPointShortest);
    setCurrentText(text.contains('.') ? text : text + ".0");
}

}

#include "moc_wait_time_combo.cpp"
