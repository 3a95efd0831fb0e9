/*
 * Shows a choice of kinds and below it a page of fields for the chosen one, built anew at each
 * change. The choice holds the place of a kind in parameter_.choices, and its change signal runs
 * show_variant, which saves what was entered on the old page and replaces it. When the user made
 * the choice, fill_known_fields then carries matching entries over to the new page. set_value
 * takes the first step but not the second, as it brings its own value.
 */
#include "editor/ui/fields/variants_widget.h"

#include "editor/core/texts/translation.h"
#include "editor/core/values/primitive.h"
#include "editor/core/values/secret_store.h"
#include "editor/ui/fields/choice_box.h"
#include "editor/ui/fields/field_label.h"
#include "editor/ui/fields/folding_section.h"
#include "editor/ui/fields/make_value_widget.h"
#include "editor/ui/support/guarded.h"

#include <QVBoxLayout>

namespace tarvik::editor {

namespace {

// The 27th field is not the 27th button.
constexpr std::string_view COUNTED_IN_KIND = "element_index";

// A secret is a text to the user.
const ValueType* shown_as(const ValueType& type)
{
    // Types are compared by address, so each must be one shared object.
    const bool is_text = &type == &values::hidden_text() || &type == &values::vault_entry() ||
                         &type == &values::text_or_none();
    return is_text ? &values::text() : &type;
}

// Goes down through nested fields, so a hidden text deep inside a value is found too.
bool holds_hidden_text(const ParameterValue& value)
{
    return &value.type() == &values::hidden_text() ||
           std::ranges::any_of(value.fields(), holds_hidden_text, &ParameterValues::Entry::second);
}

QString variant_text(const std::string& label)
{
    return T("variant_name", label.c_str());
}

}

VariantsValueWidget::VariantsValueWidget(const Parameter& parameter, ParameterWidgetContext& context,
                                         int level)
    : parameter_(parameter), context_(context), level_(level), choice_(new ChoiceBox)
{
    choice_->add(variant_text(parameter.optional ? " -- None --" : " -- Select --"), nullptr);
    for (std::size_t i = 0; i < parameter.choices.size(); ++i)
        choice_->add(variant_text(parameter.choices[i].label), i);
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->addWidget(section_ = new FoldingSection(parameter, level, choice_));
    setFocusProxy(choice_);
    // On a choice by the user Qt sends currentIndexChanged before activated, so the new page
    // exists when fill_known_fields runs. A choice made in code sends just the first.
    on(choice_, &QComboBox::currentIndexChanged, this, &VariantsValueWidget::show_variant);
    on(choice_, &QComboBox::activated, this, &VariantsValueWidget::fill_known_fields); // by the user only
}

// What the user entered: the defaults belong to their kind. Hidden texts are left out, as only saving brings
// them into the vault.
void VariantsValueWidget::remember_fields()
{
    if (!page_)
        return;
    const NewSecrets left_out;
    // A fresh value of the same type supplies the defaults to compare with. If a field starts at 5
    // and still holds 5, it isn't remembered, and the next kind shows its own default.
    const ParameterValue value = page_->get_value(), untouched(value.type());
    for (const Parameter& field : value.type().fields())
        if (const ParameterValue& entered = value[field.name];
            field.name != COUNTED_IN_KIND && entered != untouched[field.name] && !holds_hidden_text(entered))
            known_fields_.insert_or_assign({field.name, field.type}, entered);
}

// A text that becomes a button keeps its label.
void VariantsValueWidget::fill_known_fields()
{
    if (!page_)
        return;
    // Starts from the new page's own value, so fields without a remembered entry keep their
    // defaults. An entry fits when both name and type agree.
    ParameterValue value = page_->get_value();
    for (const Parameter& field : value.type().fields())
        if (const auto known = known_fields_.find({field.name, field.type}); known != known_fields_.end())
            value.fields().set(field.name, known->second);
    if (!value.type().fields().empty())
        page_->set_value(value);
}

void VariantsValueWidget::show_variant()
{
    // Must come first, as it reads the page that is about to be replaced.
    remember_fields();
    page_ = nullptr;
    // Null, or a content that isn't a place among the kinds, leaves the section without a body and
    // page_ null. get_value depends on that.
    if (!choice_->content().is(Value::Kind::integer))
        return section_->set_body(nullptr);
    Parameter variant = parameter_.choices.at(static_cast<std::size_t>(choice_->content().as_integer()));
    // The choice already shows this label, so the copy for the page goes without it.
    variant.label.clear();
    page_ = make_value_widget(variant, context_, level_);
    if (page_->has_label())
        return section_->set_body(page_);
    auto* row = new QWidget; // a single field stands below the choice
    auto* layout = new QHBoxLayout(row);
    layout->setContentsMargins({});
    layout->setSpacing(0);
    layout->addWidget(new FieldLabel({}, {}, level_ + 1));
    layout->addWidget(page_);
    section_->set_body(row);
}

void VariantsValueWidget::set_value(const ParameterValue& value)
{
    // Kept for a type that none of the kinds matches: there is no page then, and get_value hands
    // this value back unchanged.
    given_ = value;
    if (value.is_null())
        return choice_->select(nullptr);
    const auto variant = std::ranges::find(parameter_.choices, shown_as(value.type()), &Parameter::type);
    if (variant == parameter_.choices.end())
        return choice_->select(value.text());
    // Selecting runs show_variant through the signal, and that creates the page_ used next. If the
    // kind was selected already, no signal comes and the existing page takes the value.
    choice_->select(variant - parameter_.choices.begin());
    page_->set_value(value);
}

ParameterValue VariantsValueWidget::get_value() const
{
    if (page_)
        return page_->get_value();
    return choice_->content().is_null() ? ParameterValue() : given_;
}

}
