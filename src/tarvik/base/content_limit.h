#pragma once

#include <cstdint>

namespace tarvik {

// How much memory the content of one file may take, beside the file's own size: a small file can be packed so
// that it fills any machine. While an object lives, another limit holds in its thread.
class ContentLimit
{
public:
    static constexpr std::uint64_t USUAL = 1'000'000'000;                                    // bytes
    static constexpr const char* REASON = "its content would take more than 1 GB of memory"; // for errors

    static bool allows(std::uint64_t bytes, std::uint64_t size_of_file = 0);

    explicit ContentLimit(std::uint64_t bytes);
    ~ContentLimit();
    ContentLimit(const ContentLimit&) = delete;
    ContentLimit& operator=(const ContentLimit&) = delete;

private:
    const std::uint64_t former_;
};

}
