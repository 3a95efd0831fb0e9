/*
 * Lets the user edit one block's parameters and writes them back only on saving. The constructor
 * fills the context, builds from it one form for the run state and one for all else, loads both
 * with the block's values and keeps what the fields then give as the untouched values. If an
 * element was picked on the screen, a background search supplies the search object. save() reads
 * both forms before it changes the block; Escape and the window's close button compare the fields
 * with the untouched values and ask before changes are lost.
 */
#include "editor/ui/dialogs/action_edit_dialog.h"

#include "editor/core/log/editor_log.h"
#include "editor/core/python/variables.h"
#include "editor/core/screen/screen_models.h"
#include "editor/core/screen/search_object_convertor.h"
#include "editor/core/session/tarvik_service.h"
#include "editor/core/texts/translation.h"
#include "editor/core/values/advanced_options.h"
#include "editor/core/values/wrap_search_object.h"
#include "editor/ui/expression/variable_drop_down.h"
#include "editor/ui/fields/field_label.h"
#include "editor/ui/fields/parameter_form.h"
#include "editor/ui/support/background.h"
#include "editor/ui/support/questions.h"
#include "editor/ui/widgets/event_filters.h"
#include "editor/ui/widgets/toggle_switch.h"

#include <QCloseEvent>
#include <QDialogButtonBox>
#include <QKeyEvent>
#include <QLabel>
#include <QPushButton>
#include <QScrollArea>
#include <QVBoxLayout>

