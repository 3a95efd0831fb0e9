#include "local_cloud/text_reader.h"

#include "tarvik/base/digest.h"

#include <atomic>
#include <exception>
#include <thread>

namespace tarvik::local_cloud {
namespace {

constexpr std::size_t REMEMBERED_LINES = 50'000;
constexpr double SURE = 85;                 // confidence from which on a reading needs no second opinion
constexpr std::size_t LINES_PER_THREAD = 4; // fewer are read sooner than another recogniser is loaded
constexpr std::size_t DOUBTFUL_LINES = 40;  // so many tell which languages a screen has

std::string key_of(const cv::Mat& line)
{
    Sha1 digest;
    digest.add({reinterpret_cast<const std::uint8_t*>(&line.cols), sizeof line.cols});
    for (int y = 0; y < line.rows; ++y)
        digest.add({line.ptr(y), static_cast<std::size_t>(line.cols)});
    return digest.hex();
}

bool is_accented(const std::string& text)
{
    return std::any_of(text.begin(), text.end(),
                       [](char byte) { return static_cast<signed char>(byte) < 0; });
}

struct Spelling
{
    int letters = 0, known = 0;
    bool accented = false; // has a known word that only this language writes so

    double known_share() const { return letters > 0 ? double(known) / letters : 1; }
};

Spelling spelling(const Reading& reading)
{
    Spelling result;
    for (const ReadWord& word : reading.words) {
        int letters = word.spelt();
        if (letters < 2)
            continue;
        result.letters += letters;
        if (!word.known)
            continue;
        result.known += letters;
        std::string text = word.text();
        result.accented |=
            std::any_of(text.begin(), text.end(), [](char c) { return static_cast<signed char>(c) < 0; });
    }
    return result;
}

// Each language's recogniser turns foreign letters into its own with confidence; the word lists tell
// which of them was right.
double plausibility(const Reading& reading)
{
    return reading.confidence() / 100 + spelling(reading).known_share();
}

bool is_settled(const Reading& reading)
{
    Spelling spelt = spelling(reading);
    return spelt.letters == 0 || (spelt.known == spelt.letters && reading.confidence() >= SURE);
}

std::vector<bool> longest_doubtful(const std::vector<cv::Mat>& lines,
                                   const std::vector<const Reading*>& english)
{
    std::vector<std::size_t> order;
    for (std::size_t line = 0; line < lines.size(); ++line)
        if (!is_settled(*english[line]))
            order.push_back(line);
    std::stable_sort(order.begin(), order.end(),
                     [&](auto a, auto b) { return lines[a].cols > lines[b].cols; });
    order.resize(std::min(order.size(), DOUBTFUL_LINES));
    std::vector<bool> chosen(lines.size());
    for (std::size_t line : order)
        chosen[line] = true;
    return chosen;
}

}

struct TextReader::Worker
{
    std::array<std::unique_ptr<LineReader>, LANGUAGES> readers; // made when a language is first met

