/*
 * Tells code from text by trying to read all of it, and writes the script along the way, with the
 * $ of variables dropped and plain words quoted where they are allowed. CodeReader takes values
 * and operators in turns; read_operand picks the kind of value, and what stands in brackets is
 * split by read_items and goes back through read_code one level deeper. An empty optional means
 * that a piece can't be read, and CodeReader gives up at the first one. The end_of functions
 * return the place they were given when they find nothing, and callers test for just that.
 */
#include "editor/core/expression/code_reader.h"

#include "editor/core/expression/catalogue.h"
#include "editor/core/expression/sentence.h"
#include "editor/core/expression/string_literal.h"
#include "editor/core/expression/tokens.h"

#include <QRegularExpression>

#include <algorithm>

namespace tarvik::editor {

namespace {

constexpr int MOST_LEVELS = 8; // of brackets inside each other; reading takes longer with each

bool is_one_of(QStringView word, std::initializer_list<const char*> words)
{
    return std::ranges::any_of(words, [&](const char* known) { return word == QLatin1String(known); });
}

// ASCII only, unlike QChar::isDigit, which also takes the digits of other scripts.
bool is_digit(QChar letter)
{
    return letter >= '0' && letter <= '9';
}

bool is_letter_of_name(QChar letter)
{
    return is_digit(letter) || letter == '_' || (letter.unicode() < 128 && letter.isLetter());
}

// Wider than is_letter_of_name: marks and surrogates count too, so that an "ü" made of two
// characters or a letter beyond 16 bits does not cut a word in two.
bool is_letter_of_word(QChar letter)
{
    return letter.isLetterOrNumber() || letter.isMark() || letter.isSurrogate() || letter == '_';
}

qsizetype end_of_word(QStringView text, qsizetype place)
{
    while (place < text.size() && is_letter_of_word(text[place]))
        ++place;
    return place;
}

qsizetype end_of_digits(QStringView text, qsizetype place)
{
    while (place < text.size() && is_digit(text[place]))
        ++place;
    return place;
}

// False behind the end, so callers may look ahead without checking the size. A place before the
// start is not caught; they must check that themselves.
bool is_at(QStringView text, qsizetype place, QStringView letters) // one of them
{
    return place < text.size() && letters.contains(text[place]);
}

// "$number.pdf" and "$server.example.com" are no attributes.
bool ends_file_name(QStringView name)
{
    return is_one_of(name.toString().toLower(),
                     {"pdf",  "txt", "csv", "tsv",  "xls", "xlsx", "xlsm", "doc", "docx", "odt", "ods",
                      "ppt",  "htm", "xml", "html", "zip", "json", "png",  "jpg", "jpeg", "gif", "tif",
                      "tiff", "bmp", "svg", "log",  "bak", "tmp",  "eml",  "msg", "exe",  "bat", "cmd",
                      "ps1",  "sh",  "py",  "ini",  "md",  "rtf",  "mp3",  "mp4", "lnk",  "pptx"});
}

bool ends_host_name(QStringView name)
{
    return is_one_of(name.toString().toLower(),
                     {"com", "org", "net", "de", "at", "ch", "cz", "eu", "io", "info", "local", "example"});
}

// What brackets may hold.
struct Inside
{
    QStringView separators = u",";
    bool takes_words = false; // as texts
    bool takes_names = false; // days=5
};

// Reads what stands between two separators and keeps the blanks around it. An empty item passes
// unchanged, which allows "[1, 2, ]", "$rows[1:]" and "$f()".
std::optional<QString> read_item(QStringView item, const Inside& inside, int level)
{
    const QStringView trimmed = item.trimmed();
    if (trimmed.isEmpty())
        return item.toString();
    // Trimming a view only moves its bounds, so the difference of the pointers is the number of
    // blanks in front.
    const auto start = trimmed.data() - item.data();
    QString before = item.first(start).toString();
    QStringView content = trimmed;
    if (inside.takes_names) {
        // Splits off the name of "days = 5": the name ends at 4, the sign is at 5, "days =" goes
        // to the script and only the value is read on. A $ before the name is dropped, so
        // "$days=5" works too. A second "=" makes it a comparison, which is left to read_code.
        const qsizetype name = content.startsWith(VARIABLE_PREFIX) ? 1 : 0, end = end_of_name(content, name);
        qsizetype sign = end;
        while (is_at(content, sign, u" "))
            ++sign;
        if (end > name && is_at(content, sign, u"=") && !is_at(content, sign + 1, u"=")) {
            before += content.sliced(name, sign + 1 - name).toString();
            content = content.sliced(sign + 1);
            while (is_at(content, 0, u" ")) {
                before += ' ';
                content = content.sliced(1);
            }
        } else
            while (is_at(content, 0, u"*")) { // *$rows
                before += '*';
                content = content.sliced(1);
            }
    }
    // Code comes first: in "[1 + 2, open]" the sum stays a sum, and only "open" falls back to a
    // text. Where words are not taken, one such item fails the whole bracket.
    std::optional<QString> script = read_code(content, level);
    if (!script && inside.takes_words)
        script = sentence_script(content, level);
    return script ? std::optional(before + *script + item.sliced(start + trimmed.size()).toString())
                  : std::nullopt;
}

std::optional<QString> read_items(QStringView text, const Inside& inside, int level)
{
    QString script;
    qsizetype start = 0;
    // Runs one step past the last letter so that the last item is handled like the others; the end
    // has to be tested before text[place] is read.
    for (qsizetype place = 0; place <= text.size(); ++place) {
        if (place == text.size() || inside.separators.contains(text[place])) {
            const auto item = read_item(text.sliced(start, place - start), inside, level);
            if (!item)
                return {};
            script += *item + text.sliced(place).first(place < text.size() ? 1 : 0).toString();
            start = place + 1;
        } else if (begins_quotes(text, place))
            place = std::max(place, end_of_quotes(text, place) - 1);
        else if (is_at(text, place, u"([{"))
            place = std::max(place, end_of_brackets(text, place) - 1);
    }
    return script;
}

// The bracket that begins there, with what it holds.
std::optional<ValueInText> read_brackets(QStringView text, qsizetype place, const Inside& inside, int level)
{
    const qsizetype end = end_of_brackets(text, place);
    // The outermost bracket is read at level 0, so eight inside each other are read and a ninth is
    // refused.
    if (end == place || level >= MOST_LEVELS)
        return {};
    // The end lies behind the closing bracket: "(ab)" at 0 ends at 4 and holds 4 - 0 - 2 letters.
    const auto items = read_items(text.sliced(place + 1, end - place - 2), inside, level + 1);
    if (!items)
        return {};
    return ValueInText{text[place] + *items + text[end - 1], end};
}

// The places behind each of ".order.total()", with the call as a part of the last one.
std::vector<qsizetype> attributes(QStringView text, qsizetype place, bool& is_called)
{
    std::vector<qsizetype> ends;
    while (is_at(text, place, u".") && end_of_name(text, place + 1) > place + 1) {
        place = end_of_name(text, place + 1);
        if (end_of_word(text, place) > place) // "$name.Über"
            break;
        // A call ends the chain, as its arguments must be read before anything behind them;
        // read_on then goes round again.
        ends.push_back(place);
        is_called = is_at(text, place, u"(");
        if (is_called)
            break;
    }
    return ends;
}

// Takes along what hangs on a value: keys, attributes, calls.
void read_on(QStringView text, ValueInText& value, int level)
{
    // Each round takes one key or one chain of attributes. Whatever can't be read is left where it
    // is, with value.end in front of it, and the caller decides: CodeReader finds no operator
    // there and refuses the text.
    while (value.end < text.size()) {
        if (is_at(text, value.end, u"[")) {
            const auto key =
                read_brackets(text, value.end, {.separators = u",:", .takes_words = true}, level);
            // A size of 2 is a bare "[]", which is no key.
            if (!key || key->script.size() == 2)
                return;
            value = {value.script + key->script, key->end};
            continue;
        }
        bool is_called = false;
        std::vector<qsizetype> ends = attributes(text, value.end, is_called);
        if (!is_called && !ends.empty()) {
            // The place of the last dot. In "$server.example.com" the value ends at 7 and the
            // attributes at 15 and 19, so the last name is the 3 letters from 16, "com". A host
            // name drops the whole chain, a file ending only its last part: "$order.name.pdf"
            // keeps ".name".
            const qsizetype last = ends.size() > 1 ? ends[ends.size() - 2] : value.end;
            const QStringView name = text.sliced(last + 1, ends.back() - last - 1);
            if (ends_host_name(name))
                return;
            if (ends_file_name(name))
                ends.pop_back();
        }
        if (ends.empty())
            return;
        value = {value.script + text.sliced(value.end, ends.back() - value.end).toString(), ends.back()};
        if (!is_called)
            continue;
        const auto arguments =
            read_brackets(text, value.end, {.takes_words = true, .takes_names = true}, level);
        if (!arguments)
            return;
        value = {value.script + arguments->script, arguments->end};
    }
}

// The script is the name without its $. Words are not taken as arguments right behind it, so
// "$item($x)" is a call, while "$item(s)" ends behind "$item".
std::optional<ValueInText> read_variable(QStringView text, qsizetype place, int level)
{
    const qsizetype end = end_of_name(text, place + 1);
    if (end == place + 1)
        return {};
    ValueInText value{text.sliced(place + 1, end - place - 1).toString(), end};
    // "$item(s)" calls nothing.
    if (is_at(text, end, u"("))
        if (const auto arguments = read_brackets(text, end, {.takes_names = true}, level))
            value = {value.script + arguments->script, arguments->end};
    read_on(text, value, level);
    return value;
}

// len($rows), datetime.datetime.now(), math.pi
std::optional<ValueInText> read_call(QStringView text, qsizetype place, const Inside& arguments, int level)
{
    const qsizetype end = end_of_name(text, place);
    const QStringView name = text.sliced(place, end - place);
    if (is_known_function(name) && is_at(text, end, u"(")) {
        auto call = read_brackets(text, end, arguments, level);
        if (!call)
            return {};
        call->script.prepend(name);
        read_on(text, *call, level);
        return call;
    }
    if (std::ranges::none_of(ALLOWED_BUILTIN_MODULES,
                             [&](const char* module) { return name == QLatin1String(module); }))
        return {};
    // The functions of a module are not checked against the catalogue: read_on takes what hangs on
    // the name, and the value counts only if it holds a call or, for math, at least something
    // behind the name.
    ValueInText value{name.toString(), end};
    read_on(text, value, level);
    const bool is_used =
        value.script.contains('(') || (name == u"math" && value.end > end); // not "random.org"
    return is_used ? std::optional(value) : std::nullopt;
}

bool is_string_prefix(QStringView word)
{
    return is_one_of(word.toString().toLower(), {"r", "b", "f", "u", "rb", "br", "rf", "fr"});
}

// Whatever can stand before or behind an operator.
std::optional<ValueInText> read_operand(QStringView text, qsizetype place, bool takes_word, int level)
{
    // The order matters. Numbers come before words, since end_of_word takes digits too, and
    // constants and calls come before the plain word, which would otherwise turn "True" into a
    // text.
    if (text[place] == VARIABLE_PREFIX)
        return read_variable(text, place, level);
    if (const qsizetype end = end_of_number(text, place); end > place)
        return ValueInText{text.sliced(place, end - place).toString(), end};
    if (is_at(text, place, u"([{")) {
        // Lists and dicts take words anywhere, round brackets only where a word could stand
        // without them: "$a == (open)" is code, "(open)" is not.
        const bool is_group = text[place] == '(';
        auto group = read_brackets(text, place,
                                   {.separators = text[place] == '{' ? QStringView(u",:") : QStringView(u","),
                                    .takes_words = !is_group || takes_word},
                                   level);
        if (group)
            read_on(text, *group, level);
        return group;
    }
    const qsizetype end = end_of_word(text, place);
    const QStringView word = text.sliced(place, end - place);
    if (is_at(text, end, u"'\"") && (word.isEmpty() || is_string_prefix(word))) {
        const qsizetype behind = end_of_quotes(text, end);
        if (behind == end)
            return {};
        ValueInText string{text.sliced(place, behind - place).toString(), behind};
        // Only a literal that begins with the double quote itself gets its variables filled in;
        // '$name' and b"$name" stay as they are written.
        if (holds_variable(string.script))
            string.script = sentence_script(text_of_literal(string.script).value_or(string.script), level);
        read_on(text, string, level);
        return string;
    }
    if (is_one_of(word, {"True", "False", "None"}))
        return ValueInText{word.toString(), end};
    if (auto call = read_call(text, place, {.takes_words = true, .takes_names = true}, level))
        return call;
    // Behind a comparison or a plus these words would otherwise be quoted like any other.
    if (!takes_word || word.isEmpty() ||
        is_one_of(word, {"not", "lambda", "and", "or", "in", "is", "if", "else", "for"}))
        return {};
    // Also reached by what end_of_number refuses: in "$code == 007" the 007 becomes a text and
    // keeps its zeros.
    return ValueInText{string_literal(word.toString()), end};
}

// Reads values and operators in turns.
class CodeReader
{
public:
    CodeReader(QStringView text, int level) : text_(text), level_(level) {}

