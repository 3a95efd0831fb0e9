/*
 * Drives the state machine that keeps descriptions and blocks in step, without widgets or a
 * server. The fixture turns one word into one call, so a case reads as a line of events with the
 * state expected after each. Requests are known by number: a test starts one, lets something
 * happen and then delivers the answer under that number. The other tests look at which words win,
 * which descriptions are stale and when the countdown runs out.
 */
#include "editor/core/assistant/prompt_sync.h"

#include "small_scenario.h"

#include <QSignalSpy>

#include <gmock/gmock.h>

using namespace tarvik;
using namespace tarvik::editor;
using namespace std::chrono_literals;
using testing::IsEmpty;

namespace {

// The starting point of the tests. "take-back" and "undo" return to exactly these words, which is
// why they end an edit.
const Descriptions STORED{{"first", {"Open the shop", ""}}, {"last", {"Log out", ""}}};

struct Sync : testing::Test
{
    Sync() { sync.load(STORED); }

    // What happens, in one word.
    void does(const std::string& event)
    {
        // The lambdas work on the fixture itself, and at() throws for a word that isn't here, so a
        // mistyped event fails instead of being skipped.
        const std::map<std::string, std::function<void()>> events{
            {"edit",
             [&] {
                 sync.edit("first", {"Open the bank", ""});
             }},
            {"take-back", [&] { sync.edit("first", STORED.at("first")); }},
            {"tree", [&] { sync.blocks_changed({"last"}, {}, true); }},
            {"tree-by-hand", [&] { sync.blocks_changed({"last"}, {}, false); }},
            {"ask", [&] { request = sync.ask(); }}, // for a new block
            {"ask-for-edits", [&] { request = sync.ask({"first"}); }},
            {"describe", [&] { request = sync.describe({"last"}, true); }},
            {"fetch", [&] { request = sync.describe({"last"}, false); }},
            {"end", [&] { sync.end_request(); }},
            {"proposal", [&] { sync.propose({}, true); }},
            {"other-proposal", [&] { sync.propose({}, false); }}, // that nobody waited for
            {"apply", [&] { sync.applied({}); }},
            {"discard", [&] { sync.discard(); }},
            {"undo", [&] { sync.reload(STORED, {}, {}); }},
            {"redo",
             [&] {
                 sync.reload({{"first", {"Open the bank", ""}}}, {}, {});
             }},
            {"open", [&] { sync.load({}); }},
        };
        events.at(event)();
    }
    // Gives "" both for a block without a description and for one whose words are empty.
    std::string words(const std::string& id) const
    {
        const auto found = sync.descriptions().find(id);
        return found == sync.descriptions().end() ? "" : found->second.high;
    }

    PromptSync sync;
    // Set by the four events that send something. "end" leaves it as it is, so a test can still
    // ask about a request that is over.
    int request = 0; // the newest
};

}

TEST_F(Sync, GoesFromStateToState)
{
    // One state per event. In "edit ask proposal apply" the request was for a new block, so the
    // edit of "first" wasn't part of it and TEXT_DIRTY comes back; with "ask-for-edits" it was
    // sent along and the end is FREE. A proposal that nobody waited for covers a running request
    // without ending it, so discarding it shows LOADING again.
    const std::pair<std::string, std::string> cases[]{
        {"edit discard", "TEXT_DIRTY FREE"},
        {"edit take-back", "TEXT_DIRTY FREE"},
        {"edit ask-for-edits proposal apply", "TEXT_DIRTY LOADING PREVIEW FREE"},
        {"edit ask-for-edits proposal discard", "TEXT_DIRTY LOADING PREVIEW FREE"},
        // What ends without a proposal leaves the edits to be sent again.
        {"edit ask-for-edits end", "TEXT_DIRTY LOADING TEXT_DIRTY"},
        {"edit ask proposal apply", "TEXT_DIRTY LOADING PREVIEW TEXT_DIRTY"},
        {"edit ask proposal discard", "TEXT_DIRTY LOADING PREVIEW TEXT_DIRTY"},
        {"edit fetch end", "TEXT_DIRTY TEXT_DIRTY TEXT_DIRTY"},
        {"edit undo redo", "TEXT_DIRTY FREE TEXT_DIRTY"},
        {"edit discard redo", "TEXT_DIRTY FREE TEXT_DIRTY"},
        {"edit open", "TEXT_DIRTY FREE"},
        {"tree-by-hand fetch end", "FREE FREE FREE"},
        {"tree describe end", "TREE_DIRTY LOADING FREE"},
        {"tree discard", "TREE_DIRTY FREE"},
        {"tree edit discard", "TREE_DIRTY TEXT_DIRTY TREE_DIRTY"},
        {"ask end", "LOADING FREE"},
        {"ask edit end", "LOADING LOADING TEXT_DIRTY"},
        {"ask open", "LOADING FREE"},
        {"other-proposal apply", "PREVIEW FREE"},
        {"ask other-proposal discard proposal apply", "LOADING PREVIEW LOADING PREVIEW FREE"},
        {"ask proposal undo", "LOADING PREVIEW FREE"},
    };
    for (const auto& [events, expected] : cases) {
        SCOPED_TRACE(events);
        // All cases share one object; loading has to clear edits, requests and proposals of the
        // case before.
        sync.load(STORED);
        std::vector<std::string> states;
        for (const std::string& event : split(events, " ")) {
            does(event);
            states.push_back(enum_text(sync.state()));
        }
        EXPECT_EQ(join(states, " "), expected);
    }
}

