#pragma once

#include "editor/ui/expression/variable_drop_down.h"

#include "editor/ui/support/background.h"
#include "tarvik/record/value.h"

#include <set>

class QPushButton;

namespace tarvik::editor {

// A line that gives a variable its value: a name, an expression, and a button that confirms.
class VariableAssignWidget : public QWidget
{
    Q_OBJECT

public:
    explicit VariableAssignWidget(QWidget* parent = nullptr);

    // Name, expression and prompts, as values::new_assignment makes them.
    Value get_edit_value() const;
    void set_edit_value(const Value& assignment);

    void set_cloud_client(std::shared_ptr<CloudClient> client);
    void set_view_visibility(bool show_confirm_button = true, bool llm_button = true);
    void update_auto_completer_variables(const PyRef& variables);
    void set_status_error(const QString& text); // why the variable could not be set

Q_SIGNALS:
    void update_variables(); // asks the owner for fresh variables
    void set_variable_signal(const QString& name, const PyRef& value);

protected:
    void changeEvent(QEvent* event) override;

private:
    void retranslate();
    void check_name();
    void update_confirm();
    void confirm();

    VariableDropDown *name_, *expression_;
    QPushButton* confirm_;
    std::optional<PyRef> variables_;
    std::set<std::string> known_names_;
    Background reading_{this}, evaluation_{this};
};

}