    std::optional<QString> read()
    {
        // Blanks are tried first in either state. A round takes something or ends the reading, so
        // the loop can't stand still.
        while (place_ < text_.size())
            if (!take_blank() && !(wants_value_ ? take_sign() || take_value() : take_operator()))
                return {};
        // A text that ends while a value is wanted, such as "1 +" or an empty one, is no code.
        // Outside of brackets each "if" needs its "else"; inside, "[$x for $x in $rows if $x]"
        // goes without.
        return wants_value_ || (level_ == 0 && open_ifs_ != 0) ? std::nullopt : std::optional(script_);
    }

private:
    bool take_blank()
    {
        const QChar letter = text_[place_];
        // Outside of brackets a line break ends a Python expression, so a text of several lines is
        // not code unless brackets or long quotes hold the breaks.
        if (!letter.isSpace() || (letter == '\n' && level_ == 0))
            return false;
        script_ += letter.unicode() > 127 ? QChar(' ') : letter; // scripts know fewer kinds
        ++place_;
        return true;
    }

    bool take(QStringView letters)
    {
        if (!text_.sliced(place_).startsWith(letters))
            return false;
        script_ += letters.toString();
        place_ += letters.size();
        return true;
    }

    // Compares the whole word, so "in" is not taken from the front of "info".
    bool take_word(QStringView word)
    {
        return text_.sliced(place_, end_of_word(text_, place_) - place_) == word && take(word);
    }

