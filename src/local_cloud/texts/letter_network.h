#pragma once

#include <mutex>
#include <opencv2/dnn.hpp>
#include <string>
#include <vector>

namespace tarvik::local_cloud {

// What the network takes a column of a text for.
struct Guess
{
    char32_t letter = 0; // nothing, or no letter begins here
    float odds = 1;
    float odds_of_twin = 0; // that it is the same letter, but a capital or a small one
};

// The network that has learnt how programs draw letters (tools/letters). May be used by several threads.
class LetterNetwork
{
public:
    LetterNetwork();

    static constexpr int HEIGHT = 24; // of a strip, on which texts stand side by side

    // `strips` is strips x 1 x HEIGHT x columns, from 0 where the ground is bare to 1. Gives a guess for each
    // column of each strip.
    std::vector<std::vector<Guess>> read(const cv::Mat& strips);

private:
    std::vector<Guess> guesses(const cv::Mat& answer, int strip) const;

    std::mutex busy_;
    cv::dnn::Net net_;
    std::u32string letters_; // of each kind that the network tells apart
    std::vector<int> twins_; // the kind of the same letter as a capital or a small one, else the kind itself
};

}
