/*
 * Writes strings as Python literals and reads literals back without running Python. Reading strips
 * outer brackets, then takes one literal after the other with next_text(), which finds the end of
 * the quotes and leaves the escapes to without_escapes(). A single part that can't be read makes
 * the whole result nothing, so callers can use it to ask whether a script is a plain string.
 */
#include "editor/core/expression/string_literal.h"

#include "tarvik/base/printed.h"

namespace tarvik::editor {

namespace {

// The character that a number in this base stands for, at most so many digits long. Moves behind them.
std::optional<char32_t> numbered(QStringView body, qsizetype& pos, int base, int most, int least)
{
    qsizetype digits = 0;
    char32_t code = 0;
    // Stops at the first character that is no digit of the base, so octal escapes may be shorter
    // than three digits. Eight hexadecimal digits still fit into 32 bits; the check against the
    // last Unicode character comes after the loop.
    for (; digits < most && pos + digits < body.size(); ++digits) {
        const int digit = QString("0123456789abcdef").indexOf(body[pos + digits].toLower());
        if (digit < 0 || digit >= base)
            break;
        code = code * base + digit;
    }
    pos += digits;
    return digits < least || code > 0x10FFFF ? std::nullopt : std::optional(code);
}

std::optional<QString> without_escapes(QStringView body)
{
    // Both strings run in parallel: the letter at one index stands for the character at the same
    // index of the other.
    static const QString letters = "abfnrtv\\'\"", meanings = "\a\b\f\n\r\t\v\\'\"";
    QString text;
    for (qsizetype pos = 0; pos < body.size();) {
        if (body[pos] != '\\') {
            text += body[pos++];
            continue;
        }
        // There is a character behind each backslash, since next_text() steps over the two
        // together and never ends a body between them.
        const QChar letter = body[pos + 1];
        const qsizetype known = letters.indexOf(letter);
        const bool is_octal = letter >= '0' && letter <= '7';
        // An octal escape has no letter, so its first digit must stay to be read: in \101 the
        // three digits give 65, an "A".
        pos += is_octal ? 1 : 2;
        if (known >= 0)
            text += meanings[known];
        else if (letter == 'N')
            return {};
        else if (is_octal || letter == 'x' || letter == 'u' || letter == 'U') {
            const int length = is_octal ? 3 : letter == 'x' ? 2 : letter == 'u' ? 4 : 8;
            const auto code = numbered(body, pos, is_octal ? 8 : 16, length, is_octal ? 1 : length);
            if (!code)
                return {};
            // Unknown escapes keep their backslash, as in Python, while a backslash before a line
            // break vanishes with it.
            text += QString::fromUcs4(&*code, 1);
        } else if (letter != '\n')
            text += QString('\\') + letter;
    }
    return text;
}

// Reads one literal, with its prefix, and moves behind it.
std::optional<QString> next_text(QStringView script, qsizetype& pos)
{
    // Only r and u, in either case, are taken as prefixes. Bytes and f-strings fail at the quote
    // check below, as they are no fixed text.
    const bool is_raw = QStringView(u"rR").contains(script[pos]);
    if (is_raw || QStringView(u"uU").contains(script[pos]))
        ++pos;
    // Three quotes are tried first, or the opening of ''' would pass for an empty string. With ''
    // and no third quote it falls back to one, and the string closes at once.
    QStringView quote = script.sliced(pos).left(3);
    if (quote != u"'''" && quote != u"\"\"\"")
        quote = quote.left(1);
    if (quote != u"'" && quote != u"\"" && quote.size() != 3)
        return {};
    const qsizetype start = pos += quote.size();
    while (pos < script.size() && !script.sliced(pos).startsWith(quote)) {
        if (script[pos] == '\n' && quote.size() == 1)
            return {};
        // Raw strings step over two characters as well: a backslash keeps a quote from closing
        // them too, though it stays in the text.
        pos += script[pos] == '\\' ? 2 : 1;
    }
    if (pos >= script.size())
        return {};
    const QStringView body = script.sliced(start, pos - start);
    pos += quote.size();
    return is_raw ? body.toString() : without_escapes(body);
}

}

QString string_literal(const QString& text)
{
    return QString::fromStdString(printed(text.toStdString()));
}

std::optional<QString> text_of_literal(const QString& script)
{
    QStringView rest = QStringView(script).trimmed();
    while (rest.startsWith('(') && rest.endsWith(')') && rest.size() > 1)
        rest = rest.sliced(1, rest.size() - 2).trimmed();
    // Empty brackets are no literal, which differs from '' with its empty text.
    if (rest.isEmpty())
        return {};
    QString text;
    // Neighbours are joined as Python does: 'a' 'b' gives ab.
    for (qsizetype pos = 0; pos < rest.size();) {
        if (rest[pos].isSpace()) {
            ++pos;
            continue;
        }
        const auto part = next_text(rest, pos);
        if (!part)
            return {};
        text += *part;
    }
    return text;
}

}
