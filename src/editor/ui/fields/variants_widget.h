#pragma once

#include "editor/ui/fields/parameter_widget_context.h"
#include "editor/ui/fields/value_widget.h"

#include <map>

namespace tarvik::editor {

class ChoiceBox;
class FoldingSection;

// Edits a value of one of several kinds: the user chooses the kind, and below it stands what belongs to that.
class VariantsValueWidget final : public IValueWidget
{
public:
    VariantsValueWidget(const Parameter& parameter, ParameterWidgetContext& context, int level);

    void set_value(const ParameterValue& value) override;
    ParameterValue get_value() const override;
    bool has_label() const override { return true; }

private:
    void show_variant(); // as chosen, with nothing entered yet
    void remember_fields();
    void fill_known_fields();

    const Parameter parameter_;
    ParameterWidgetContext& context_;
    const int level_;
    ChoiceBox* choice_; // among the places of the kinds; null for none of them
    FoldingSection* section_ = nullptr;
    IValueWidget* page_ = nullptr;
    ParameterValue given_; // which stays while no kind is chosen
    // Entered for the kinds that were shown before, by name and type.
    std::map<std::pair<std::string, const ValueType*>, ParameterValue> known_fields_;
};

}
