#pragma once

#include "editor/ui/fields/parameter_widget_context.h"
#include "editor/ui/fields/value_widget.h"

#include <map>

class ChoiceBox;
class FoldingSection;

// Edits a value of one of several kinds: the user chooses the kind, and below it stands what belongs to that.
class VariantsValueWidget final : public IValueWidget
{
public:
    VariantsValueWidget(const tarvik::editor::Parameter& parameter,
                        tarvik::editor::ParameterWidgetContext& context, int level);

    void set_value(const tarvik::editor::ParameterValue& value) override;
    tarvik::editor::ParameterValue get_value() const override;
    bool has_label() const override { return true; }

private:
    void show_variant(); // as chosen, with nothing entered yet
    void remember_fields();
    void fill_known_fields();

    const tarvik::editor::Parameter parameter_;
    tarvik::editor::ParameterWidgetContext& context_;
    const int level_;
    ChoiceBox* choice_; // among the places of the kinds; null for none of them
    FoldingSection* section_ = nullptr;
    IValueWidget* page_ = nullptr;
    tarvik::editor::ParameterValue given_; // which stays while no kind is chosen
    // Entered for the kinds that were shown before, by name and type.
    std::map<std::pair<std::string, const tarvik::editor::ValueType*>, tarvik::editor::ParameterValue>
        known_fields_;
};
