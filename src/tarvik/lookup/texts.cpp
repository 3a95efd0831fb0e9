/*
 * Finds the groups that carry a text by trying ways of comparing in turn until one gives matches.
 * find_element prepares the arguments that all ways share, picks the member function for each
 * method from a table and notes on every match how like the searched text it is. Equal, substring
 * and regex searches score each text of a group on its own, while the similarity search keeps only
 * the best groups of all. The dynamic searches look for phrases and add them to the group as text
 * boxes, so they change the groups that were passed in.
 */
#include "tarvik/lookup/texts.h"

#include "tarvik/base/printed.h"
#include "tarvik/base/text.h"
#include "tarvik/constants/utils.h"
#include "tarvik/lookup/phrase_match.h"
#include "tarvik/lookup/text_pattern.h"
#include "tarvik/text/normalize.h"
#include "tarvik/text/similarity.h"

#include <algorithm>
#include <fmt/format.h>

namespace tarvik {

using enum FindMethod;

namespace {

// These flags change how texts are compared, not which finder does it, so they are cleared before
// the lookup.
constexpr FindMethod MODIFIERS = CASE_SENSITIVE | EXCLUSIVE | GLOBAL | USER_NORMALIZATION | CASE_INSENSITIVE;
const std::vector<FindMethod> DEFAULT_STRATEGY = {DYNAMIC | EQUAL, SIMILAR, DYNAMIC | SIMILAR};

using Finder = std::vector<TextMatch> (SearchTextService::*)(const FindMethodArguments&) const;
constexpr std::pair<FindMethod, Finder> FINDERS[] = {
    {DYNAMIC | EQUAL, &SearchTextService::find_by_dynamic_equal},
    {DYNAMIC | SIMILAR, &SearchTextService::find_by_dynamic_similarity},
    {DYNAMIC, &SearchTextService::find_by_dynamic_equal},
    {SIMILAR, &SearchTextService::find_by_similarity},
    {EQUAL, &SearchTextService::find_by_equal},
    {SUBSTRING, &SearchTextService::find_by_substring},
    {REGEX, &SearchTextService::find_by_regex},
};

Finder finder_for(FindMethod method)
{
    // The remaining flags must equal an entry as a whole; a combination that is not listed throws.
    auto found = std::ranges::find(FINDERS, method & ~MODIFIERS, &std::pair<FindMethod, Finder>::first);
    if (found == std::end(FINDERS))
        throw ValueError("Method with name '" + printed(method) + "' is not supported");
    return found->second;
}

constexpr double PART_OF_TEXT = 0.9; // the score of a text that holds more than what was searched

struct Similarity
{
    double threshold;
    bool only_misread;

