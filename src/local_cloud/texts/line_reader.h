#pragma once

#include "local_cloud/texts/letter_network.h"

#include <map>
#include <mutex>
#include <string>

namespace tarvik::local_cloud {

struct Letter
{
    char32_t character;
    double middle;              // column of the line's picture
    double confidence;          // 0 to 1
    double size_confidence = 1; // that it isn't the same letter as a capital or a small one
    bool after_space = false;
};

// Without the numbers in which something is drawn that was not read: better none than a half.
std::vector<Letter> without_halves(std::vector<Letter> letters, const cv::Mat& line);

// Reads lines of text, white on black. What is no letter, such as an icon, it passes over. May be used by
// several threads. Most lines of a screen were on the one before, and are remembered.
class LineReader
{
public:
    std::vector<std::vector<Letter>> read(const std::vector<cv::Mat>& lines);

private:
    std::vector<std::vector<Letter>> read_new(const std::vector<cv::Mat>& lines);
    std::vector<std::vector<Letter>> read_once(const std::vector<cv::Mat>& lines);
    // Keeps what is read better in another size.
    void read_again(const std::vector<cv::Mat>& lines, const std::vector<std::size_t>& doubtful, double size,
                    std::vector<std::vector<Letter>>& found);

    using Known = std::map<std::string, std::vector<Letter>>; // by the digest of the line's picture

    LetterNetwork network_;
    std::mutex mutex_;
    Known known_, older_; // these are forgotten next
};

}