TEST_F(Sync, KeepsWhatTheUserTypedAndWhatFits)
{
    const Descriptions fetched{{"first", {"Open it", ""}}, {"last", {"Leave", ""}}};
    does("edit");
    // Asks for words in the background, which doesn't hide the edit, and keeps the number for an
    // answer that comes too late.
    const int late = sync.describe({"first", "last"}, false);
    does("ask"); // takes the place of that request
    EXPECT_FALSE(sync.is_live(late));
    // The request is no longer live, yet its words are used where the user typed nothing: "last"
    // takes them, "first" keeps the edit.
    sync.take_descriptions(late, fetched);
    EXPECT_EQ(words("first"), "Open the bank");
    EXPECT_EQ(words("last"), "Leave");

    does("end");
    does("discard");
    // The fetched words for "first" were kept beneath the edit, so discarding leads to them and
    // not to the stored ones.
    EXPECT_EQ(words("first"), "Open it");

    // A step back changed the block, and brought the words of that time.
    does("edit");
    // The second argument names the blocks that differ. "first" takes the words given here even
    // over an edit; "last" is not named and keeps its own.
    sync.reload({{"first", {"Open the old one", ""}}}, {"first"}, {});
    EXPECT_EQ(words("first"), "Open the old one");
    EXPECT_EQ(words("last"), "Leave"); // the block is the same as before
    EXPECT_EQ(sync.state(), SyncState::FREE);

    sync.load({});
    sync.take_descriptions(late, fetched); // of another scenario
    EXPECT_THAT(sync.descriptions(), IsEmpty());
}

// A block is described until a description arrives that knows its last change.
TEST_F(Sync, KnowsWhichDescriptionsAreStale)
{
    does("tree-by-hand");
    does("fetch");
    EXPECT_TRUE(sync.loading().contains("last"));
    // Stale, but not changed since the request was sent, so its answer will still fit.
    EXPECT_FALSE(sync.is_stale_since(request));
    does("tree-by-hand"); // meanwhile
    // The answer ends the loading, but the block changed after the request, so the words are out
    // of date on arrival.
    sync.take_descriptions(request, {{"last", {"Leave", ""}}});
    EXPECT_THAT(sync.loading(), IsEmpty());
    EXPECT_TRUE(sync.is_stale("last"));
    EXPECT_TRUE(sync.is_stale_since(request));

    does("fetch"); // and fails
    does("end");
    EXPECT_TRUE(sync.is_stale("last"));
    // A failed request leaves the block stale without counting as a new change, which tells the
    // two reasons for being stale apart.
    EXPECT_FALSE(sync.is_stale_since(request));

    does("fetch");
    sync.take_descriptions(request, {{"last", {"Leave", ""}}});
    EXPECT_FALSE(sync.is_stale("last"));

    does("tree-by-hand");
    // The second argument names removed blocks, which lose their words and their mark.
    sync.blocks_changed({}, {"last"}, false);
    EXPECT_FALSE(sync.is_stale("last"));
    EXPECT_EQ(words("last"), "");
}

TEST_F(Sync, TakesTheWordsOfWhatWasApplied)
{
    does("edit");
    does("ask-for-edits");
    does("proposal");
    // "inner" stands inside the created loop, so its words are found only if the children of
    // created blocks are looked at too.
    const BlockPtr loop = block("loop", "LoopRepeatAction", {}, {comment("inner")});
    QSignalSpy told(&sync, &PromptSync::descriptions_changed);
    // "echo" is neither created nor updated, so its words are ignored. "last" is updated without
    // new words, so the old ones go and it becomes stale.
    sync.applied(
        {.created = {loop},
         .updated = {comment("first"), comment("last")},
         .descriptions = {{"inner", {"Greet", ""}}, {"first", {"Open my bank", ""}}, {"echo", {"No", ""}}}});
    EXPECT_EQ(words("inner"), "Greet");
    EXPECT_EQ(words("first"), "Open my bank");
    EXPECT_EQ(words("echo"), "");
    EXPECT_EQ(words("last"), ""); // the words for what it was
    EXPECT_TRUE(sync.is_stale("last"));
    EXPECT_EQ(told.count(), 1);
}

TEST_F(Sync, CountsDownUntilAllIsQuiet)
{
    does("edit");
    sync.start_countdown(500ms);
    EXPECT_FALSE(sync.tick(250ms));
    // Starts again from 500. The ticks add up to 500 after the next one, but only 250 of them
    // count, so it takes the third to run out.
    sync.start_countdown(500ms); // another edit
    EXPECT_FALSE(sync.tick(250ms));
    EXPECT_TRUE(sync.tick(250ms));
    EXPECT_FALSE(sync.tick(250ms)); // once

    sync.start_countdown(500ms);
    // An open proposal holds the countdown back, even when the whole time has passed.
    does("other-proposal"); // which the user decides on first
    EXPECT_FALSE(sync.tick(500ms));
}
