/*
 * Rewrites a regular expression so that it fits texts from normalize_string_for_regex, where signs
 * stand between blanks. normalize_regex compiles the pattern to check it, cuts it into tokens and
 * joins them again, with blanks around the atoms that can match a sign and quantifiers in their
 * shortest form. What an atom can match is found by trying it on all characters of the Alphabet.
 * blank_beside_sign uses the same tokens to find a blank that such a rewritten pattern would ask
 * for twice.
 */
#include "tarvik/text/normalize_regex.h"

#include "tarvik/base/limited_size_dict.h"
#include "tarvik/base/printed.h"
#include "tarvik/base/text.h"
#include "tarvik/constants/utils.h"
#include "tarvik/text/characters.h"
#include "tarvik/text/normalize.h"
#include "tarvik/text/regex.h"
#include "tarvik/text/regex_dialect.h"

#include <fmt/format.h>
#include <mutex>

namespace tarvik {

namespace {

enum class TokenKind
{
    FLAG,
    PIPE,
    ANCHOR,
    QUANTIFIER,
    CHARCLASS,
    ESCAPE,
    BACKREF,
    GROUP_REF,
    GROUP_START,
    GROUP_END,
    CHAR,
    ERROR,
};

struct Token
{
    TokenKind kind;
    std::string text;
};

// One group per kind, in the order of TokenKind; the first that fits gives the token.
const Regex& token_pattern()
{
    // Groups inside an alternative must not capture, or the numbers would no longer agree with
    // TokenKind. The order also decides: "\123" is an octal character because escapes come before
    // back references, and "\b" is an anchor. The last group gets only a backslash that fits
    // nowhere else, so some token fits at every position.
    static const Regex pattern(
        R"((\(\?[aiLmsux]+\)|\(\?[aiLmsux]*-[imsx]+\)))"
        R"(|(\|))"
        R"(|([$^]|\\[bBAZ]))"
        R"(|([+*?]\??|\{[0-9]+,?\}|\{[0-9]*,[0-9]+\}))"
        R"(|(\\[wsdWSD]|\.|\[\^?\]?(?:\\[\s\S]|[^\]\\])*\]))"
        R"(|(\\u[0-9a-fA-F]{4}|\\x[0-9a-fA-F]{2}|\\0[0-7]{,2}|\\[1-7][0-7]{2}|\\[_nrtfv ]|\\[^\w\s]))"
        R"(|(\\[1-9][0-9]?))"
        R"(|(\(\?P=\w\w+\)|\(\?#[^)]*\)))"
        R"(|(\((?:\?[:=!]|\?<[=!]|\?P<\w\w+>)?))"
        R"(|(\)))"
        R"(|([^\\]))"
        R"(|(.))");
    return pattern;
}

// Every character that a text can hold after normalisation, by its class.
struct Alphabet
{
    std::string alphanumeric, special, space;

