/*
 * Measures two steps of finding text on a recognised screen: joining single words into lines, and
 * searching those lines for a text. The words are made up and laid out like a form. For the
 * search, lines and groups are prepared once before the loop, so only find_element() is timed,
 * with a phrase, an absent text, a part of a word and a pattern.
 */
#include "tarvik/lookup/texts.h"
#include "tarvik/recognition/line_grouping.h"
#include "tarvik/recognition/text_matching.h"

#include <benchmark/benchmark.h>

namespace tarvik {
namespace {

const UiSize SCREEN(1920, 1080);

// 300 words in 75 lines, as a dense form has them.
std::vector<BoundBox> words_of_screen()
{
    static constexpr const char* WORDS[] = {"Invoice", "number", ":",    "2023/11-042", "Total", "amount",
                                            "without", "VAT",    "Save", "changes",     "Name",  "of",
                                            "the",     "client", "Date", "Celkov\u00e1"};
    std::vector<BoundBox> words;
    for (int i = 0; i < 300; ++i) {
        // Twelve words share a row, in three blocks of four with 300 pixels more between blocks,
        // so that each block is a line of its own: 25 rows of 3 make 75. Word 17 is column 5 of
        // row 1 and stands at x = 20 + 350 + 300 = 670, y = 60.
        int x = 20 + i % 12 * 70 + i % 12 / 4 * 300, y = 20 + i / 12 * 40;
        BoundBox word(x, y, x + 60, y + 20, TarvikCoreElementLabels::TEXT_ELEMENT);
        // There are 16 words and 7 shares no factor with 16, so any 16 words in a row use each one
        // once. The first are "Invoice", "VAT" and "Date".
        word.text = WORDS[i * 7 % std::size(WORDS)];
        word.text_type = "word";
        words.push_back(word);
    }
    return words;
}

void group_lines(benchmark::State& state)
{
    auto words = words_of_screen();
    for (auto _ : state)
        benchmark::DoNotOptimize(LineGroupingService::create_lines(words, {}, true, SCREEN));
}
BENCHMARK(group_lines)->Unit(benchmark::kMicrosecond);

void find_text(benchmark::State& state, const char* text, FindMethod method)
{
    auto lines = LineGroupingService::create_lines(words_of_screen(), {}, true, SCREEN);
    auto groups = ObjectTextMatchingService::convert_ocr_data_to_ui_groups(lines);
    SearchTextService service("bench");
    for (auto _ : state)
        benchmark::DoNotOptimize(service.find_element(text, groups, method));
}
BENCHMARK_CAPTURE(find_text, phrase, "save changes", FindMethod::AUTO)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(find_text, absent, "no such text", FindMethod::AUTO)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(find_text, part, "chang", FindMethod::SUBSTRING)->Unit(benchmark::kMicrosecond);
// Of the words above only "2023/11-042" fits this pattern.
BENCHMARK_CAPTURE(find_text, pattern, R"(\d+/\d+-\d+)", FindMethod::REGEX)->Unit(benchmark::kMicrosecond);

}
}
