/*
 * Turns what a user typed into a Python script, by guessing from its tokens which parts are code
 * and which are words. ScriptWriter::write() first settles texts that are blank, a lone value or
 * wholly plain. Any other text is walked once from left to right, where add_code() copies code and
 * add_words() makes strings of the words between. Both append to script_ and keep end_ up to date,
 * which decides where a plus must join two pieces. Neither member is reset, so a writer serves for
 * one call of write().
 */
#include "editor/core/expression/conversion.h"
#include "editor/core/expression/string_literal.h"
#include "editor/core/expression/tokens.h"

#include <algorithm>

namespace tarvik::editor {

namespace {

using enum TokenType;

// These act like operators: what stands beside them needs no plus. The constants below are values
// instead, and are joined like other values.
constexpr std::array JOINING_WORDS = {"if", "in", "is", "or", "and", "for", "not", "else", "lambda"};
constexpr std::array CONSTANT_WORDS = {"True", "False", "None"};

bool is_one_of(const Token& token, const auto& words)
{
    return token.type == IDENTIFIER && std::ranges::find(words, token.value) != words.end();
}

bool is_variable(const Token& token)
{
    // The dollar sign must come first. The tokenizer also lets a string prefix stand before it,
    // and such a name is no variable here.
    return token.type == IDENTIFIER && token.value.startsWith(VARIABLE_PREFIX);
}

// Scripts know fewer kinds of blanks than texts, which may have some that don't break.
QString blank_of_script(const Token& token)
{
    // Replaces one character by one, so the length stays the same; add_words() relies on that when
    // it cuts the blank off its words.
    QString blank = token.value;
    for (QChar& letter : blank)
        if (letter.unicode() > 127)
            letter = ' ';
    return blank;
}

// Writes the script for one text. Words are plain, and become a string, unless something shows that they
// belong to code.
class ScriptWriter
{
public:
    explicit ScriptWriter(const QString& text) : text_(text), tokens_(tokenize(text)) {}

    QString write();

private:
    // Decides about the plus before the next piece. Blanks are written without changing it.
    enum class End // of the script so far, blanks aside
    {
        nothing,
        words,  // a string made of plain words
        quoted, // a string that the user put into quotes
        value,
        open, // an operator or an opening bracket: what follows needs no plus
    };
    enum class Signs
    {
        none,
        only_keywords,
        code
    };

    // Gives null outside the tokens, so callers may ask for i - 1 and i + 1 at either end.
    const Token* at(qsizetype i) const { return i >= 0 && i < std::ssize(tokens_) ? &tokens_[i] : nullptr; }
    bool is(qsizetype i, TokenType type) const { return at(i) && at(i)->type == type; }
    const Token* neighbour(qsizetype i, int step) const;

    bool is_code(qsizetype i) const;
    bool is_calculation(qsizetype i) const;
    bool is_sign_of_code(qsizetype i) const;
    Signs signs_of_code() const;
    bool is_plain() const;
    std::optional<QString> lone_value() const;
    bool is_blank_between_values(qsizetype i) const;

    qsizetype add_code(qsizetype i);
    qsizetype add_words(qsizetype i);