    // What may stand before a value.
    bool take_sign()
    {
        if (take_word(u"not"))
            return true;
        if (level_ > 0 && take_word(u"lambda"))
            return in_lambda_ = true;
        if (in_lambda_ && take(u":"))
            return true;
        // A sign must touch its value and have no other sign beside it: "-$x" is code, but "-
        // $item" and "$a--$b" stay texts. wants_value_ remains true, as the value is still to
        // come.
        const bool is_sign = is_at(text_, place_, u"-+~") && place_ + 1 < text_.size() &&
                             !text_[place_ + 1].isSpace() && !is_at(text_, place_ + 1, u"-+~") &&
                             !(place_ > 0 && is_at(text_, place_ - 1, u"-+"));
        return is_sign && take(text_.sliced(place_, 1));
    }

    bool take_value()
    {
        const auto value = read_operand(text_, place_, takes_word_, level_);
        if (!value)
            return false;
        script_ += value->script;
        place_ = value->end;
        // A plain word is allowed for one value only, until the next plus or comparison.
        wants_value_ = takes_word_ = false;
        return true;
    }

    bool take_operator()
    {
        // wants_value_ stays false here, so the next round takes the "in" as the operator.
        if (take_word(u"not")) // what follows can only be "in"
            return text_.sliced(place_).trimmed().startsWith(u"in ");
        for (QStringView word : {u"and", u"or", u"in", u"is", u"if", u"else"})
            if (take_word(word)) {
                open_ifs_ += word == u"if" ? 1 : word == u"else" ? -1 : 0;
                return wants_value_ = true;
            }
        if (level_ > 0 && (take_word(u"for") || take(u":=")))
            return wants_value_ = true;
        // Longer signs go before the shorter ones they begin with: with "<" tried first, "<="
        // would leave a "=" that nothing can read.
        for (QStringView sign : {u"+", u"==", u"!=", u"<=", u">="})
            if (take(sign))
                return wants_value_ = takes_word_ = true;
        // Behind these a plain word is not taken, so "$name - open" is a text, while "$name +
        // open" is code.
        for (QStringView sign : {u"**", u"//", u"<<", u">>", u"-", u"*", u"/", u"%", u"&", u"|", u"^"})
            if (take(sign))
                return wants_value_ = true;
        if (take(u"<") || take(u">"))
            return wants_value_ = takes_word_ = true;
        // The colon behind the parameters of a lambda; its body follows as the next value.
        return in_lambda_ && take(u":") && (wants_value_ = true);
    }