    double operator()(std::string_view searched, std::string_view text) const
    {
        // Rounding to five places lets find_by_similarity compare scores with == in effect:
        // 0.912345678 becomes 0.91235, and tiny differences do not part equal matches.
        double score = std::nearbyint(get_jaro_sim(searched, text) * 1e5) / 1e5;
        // Below the threshold the check is not needed, as such a score is rejected anyway. Above
        // it, "Item 12" must not pass for "Item 13" however close the two are.
        bool says_something_else = only_misread && score >= threshold &&
                                   (!have_same_digits(searched, text) || !have_same_words(searched, text));
        return says_something_else ? 0.0 : score;
    }
};

// Recognition splits and joins words, and labels have signs at their ends: "Name:", "Name *", "Save...".
std::string without_additions(std::string text)
{
    // Blanks go first, so that "* Save as ..." ends up as "Saveas". A text of signs alone, such as
    // "***", has no end to cut at and is kept.
    std::erase(text, ' ');
    std::size_t begin = text.find_first_not_of("*"), end = text.find_last_not_of("*:.");
    return begin > end || end == text.npos ? text : text.substr(begin, end + 1 - begin);
}

// In many fonts nobody can tell "Insured" from "lnsured", or "Item 1" from "Item l".
bool looks_the_same(const std::string& searched, const std::string& text)
{
    auto strokes = [](const std::string& words) {
        std::string shape = without_additions(normalize_string(words));
        // This has to come before lower-casing, which would turn 'I' into 'i'. "Insured" and
        // "lnsured" both become "1nsured".
        std::ranges::replace_if(
            shape, [](char c) { return c == 'I' || c == 'l' || c == '|'; }, '1');
        return ascii_lower(std::move(shape));
    };
    constexpr int LEAST_OTHERS = 2; // a stroke alone may be anything
    const std::string shape = strokes(searched);
    // "Il" and "11" have the same shape but nothing besides strokes, so they do not count as the
    // same.
    return std::ranges::count_if(shape, [](char c) { return c != '1'; }) >= LEAST_OTHERS &&
           shape == strokes(text);
}

Likeness likeness_of(const UIGroup& group, const FindMethodArguments& arguments, FindMethod method)
{
    auto is_searched_text = [&](const std::string& text) {
        return without_additions(comparable_text(normalize_string(text), arguments.case_sensitive,
                                                 arguments.user_normalization)) ==
               without_additions(arguments.normalized_t2f);
    };
    // Both sides lose their blanks and signs here, so "Name:" is the whole text for a search of
    // "Name". A regex match always counts as whole, even if it covers only a part.
    if (has(method, REGEX) || std::ranges::any_of(group.whole_texts(), is_searched_text))
        return Likeness::whole;
    // Looks at the original text, because normalized_t2f may be lower-cased and would have lost
    // its 'I'.
    const bool is_same_shape = arguments.only_misread && has(method, SIMILAR) &&
                               std::ranges::any_of(group.whole_texts(), [&](const std::string& text) {
                                   return looks_the_same(arguments.original_t2f, text);
                               });
    if (is_same_shape)
        return Likeness::whole;
    return has(method, SIMILAR) ? Likeness::similar : Likeness::part;
}

TextsWithBoxes texts_of(const UIGroup& group, const FindMethodArguments& arguments)
{
    return group.get_texts_with_boxes(true, arguments.case_sensitive, arguments.user_normalization);
}

template <class Score>
std::vector<double> scores_of(const TextsWithBoxes& texts, const Score& score)
{
    std::vector<double> scores;
    scores.reserve(texts.size());
    for (const auto& [text, box] : texts)
        scores.push_back(score(text));
    return scores;
}

// The groups of which any text scores. `texts_of_group` reads them as the way of comparing needs them.
template <class TextsOfGroup, class Score>
std::vector<TextMatch> scoring_groups(const std::vector<UIGroupPtr>& groups,
                                      const TextsOfGroup& texts_of_group, const Score& score)
{
    std::vector<TextMatch> matches;
    for (const UIGroupPtr& group : groups) {
        // All scores are kept, zeros included, since their positions tell which text of the group
        // matched.
        std::vector<double> scores = scores_of(texts_of_group(*group), score);
        if (std::ranges::any_of(scores, [](double score) { return score != 0.0; }))
            matches.push_back({group, std::move(scores)});
    }
    return matches;
}

TextMatch add_phrases(const UIGroupPtr& group, const std::vector<std::vector<BoundBox>>& phrases)
{
    std::vector<BoundBox> found;
    // The words of one phrase become one box around them; a single word keeps its own box.
    for (const std::vector<BoundBox>& words : phrases)
        found.push_back(words.size() == 1 ? words.front() : merge_bboxes(words));
    group->append_unique_text_boxes(found);

    // Read only after the append, so that the scores cover the added boxes too. Each phrase is
    // expected among them, as its position serves as the index. Boxes that are no found phrase
    // keep 0.
    const std::vector<BoundBox>& boxes = group->text_boxes();
    std::vector<double> scores(boxes.size());
    for (const BoundBox& phrase : found)
        scores[std::ranges::find(boxes, phrase) - boxes.begin()] = 1.0;
    return {group, std::move(scores)};
}

std::vector<TextMatch> find_phrases(const FindMethodArguments& arguments, const SameWord& same_word)
{
    std::vector<std::string> phrase = split(arguments.normalized_t2f, " ");
    // Two blanks in a row leave an empty word, which no text could match. If nothing but blanks
    // was searched, nothing is found.
    std::erase(phrase, "");
    std::vector<TextMatch> matches;
    if (phrase.empty())
        return matches;
    for (const UIGroupPtr& group : arguments.ui_groups)
        if (auto found = find_phrase(phrase, texts_of(*group, arguments), same_word); !found.empty())
            matches.push_back(add_phrases(group, found));
    return matches;
}

std::string joined_scores(const TextsWithBoxes& texts, const std::vector<double>& scores)
{
    std::vector<std::string> pairs;
    for (std::size_t i = 0; i < texts.size(); ++i)
        pairs.push_back("(" + printed(scores[i]) + ", " + printed(texts[i].first) + ")");
    return join(pairs, ", ");
}

}

std::vector<TextMatch> SearchTextService::find_by_equal(const FindMethodArguments& arguments) const
{
    auto texts = [&](const UIGroup& group) { return texts_of(group, arguments); };
    return scoring_groups(arguments.ui_groups, texts, [&](const std::string& text) {
        // Normalization may leave both texts empty; without the first test they would then match.
        return !text.empty() && text == arguments.normalized_t2f ? 1.0 : 0.0;
    });
}

std::vector<TextMatch> SearchTextService::find_by_substring(const FindMethodArguments& arguments) const
{
    const std::string& searched = arguments.normalized_t2f;
    auto texts = [&](const UIGroup& group) { return texts_of(group, arguments); };
    return scoring_groups(arguments.ui_groups, texts, [&](const std::string& text) {
        // An empty text is found in every other one, so it has to be ruled out first.
        if (searched.empty() || text.find(searched) == std::string::npos)
            return 0.0;
        // A text of the same length that contains the searched one is equal to it. "save" scores
        // 1.0 in "save" and 0.9 in "save as".
        return text.size() == searched.size() ? 1.0 : PART_OF_TEXT;
    });
}

std::vector<TextMatch> SearchTextService::find_by_regex(const FindMethodArguments& arguments) const
{
    // Takes the original, as lower-casing would change a pattern's meaning: "\S" would become
    // "\s".
    TextPattern pattern(arguments.original_t2f);
    logger().debug("Normalized regex: " + pattern.regex().pattern());
    auto texts = [&](const UIGroup& group) {
        // The texts keep their case, whatever case_sensitive says. Their accents stay only if the
        // pattern kept its own.
        return group.get_texts_with_boxes(!pattern.keeps_accents(), true, arguments.user_normalization);
    };
    return scoring_groups(arguments.ui_groups, texts, [&](const std::string& text) {
        std::string prepared = normalize_string_for_regex(text);
        auto found = pattern.regex().find(prepared);
        // Only the first match is measured. One that spans the whole prepared text scores 1.0, a
        // shorter one 0.9.
        return !found ? 0.0 : found->size() == prepared.size() ? 1.0 : PART_OF_TEXT;
    });
}

std::vector<TextMatch> SearchTextService::find_by_similarity(const FindMethodArguments& arguments) const
{
    std::vector<TextMatch> best_matches;
    // Starts at the threshold and rises with each better group, so a group that just reaches the
    // threshold is still taken.
    double best = similarity_threshold();
    const Similarity similarity{best, arguments.only_misread};
    for (const UIGroupPtr& group : arguments.ui_groups) {
        // A group without texts would have no scores, and the largest of none cannot be read
        // below.
        if (!group->contains_text())
            continue;
        TextsWithBoxes texts = texts_of(*group, arguments);
        std::vector<double> scores = scores_of(
            texts, [&](const std::string& text) { return similarity(arguments.normalized_t2f, text); });
        // Overrides the scores, also the zeros for other digits: "Item l" read for "Item 1" counts
        // fully. The box's own text is used because the compared one may be lower-cased.
        for (std::size_t i = 0; arguments.only_misread && i < texts.size(); ++i)
            if (looks_the_same(arguments.original_t2f, texts[i].second->text))
                scores[i] = 1;
        auto best_of_group = std::ranges::max_element(scores);
        if (logger().is_enabled_for(log_level::DEBUG))
            logger().debug(fmt::format("Computed max dist: {:.4g}, text: '{}'; [{}]", *best_of_group,
                                       texts[best_of_group - scores.begin()].first,
                                       joined_scores(texts, scores)));
        // With a threshold of 0.8 and groups of 0.85, 0.9, 0.9 and 0.88, the first is dropped when
        // 0.9 comes, both with 0.9 stay, and the last is skipped.
        if (*best_of_group < best)
            continue;
        if (*best_of_group > best)
            best_matches.clear();
        best = *best_of_group;
        best_matches.push_back({group, std::move(scores)});
    }
    return best_matches;
}

std::vector<TextMatch> SearchTextService::find_by_dynamic_equal(const FindMethodArguments& arguments) const
{
    return find_phrases(arguments, std::equal_to<>());
}

std::vector<TextMatch>
SearchTextService::find_by_dynamic_similarity(const FindMethodArguments& arguments) const
{
    const Similarity similarity{similarity_threshold(), arguments.only_misread};
    // The threshold applies to each pair that find_phrase compares, not to the phrase as a whole,
    // so one word that is too different is not made up for by the others.
    return find_phrases(arguments, [&](const std::string& wanted, const std::string& found) {
        return similarity(wanted, found) >= similarity.threshold;
    });
}

double SearchTextService::similarity_threshold() const
{
    // Asked for in each search, so a change in the user's settings counts from the next one on.
    return user_config_.text_similarity_threshold().value_or(
        SemanticDistanceJaroWinklerConstants::ACCEPT_THRESHOLD);
}

std::vector<TextMatch> SearchTextService::find_element(const std::string& text_to_find,
                                                       const std::vector<UIGroupPtr>& ui_groups,
                                                       FindMethod find_method) const
{
    if (text_to_find.empty() || ui_groups.empty()) {
        logger().debug(fmt::format("Nothing to search for text_to_find='{}' ui_groups={}", text_to_find,
                                   ui_groups.size()));
        return {};
    }

    // The arguments hold the groups by reference and are valid only during this call.
    FindMethodArguments arguments{text_to_find, normalize_string(text_to_find), ui_groups,
                                  has(find_method, CASE_SENSITIVE)};
    // Only the normalized text changes; the regex search and looks_the_same need the original with
    // its case.
    if (!arguments.case_sensitive)
        arguments.normalized_t2f = ascii_lower(arguments.normalized_t2f);
    logger().debug(fmt::format("Searching text_to_find='{}', normalized='{}', ui_groups={}, {}", text_to_find,
                               arguments.normalized_t2f, ui_groups.size(), printed(find_method)));
    if (has(find_method, USER_NORMALIZATION)) {
        arguments.user_normalization = user_config_.text_normalization();
        // A missing normalization is logged, and the search goes on without it.
        if (!arguments.user_normalization)
            logger().error(
                "No normalization method was set for " + printed(USER_NORMALIZATION) +
                " option. To use it assign method into 'tarvik.user_config.text_normalization' variable.");
    }

    std::vector<FindMethod> methods{find_method};
    // AUTO gives way to the strategy's methods. Case sensitivity and user normalization were
    // already settled from find_method, so such flags on a method of the strategy have no effect
    // here.
    if (has(find_method, AUTO)) {
        arguments.only_misread = true;
        methods = user_config_.text_find_strategy();
        if (methods.empty())
            methods = DEFAULT_STRATEGY;
    }
    std::vector<TextMatch> matches;
    for (FindMethod method : methods) {
        // By default exact phrases come first, then similar texts, then similar phrases, so a
        // looser way runs only if the stricter ones found nothing. An unsupported method throws
        // only when its turn comes.
        matches = (this->*finder_for(method))(arguments);
        // Needs the method that found the match, not the one asked for, which may have been AUTO.
        for (TextMatch& match : matches)
            match.likeness = likeness_of(*match.group, arguments, method);
        if (!matches.empty())
            break;
    }
    logger().debug(fmt::format("Found {} matches for text_to_find='{}'", matches.size(), text_to_find));
    return matches;
}

}
