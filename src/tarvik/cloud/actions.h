#pragma once

#include "tarvik/cloud/common.h"
#include "tarvik/geometry/bound_box.h"

// Scenario actions that the cloud writes from a user's words.
namespace tarvik::cloud {

struct Ref // into the `references` of the answer
{
    std::string ref;

    static const RecordType& record_type();
};

using SimpleArgumentValue =
    std::variant<Ref, VarReference, std::int64_t, double, bool, std::string, std::monostate>;
using ArgumentValue = std::variant<Ref, VarReference, std::int64_t, double, bool, std::string, std::monostate,
                                   Mapping<SimpleArgumentValue>, std::vector<SimpleArgumentValue>>;

struct Argument
{
    std::string data_type; // of the value or block to build
    std::vector<ArgumentValue> args;
    Mapping<ArgumentValue> kwargs;

    static const RecordType& record_type();
};

struct Action : Argument
{
    std::optional<std::string> id, parent_id, return_variable, high_level_description, low_level_description;

    static const RecordType& record_type();
};

struct ActionsResponse
{
    std::vector<Action> actions;
    Mapping<Argument> references;
    std::optional<LLMUsage> model_usage;

    static const RecordType& record_type();
};

#define TARVIK_ACTIONS_OPERATIONS(X)                                                                         \
    X(CREATE, "create") X(UPDATE, "update") X(DELETE, "delete") X(UNKNOWN, "unknown")
TARVIK_TEXT_ENUMERATION(ActionsOperation, TARVIK_ACTIONS_OPERATIONS)

struct ActionOperationItem
{
    ActionsOperation operation = ActionsOperation::UNKNOWN;
    std::vector<Action> actions;
    Mapping<Argument> references;
    std::optional<std::string> reasoning;

    static const RecordType& record_type();
};

struct ActionOperationsResponse
{
    std::vector<ActionOperationItem> operations;
    std::optional<LLMUsage> model_usage;

    static const RecordType& record_type();
};

struct ActionDescription
{
    std::string high_level_description, low_level_description;

    static const RecordType& record_type();
};

struct ActionDescriptionsResponse
{
    std::vector<ActionDescription> descriptions;
    std::optional<LLMUsage> model_usage;

    static const RecordType& record_type();
};

struct PromptActionRefineResponse
{
    std::string generated_prompt;
    std::optional<LLMUsage> model_usage;

    static const RecordType& record_type();
};

#define TARVIK_ROBOT_TYPES(X) X(RDP, "rdp") X(DESKTOP, "desktop") X(WEB, "web")
TARVIK_TEXT_ENUMERATION(RobotType, TARVIK_ROBOT_TYPES)

struct ActionIconInfo
{
    std::string category;

    static const RecordType& record_type();
};

struct ActionBoundBox
{
    int x_min = 0, y_min = 0, x_max = 0, y_max = 0;
    std::string label;
    std::optional<ActionIconInfo> icon_info;
    std::optional<std::string> text;

    static ActionBoundBox from_bound_box(const BoundBox& box);

    static const RecordType& record_type();
};

struct ActionContext // what the scenario and its screen look like
{
    std::optional<RobotType> robot_type;
    Mapping<Variable> variables;
    std::vector<ActionBoundBox> ui_boxes;
    std::optional<std::string> image_base64; // see encode_image_for_cloud; reading takes any picture
    std::optional<std::string> history; // the scenario as a numbered outline; operations name places in it

    static const RecordType& record_type();
};

}
