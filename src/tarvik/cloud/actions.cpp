#include "tarvik/cloud/actions.h"

#include "tarvik/cloud/base64_files.h"
#include "tarvik/image/screen_codec.h"

namespace tarvik::cloud {

namespace {

// Every stored picture has passed the size limit, wherever it came from.
void take_picture(Value& input, Problems& problems)
{
    if (const Screen* screen = screen_in(input)) {
        input = encode_image_for_cloud(screen->image());
    } else if (input.is_text() && !input.as_text().empty()) {
        cv::Mat image = decode_image_base64(input.as_text());
        if (image.empty())
            problems.add("holds no picture that can be read");
        else
            input = encode_image_for_cloud(image);
    } else if (input.is_text()) {
        input = Value();
    } else if (!input.is_null()) {
        problems.add("Invalid image type: " + input.type_name());
    }
}

}

// clang-format off
const RecordType& Ref::record_type()
{
    static const RecordType type = RecordBuilder<Ref>("Ref")
        .by_alias()
        .field("ref", &Ref::ref).required().alias("$ref");
    return type;
}

const RecordType& Argument::record_type()
{
    static const RecordType type = RecordBuilder<Argument>("Argument")
        .field("data_type", &Argument::data_type).required()
        .fields(TARVIK_MEMBERS(Argument, args, kwargs));
    return type;
}

const RecordType& Action::record_type()
{
    static const RecordType type = RecordBuilder<Action>("Action")
        .base<Argument>()
        .fields(TARVIK_MEMBERS(Action, id, parent_id, return_variable, high_level_description,
                               low_level_description));
    return type;
}
// clang-format on

TARVIK_PLAIN_RECORD(ActionsResponse, actions, references, model_usage)

// clang-format off
const RecordType& ActionOperationItem::record_type()
{
    static const RecordType type = RecordBuilder<ActionOperationItem>("ActionOperationItem")
        .field("operation", &ActionOperationItem::operation).required()
        .fields(TARVIK_MEMBERS(ActionOperationItem, actions, references, reasoning));
    return type;
}
// clang-format on

TARVIK_PLAIN_RECORD(ActionOperationsResponse, operations, model_usage)

// clang-format off
const RecordType& ActionDescription::record_type()
{
    static const RecordType type = RecordBuilder<ActionDescription>("ActionDescription")
        .immutable()
        .fields(TARVIK_MEMBERS(ActionDescription, high_level_description, low_level_description));
    return type;
}
// clang-format on

TARVIK_PLAIN_RECORD(ActionDescriptionsResponse, descriptions, model_usage)

// clang-format off
const RecordType& PromptActionRefineResponse::record_type()
{
    static const RecordType type = RecordBuilder<PromptActionRefineResponse>("PromptActionRefineResponse")
        .field("generated_prompt", &PromptActionRefineResponse::generated_prompt).required()
        .field("model_usage", &PromptActionRefineResponse::model_usage);
    return type;
}

const RecordType& ActionIconInfo::record_type()
{
    static const RecordType type = RecordBuilder<ActionIconInfo>("ActionIconInfo")
        .field("category", &ActionIconInfo::category).required();
    return type;
}

const RecordType& ActionBoundBox::record_type()
{
    static const RecordType type = RecordBuilder<ActionBoundBox>("ActionBoundBox")
        .fields(TARVIK_MEMBERS(ActionBoundBox, x_min, y_min, x_max, y_max, label)).required()
        .fields(TARVIK_MEMBERS(ActionBoundBox, icon_info, text));
    return type;
}
// clang-format on

ActionBoundBox ActionBoundBox::from_bound_box(const BoundBox& box)
{
    ActionBoundBox result{box.x_min, box.y_min, box.x_max, box.y_max, enum_text(box.label), {}, box.text};
    if (box.icon_info)
        result.icon_info = ActionIconInfo{enum_text(box.icon_info->category)};
    return result;
}

// clang-format off
const RecordType& ActionContext::record_type()
{
    static const RecordType type = RecordBuilder<ActionContext>("ActionContext")
        .fields(TARVIK_MEMBERS(ActionContext, robot_type, variables, ui_boxes))
        .field("image_base64", &ActionContext::image_base64).convert(take_picture)
        .field("history", &ActionContext::history);
    return type;
}
// clang-format on

}
