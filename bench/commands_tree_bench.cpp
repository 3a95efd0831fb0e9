/*
 * Measures how long the window thread is blocked by a command tree of 10,000 blocks while it is
 * scrolled, searched and changed by a running scenario. Window builds the scenario, gives its
 * model to the widget and expands the whole tree before anything is measured. The benchmarks pass
 * their steps to turn(), which processes the resulting events as well, and report the longest
 * turn. In the run benchmark a second thread changes the blocks while this one only processes
 * events.
 */
#include "editor/core/blocks/families.h"
#include "editor/ui/tree/commands_widget.h"
#include "offscreen_window.h"

#include <QScrollBar>

#include <chrono>
#include <thread>

// A scenario of 10,000 blocks. The window must answer while its user scrolls, searches and runs it.
namespace tarvik::editor {
namespace {

const BlockType& type(const char* module, const char* name)
{
    // The name must be that of a known block type, as the result is dereferenced at once.
    return *find_block_type({std::string("tarvik_editor.actions.") + module, name});
}

BlockPtr large_scenario()
{
    static const BlockType &section = type("markup", "Section"),
                           &typing = type("keyboard_actions", "TypeText"),
                           &click = type("mouse_actions", "ClickAction");
    std::vector<BlockPtr> sections;
    // Each of the 1000 sections counts as one block and holds nine steps, which gives 10,000
    // besides the root.
    for (int i = 0; i < 1000; ++i) {
        std::vector<BlockPtr> steps;
        for (int k = 0; k < 9; ++k) {
            ParameterValues values;
            // The number goes on across sections: section 2, step 4 gives "Invoice 22". Only the
            // even steps use the text, since the clicks are created without values.
            values.set("text", wrap_value("Invoice " + std::to_string(i * 9 + k) +
                                          " of the customer with a long name"));
            steps.push_back(k % 2 ? Block::create(click) : Block::create(typing, std::move(values)));
        }
        ParameterValues values;
        values.set("title", wrap_value("Customer " + std::to_string(i)));
        sections.push_back(Block::create(section, std::move(values), std::move(steps)));
    }
    return Block::create(action_block(), {}, std::move(sections));
}

class Window : public LongestTurn
{
public:
    Window()
    {
        need_application();
        widget.emplace();
        widget->set_model(&model.emplace(large_scenario()));
        widget->resize(500, 900);
        widget->show();
        // All rows have to be open, or the tree would show only its upper levels and scrolling
        // would have little to do.
        widget->treeView->expandAll();
        QApplication::processEvents();
    }

    // Declared before the widget, which keeps a pointer to it, so the widget is destroyed first.
    // Both are optional because they are made after the application.
    std::optional<CommandTreeViewModel> model;
    std::optional<CommandsWidget> widget;
};

void scroll_large_scenario(benchmark::State& state)
{
    Window window;
    CommandsTreeView& view = *window.widget->treeView;
    QScrollBar& bar = *view.verticalScrollBar();
    for (auto _ : state)
        for (int i = 0; i < 200; ++i) {
            // Odd steps jump ahead by i * 50, up to 9950, and even ones move 3 on from there, so
            // both new regions and small moves are drawn.
            window.turn([&] { bar.setValue(i % 2 ? i * 50 : bar.value() + 3); });
            if (i % 20 == 0) // selects what is there now, far from the row before
                window.turn([&] { view.setCurrentIndex(view.indexAt({20, 20})); });
        }
    window.report(state);
}
BENCHMARK(scroll_large_scenario)->Unit(benchmark::kMillisecond);

void search_large_scenario(benchmark::State& state)
{
    Window window;
    QLineEdit& box = *window.widget->command_search_box;
    for (auto _ : state) {
        window.turn([&] { window.widget->search_button->click(); });
        for (int i = 0; i < 30; ++i) // until the user has begun to type
            window.turn([] {});
        // Each of the 12 letters is a turn of its own, as typing gives them, so the widget reacts
        // to 12 growing texts and not to one.
        for (const char letter : std::string("customer 512"))
            window.turn([&] { box.setText(box.text() + letter); });
        window.turn([&] { window.widget->search_button->click(); });
    }
    window.report(state);
}
BENCHMARK(search_large_scenario)->Unit(benchmark::kMillisecond);

void run_large_scenario(benchmark::State& state)
{
    Window window;
    for (auto _ : state) {
        // Atomic because the run thread writes it while this thread polls it.
        std::atomic<bool> is_done = false;
        std::thread run([&] {
            // The first pass changes each block twice with a short pause between, like a real run.
            // The second pass sets all blocks without a pause, which sends a burst of changes to
            // the window.
            window.model->root()->visit([](Block& block) {
                block.set_state(ExecuteState::RUNNING);
                std::this_thread::sleep_for(std::chrono::microseconds(10));
                block.set_state(ExecuteState::SUCCESS);
            });
            window.model->root()->visit([](Block& block) { block.set_state(ExecuteState::SKIPPED); });
            is_done = true;
        });
        // The action is empty, so a turn consists of the events that the other thread has caused.
        while (!is_done)
            window.turn([] {});
        // The thread uses is_done and the window by reference, and a std::thread that is destroyed
        // unjoined ends the program.
        run.join();
    }
    window.report(state);
}
BENCHMARK(run_large_scenario)->Unit(benchmark::kMillisecond);

}
}