    Alphabet()
    {
        const auto wide_signs = unidecoded_chars();
        for (char32_t c = 0; c < 0x10000; ++c) {
            bool surrogate = c >= 0xD800 && c < 0xE000;
            // Wide signs count only if their ASCII form is in the whitelist. Surrogates are no
            // characters and have no UTF-8 form.
            if (surrogate || (c >= 0x800 && !wide_signs.contains(to_ascii(to_utf8({&c, 1})))))
                continue;
            append_utf8(is_alphanumeric(c) ? alphanumeric : is_white_space(c) ? space : special, c);
        }
    }
};

struct AtomClass
{
    bool matches_signs = false;
    bool matches_others = false;
};

AtomClass classify(const std::string& atom)
{
    static const Alphabet alphabet;
    Regex regex(atom);
    // A search in the string of a class succeeds as soon as the atom matches one of its
    // characters: "\d" finds only others, "\+" only signs and "." both.
    return {regex.find(alphabet.special).has_value(),
            regex.find(alphabet.alphanumeric).has_value() || regex.find(alphabet.space).has_value()};
}

AtomClass class_of(const std::string& atom)
{
    // Plain letters and digits are the usual case and need no regular expression.
    if (atom.size() == 1 && atom != "." && !is_special(static_cast<unsigned char>(atom[0])))
        return {.matches_others = true};

    // Trying an atom goes through strings of thousands of characters, so results are remembered.
    // The lock is held until the result has been copied out.
    static std::mutex mutex;
    static LimitedSizeDict<std::string, AtomClass> remembered(128);
    std::scoped_lock lock(mutex);
    if (!remembered.contains(atom))
        remembered.store(atom, classify(atom));
    return remembered.use(atom);
}

std::string with_separators(const std::string& atom)
{
    AtomClass matches = class_of(atom);
    if (!matches.matches_signs)
        return atom;
    // Where the atom may also match a letter, the blanks cannot be fixed, so the separators stand
    // in for them.
    if (matches.matches_others)
        return fmt::format("(?:{}{}{})", LEFT_SEPARATOR, atom, RIGHT_SEPARATOR);
    // The group makes a quantifier repeat the blanks too: "\++" becomes "(?: \+ )+", which matches
    // " +  + ", the spaced form of "++". It does not capture, so back references keep their
    // numbers.
    return fmt::format("(?: {} )", atom);
}

// The shortest way to write a number of repetitions.
std::string canonical_quantifier(const std::string& text, bool is_repeated)
{
    if (text[0] != '{')
        return text;
    // "{3}" gives one bound, "{3,}" a second one that is empty, and "{,3}" a first one that is
    // empty and counts as 0.
    auto bounds = split(std::string_view(text).substr(1, text.size() - 2), ",");
    int lower = bounds[0].empty() ? 0 : std::stoi(bounds[0]);
    if (bounds.size() == 2 && bounds[1].empty())
        return lower == 0 ? "*" : lower == 1 ? "+" : fmt::format("{{{},}}", lower);
    int upper = std::stoi(bounds.back());
    // "{1,1}" vanishes and "{2,2}" becomes "{2}". In "{1}?" the braces must stay, or the "?" would
    // make the atom optional.
    if (lower == upper) // without the braces, a following "?" would change its meaning
        return lower == 1 && !is_repeated ? "" : fmt::format("{{{}}}", lower);
    if (lower == 0)
        return upper == 1 ? "?" : fmt::format("{{,{}}}", upper);
    return fmt::format("{{{},{}}}", lower, upper);
}

bool is_blank(const Token& token)
{
    return token.text == " " || token.text == "\\ ";
}

bool is_sign(const Token& token)
{
    // An escape of two characters is a backslash and the sign itself, so the last code point
    // decides. Longer ones such as "\x2B" do not count.
    return (token.kind == TokenKind::CHAR || (token.kind == TokenKind::ESCAPE && token.text.size() == 2)) &&
           is_special(to_code_points(token.text).back());
}

std::vector<Token> tokenize(const std::string& regex)
{
    std::vector<Token> tokens;
    for (std::size_t at = 0; at < regex.size(); at += tokens.back().text.size()) {
        // Some group fits at each position, so the tokens follow each other without a hole and
        // together give the whole pattern.
        auto match = token_pattern().search(regex, at).value();
        std::size_t group = 1;
        // Ends at the one group that took part, whose number less one is the kind.
        while (!match.span(group))
            ++group;
        tokens.push_back({static_cast<TokenKind>(group - 1), std::string(*match.group())});
    }
    return tokens;
}

}

std::string normalize_regex(std::string_view regex, bool ignore_unicode)
{
    if (regex.starts_with(REGEX_FORCE_UNICODE_FLAG)) {
        if (ignore_unicode)
            throw UnicodeError(
                "Regex force unicode flag set. This regex cannot normalized without unicode characters");
        regex.remove_prefix(REGEX_FORCE_UNICODE_FLAG.size());
    }
    // The pattern must go through the same ASCII forms as the text that it will be compared with.
    std::string pattern = ignore_unicode ? to_ascii(regex) : std::string(regex);
    static_cast<void>(Regex(pattern)); // refuses what is no regular expression

    const std::vector<Token> tokens = tokenize(pattern);
    std::string normalized;
    bool is_repeatable = false;
    for (std::size_t i = 0; i < tokens.size(); ++i) {
        const auto& [kind, text] = tokens[i];
        switch (kind) {
        case TokenKind::CHAR:
        case TokenKind::ESCAPE:
        case TokenKind::CHARCLASS:
            normalized += with_separators(text);
            break;
        case TokenKind::QUANTIFIER:
            // An unsupported "(?i:" is cut into "(" and "?", so it shows up here as a quantifier
            // right after the start of a group.
            if (!is_repeatable)
                throw RegexError(
                    fmt::format("Error parsing regex, found {} with nothing to repeat. Probable cause is "
                                "an unsupported group like '(?i:' or a group name of one character.",
                                printed(text)));
            // The "?" after braces is a token of its own, so the quantifier has to know whether
            // one follows.
            normalized += canonical_quantifier(text, i + 1 < tokens.size() &&
                                                         tokens[i + 1].kind == TokenKind::QUANTIFIER);
            break;
        case TokenKind::ERROR:
            throw RegexError(fmt::format("Error parsing regex, found {}. Probable cause is using escape on "
                                         "unsupported character. (Example: '\\ ')",
                                         printed(text)));
        default:
            normalized += text;
        }
        is_repeatable = kind != TokenKind::GROUP_START && kind != TokenKind::PIPE;
    }
    return normalized;
}

// Returns the first such pair as written in the pattern, or an empty string. In "a \+" the sign
// brings its own blank, so the rewritten pattern wants two blanks after "a", where the text has
// one.
std::string blank_beside_sign(std::string_view regex)
{
    const std::vector<Token> tokens = tokenize(std::string(regex));
    for (std::size_t i = 1; i < tokens.size(); ++i) {
        const Token &first = tokens[i - 1], &second = tokens[i];
        // With a quantifier the second part may occur any other number of times, even none, so the
        // pair is let through. A quantifier on the first part stands between the two and keeps
        // them from being neighbours.
        bool is_repeated = i + 1 < tokens.size() && tokens[i + 1].kind == TokenKind::QUANTIFIER;
        if (!is_repeated && ((is_blank(first) && is_sign(second)) || (is_sign(first) && is_blank(second))))
            return first.text + second.text;
    }
    return "";
}

}
