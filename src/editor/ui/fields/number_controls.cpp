#include "editor/core/texts/translation.h"
#include "editor/ui/fields/choice_box.h"
#include "editor/ui/fields/control.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/widgets/decimal_box.h"
#include "editor/ui/widgets/toggle_switch.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/robot/waiting.h"

#include <QHBoxLayout>

namespace tarvik::editor {

namespace {

constexpr int LARGEST = 1 << 30;
constexpr double LARGEST_DECIMAL = 1e300;

int shown(std::int64_t number)
{
    return static_cast<int>(std::clamp<std::int64_t>(number, -LARGEST, LARGEST));
}

}

Control number_control(const Parameter&, ParameterWidgetContext&)
{
    auto* box = new QSpinBox;
    box->setRange(-LARGEST, LARGEST);
    return {.widget = box,
            .read = [=] { return box->value(); },
            .write = [=](const Value& value) { box->setValue(shown(value.as_integer())); }};
}

Control decimal_control(const Parameter&, ParameterWidgetContext&)
{
    auto* box = new DecimalBox;
    box->setRange(-LARGEST_DECIMAL, LARGEST_DECIMAL);
    box->setDecimals(3);
    box->setSingleStep(0.1);
    return {.widget = box,
            .read = [=] { return box->value(); },
            .write = [=](const Value& value) { box->setValue(value.as_number()); }};
}

Control switch_control(const Parameter&, ParameterWidgetContext&)
{
    auto* control = new ToggleSwitch;
    return {.widget = control,
            .read = [=] { return control->isChecked(); },
            .write = [=](const Value& value) { control->setChecked(value.truth()); }};
}

// How long to wait after an input. Whole numbers are seconds; where the user chose milliseconds, the value is
// a decimal one, even a round one.
Control wait_control(const Parameter&, ParameterWidgetContext&)
{
    static const Value USUAL = AnyMember{&enum_type(IMPLICIT_WAIT), 0};
    constexpr int SECONDS = 0, MILLISECONDS = 1;

    auto* widget = new QWidget;
    auto* kind = new ChoiceBox;
    auto* number = new QSpinBox;
    kind->add(T("WaitTimeWidget", "Default"), USUAL);
    kind->add(T("WaitTimeWidget", "Disabled"), false);
    kind->add(T("WaitTimeWidget", "Seconds"), SECONDS);
    kind->add(T("WaitTimeWidget", "Milliseconds"), MILLISECONDS);
    number->setRange(0, LARGEST);
    number->hide();
    auto* layout = new QHBoxLayout(widget);
    layout->setContentsMargins({});
    layout->addWidget(kind, 1);
    layout->addWidget(number, 1);
    widget->setFocusProxy(kind);
    on(kind, &QComboBox::currentIndexChanged, number,
       [=] { number->setVisible(kind->content().is(Value::Kind::integer)); });

    return {.widget = widget,
            .read = [=]() -> Value {
                if (kind->content() == Value(SECONDS))
                    return number->value();
                return kind->content() == Value(MILLISECONDS) ? Value(number->value() / 1000.0)
                                                              : kind->content();
            },
            .write =
                [=](const Value& value) {
                    if (value.is(Value::Kind::integer)) {
                        kind->select(SECONDS);
                        number->setValue(shown(value.as_integer()));
                    } else if (value.is(Value::Kind::real)) {
                        kind->select(MILLISECONDS);
                        number->setValue(shown(std::llround(value.as_number() * 1000)));
                    } else if (kind->is_offered(value))
                        kind->select(value);
                    else if (value == Value(true)) // the same to a robot
                        kind->select(USUAL);
                    else
                        throw ValueError("Invalid value " + printed(value));
                }};
}

}
