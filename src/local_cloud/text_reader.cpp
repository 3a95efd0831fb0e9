/*
 * Reads pictures of text lines with one recogniser per language and picks the most plausible
 * reading of each. Lines are first read in the given language, or in English when none is given.
 * Without a given language, doubtful lines are then tried in the others, and a language that
 * proves itself there is tried on all lines with words. Each of these passes goes through
 * read_missing(), which takes known readings from a memory kept across calls and shares the rest
 * among threads. One lock, held for the whole of read(), guards the memory and the workers.
 */
#include "local_cloud/text_reader.h"

#include "tarvik/base/digest.h"

#include <atomic>
#include <exception>
#include <thread>

namespace tarvik::local_cloud {
namespace {

// Beyond this the reading that was unused for longest is forgotten.
constexpr std::size_t REMEMBERED_LINES = 50'000;
constexpr double SURE = 85;                 // confidence from which on a reading needs no second opinion
constexpr std::size_t LINES_PER_THREAD = 4; // fewer are read sooner than another recogniser is loaded
constexpr std::size_t DOUBTFUL_LINES = 40;  // so many tell which languages a screen has

std::string key_of(const cv::Mat& line)
{
    // The width goes in first, since 2 rows of 6 and 3 rows of 4 may hold the same bytes. Rows are
    // added one by one because those of a part of a larger picture do not follow each other in
    // memory. A pixel must be one byte.
    Sha1 digest;
    digest.add({reinterpret_cast<const std::uint8_t*>(&line.cols), sizeof line.cols});
    for (int y = 0; y < line.rows; ++y)
        digest.add({line.ptr(y), static_cast<std::size_t>(line.cols)});
    return digest.hex();
}

bool is_accented(const std::string& text)
{
    // Bytes from 128 on are negative as signed char, whatever the sign of plain char. They occur
    // in UTF-8 in characters outside ASCII.
    return std::any_of(text.begin(), text.end(),
                       [](char byte) { return static_cast<signed char>(byte) < 0; });
}

struct Spelling
{
    int letters = 0, known = 0;
    bool accented = false; // has a known word that only this language writes so

    // Without words to judge the share is 1, so such a line is not held against a language.
    double known_share() const { return letters > 0 ? double(known) / letters : 1; }
};

Spelling spelling(const Reading& reading)
{
    Spelling result;
    for (const ReadWord& word : reading.words) {
        int letters = word.spelt();
        // Single letters are left out of both counts.
        if (letters < 2)
            continue;
        result.letters += letters;
        if (!word.known)
            continue;
        result.known += letters;
        result.accented |= is_accented(word.text());
    }
    return result;
}

// Each language's recogniser turns foreign letters into its own with confidence; the word lists tell
// which of them was right.
double plausibility(const Reading& reading)
{
    // A confidence of 90 with 8 of 10 letters in known words gives 0.9 + 0.8 = 1.7.
    return reading.confidence() / 100 + spelling(reading).known_share();
}

bool is_settled(const Reading& reading)
{
    Spelling spelt = spelling(reading);
    // A line without words of two letters or more is settled at any confidence, as the word lists
    // could not decide between languages.
    return spelt.letters == 0 || (spelt.known == spelt.letters && reading.confidence() >= SURE);
}

}

// The lines of one screen with what was read of them so far, by language.
struct TextReader::Batch
{
    // Refers to the caller's pictures, which must outlive the batch.
    const std::vector<cv::Mat>& lines;
    std::vector<std::string> keys{};
    std::vector<std::array<std::optional<Reading>, LANGUAGES>> readings{};

    explicit Batch(const std::vector<cv::Mat>& lines) : lines(lines), readings(lines.size())
    {
        for (const cv::Mat& line : lines)
            keys.push_back(key_of(line));
    }

