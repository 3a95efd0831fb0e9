/*
 * Checks that captions and infos of blocks can be had while another thread keeps the Python
 * interpreter busy. The test builds a block of each concrete type, starts a slow match in a second
 * thread, and times the loop that asks the blocks for their texts.
 */
#include "scenario_test.h"

#include "editor/core/values/options.h"

#include <chrono>
#include <thread>

namespace tarvik::editor {
namespace {

using namespace std::chrono_literals;

// Views ask for these texts whenever they are painted. A script may keep Python to itself for minutes.
TEST_F(ScenarioTest, WhatBlocksShowNeedsNoPython)
{
    std::vector<BlockPtr> blocks;
    for (const BlockType* type : block_types())
        if (!type->is_abstract)
            blocks.push_back(Block::create(*type));
    ParameterValue delivery(values::account_delivery());
    delivery.fields().set("account", wrap_value("'a name in quotes'"));
    blocks.push_back(block("message", "NotifierSendReportAction",
                           {{"recipients", wrap_value("ann@example.com")}, {"delivery", delivery}}));

    std::atomic<bool> is_busy = false;
    std::jthread script([&] {
        try {
            in_time(2s, [&] {
                is_busy = true;
                // With sixty times "a" before the "b", this pattern backtracks through
                // exponentially many splits, so only the limit of two seconds ends it.
                PyRef::imported("re", "match").call({Value("(a+)+$"), Value(std::string(60, 'a') + "b")});
            });
        } catch (const Error&) { // the limit
        }
    });
    while (!is_busy)
        std::this_thread::yield();
    // The flag is set just before the call, so the match gets time to begin.
    std::this_thread::sleep_for(200ms);
    const auto start = std::chrono::steady_clock::now();
    for (const BlockPtr& block : blocks) {
        SCOPED_TRACE(block->type().name);
        EXPECT_FALSE(block->caption().isEmpty());
        try {
            block->info();
        } catch (const Error&) { // a value is not set yet
        }
    }
    EXPECT_LT(std::chrono::steady_clock::now() - start, 1s);
}

}
}
