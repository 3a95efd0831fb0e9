#include "editor/ui/expression/variable_drop_down.h"

#include "editor/ui/look/styles.h"
#include "editor/ui/support/guarded.h"

#include <QLabel>
#include <QVBoxLayout>

using namespace tarvik::editor;

const char* style_sheet(StatusLabelStyleState state)
{
    switch (state) {
    case StatusLabelStyleState::ERROR:
        return STATUS_LABEL_STYLE_ERROR;
    case StatusLabelStyleState::NOTE:
        return STATUS_LABEL_STYLE_NOTE;
    case StatusLabelStyleState::SUCCESS:
        return STATUS_LABEL_STYLE_SUCCESS;
    default:
        return STATUS_LABEL_STYLE_DEF;
    }
}

struct VariableDropDown::Parts
{
    LineEditPlainText* line_edit;
    QLabel* status;
    std::optional<ExpressionResult> result;
    std::optional<PyRef> variables;
    OutputWrapper wrapper;
    QString llm_prompt;
    bool is_secret = false, is_status_enabled = true;
};

VariableDropDown::VariableDropDown(QWidget* parent, bool) : QWidget(parent), parts_(new Parts)
{
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->setSpacing(2);
    layout->addWidget(parts_->line_edit = new LineEditPlainText(this));
    layout->addWidget(parts_->status = new QLabel(this));
    parts_->status->setTextFormat(Qt::PlainText);
    parts_->status->setWordWrap(true);
    parts_->status->hide();
    setFocusProxy(parts_->line_edit);
    on(parts_->line_edit, &QTextEdit::textChanged, this, &VariableDropDown::text_changed);
}

VariableDropDown::~VariableDropDown() = default;

QString VariableDropDown::text() const
{
    return raw_text();
}

void VariableDropDown::set_text(const QString& script)
{
    set_raw_text(script);
}

QString VariableDropDown::raw_text() const
{
    return parts_->line_edit->text();
}

void VariableDropDown::set_raw_text(const QString& text)
{
    const QSignalBlocker quiet(parts_->line_edit);
    parts_->line_edit->setText(text);
}

void VariableDropDown::set_variables(const PyRef& variables)
{
    parts_->variables = variables;
}

void VariableDropDown::set_output_wrapper(OutputWrapper wrapper)
{
    parts_->wrapper = std::move(wrapper);
}

void VariableDropDown::set_secret(bool is_secret)
{
    parts_->is_secret = is_secret;
}

bool VariableDropDown::is_secret() const
{
    return parts_->is_secret;
}

const std::optional<ExpressionResult>& VariableDropDown::result() const
{
    return parts_->result;
}

void VariableDropDown::set_status_text(const QString& text, StatusLabelStyleState style)
{
    parts_->status->setText(text);
    parts_->status->setStyleSheet(style_sheet(style));
}

void VariableDropDown::set_status_visibility(bool is_visible)
{
    parts_->status->setVisible(is_visible);
}

void VariableDropDown::set_status_enabled(bool is_enabled)
{
    parts_->is_status_enabled = is_enabled;
}

bool VariableDropDown::status_enabled() const
{
    return parts_->is_status_enabled;
}

QString VariableDropDown::placeholder() const
{
    return parts_->line_edit->placeholderText();
}

void VariableDropDown::set_placeholder(const QString& text)
{
    parts_->line_edit->setPlaceholderText(text);
}

void VariableDropDown::set_cloud_client(std::shared_ptr<tarvik::CloudClient>) {}

void VariableDropDown::set_llm_view_visibility(bool) {}

QString VariableDropDown::get_llm_prompt() const
{
    return parts_->llm_prompt;
}

void VariableDropDown::set_llm_prompt(const QString& prompt)
{
    parts_->llm_prompt = prompt;
}

LineEditPlainText* VariableDropDown::line_edit() const
{
    return parts_->line_edit;
}

#include "moc_variable_drop_down.cpp"
