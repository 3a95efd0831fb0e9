#pragma once

#include <memory>
#include <opencv2/core/mat.hpp>
#include <string>
#include <vector>

namespace tarvik::local_cloud {

enum class Language
{
    ENGLISH,
    CZECH,
    GERMAN
};
constexpr std::size_t LANGUAGES = 3;

struct Letter
{
    std::string text;
    int left = 0, right = 0; // columns of the line's picture
    double confidence = 0;   // 0 to 100
};

struct ReadWord
{
    std::vector<Letter> letters;
    double confidence = 0; // 0 to 100; low for what is neither in the word list nor a number
    bool known = false;    // stands in the language's word list

    std::string text() const;
    int spelt() const; // how many letters of an alphabet it has
};

struct Reading
{
    std::vector<ReadWord> words;

    bool empty() const { return words.empty(); }
    std::string text() const;
    double confidence() const; // of the words
    double clearness() const;  // of the letters by themselves
};

// Reads pictures of single lines in one language. Not to be shared by threads.
class LineReader
{
public:
    explicit LineReader(Language language); // throws RuntimeError when the language's data is not installed
    ~LineReader();

    Reading read(const cv::Mat& line);

private:
    struct Recogniser;
    std::unique_ptr<Recogniser> recogniser_;
};

}