    // Only a reference, so the text must outlive the writer.
    const QString& text_;
    const std::vector<Token> tokens_;
    QString script_;
    End end_ = End::nothing;
};

// The next token in one direction that is no blank.
const Token* ScriptWriter::neighbour(qsizetype i, int step) const
{
    // One step over a blank is enough, as the tokenizer puts all adjoining blanks into one token.
    i += step;
    return at(is(i, WS) ? i + step : i);
}

bool ScriptWriter::is_code(qsizetype i) const
{
    // Everything but names, blanks and unknown characters counts as code. A name needs proof from
    // itself or its neighbours; one right before a quote counts because it may be a prefix, as in
    // f"...".
    const Token& token = tokens_[i];
    if (token.type != IDENTIFIER)
        return token.type != WS && token.type != UNKNOWN;
    const Token* next = at(i + 1);
    const bool is_used = next && (next->type == L_PAREN || next->type == L_BRACKET || next->type == QUOTE ||
                                  next->type == DOT || next->value == "="); // days=5
    return is_used || is(i - 1, DOT) || is_variable(token) || is_one_of(token, JOINING_WORDS) ||
           is_one_of(token, CONSTANT_WORDS) || is_one_of(token, ALLOWED_BUILTIN_MODULES);
}

// "42 - 42" and "(1+1)", but not "20240201-001".
bool ScriptWriter::is_calculation(qsizetype i) const
{
    auto is_number = [](const Token* token) {
        return token && (token->type == NUMBER || is_variable(*token));
    };
    // A comma is an operator token too, but "1, 2" is no calculation.
    if (!is(i, OPERATOR) || tokens_[i].value.contains(',') || !is_number(neighbour(i, -1)) ||
        !is_number(neighbour(i, 1)))
        return false;
    // Without a blank at the operator, a bracket must open somewhere before it and another close
    // somewhere behind it.
    const auto place = tokens_.begin() + i;
    return is(i - 1, WS) || is(i + 1, WS) ||
           (std::any_of(tokens_.begin(), place, [](auto& token) { return token.type == L_PAREN; }) &&
            std::any_of(place, tokens_.end(), [](auto& token) { return token.type == R_PAREN; }));
}

bool ScriptWriter::is_sign_of_code(qsizetype i) const
{
    // Stricter than is_code(), which only sorts tokens once the text is known to hold code. A dot
    // or a number alone is no sign, so "-5" becomes a string.
    const Token& token = tokens_[i];
    if (token.type == IDENTIFIER)
        return is_variable(token) || is(i + 1, L_PAREN) ||
               (is_one_of(token, ALLOWED_BUILTIN_MODULES) && is(i + 1, DOT));
    return token.type == QUOTE || (token.type == L_BRACKET && i == 0) || is_calculation(i);
}

ScriptWriter::Signs ScriptWriter::signs_of_code() const
{
    // Keywords don't end the search, since a stronger sign may still follow; that one settles it
    // at once.
    Signs signs = Signs::none;
    for (qsizetype i = 0; i < std::ssize(tokens_); ++i)
        if (is_one_of(tokens_[i], JOINING_WORDS) || is_one_of(tokens_[i], CONSTANT_WORDS))
            signs = Signs::only_keywords;
        else if (is_sign_of_code(i))
            return Signs::code;
    return signs;
}

// "Log in" and "None of them" hold keywords, but mean words.
bool ScriptWriter::is_plain() const
{
    const Signs signs = signs_of_code();
    if (signs != Signs::only_keywords)
        return signs == Signs::none;
    // With keywords alone, a single word that is no code makes it all plain: "Log" does so in "Log
    // in". In "not True" each word is code, so it stays code.
    for (qsizetype i = 0; i < std::ssize(tokens_); ++i)
        if (!is(i, WS) && !is_code(i))
            return true;
    return false;
}

std::optional<QString> ScriptWriter::lone_value() const
{
    std::vector<const Token*> tokens;
    for (const Token& token : tokens_)
        if (token.type != WS)
            tokens.push_back(&token);
    // Has to be asked before is_plain(): a number alone shows no sign of code and would become a
    // string.
    if (tokens.size() == 1 && tokens[0]->type == NUMBER)
        return tokens[0]->value;
    if (tokens.size() == 1 && is_variable(*tokens[0]))
        return tokens[0]->value.sliced(1);
    // The tokenizer wants a digit before the point, so .5 arrives as a dot and a number.
    if (tokens.size() == 2 && tokens[0]->type == DOT && tokens[1]->type == NUMBER)
        return "." + tokens[1]->value;
    return {};
}

// "$first $last" means a text with a blank in it.
bool ScriptWriter::is_blank_between_values(qsizetype i) const
{
    auto is_value = [this](qsizetype i) {
        return is(i, NUMBER) || (is(i, IDENTIFIER) && is_code(i) && !is_one_of(tokens_[i], JOINING_WORDS));
    };
    // Such a blank goes to add_words() and becomes a string of its own: "$first $last" gives first
    // + ' ' + last.
    return is(i, WS) && is_value(i - 1) && is_value(i + 1);
}

qsizetype ScriptWriter::add_code(qsizetype i)
{
    const Token& token = tokens_[i];
    const bool joins = token.type == OPERATOR || is_one_of(token, JOINING_WORDS);
    // A round bracket begins a value only behind plain words; behind a value it may be a call,
    // which a plus would break.
    const bool begins_value = token.type == IDENTIFIER || token.type == NUMBER || token.type == QUOTE ||
                              token.type == L_CURLY || (token.type == L_PAREN && end_ == End::words);
    if (!joins && begins_value && (end_ == End::words || end_ == End::quoted))
        script_ += " + ";
    script_ += is_variable(token) ? token.value.sliced(1) : token.value;
    // Copies up to the same quote character, so dollar signs and the other kind of quote stay as
    // typed. If none closes, the rest is copied and the index returned lies past the end, which
    // stops the loop in write().
    if (token.type == QUOTE) {
        end_ = End::quoted;
        while (++i < std::ssize(tokens_)) {
            script_ += tokens_[i].value;
            if (tokens_[i].type == QUOTE && tokens_[i].value == token.value)
                break;
        }
        return i + 1;
    }
    const bool opens = token.type == L_PAREN || token.type == L_BRACKET || token.type == L_CURLY ||
                       token.type == COLON || token.type == DOT;
    // Dot and colon count as open too, as what follows them belongs to the same expression.
    // Closing brackets end a value.
    end_ = joins || opens ? End::open : End::value;
    return i + 1;
}

qsizetype ScriptWriter::add_words(qsizetype i)
{
    // Takes the first token unseen, because write() has already decided that it belongs to words;
    // this also guarantees progress.
    QString words;
    do
        words += tokens_[i++].value;
    while (at(i) && !is_code(i));

    // "$state == done and $x": no blank belongs to what is compared.
    const Token* next = at(i);
    // In the example the words are "done" with a blank. The blank is cut off and written behind
    // the string, giving state == 'done' and x. Before a plus it stays inside, as it is part of
    // the text being joined: "Hello + $name" gives 'Hello '+ name.
    const bool ends_before_blank = next && is(i - 1, WS) &&
                                   (is_one_of(*next, JOINING_WORDS) ||
                                    (next->type == OPERATOR && next->value != "+" && next->value != ","));
    const QString blank = ends_before_blank ? blank_of_script(tokens_[i - 1]) : QString();
    words.chop(blank.size());

    // "$name there" needs the plus here, while behind an operator, or at the start, the string can
    // stand directly.
    if (end_ == End::value || end_ == End::quoted)
        script_ += " + ";
    script_ += string_literal(words) + blank;
    end_ = End::words;
    return i;
}

QString ScriptWriter::write()
{
    // True for an empty text as well, which is returned as it is and not as ''.
    if (std::ranges::all_of(tokens_, [](auto& token) { return token.type == WS; }))
        return text_;
    if (auto value = lone_value())
        return *value;
    if (is_plain())
        return string_literal(text_);
    for (qsizetype i = 0; i < std::ssize(tokens_);) {
        if (is_code(i))
            i = add_code(i);
        else if (is(i, WS) && !is_blank_between_values(i))
            script_ += blank_of_script(tokens_[i++]);
        else
            i = add_words(i);
    }
    return script_;
}

}

QString to_python(const QString& text)
{
    return ScriptWriter(text).write();
}

}