    std::optional<Reading>& reading(const Task& task);
    // English must be the first language and must have been read for this line before.
    const Reading& english(std::size_t line) const { return *readings[line][0]; }
    std::vector<bool> longest_doubtful() const;
    Reading best(std::size_t line, Language first, const Languages& present) const;
};

struct TextReader::Task
{
    std::size_t line;
    Language language;
};

struct TextReader::Worker
{
    std::array<std::unique_ptr<LineReader>, LANGUAGES> readers; // made when a language is first met

    LineReader& reader(Language language)
    {
        // A worker serves one thread at a time, so its recognisers are made and used without a
        // lock.
        auto& reader = readers[static_cast<std::size_t>(language)];
        if (!reader)
            reader = std::make_unique<LineReader>(language);
        return *reader;
    }
};

TextReader::TextReader(unsigned threads)
{
    // There is one worker even for zero threads, otherwise no line would ever be read.
    for (unsigned i = 0; i < std::max(1u, threads); ++i)
        workers_.push_back(std::make_unique<Worker>());
}

// Stands here because Worker is incomplete in the header, and unique_ptr needs the whole type to
// delete it.
TextReader::~TextReader() = default;

std::optional<Reading>& TextReader::Batch::reading(const Task& task)
{
    return readings[task.line][static_cast<std::size_t>(task.language)];
}

std::vector<bool> TextReader::Batch::longest_doubtful() const
{
    std::vector<std::size_t> order;
    for (std::size_t line = 0; line < lines.size(); ++line)
        if (!is_settled(english(line)))
            order.push_back(line);
    std::stable_sort(order.begin(), order.end(),
                     [&](auto a, auto b) { return lines[a].cols > lines[b].cols; });
    // Of 55 doubtful lines the 40 longest stay, of 12 all.
    order.resize(std::min(order.size(), DOUBTFUL_LINES));
    std::vector<bool> chosen(lines.size());
    for (std::size_t line : order)
        chosen[line] = true;
    return chosen;
}

Reading TextReader::Batch::best(std::size_t line, Language first, const Languages& present) const
{
    // A foreign reading must be worth it: by letters that only its language has.
    auto worth = [&](std::size_t language) {
        const Reading& reading = *readings[line][language];
        if (language == static_cast<std::size_t>(first))
            return plausibility(reading);
        // Against 1.50 in the first language, a foreign 1.58 wins with accents of a present
        // language (1.63) and loses without (1.48).
        return plausibility(reading) + (present[language] && is_accented(reading.text()) ? 0.05 : -0.1);
    };
    // The first language is the start and only a greater worth replaces it, so it wins a tie.
    std::size_t choice = static_cast<std::size_t>(first);
    for (std::size_t language = 0; language < LANGUAGES; ++language)
        if (readings[line][language] && worth(language) > worth(choice))
            choice = language;
    return *readings[line][choice];
}

std::vector<Reading> TextReader::read(const std::vector<cv::Mat>& lines, std::optional<Language> language)
{
    std::lock_guard lock(busy_);
    Batch batch(lines);
    Language first = language.value_or(Language::ENGLISH);
    read_missing(batch, [&](std::size_t, Language other) { return other == first; });
    // With a given language the batch holds no other readings, and best() has nothing to weigh.
    Languages present = language ? Languages{} : read_foreign(batch);

    std::vector<Reading> best;
    for (std::size_t line = 0; line < lines.size(); ++line)
        best.push_back(batch.best(line, first, present));
    return best;
}

TextReader::Languages TextReader::read_foreign(Batch& batch)
{
    std::vector<bool> doubtful = batch.longest_doubtful();
    // English passes this test too, but is skipped because it has been read already.
    read_missing(batch, [&](std::size_t line, Language) { return doubtful[line]; });

    Languages present{};
    // One line is enough to prove a language: it needs a known word with an accent and a lead of
    // more than 0.2 over English, such as 1.7 against 1.4.
    for (const auto& line : batch.readings)
        for (std::size_t i = 1; i < LANGUAGES; ++i)
            if (line[i] && spelling(*line[i]).accented &&
                plausibility(*line[i]) > plausibility(*line[0]) + 0.2)
                present[i] = true;

    // Some of its words pass for English ones without their accents, so all lines are read again.
    read_missing(batch, [&](std::size_t line, Language language) {
        // Lines without words are left out, as another language would tell nothing new about them.
        return present[static_cast<std::size_t>(language)] && spelling(batch.english(line)).letters > 0;
    });
    return present;
}

void TextReader::read_missing(Batch& batch, const std::function<bool(std::size_t, Language)>& wanted)
{
    auto key = [&](const Task& task) {
        // The same picture has a reading for each language, so the language is part of the key.
        return batch.keys[task.line] + std::to_string(static_cast<int>(task.language));
    };
    std::vector<Task> tasks, twins; // a screen often says the same in several places
    std::unordered_map<std::string, Task> first;
    for (std::size_t line = 0; line < batch.lines.size(); ++line)
        for (Language language : {Language::ENGLISH, Language::CZECH, Language::GERMAN}) {
            Task task{line, language};
            if (batch.reading(task) || !wanted(line, language))
                continue;
            batch.reading(task) = remembered(key(task));
            // When one picture occurs three times, the first becomes a task and the other two are
            // twins that wait for its reading.
            if (!batch.reading(task))
                (first.emplace(key(task), task).second ? tasks : twins).push_back(task);
        }
    // The longest first, so that no thread is left with one at the end.
    std::stable_sort(tasks.begin(), tasks.end(), [&](const Task& a, const Task& b) {
        return batch.lines[a.line].cols > batch.lines[b.line].cols;
    });
    work_off(batch, tasks);
    // Each key comes here once and was not in the memory, which remember() relies on. If
    // work_off() throws, nothing of this pass is remembered.
    for (const Task& task : tasks)
        remember(key(task), *batch.reading(task));
    // Must follow work_off(), which fills the readings that are copied here.
    for (const Task& task : twins)
        batch.reading(task) = batch.reading(first.at(key(task)));
}

void TextReader::work_off(Batch& batch, const std::vector<Task>& tasks)
{
    std::atomic<std::size_t> next{0};
    std::exception_ptr failure;
    std::mutex failing;
    auto work = [&](Worker& worker) {
        try {
            // The counter gives out each index once, so no two threads write the same reading. A
            // thread that fails stops, while the others carry on.
            for (std::size_t i = next++; i < tasks.size(); i = next++)
                batch.reading(tasks[i]) = worker.reader(tasks[i].language).read(batch.lines[tasks[i].line]);
        } catch (...) {
            std::lock_guard lock(failing);
            failure = std::current_exception();
        }
    };
    // Rounded up: 9 tasks keep 3 threads busy, and none are started without tasks.
    std::size_t useful = (tasks.size() + LINES_PER_THREAD - 1) / LINES_PER_THREAD;
    std::vector<std::thread> threads;
    // Workers are taken from the front, so small batches meet recognisers that are loaded already.
    for (std::size_t i = 0; i < std::min(workers_.size(), useful); ++i)
        threads.emplace_back(work, std::ref(*workers_[i]));
    // All threads must have ended before failure is read without the lock and the locals they use
    // go away.
    for (std::thread& thread : threads)
        thread.join();
    if (failure)
        std::rethrow_exception(failure);
}

std::optional<Reading> TextReader::remembered(const std::string& key)
{
    auto place = places_.find(key);
    if (place == places_.end())
        return {};
    // Moves the entry to the front without copying it; the iterators in places_ stay valid.
    memory_.splice(memory_.begin(), memory_, place->second);
    return place->second->second;
}

void TextReader::remember(const std::string& key, const Reading& reading)
{
    // The key must be new, or its old entry would stay in the list and later take the new place
    // with it.
    memory_.emplace_front(key, reading);
    places_[key] = memory_.begin();
    if (memory_.size() > REMEMBERED_LINES) {
        // The key is read from the last entry, so this must come before the entry is removed.
        places_.erase(memory_.back().first);
        memory_.pop_back();
    }
}

}