namespace tarvik::editor {

struct ActionEditWizard::Parts
{
    ActionEditData data;
    ParameterWidgetContext context;
    ParameterForm *state = nullptr, *form = nullptr; // when the block runs, and all else
    QDialogButtonBox* buttons = nullptr;
    QPushButton* save = nullptr;
    QLabel* progress = nullptr;
    Background search;
    std::optional<ParameterValues> untouched; // what the fields gave before the user changed anything
    // Set just before accept(), so it stays false when the dialog is left without saving.
    bool run_after_save = false;
};

namespace {

// The label is tried first: from it to the value, or to the screen element when there is no value.
// If that raises a ValueError, the screen element is searched for with the reference instead.
// Other errors go on to the caller. screen_model must be set, which find_picked_element() checks
// beforehand.
SearchTarget lasting_search(const SearchObjectConvertor& convert, const CreateEventData& event)
{
    using enum Preference;
    if (event.label_model)
        try {
            return convert(event.value_model ? *event.value_model : *event.screen_model,
                           event.label_model.get(), WITHOUT_TEXT);
        } catch (const ValueError&) { // the label does not lead there
        }
    return convert(*event.screen_model, event.reference_model.get());
}

// Those of the block's run state, or all others.
ParameterTable parameters_of(const Block& block, bool of_state)
{
    ParameterTable some;
    // Called once with true and once with false, this puts every parameter into exactly one of the
    // two forms.
    for (const Parameter& parameter : block.type().parameters)
        if ((parameter.group == ACTION_STATE) == of_state)
            some.add(parameter);
    return some;
}

// "Open URL" as "open URL".
QString within_sentence(const QString& english)
{
    QStringList words = english.split(' ');
    // A word equal to its upper-case form is left alone, which also holds for a single capital:
    // "Click A URL" becomes "click A URL".
    for (QString& word : words)
        if (word != word.toUpper())
            word = word.toLower();
    return words.join(' ');
}

// "Edit send email action". A name that has no translation is an English one.
QString title_of(const ActionEditData& data)
{
    const QString english = QString::fromStdString(data.action_model->type().name);
    QString name = T("action_name", english.toUtf8());
    if (name == english)
        name = within_sentence(english);
    // Keeps the title from saying it twice: "Create Event" has become "create event" above, loses
    // its first 7 characters and gives "Create event action".
    if (data.create_event && name.startsWith("create "))
        name.remove(0, 7);
    return fill(data.create_event ? T("ActionEditWizard", "Create {} action")
                                  : T("ActionEditWizard", "Edit {} action"),
                {name});
}

QWidget* line()
{
    auto* line = new QFrame;
    line->setFixedHeight(1);
    line->setStyleSheet("background: palette(mid);");
    return line;
}

Screen screen_shown(const ActionEditData& data)
{
    try {
        return data.sc_model ? data.sc_model->image() : Screen();
    } catch (const RuntimeError&) { // none yet
        return {};
    }
}

Screen picked_part(const ActionEditData& data, const Screen& screen)
{
    if (screen.empty() || !data.create_event || !data.create_event->screen_model)
        return {};
    try {
        return data.create_event->screen_model->crop_box_from_image(screen);
    } catch (const std::exception& error) { // the screen has another size by now
        get_editor_logger("wizard").exception("Could not cut the picked element out of the screen.", error);
        return {};
    }
}

}

ActionEditWizard::ActionEditWizard(ActionEditData data, QWidget* parent)
    : QDialog(parent), parts_(new Parts{.data = std::move(data), .search = Background(this)})
{
    // All but a button that minimises it.
    setWindowFlags(Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint | Qt::WindowSystemMenuHint |
                   Qt::WindowCloseButtonHint | Qt::WindowMaximizeButtonHint | Qt::WindowStaysOnTopHint);
    setWindowTitle(title_of(parts_->data));
    setMinimumSize(800, 600);
    fill_context();
    auto* layout = new QVBoxLayout(this);
    layout->addLayout(create_status_row());
    layout->addWidget(line());
    layout->addWidget(create_form(), 1);
    layout->addWidget(line());
    layout->addWidget(create_buttons());
    // Otherwise the button box would make its first accept button the default, and Enter would
    // also run the block where "Save and Execute" is offered.
    parts_->save->setDefault(true);
    parts_->state->set_values(parts_->data.action_model->values());
    parts_->form->set_values(parts_->data.action_model->values());
    // Read back from the fields and not taken from the block, since a field may give a value in a
    // slightly different form, which is no change by the user.
    parts_->untouched = values();
    find_picked_element();
    parts_->form->focus_first();
}

// Defaulted here, where Parts is complete, since deleting it needs the full type.
ActionEditWizard::~ActionEditWizard() = default;

void ActionEditWizard::fill_context()
{
    const ActionEditData& data = parts_->data;
    ParameterWidgetContext& context = parts_->context;
    if (data.variables)
        context.variables = data.variables->mapping();
    context.cloud_client = data.cloud_client;
    context.secrets = data.secrets;
    if (data.tarvik_service)
        context.robot_type = data.tarvik_service->robot_type();
    context.action_model = data.action_model;
    context.locale_name = data.locale_name;
    context.locale_formats = data.locale_formats;
    context.image = screen_shown(data);
    // Cut out of the image set just above, so these two lines must keep their order.
    context.cropped_image = picked_part(data, context.image);
    context.set_group_visible(ACTION_STATE, true);
    context.set_group_visible(ADVANCED_OPTIONS, data.additional_options_visible);
}

QLayout* ActionEditWizard::create_status_row()
{
    const Block& block = *parts_->data.action_model;
    parts_->state =
        new ParameterForm(parameters_of(block, true), parts_->context, 0, QBoxLayout::LeftToRight);
    auto* row = new QHBoxLayout;
    row->setContentsMargins(FieldLabel::INDENTATION, 0, 0, 0);
    parts_->state->setSizePolicy(QSizePolicy::Maximum, QSizePolicy::Preferred);
    row->addWidget(parts_->state);
    row->addStretch();
    if (std::ranges::any_of(block.type().parameters, has_advanced_options)) {
        auto* additional = new ToggleSwitch(T("ActionEditPage", "Show additional settings"));
        // Set before the handler is connected, so that the first state doesn't count as a switch
        // by the user.
        additional->setChecked(parts_->data.additional_options_visible);
        row->addWidget(additional);
        on(additional, &ToggleSwitch::toggled, this,
           [this](bool is_on) { parts_->context.set_group_visible(ADVANCED_OPTIONS, is_on); });
    }
    return row;
}

QWidget* ActionEditWizard::create_form()
{
    parts_->form = new ParameterForm(parameters_of(*parts_->data.action_model, false), parts_->context);
    auto* page = new QWidget;
    auto* layout = new QVBoxLayout(page);
    layout->setContentsMargins(0, 8, 8, 8);
    // A form that grows takes all the spare height; otherwise the stretch below takes it and the
    // fields stay at the top. Both need setWidgetResizable(true), which lets the page fill the
    // area.
    layout->addWidget(parts_->form, grows(*parts_->form) ? 1 : 0);
    layout->addStretch(grows(*parts_->form) ? 0 : 1);
    auto* area = new QScrollArea;
    area->setFrameShape(QFrame::NoFrame);
    area->setWidgetResizable(true);
    area->setWidget(page);
    return area;
}

QWidget* ActionEditWizard::create_buttons()
{
    auto* buttons = parts_->buttons = new QDialogButtonBox;
    // The role does more than place the button: find_picked_element() disables those with
    // AcceptRole while it searches, so another button that saves would need that role too.
    auto add = [&](const char* text, QDialogButtonBox::ButtonRole role, auto handler) {
        auto* button = buttons->addButton(T("ActionEditPage", text), role);
        on(button, &QPushButton::clicked, this, handler);
        return button;
    };
    if (parts_->data.action_model->type().can_auto_execute)
        add("Save and Execute", QDialogButtonBox::AcceptRole, [this] { save(true); });
    parts_->save = add("Save", QDialogButtonBox::AcceptRole, [this] { save(false); });
    add("Cancel", QDialogButtonBox::RejectRole, [this] { reject(); });

    auto* row = new QWidget;
    auto* layout = new QHBoxLayout(row);
    layout->setContentsMargins({});
    layout->addWidget(parts_->progress = new QLabel);
    layout->addWidget(buttons, 1);
    return row;
}

// The element that the user picked on the screen becomes the search object of the new block. That may take a
// while, for it must be the only one that the search finds.
void ActionEditWizard::find_picked_element()
{
    const ActionEditData& data = parts_->data;
    const Parameter* parameter = data.action_model->search_object_parameter();
    if (!parameter || !data.tarvik_service || !data.create_event || !data.create_event->screen_model ||
        parts_->context.image.empty())
        return;
    // Asked of the main form, so the search object must not be a parameter of the run state.
    IValueWidget* field = parts_->form->field(parameter->name);
    auto set_busy = [this, field](bool is_busy, const QString& progress) {
        // While the search runs, neither this field nor a button that saves can be used, but
        // "Cancel" can.
        field->setDisabled(is_busy);
        parts_->progress->setText(progress);
        for (QAbstractButton* button : parts_->buttons->buttons())
            if (parts_->buttons->buttonRole(button) == QDialogButtonBox::AcceptRole)
                button->setDisabled(is_busy);
    };
    set_busy(true, T("ActionEditWizard", "Finding the element on the screen..."));
    // The work gets its own service, screen and event and doesn't capture the dialog, whose
    // widgets may be touched only in the thread of the user interface. The two functions after it
    // do use them.
    parts_->search.run(
        [service = data.tarvik_service, screen = parts_->context.image, event = *data.create_event] {
            return wrap_search_object(lasting_search(SearchObjectConvertor(service, screen), event));
        },
        [=, this](const ParameterValue& found) {
            set_busy(false, {});
            field->set_value(found);
            parts_->untouched = values();
        },
        [=](std::exception_ptr failure) {
            // The field and the buttons are freed in this case too, so that the user can choose an
            // object by hand and save.
            set_busy(false,
                     T("ActionEditWizard", "The element wasn't found again. Choose what to look for."));
            try {
                std::rethrow_exception(failure);
            } catch (const std::exception& error) {
                get_editor_logger("wizard").exception("No search object leads to the picked element.", error);
            }
        });
}

bool ActionEditWizard::run_after_save() const
{
    return parts_->run_after_save;
}

// Leads to an expression that could only fail, or be true whatever happens.
bool ActionEditWizard::refuses() const
{
    for (auto* input : findChildren<VariableDropDown*>()) {
        // A hidden input isn't asked, as the user couldn't get to it. Each input sets the text in
        // turn, so one without a refusal wipes an older message; the first with a refusal leaves
        // it standing and gets the focus.
        const QString refusal = input->isVisible() ? input->refusal() : QString();
        parts_->progress->setText(refusal);
        if (!refusal.isEmpty()) {
            input->setFocus();
            on(input, &VariableDropDown::text_changed, parts_->progress, &QLabel::clear);
            return true;
        }
    }
    return false;
}

// First all is read, so that a field that fails leaves the block as it was.
void ActionEditWizard::save(bool run_afterwards)
{
    if (refuses())
        return;
    Block& block = *parts_->data.action_model;
    // The state form is given the block's values and the main form the result of that, so that one
    // set of values covers both.
    const ParameterValues values = parts_->form->get_values(parts_->state->get_values(block.values()));
    for (const auto& [name, value] : values)
        if (value != block[name])
            block.set(name, value);
    // Must come before accept(), whose signals may lead at once to someone who asks
    // run_after_save().
    parts_->run_after_save = run_afterwards;
    accept();
}

// Of fields that can't be read as they stand, the user must have typed something.
std::optional<ParameterValues> ActionEditWizard::values() const
{
    try {
        return parts_->form->get_values(parts_->state->get_values(parts_->data.action_model->values()));
    } catch (const std::exception&) {
        return std::nullopt;
    }
}

// Escape and the button of the window may be pressed by mistake; "Cancel" says what it does.
bool ActionEditWizard::may_leave()
{
    // values() reads the forms in the same way as save(), so this compares what saving would
    // write. If a field has become unreadable, the result is empty, which differs from values that
    // could be read, and the question is asked.
    return values() == parts_->untouched ||
           questions().ask(this, {.title = T("ActionEditWizard", "Close without saving?"),
                                  .text = T("ActionEditWizard", "What you have changed here would be lost."),
                                  .buttons = QMessageBox::Discard | QMessageBox::Cancel,
                                  .preferred = QMessageBox::Cancel}) == QMessageBox::Discard;
}

void ActionEditWizard::keyPressEvent(QKeyEvent* event)
{
    // QDialog would close on Escape without a question, so that key is kept from it.
    if (event->key() != Qt::Key_Escape) // also with a modifier held down
        QDialog::keyPressEvent(event);
    else if (may_leave())
        reject();
}

void ActionEditWizard::closeEvent(QCloseEvent* event)
{
    // A close that comes from the window system is spontaneous, a call of close() in the code is
    // not. ignore() is what keeps the window open when the user decides to stay.
    if (!event->spontaneous() || may_leave()) // the editor itself closes it without a word
        QDialog::closeEvent(event);
    else
        event->ignore();
}

}

#include "moc_action_edit_dialog.cpp"
