#pragma once

#include <optional>
#include <string_view>

namespace tarvik {

// How alike a searched text and a text of the screen are, 0 to 1; not a number when there is no text.
// A different number of words costs a little. Letter case counts.
double get_jaro_sim(std::string_view searched, std::optional<std::string_view> text,
                    double scaling_factor = 0.1);

// Whether two similar ASCII texts have the same digits, or letters that recognition takes for them.
bool have_same_digits(std::string_view first, std::string_view second);

// Whether two similar ASCII texts have the same words, perhaps misread. "Saved" is not "save" and
// "unavailable" not "available": recognition takes letters for similar ones, but adds and loses only the thin
// ones at a word's ends.
bool have_same_words(std::string_view first, std::string_view second);

// Whether two similar ASCII texts begin alike and end as other forms of a word do: "calculate" and
// "calculator". Recognition keeps the number of letters, but for those that look like one.
bool has_other_ending(std::string_view first, std::string_view second);

// The Jaro-Winkler measure with a window and a marker of its own: thresholds are tuned to exactly this.
struct JaroDistance
{
    // Two decimals with the Winkler step, which favours a common beginning; -0.1 when a text is empty.
    static double get_jaro_distance(std::string_view first, std::string_view second, bool winkler = true,
                                    bool winkler_adjustment = true, double scaling = 0.1);
};

}
