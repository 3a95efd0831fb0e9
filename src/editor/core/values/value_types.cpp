/*
 * Makes the editor's value types known and picks one of them for a value that comes as plain data.
 * The types are made by the functions that return them, so load_value_types calls these in one go.
 * wrap_value starts from the content instead and pairs it with the type that can hold it, or
 * throws KeyError when none fits.
 */
#include "editor/core/values/choices.h"
#include "editor/core/values/data.h"
#include "editor/core/values/email_client.h"
#include "editor/core/values/image.h"
#include "editor/core/values/lost_parameters.h"
#include "editor/core/values/lost_value.h"
#include "editor/core/values/options.h"
#include "editor/core/values/parameter_value.h"
#include "editor/core/values/primitive.h"
#include "editor/core/values/search_object.h"
#include "editor/core/values/tables.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/robot/waiting.h"

namespace tarvik::editor {

// Each makes itself known when it is made.
void load_value_types()
{
    // The list is a static local, so its calls run once however often the function is called. Its
    // pointers are not read; what counts is that every type gets made.
    static const std::vector<const ValueType*> all{
        &values::none(),
        &values::text(),
        &values::text_or_none(),
        &values::integer(),
        &values::real(),
        &values::boolean(),
        &values::hidden_text(),
        &values::vault_entry(),
        &values::implicit_wait(),
        &values::variable(),
        &values::find_method(),
        &values::keys(),
        &values::table_anchor(),
        &values::scroll_option(),
        &values::choice<ScrollDirection>(), // with it the others of its kind
        &values::image(),
        &values::lost_parameters(),
        &values::search_object("Text"),
        &values::text_table(),
        &values::search_table(),
        &values::assignment(),
        &values::ai_prompt(),
        &values::windows_run_options(),
        email_client_parameter({}, {}).choices.front().type, // with it the others of its kind
        &values::screen_source(),
        &values::file_source(),
        &values::clipboard_source(),
        &values::variable_source(),
        &values::cloud_delivery(),
        &values::account_delivery(),
        &values::lost(),
    };
}

ParameterValue wrap_value(const Value& content)
{
    using Kind = Value::Kind;
    // Looked for before the switch, which goes by kind alone and couldn't tell this enum from
    // another. Types are compared by address, so enum_type has to return the same object each
    // time.
    auto* member = content.get_if<AnyMember>();
    if (member && member->type == &enum_type(IMPLICIT_WAIT))
        return ParameterValue(values::implicit_wait());
    switch (content.kind()) {
    case Kind::null:
        return ParameterValue();
    case Kind::boolean:
        return {values::boolean(), content};
    case Kind::integer:
        return {values::integer(), content};
    case Kind::real:
        return {values::real(), content};
    case Kind::text:
        return {values::text(), content};
    case Kind::secret:
        return values::hidden_text(content.as_secret());
    default:
        break;
    }
    // Kinds that the switch has no case for end up here, where a picture is the last chance before
    // the error.
    if (picture_in(content))
        return {values::image(), content};
    throw KeyError("Unknown value type: " + content.type_name());
}

}
