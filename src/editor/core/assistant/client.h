#pragma once

#include "editor/core/assistant/outline.h"
#include "editor/core/python/reference.h"
#include "editor/core/session/profile.h"
#include "tarvik/cloud/cloud_client.h"
#include "tarvik/image/screen.h"

#include <functional>
#include <stop_token>

// What the editor asks of the AI service. A request is made on the thread of the window, where the blocks
// live, and holds nothing but their texts. Sending it blocks, up to minutes, so that is for another thread:
//
//   background_.run([client, request = operations_request(prompt, surroundings, blocks)] {
//                       return generate_operations(*client, request);
//                   },
//                   [this](ActionOperationsResponse proposal) { show(proposal); });
//
// Failures are those of the CloudClient. As somebody waits for the answer, they come after seconds.
namespace tarvik::editor {

inline constexpr double PATIENCE = 10; // seconds in which attempts begin

struct Surroundings
{
    RobotType robot_type = RobotType::NONE; // the service then thinks of a remote desktop
    PyRef variables;                        // VariableDict::mapping(); what is secret in it stays here
    Screen screen = {};                     // of the robot, for those who ask for blocks
};

struct OperationsRequest
{
    std::string prompt;
    Surroundings surroundings;
    Outline outline;
};
// With no blocks it asks for new ones alone; see new_blocks.
OperationsRequest operations_request(std::string prompt, Surroundings surroundings,
                                     const std::vector<BlockPtr>& blocks = {});
ActionOperationsResponse generate_operations(CloudClient& client, const OperationsRequest& request);

struct DescriptionsRequest
{
    Surroundings surroundings;
    std::vector<std::string> ids, lines; // of the blocks
};
DescriptionsRequest descriptions_request(Surroundings surroundings, const std::vector<BlockPtr>& blocks);
// Asks for 15 blocks at a time and tells what arrived, on the same thread. A part that fails costs only its
// own descriptions, unless there is no service at all.
Descriptions fetch_descriptions(CloudClient& client, const DescriptionsRequest& request,
                                const std::function<void(const Descriptions&)>& arrived = {},
                                const std::stop_token& stop = {});

// For a prompt that shall say what its blocks do, now that the user has changed them.
struct RefineRequest
{
    std::string prompt, original, modified; // outlines
};
RefineRequest refine_request(const std::string& prompt, const std::vector<BlockPtr>& original,
                             const std::vector<BlockPtr>& modified);
std::string generate_prompt_from_actions(CloudClient& client, const RefineRequest& request);

}
