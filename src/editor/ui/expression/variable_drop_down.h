#pragma once

#include "editor/ui/expression/line_edit_plain_text.h"
#include "editor/ui/look/status_label.h"

#include "editor/ui/expression/expression_check.h"

#include <memory>

namespace tarvik {
class CloudClient;
}

namespace tarvik::editor {

inline constexpr const char* SECRET_MASK = "********";

// The input for expressions. Users see and type "Hello $name"; `text` and `set_text` speak the language of
// scripts, sentence('Hello ', name). What it is worth appears below it while they type, worked out in the
// background.
class VariableDropDown : public QWidget
{
    Q_OBJECT

public:
    explicit VariableDropDown(QWidget* parent = nullptr, bool enable_autocomplete = true);
    ~VariableDropDown() override;

    // As scripts have it. What was set comes back letter for letter unless the user changed it.
    QString text() const;
    void set_text(const QString& script);
    QString raw_text() const; // as it stands in the field
    void set_raw_text(const QString& text);

    // A mapping from names to values. It is not copied: each check reads what it holds by then.
    void set_variables(const PyRef& variables);

    void set_output_wrapper(OutputWrapper wrapper);

    void set_secret(bool is_secret); // no value is shown

    // Where a text can't be meant: a condition would be true whatever happens, and a loop over the word
    // "items" would go through its letters.
    enum class Wanted
    {
        ANYTHING,
        CONDITION,
        VARIABLE
    };
    void set_wanted(Wanted wanted);
    // Why what the user has typed can't be meant so, with the form that probably was; empty when it can.
    QString refusal() const;

    // Of the text as it stands now; nothing while that is still being worked out.
    const std::optional<ExpressionResult>& result() const;

    void set_status_text(const QString& text, StatusLabelStyleState style = StatusLabelStyleState::NOTE);
    void set_status_visibility(bool is_visible);
    void set_status_enabled(bool is_enabled); // whether results are shown

    void set_placeholder(const QString& text);

    // The AI service writes expressions too; what it was asked is kept with them.
    void set_cloud_client(std::shared_ptr<CloudClient> client);
    void set_llm_view_visibility(bool is_visible = true);
    QString get_llm_prompt() const;
    void set_llm_prompt(const QString& prompt);

    LineEditPlainText* line_edit() const;

Q_SIGNALS:
    void text_changed();     // by the user
    void update_variables(); // asks the owner for fresh variables
    void status_updated();   // there is a new result
    void enter_key_pressed();

protected:
    void changeEvent(QEvent* event) override;

private:
    struct Parts;
    std::unique_ptr<Parts> parts_;
};

}