    const QStringView text_;
    // At 0, outside of brackets, line breaks, "lambda", "for" and ":=" are refused.
    const int level_;
    qsizetype place_ = 0;
    QString script_;
    // True at the start and behind each operator; false once a value is taken.
    bool wants_value_ = true;
    bool takes_word_ = false; // a plain word as that value
    bool in_lambda_ = false;
    // Counts "if" up and "else" down, so an "else" without "if" shows as well, as -1.
    int open_ifs_ = 0;
};

}

// Expects the literal with its quotes. A letter or underscore must follow the $, so "$50" holds no
// variable; the option lets the dot cross line breaks in long strings.
bool holds_variable(const QString& string)
{
    static const QRegularExpression variable(R"(^".*\$[A-Za-z_])",
                                             QRegularExpression::DotMatchesEverythingOption);
    return variable.match(string).hasMatch();
}

// Nothing that begins with a digit is a name, which is why read_variable finds none in "$50".
qsizetype end_of_name(QStringView text, qsizetype place)
{
    if (place < text.size() && is_digit(text[place]))
        return place;
    while (place < text.size() && is_letter_of_name(text[place]))
        ++place;
    return place;
}

qsizetype end_of_number(QStringView text, qsizetype place)
{
    qsizetype end = end_of_digits(text, place);
    // "0" and "0.5" pass, as only one digit stands before the point; "007" and "00.5" do not.
    if (end > place + 1 && text[place] == '0')
        return place;
    if (end == place + 1 && text[place] == '0' && is_at(text, end, u"xX"))
        end = end_of_name(text, end);
    else {
        // Digits must follow the point, so the one that ends a sentence stays out. None are needed
        // before it: ".5" is a number.
        if (is_at(text, end, u".") && end_of_digits(text, end + 1) > end + 1)
            end = end_of_digits(text, end + 1);
        if (end > place && is_at(text, end, u"eE")) {
            // In "1e-5" the digits of the exponent begin at 3. Without any, the "e" is left over
            // and the next check refuses the number.
            const qsizetype exponent = end + (is_at(text, end + 1, u"+-") ? 2 : 1);
            if (end_of_digits(text, exponent) > exponent)
                end = end_of_digits(text, exponent);
        }
    }
    // Letters right behind make it a word, as in "3rd" or "10kg".
    return end_of_word(text, end) > end ? place : end;
}

