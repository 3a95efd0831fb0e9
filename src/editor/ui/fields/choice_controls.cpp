/*
 * Makes the controls in which the user picks from a set of values. Those with a ChoiceBox share
 * control_of(), whose closures pass values straight to and from the box. Several members at once
 * need a MultiComboBox and a list that runs parallel to its items, while encodings use an editable
 * box whose text is the value itself. The closures hold plain pointers to the widgets, so they may
 * run only while the widget lives.
 */
#include "editor/core/block/states.h"
#include "editor/core/texts/translation.h"
#include "editor/core/values/choices.h"
#include "editor/ui/fields/choice_box.h"
#include "editor/ui/fields/control.h"
#include "editor/ui/fields/member_texts.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/widgets/multi_combo_box.h"
#include "tarvik/base/text.h"

namespace tarvik::editor {

namespace {

Control control_of(ChoiceBox* box)
{
    return {.widget = box,
            .read = [=] { return box->content(); },
            .write = [=](const Value& value) { box->select(value); }};
}

const MembersType& members_type(const Parameter& parameter)
{
    // The cast of a reference throws std::bad_cast for another kind of type, and the type must not
    // be null here.
    return dynamic_cast<const MembersType&>(*parameter.type);
}

}

Control run_state_control(const Parameter&, ParameterWidgetContext&)
{
    auto* box = new ChoiceBox;
    for (const EnumType::Member& state : enum_type(EnableState{}).members)
        box->add(T("EnableStateEnum", state.value.as_text().c_str()), state.value);
    return control_of(box);
}

Control choice_control(const Parameter& parameter, ParameterWidgetContext&)
{
    auto* box = new ChoiceBox;
    const MembersType& type = members_type(parameter);
    for (const EnumType::Member& member : type.members().members)
        box->add(member_text(type.members(), member), type.content(member));
    return control_of(box);
}

// Several members at once. None of them: nothing.
Control flags_control(const Parameter& parameter, ParameterWidgetContext&)
{
    auto* box = new MultiComboBox;
    const MembersType& type = members_type(parameter);
    ValueList contents;
    for (const EnumType::Member& member : type.members().members) {
        box->addItem(member_text(type.members(), member));
        // The content of a single member is a list too. Its first entry is kept, so that
        // contents[i] belongs to item i.
        contents.push_back(type.content(member).as_list().front());
    }
    return {.widget = box,
            .read = [=]() -> Value {
                ValueList ticked;
                for (int i = 0; i < box->count(); ++i)
                    if (box->itemChecked(i))
                        ticked.push_back(contents[static_cast<std::size_t>(i)]);
                // With the first and third item ticked this gives a list of two, in the order of
                // the items and not of the clicks.
                return ticked.empty() ? Value() : Value(std::move(ticked));
            },
            .write =
                [=](const Value& value) {
                    const ValueList& ticked = value.as_list();
                    // Each item is set either way, so ticks left from an earlier value go away.
                    for (int i = 0; i < box->count(); ++i)
                        box->setItemChecked(
                            i, std::ranges::count(ticked, contents[static_cast<std::size_t>(i)]));
                }};
}

Control encoding_control(const Parameter&, ParameterWidgetContext& context)
{
    static const std::pair<std::vector<std::string>, std::vector<const char*>> USUAL[]{
        {{"cs", "cz", "sk", "pl"}, {"cp1250", "iso-8859-2"}},
        {{"de"}, {"cp1252", "iso-8859-1"}},
    };
    auto* box = new QComboBox;
    box->setEditable(true);
    box->addItems({"utf-8", "utf-16", "ascii"});
    // Part of the locale name is enough: "de_DE" becomes "de_de", which contains "de" and so adds
    // cp1252 and iso-8859-1 to the three encodings above.
    const std::string locale = ascii_lower(context.locale_name);
    for (const auto& [languages, encodings] : USUAL)
        if (std::ranges::any_of(
                languages, [&](const std::string& language) { return locale.find(language) != locale.npos; }))
            for (const char* encoding : encodings)
                box->addItem(encoding);
    return {.widget = box,
            .read = [=] { return box->currentText().toStdString(); },
            .write = [=](const Value& value) { box->setEditText(QString::fromStdString(value.as_text())); }};
}

Control loop_type_control(const Parameter&, ParameterWidgetContext&)
{
    auto* box = new ChoiceBox;
    box->add(T("LoopWhileRunTypeWidget", "Repeat while condition is met"), false);
    box->add(T("LoopWhileRunTypeWidget", "Repeat while condition is met (Run at least once)"), true);
    return control_of(box);
}

// A path on the other machine is only asked for where a file gets one.
Control transfer_type_control(const Parameter&, ParameterWidgetContext& context)
{
    auto* box = new ChoiceBox;
    // The context is captured by reference and used at each change, so it must outlive the box.
    auto tell = [box, &context] {
        context.set_group_visible("$transfer-type->on_change", box->content() != Value("Clipboard-Only"));
    };
    box->add(T("TransferFileType", "Via clipboard"), "Clipboard");
    box->add(T("TransferFileType", "Via shared folder"), "Shared Folder");
    box->add(T("TransferFileType", "To clipboard only"), "Clipboard-Only");
    // Connected after the items are there, because adding the first one already changes the index.
    // The call below then reports the state at the start, in which "Clipboard" is current and the
    // group is visible.
    on(box, &QComboBox::currentIndexChanged, box, tell);
    tell();
    return control_of(box);
}

}
