/*
 * Turns blocks into texts, sends them through a CloudClient and fits the answers back to the
 * editor's blocks. Each of the three exchanges has one function that reads the blocks and another
 * that works on the finished request alone. Proposed operations are translated with the id map of
 * their own request, so an answer belongs to exactly that request. Descriptions are matched by
 * position instead, which is why ids and lines must run in step.
 */
#include "editor/core/assistant/client.h"

#include "editor/core/assistant/reply_ids.h"
#include "editor/core/assistant/variable_context.h"
#include "editor/core/log/editor_log.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/base/patience.h"
#include "tarvik/base/text.h"
#include "tarvik/cloud/base64_files.h"
#include "tarvik/http/errors.h"

#include <fmt/format.h>

#include <set>

namespace tarvik::editor {

namespace {

constexpr std::size_t BATCH = 15; // blocks described at a time
constexpr const char* DESCRIBE_ALL =
    "Describe what this automation scenario does in a concise, step-by-step prompt.";

cloud::RobotType robot_type(RobotType type)
{
    // Whatever is neither desktop nor web goes out as RDP, NONE included.
    return type == RobotType::DESKTOP ? cloud::RobotType::DESKTOP
           : type == RobotType::WEB   ? cloud::RobotType::WEB
                                      : cloud::RobotType::RDP;
}

cloud::ActionContext context_of(const Surroundings& surroundings)
{
    cloud::ActionContext context;
    context.robot_type = robot_type(surroundings.robot_type);
    context.variables = convert_variables(surroundings.variables, VaultEntries::BY_NAME);
    return context;
}

// People write passwords into prompts, so their words stay out of the log.
void log_request(const OperationsRequest& request)
{
    // The length is taken from a QString, as a std::string would count bytes: an "ü" is one
    // character here but two bytes in UTF-8.
    get_editor_logger("llm.scenario")
        .info(fmt::format("=== GENERATE OPERATIONS (preview) ===\n"
                          "  prompt ({} chars)\n"
                          "  context actions: {}\n"
                          "  robot_type: {}",
                          QString::fromStdString(request.prompt).size(), request.outline.ids.size(),
                          enum_text(robot_type(request.surroundings.robot_type))));
}

// Whether other requests would fare no better.
bool is_lasting(const Error& error)
{
    // These refusals would meet the next batch as well, whereas another status, such as 500, costs
    // one batch only.
    if (const auto* refusal = dynamic_cast<const HTTPResponseError*>(&error))
        return std::set{401, 403, 404, 501}.contains(refusal->status_code());
    // A failed connection counts as lasting too.
    return dynamic_cast<const HttpConnectionError*>(&error) != nullptr;
}

// The blocks from `start` on; none of them when just this request fails.
Descriptions describe_some(CloudClient& client, const DescriptionsRequest& request,
                           const cloud::ActionContext& context, std::size_t start)
{
    Logger& log = get_editor_logger("llm.actions.descriptions");
    // For 32 lines and a start of 30 the end is 32, and the log says batch 3/3. The lines must not
    // be empty, or size() - 1 would wrap around; fetch_descriptions returns before that.
    const std::size_t end = std::min(start + BATCH, request.lines.size());
    const std::size_t number = start / BATCH + 1, last = (request.lines.size() - 1) / BATCH + 1;
    log.info(fmt::format("Fetching descriptions batch {}/{} ({} actions)", number, last, end - start));
    Descriptions found;
    const Patience patience(PATIENCE);
    try {
        // The end is reached from the first element, because lines[end] would not exist in the
        // last batch.
        const auto answer = client.post_llm_actions_descriptions(
            {&request.lines[start], &request.lines[0] + end}, context, "editor");
        if (answer.descriptions.size() != end - start)
            log.warning(fmt::format("Server returned {} descriptions for {} actions — some will be missing.",
                                    answer.descriptions.size(), end - start));
        // Bounded by both counts: if 13 descriptions come for 15 blocks the last two get none, and
        // surplus ones are ignored.
        for (std::size_t i = start; i < end && i - start < answer.descriptions.size(); ++i) {
            const cloud::ActionDescription& description = answer.descriptions[i - start];
            found[request.ids[i]] = {description.high_level_description, description.low_level_description};
        }
    } catch (const Error& error) {
        // Ends the whole fetch: no further batch is sent and fetch_descriptions returns nothing,
        // so the caller keeps only what `arrived` was told. After other errors the empty result
        // lets the next batch go ahead.
        if (is_lasting(error))
            throw;
        log.warning(fmt::format("Batch {} failed: {}", number, error.what()));
    }
    return found;
}

}

OperationsRequest operations_request(std::string prompt, Surroundings surroundings,
                                     const std::vector<BlockPtr>& blocks)
{
    return {std::move(prompt), std::move(surroundings),
            blocks.empty() ? Outline() : get_action_list_text_with_id_map(blocks)};
}

ActionOperationsResponse generate_operations(CloudClient& client, const OperationsRequest& request)
{
    log_request(request);
    // Has to live until the call to the service is over, so it is a named local variable and not a
    // temporary.
    const Patience patience(PATIENCE);
    cloud::ActionContext context = context_of(request.surroundings);
    // History and image are set only when there is something to send, so a request without blocks
    // carries no history.
    if (!request.outline.text.empty())
        context.history = request.outline.text;
    if (!request.surroundings.screen.empty())
        context.image_base64 = encode_image_for_cloud(request.surroundings.screen.image());
    ActionOperationsResponse answer{
        client.post_llm_actions_operations(request.prompt, context, {.type = "editor"}), {}};
    get_editor_logger("llm.actions")
        .info(fmt::format("The AI service answered with {} operation(s)", answer.operations.size()));
    // The answer names blocks by their numbers in the outline; this puts the ids of the editor in
    // their place.
    translate_ids(answer, request.outline.ids);
    translate_paths(answer, request.surroundings.variables);
    return answer;
}

DescriptionsRequest descriptions_request(Surroundings surroundings, const std::vector<BlockPtr>& blocks)
{
    DescriptionsRequest request{.surroundings = std::move(surroundings),
                                .lines = serialize_actions_for_descriptions(blocks)};
    // One id per block, in the order of the blocks. The lines must follow the same order, since
    // describe_some pairs both by index.
    for (const BlockPtr& block : blocks)
        request.ids.push_back(block->unique_id());
    return request;
}

Descriptions fetch_descriptions(CloudClient& client, const DescriptionsRequest& request,
                                const std::function<void(const Descriptions&)>& arrived,
                                const std::stop_token& stop)
{
    Descriptions all;
    if (request.lines.empty())
        return all;
    const cloud::ActionContext context = context_of(request.surroundings);
    // A stop is noticed between batches only. A request under way runs to its end, and what has
    // arrived by then is returned.
    for (std::size_t start = 0; start < request.lines.size() && !stop.stop_requested(); start += BATCH) {
        const Descriptions part = describe_some(client, request, context, start);
        // Gets the new part alone, not all descriptions so far, and isn't called for a batch that
        // brought none.
        if (arrived && !part.empty())
            arrived(part);
        all.insert(part.begin(), part.end());
    }
    return all;
}

RefineRequest refine_request(const std::string& prompt, const std::vector<BlockPtr>& original,
                             const std::vector<BlockPtr>& modified)
{
    std::string trimmed = trim(prompt);
    // A prompt of nothing but blanks is replaced by the general request to describe the scenario.
    return {trimmed.empty() ? DESCRIBE_ALL : std::move(trimmed), get_action_list_text(original),
            get_action_list_text(modified)};
}

std::string generate_prompt_from_actions(CloudClient& client, const RefineRequest& request)
{
    const Patience patience(PATIENCE);
    return client.post_llm_prompts_refine(request.prompt, request.original, request.modified)
        .generated_prompt;
}

}
