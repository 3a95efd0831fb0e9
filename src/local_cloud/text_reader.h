#pragma once

#include "local_cloud/line_reader.h"

#include <array>
#include <functional>
#include <list>
#include <mutex>
#include <optional>
#include <string>
#include <unordered_map>

namespace tarvik::local_cloud {

// Reads many lines at once, on all processors, each in the language that it is written in. Lines that
// were read before, on this screen or an earlier one, are not read again.
class TextReader
{
public:
    explicit TextReader(unsigned threads);
    ~TextReader();

    // Without a language each line is tried in those that it may be in.
    std::vector<Reading> read(const std::vector<cv::Mat>& lines, std::optional<Language> language);

private:
    struct Batch;
    struct Task;
    struct Worker;
    using Languages = std::array<bool, LANGUAGES>;

    // Tries the lines in those languages too that they may be in. Gives the ones that the screen has.
    Languages read_foreign(Batch& batch);
    void read_missing(Batch& batch, const std::function<bool(std::size_t line, Language)>& wanted);
    void work_off(Batch& batch, const std::vector<Task>& tasks);
    std::optional<Reading> remembered(const std::string& key);
    void remember(const std::string& key, const Reading& reading);

    std::mutex busy_; // one screen at a time has all processors
    std::vector<std::unique_ptr<Worker>> workers_;
    std::list<std::pair<std::string, Reading>> memory_; // the latest first
    std::unordered_map<std::string, decltype(memory_)::iterator> places_;
};

}
