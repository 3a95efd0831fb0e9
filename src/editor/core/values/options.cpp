#include "editor/core/values/options.h"

#include "editor/core/values/fields_type.h"
#include "editor/core/values/mail_account.h"
#include "editor/core/values/primitive.h"
#include "tarvik/base/exceptions.h"

namespace tarvik::editor {

namespace {

// clang-format off

// A text that only explains the choice.
ParameterTable explained(std::string text)
{
    return ParameterTable()
        .add("_info", "Info", values::text()).by_default(std::move(text)).widget("label").hint("readonly", true);
}

Term nothing(const ParameterValue&)
{
    return "";
}

}

const ValueType& values::screen_source()
{
    static const FieldsType type("misc", "ScreenSourceValue", explained("Processing text from current screen"), nothing);
    return type;
}

const ValueType& values::file_source()
{
    static const FieldsType type("misc", "FileSourceValue",
        ParameterTable().add("file_path", "Document path", values::text()).variable()
            .file({"pdf", "txt", "docx"}).placeholder("Example: /path/to/file.pdf"),
        [](const ParameterValue& source) { return source["file_path"].term(); });
    return type;
}

const ValueType& values::clipboard_source()
{
    static const FieldsType type("misc", "ClipboardSourceValue", explained("Processing text from clipboard"), nothing);
    return type;
}

const ValueType& values::variable_source()
{
    static const FieldsType type("misc", "VariableSourceValue",
        ParameterTable().add("variable_name", "Variable", values::text())
            .widget("variable").placeholder("Example: CONSTANTS[key]"),
        [](const ParameterValue& source) { return expression(source["variable_name"].value().as_text()); });
    return type;
}

Parameter text_source_parameter(std::string name, std::string label)
{
    return {.name = std::move(name), .label = std::move(label),
            .choices = {{.label = "Screen", .type = &values::screen_source()},
                        {.label = "File", .type = &values::file_source()},
                        {.label = "Clipboard", .type = &values::clipboard_source()},
                        {.label = "Variable", .type = &values::variable_source()}}};
}

std::string text_source_method(const ParameterValue& source)
{
    const std::pair<const ValueType*, const char*> methods[]{{&values::screen_source(), "screen"},
                                                             {&values::file_source(), "file"},
                                                             {&values::clipboard_source(), "clipboard"},
                                                             {&values::variable_source(), "text"}};
    for (const auto& [type, method] : methods)
        if (&source.type() == type)
            return method;
    throw ValueError("Choose where the text comes from.");
}

Parameter report_delivery_parameter(std::string name, std::string label)
{
    return {.name = std::move(name), .label = std::move(label), .type = &values::cloud_delivery(),
            .choices = {{.label = "Tarvik Cloud", .type = &values::cloud_delivery()},
                        {.label = "Email Account (SMTP)", .type = &values::account_delivery()}}};
}

const ValueType& values::cloud_delivery()
{
    static const FieldsType type("misc", "CloudReportDeliveryValue",
        explained("Tarvik dispatches the report e-mail server-side."), nothing);
    return type;
}

const ValueType& values::account_delivery()
{
    static const FieldsType type("misc", "SmtpReportDeliveryValue",
        ParameterTable().add("account", "Email Account", values::text()).by_default("")
            .widget("mail-account").hint(MAIL_ACCOUNT_HINT, "smtp")
            .tooltip("An e-mail account of the vault, through which the report is sent."),
        [](const ParameterValue& delivery) { return delivery["account"].term(); });
    return type;
}

const ValueType& values::windows_run_options()
{
    static const FieldsType type("misc", "ConfigWindowsRunDataValue",
        ParameterTable()
            .add("timeout", "Timeout", values::integer()).by_default(10)
            .add("as_admin", "Run as admin", values::boolean()).by_default(false)
            .add("use_likely_area", "Use likely area", values::boolean()).by_default(false).optional()
            .add("sleep_time", "Sleep time", values::integer()).by_default(1)
            .add("sensitive_data", "Sensitive data", values::boolean()).by_default(false)
            .add("ignore_length_limit", "Ignore length limit", values::boolean()).by_default(false)
            .add("keep_alive", "Keep alive", values::boolean()).by_default(false),
        [](const ParameterValue& options) {
            return imported("tarvik.actions.windows_run", "ConfigWinRunActions").call(fields_given(options));
        });
    return type;
}

// clang-format on

}