    LineReader& reader(Language language)
    {
        auto& reader = readers[static_cast<std::size_t>(language)];
        if (!reader)
            reader = std::make_unique<LineReader>(language);
        return *reader;
    }
};

struct TextReader::Task
{
    std::size_t line;
    Language language;
};

TextReader::TextReader(unsigned threads)
{
    for (unsigned i = 0; i < std::max(1u, threads); ++i)
        workers_.push_back(std::make_unique<Worker>());
}

TextReader::~TextReader() = default;

std::vector<Reading> TextReader::read(const std::vector<cv::Mat>& lines, std::optional<Language> language)
{
    std::lock_guard lock(busy_);
    std::vector<std::string> keys;
    for (const cv::Mat& line : lines)
        keys.push_back(key_of(line));
    std::vector<Readings> readings(lines.size());

    Language first = language.value_or(Language::ENGLISH);
    read_missing(lines, keys, readings, [&](std::size_t, Language other) { return other == first; });

    std::array<bool, LANGUAGES> present{};
    if (!language) {
        auto english = [&](std::size_t line) -> const Reading& { return *readings[line][0]; };
        std::vector<const Reading*> all_english;
        for (std::size_t line = 0; line < lines.size(); ++line)
            all_english.push_back(&english(line));
        std::vector<bool> doubtful = longest_doubtful(lines, all_english);
        read_missing(lines, keys, readings, [&](std::size_t line, Language) { return doubtful[line]; });

        // A screen in another language has words that pass for English ones without their accents.
        for (const Readings& line : readings)
            for (std::size_t i = 1; i < LANGUAGES; ++i)
                if (line[i] && spelling(*line[i]).accented &&
                    plausibility(*line[i]) > plausibility(*line[0]) + 0.2)
                    present[i] = true;
        read_missing(lines, keys, readings, [&](std::size_t line, Language other) {
            return present[static_cast<std::size_t>(other)] && spelling(english(line)).letters > 0;
        });
    }

    std::vector<Reading> best;
    for (Readings& line : readings) {
        // A foreign reading must be worth it: by letters that only its language has.
        auto worth = [&](std::size_t i) {
            double bonus = i == static_cast<std::size_t>(first)         ? 0
                           : present[i] && is_accented(line[i]->text()) ? 0.05
                                                                        : -0.1;
            return plausibility(*line[i]) + bonus;
        };
        std::size_t choice = static_cast<std::size_t>(first);
        for (std::size_t i = 0; i < LANGUAGES; ++i)
            if (line[i] && worth(i) > worth(choice))
                choice = i;
        best.push_back(std::move(*line[choice]));
    }
    return best;
}

void TextReader::read_missing(const std::vector<cv::Mat>& lines, const std::vector<std::string>& keys,
                              std::vector<Readings>& readings,
                              const std::function<bool(std::size_t, Language)>& wanted)
{
    auto key = [&](const Task& task) {
        return keys[task.line] + std::to_string(static_cast<int>(task.language));
    };
    std::vector<Task> tasks, twins; // a screen often says the same in several places
    std::unordered_map<std::string, Task> first;
    for (std::size_t line = 0; line < lines.size(); ++line)
        for (Language language : {Language::ENGLISH, Language::CZECH, Language::GERMAN}) {
            auto& reading = readings[line][static_cast<std::size_t>(language)];
            if (reading || !wanted(line, language))
                continue;
            Task task{line, language};
            reading = remembered(key(task));
            if (!reading)
                (first.emplace(key(task), task).second ? tasks : twins).push_back(task);
        }
    // The longest first, so that no thread is left with one at the end.
    std::stable_sort(tasks.begin(), tasks.end(),
                     [&](const Task& a, const Task& b) { return lines[a.line].cols > lines[b.line].cols; });

    std::atomic<std::size_t> next{0};
    std::exception_ptr failure;
    std::mutex failing;
    auto work = [&](Worker& worker) {
        try {
            for (std::size_t i = next++; i < tasks.size(); i = next++) {
                auto [line, language] = tasks[i];
                readings[line][static_cast<std::size_t>(language)] =
                    worker.reader(language).read(lines[line]);
            }
        } catch (...) {
            std::lock_guard lock(failing);
            failure = std::current_exception();
        }
    };
    std::vector<std::thread> threads;
    for (std::size_t i = 0;
         i < std::min(workers_.size(), (tasks.size() + LINES_PER_THREAD - 1) / LINES_PER_THREAD); ++i)
        threads.emplace_back(work, std::ref(*workers_[i]));
    for (std::thread& thread : threads)
        thread.join();
    if (failure)
        std::rethrow_exception(failure);
    auto reading_of = [&](const Task& task) -> auto&
    {
        return readings[task.line][static_cast<std::size_t>(task.language)];
    };
    for (const Task& task : tasks)
        remember(key(task), *reading_of(task));
    for (const Task& task : twins)
        reading_of(task) = reading_of(first.at(key(task)));
}

std::optional<Reading> TextReader::remembered(const std::string& key)
{
    auto place = places_.find(key);
    if (place == places_.end())
        return {};
    memory_.splice(memory_.begin(), memory_, place->second);
    return place->second->second;
}

void TextReader::remember(const std::string& key, const Reading& reading)
{
    memory_.emplace_front(key, reading);
    places_[key] = memory_.begin();
    if (memory_.size() > REMEMBERED_LINES) {
        places_.erase(memory_.back().first);
        memory_.pop_back();
    }
}

}
