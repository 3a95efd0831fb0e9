/*
 * Measures how long the window thread is kept busy by an editor full of block cards when they are
 * built, scrolled and edited. Cards prepares the blocks, their descriptions and a shown editor.
 * Each step then goes through turn(), which also processes the events that follow, and report()
 * gives the longest turn. The scrolling and editing benchmarks build the cards before their first
 * turn, so that building does not hide the steps they are about.
 */
#include "editor/core/assistant/described_blocks.h"
#include "editor/ui/assistant/action_block_widget.h"
#include "editor/ui/assistant/block_editor.h"
#include "offscreen_window.h"
#include "support/blocks.h"

#include <QLineEdit>
#include <QScrollBar>

// A scenario of 500 blocks in words.
namespace tarvik::editor {
namespace {

class Cards : public LongestTurn
{
public:
    Cards()
    {
        need_application();
        for (int i = 0; i < 50; ++i) {
            std::vector<BlockPtr> steps;
            // Even steps type and odd ones click, so a section has five TypeText and four
            // ClickAction blocks; with the section itself that makes 10, and 500 in all.
            for (int k = 0; k < 9; ++k)
                steps.push_back(k % 2 ? block("ClickAction")
                                      : block("TypeText", {{"text", "Invoice " + std::to_string(k)}}));
            blocks.push_back(section("Customer " + std::to_string(i), std::move(steps)));
        }
        for (const BlockPtr& block : walk_actions(blocks))
            look.descriptions[block->unique_id()] = {
                "Type the number of the invoice and confirm it",
                "Types the text into the field and waits for the screen."};
        editor.emplace();
        editor->resize(520, 900);
        editor->show();
    }

    std::vector<BlockPtr> blocks;
    CardsLook look;
    // Optional because members are constructed before the constructor body runs, and a widget may
    // only be created once need_application() has made the QApplication.
    std::optional<BlockEditor> editor;
};

void show_cards(benchmark::State& state)
{
    Cards cards;
    for (auto _ : state)
        cards.turn([&] { cards.editor->rebuild(cards.blocks, cards.look); });
    cards.report(state);
}
BENCHMARK(show_cards)->Unit(benchmark::kMillisecond);

void scroll_cards(benchmark::State& state)
{
    Cards cards;
    cards.editor->rebuild(cards.blocks, cards.look);
    // Lets the pending layout finish, so that the scroll bar has its range and the first turn does
    // not pay for it.
    QApplication::processEvents();
    QScrollBar& bar = *cards.editor->verticalScrollBar();
    for (auto _ : state)
        for (int i = 0; i < 200; ++i)
            cards.turn([&] { bar.setValue(i % 2 ? i * bar.maximum() / 200 : bar.value() + 3); });
    cards.report(state);
}
BENCHMARK(scroll_cards)->Unit(benchmark::kMillisecond);

void edit_cards(benchmark::State& state)
{
    Cards cards;
    cards.editor->rebuild(cards.blocks, cards.look);
    QApplication::processEvents();
    for (auto _ : state)
        for (int i = 0; i < 40; ++i) {
            // The last index is 39 * 12 = 468, so the editor must hold at least 469 cards; fewer
            // blocks above would need a smaller factor.
            ActionBlockWidget& card = *cards.editor->cards()[static_cast<std::size_t>(i * 12)];
            cards.turn([&] { cards.editor->highlight_actions({card.uid()}, card.uid()); });
            cards.turn([&] { card.label().setText(card.label().text() + "x"); });
            // Cards with an even i start loading, those with an odd i are told to stop.
            cards.turn([&] { cards.editor->set_loading({card.uid()}, i % 2 == 0); });
            cards.turn([&] { cards.editor->update_execution_states(); });
        }
    cards.report(state);
}
BENCHMARK(edit_cards)->Unit(benchmark::kMillisecond);

}
}
