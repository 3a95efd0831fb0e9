#include "local_cloud/texts/letter_network.h"

#include "tarvik/base/files.h"
#include "tarvik/base/resources.h"
#include "tarvik/base/text.h"

#include <algorithm>
#include <cmath>
#include <opencv2/core/utility.hpp>
#include <unicode/uchar.h>

namespace tarvik::local_cloud {

LetterNetwork::LetterNetwork()
{
    std::filesystem::path folder = resource_folder() / "letters";
    net_ = cv::dnn::readNetFromONNX((folder / "letters.onnx").string());
    letters_ = U'\0' + (U' ' + to_code_points(read_file(folder / "letters.txt")));
    for (std::size_t kind = 0; kind < letters_.size(); ++kind) {
        char32_t letter = letters_[kind];
        std::size_t twin = letters_.find(u_isupper(letter) ? u_tolower(letter) : u_toupper(letter));
        twins_.push_back(static_cast<int>(twin == std::u32string::npos ? kind : twin));
    }
}

std::vector<std::vector<Guess>> LetterNetwork::read(const cv::Mat& strips)
{
    std::lock_guard lock(busy_);
    net_.setInput(strips);
    cv::Mat answer = net_.forward();
    std::vector<std::vector<Guess>> found(strips.size[0]);
    cv::parallel_for_(cv::Range(0, strips.size[0]), [&](const cv::Range& range) {
        for (int i = range.start; i < range.end; ++i)
            found[i] = guesses(answer, i);
    });
    return found;
}

// The network tells of two columns at a time: first all kinds of letters for the left one, then for the
// right.
std::vector<Guess> LetterNetwork::guesses(const cv::Mat& answer, int strip) const
{
    const int kinds = static_cast<int>(letters_.size()), pairs = answer.size[3];
    std::vector<Guess> found(2 * pairs);
    std::vector<float> highest(pairs);
    std::vector<int> best(pairs);
    for (int side = 0; side < 2; ++side) {
        auto answer_for = [&](int kind) { return answer.ptr<float>(strip, side * kinds + kind); };
        std::copy_n(answer_for(0), pairs, highest.begin());
        std::ranges::fill(best, 0);
        for (int kind = 1; kind < kinds; ++kind)
            for (int i = 0; i < pairs; ++i)
                if (answer_for(kind)[i] > highest[i]) {
                    highest[i] = answer_for(kind)[i];
                    best[i] = kind;
                }
        for (int i = 0; i < pairs; ++i) {
            if (best[i] == 0)
                continue;
            auto weight = [&](int kind) { return std::exp(answer_for(kind)[i] - highest[i]); };
            float all = 0;
            for (int kind = 0; kind < kinds; ++kind)
                all += weight(kind);
            int twin = twins_[best[i]];
            found[2 * i + side] = {letters_[best[i]], 1 / all, twin == best[i] ? 0 : weight(twin) / all};
        }
    }
    return found;
}

}
