#pragma once

#include "local_cloud/glyph_book.h"
#include "local_cloud/line_picture.h"
#include "local_cloud/line_reader.h"

namespace tarvik::local_cloud {

// A letter where it stands on the screen.
struct PlacedLetter
{
    std::string text;
    double confidence = 0;   // of its word
    int left = 0, right = 0; // columns of the line
    bool after_space = false;
    bool joins_the_last = false; // a letter or digit behind another belongs to its word
    bool certainly = false;      // because the word is known, or the recogniser says so
};

bool is_digit(const PlacedLetter& letter);

std::vector<PlacedLetter> place_letters(const Reading& reading, const LinePicture& picture,
                                        const TextLine& line, const cv::Mat& mask);

// How much each letter looks like what it was read as; 0 for those whose place is not known.
std::vector<double> likenesses(const std::vector<PlacedLetter>& letters, const cv::Mat& drawn,
                               const GlyphBook& book);

// Recognisers go by what is usual, and take the A5 of a table for AS. The other letters of the line show what
// its font makes of a 5 and of an S.
void tell_digits_from_letters(std::vector<PlacedLetter>& letters, const cv::Mat& drawn,
                              const GlyphBook& book);

}