bool begins_quotes(QStringView text, qsizetype place)
{
    if (!is_at(text, place, u"'\""))
        return false;
    qsizetype word = place;
    // Goes back over the word in front of the quote. An apostrophe inside a word must not begin a
    // string, or the commas and brackets up to the next one would be skipped.
    while (word > 0 && is_letter_of_word(text[word - 1]))
        --word;
    return word == place || is_string_prefix(text.sliced(word, place - word));
}

// Expects a quote at the place. A backslash hides the letter behind it, so an escaped quote closes
// nothing, and a line break ends the search unless the quotes are tripled.
qsizetype end_of_quotes(QStringView text, qsizetype place)
{
    QStringView quote = text.sliced(place, 1);
    const bool is_long =
        place + 2 < text.size() && text[place + 1] == quote[0] && text[place + 2] == quote[0];
    if (is_long)
        quote = text.sliced(place, 3);
    for (qsizetype end = place + quote.size(); end < text.size(); ++end) {
        if (text[end] == '\\')
            ++end;
        else if (text.sliced(end).startsWith(quote))
            return end + quote.size();
        else if (text[end] == '\n' && !is_long)
            break;
    }
    return place;
}

// Expects an opening bracket at the place, so that closing is never empty when its last letter is
// asked for. It holds the closing brackets still awaited, innermost last: in "([)]" the ")" meets
// an awaited "]", and the place itself is returned.
qsizetype end_of_brackets(QStringView text, qsizetype place)
{
    QString closing;
    for (qsizetype end = place; end < text.size(); ++end) {
        if (begins_quotes(text, end))
            end = std::max(end, end_of_quotes(text, end) - 1);
        else if (const qsizetype kind = QStringView(u"([{").indexOf(text[end]); kind >= 0)
            closing += u")]}"[kind];
        else if (is_at(text, end, u")]}")) {
            if (text[end] != closing.back())
                return place;
            closing.chop(1);
            if (closing.isEmpty())
                return end + 1;
        }
    }
    return place;
}

std::optional<QString> read_code(QStringView text, int level)
{
    return CodeReader(text, level).read();
}

// Looks for a value at one place of a running text, which must lie inside it. A name that
// continues a word, path, address or hyphenated word is not a call, nor is one with empty
// brackets, such as "abs()".
std::optional<ValueInText> read_value(QStringView text, qsizetype place, int level)
{
    if (text[place] == VARIABLE_PREFIX)
        return read_variable(text, place, level);
    const bool is_inside_word =
        place > 0 && (is_letter_of_word(text[place - 1]) || is_at(text, place - 1, u".@/\\-"));
    const qsizetype name = end_of_name(text, place);
    if (is_inside_word || name == place || text.sliced(name).startsWith(u"()"))
        return {};
    return read_call(text, place, {.takes_names = true}, level); // which "set(s)" is not
}

}
