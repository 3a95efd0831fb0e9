/*
 * Splits the contents of a page into operators and the operands in front of them, one operator for
 * each call of next. The first byte of a token decides which reader takes it, and each reader
 * moves at_ behind what it has read. Texts are views: into the given bytes where these can be used
 * as they stand, otherwise into unescaped_, which next empties, so operands must be used or copied
 * before the next call. Broken input is read as far as it makes sense and raises no error.
 */
#include "tarvik/pdf/operators.h"

#include "tarvik/base/ascii.h"
#include <algorithm>
#include <array>
#include <cmath>

namespace tarvik::pdf {

namespace {

enum : char
{
    // Has to stay first: its value is 0, and the zeroed table below thereby makes each byte
    // regular that it does not list.
    regular,
    space,
    delimiter,
};

constexpr std::array<char, 256> KINDS = [] {
    std::array<char, 256> kinds{};
    for (unsigned char letter : {0, 9, 10, 12, 13, 32})
        kinds[letter] = space;
    for (unsigned char letter : {'(', ')', '<', '>', '[', ']', '{', '}', '/', '%'})
        kinds[letter] = delimiter;
    return kinds;
}();

char kind_of(char letter)
{
    // Where char is signed, bytes above 127 would be negative and index outside of the table
    // without this cast.
    return KINDS[static_cast<unsigned char>(letter)];
}

using ascii::is_digit;

int hex_digit(char letter)
{
    if (is_digit(letter))
        return letter - '0';
    // Sets the bit that tells small letters from capitals: 'A' (0x41) becomes 'a' (0x61). Digits
    // have been dealt with before.
    letter |= 0x20;
    return letter >= 'a' && letter <= 'f' ? letter - 'a' + 10 : -1;
}

}

OperatorReader::OperatorReader(std::string_view bytes) : bytes_(bytes)
{
    // Operands point into this string while more is appended, so it must not move. An unescaped
    // text is never longer than its source, hence the size of the input is enough.
    unescaped_.reserve(bytes.size());
}

bool OperatorReader::next()
{
    // The name is still that of the previous call. What follows ID are raw bytes that would be
    // misread as tokens.
    if (name_ == "ID")
        skip_picture();
    operands_.clear();
    unescaped_.clear();
    while (at_ < bytes_.size()) {
        char letter = bytes_[at_];
        if (kind_of(letter) == space) {
            ++at_;
        } else if (letter == '(') {
            read_string();
        } else if (letter == '/') {
            read_name();
        } else if (is_digit(letter) || letter == '-' || letter == '.' || letter == '+') {
            read_number();
        } else if (letter == '%') {
            // A comment on the last line has no end of line, and npos is cut to the size of the
            // input.
            at_ = std::min(bytes_.find_first_of("\r\n", at_), bytes_.size());
        } else if (letter == '<' || letter == '>') {
            bool is_double = at_ + 1 < bytes_.size() && bytes_[at_ + 1] == letter;
            // A single '<' begins a hex string, "<<" a dictionary. A single '>' out of place is
            // taken for the end of a dictionary.
            if (letter == '<' && !is_double) {
                read_hex_string();
            } else {
                add(letter == '<' ? Operand::dictionary : Operand::dictionary_end);
                at_ += is_double ? 2 : 1;
            }
        } else if (kind_of(letter) == delimiter) {
            // Braces and a ')' without its partner are passed over.
            if (letter == '[' || letter == ']')
                add(letter == '[' ? Operand::array : Operand::array_end);
            ++at_;
        } else {
            // The letter is regular here, so the loop takes at least this one and next cannot get
            // stuck.
            std::size_t begin = at_;
            while (at_ < bytes_.size() && kind_of(bytes_[at_]) == regular)
                ++at_;
            name_ = bytes_.substr(begin, at_ - begin);
            if (name_ != "true" && name_ != "false" && name_ != "null")
                return true;
            add(Operand::word, name_);
        }
    }
    // An empty name keeps a further call from skipping a picture again. Operands without an
    // operator remain readable after false.
    name_ = {};
    return false;
}

double OperatorReader::number(std::size_t from_end) const
{
    // For "1 0 0 1 50 700 cm", 0 gives 700 and 5 gives the first 1.
    return from_end < operands_.size() ? operands_[operands_.size() - 1 - from_end].value : 0;
}

void OperatorReader::read_string()
{
    std::size_t begin = ++at_;
    // If a closing bracket comes before any other bracket, backslash or carriage return, the
    // string can be used in place without a copy.
    std::size_t end = bytes_.find_first_of("()\\\r", at_);
    if (end != std::string_view::npos && bytes_[end] == ')') { // as nearly all are
        at_ = end + 1;
        return add(Operand::string, bytes_.substr(begin, end - begin));
    }

    std::size_t first = unescaped_.size();
    // Brackets may stand in a string without a backslash if they are paired: "(a(b)c)" is the text
    // a(b)c. A string that is never closed reaches to the end of the input.
    int open = 1;
    while (at_ < bytes_.size()) {
        char letter = bytes_[at_++];
        if (letter == '(')
            ++open;
        if (letter == ')' && --open == 0)
            break;
        if (letter == '\r') { // every end of a line counts as one line feed
            letter = '\n';
            if (at_ < bytes_.size() && bytes_[at_] == '\n')
                ++at_;
        } else if (letter == '\\' && at_ < bytes_.size()) {
            letter = bytes_[at_++];
            if (letter >= '0' && letter <= '7') {
                int code = letter - '0';
                // Up to three octal digits: \101 is 65, the letter A, and in \0053 the 3 is a
                // character of its own. Of a code above 255 the low eight bits remain.
                for (int i = 0; i < 2 && at_ < bytes_.size() && bytes_[at_] >= '0' && bytes_[at_] <= '7'; ++i)
                    code = code * 8 + bytes_[at_++] - '0';
                letter = static_cast<char>(code);
            } else if (letter == '\r' || letter == '\n') {
                // A backslash at the end of a line joins it with the next one, so neither of them
                // adds a character.
                if (letter == '\r' && at_ < bytes_.size() && bytes_[at_] == '\n')
                    ++at_;
                continue;
            } else if (std::size_t escape = std::string_view("nrtbf").find(letter);
                       escape != std::string_view::npos) {
                // Both lists have the same order. A letter that is not in it stands for itself, so
                // an escaped bracket is added without being counted in open.
                letter = "\n\r\t\b\f"[escape];
            }
        }
        unescaped_ += letter;
    }
    // Earlier strings of the same operator may stand in front of this one.
    add(Operand::string, std::string_view(unescaped_).substr(first));
}

void OperatorReader::read_hex_string()
{
    std::size_t first = unescaped_.size();
    // The first digit of a pair, or -1 while none is waiting. <48 656> gives the bytes 0x48, 0x65
    // and 0x60: other letters are skipped, and a missing last digit counts as 0.
    int high = -1;
    for (++at_; at_ < bytes_.size() && bytes_[at_] != '>'; ++at_) {
        int digit = hex_digit(bytes_[at_]);
        if (digit < 0)
            continue;
        if (high >= 0)
            unescaped_ += static_cast<char>(high * 16 + digit);
        high = high >= 0 ? -1 : digit;
    }
    if (high >= 0)
        unescaped_ += static_cast<char>(high * 16);
    at_ = std::min(at_ + 1, bytes_.size());
    add(Operand::string, std::string_view(unescaped_).substr(first));
}

void OperatorReader::read_name()
{
    std::size_t begin = ++at_;
    bool is_escaped = false;
    for (; at_ < bytes_.size() && kind_of(bytes_[at_]) == regular; ++at_)
        is_escaped |= bytes_[at_] == '#';
    std::string_view name = bytes_.substr(begin, at_ - begin);
    if (!is_escaped)
        return add(Operand::name, name);

    std::size_t first = unescaped_.size();
    for (std::size_t i = 0; i < name.size(); ++i) {
        // "A#20B" is the name "A B". A '#' without two hex digits behind it stays as it is.
        bool is_code = name[i] == '#' && i + 2 < name.size() && hex_digit(name[i + 1]) >= 0 &&
                       hex_digit(name[i + 2]) >= 0;
        unescaped_ +=
            is_code ? static_cast<char>(hex_digit(name[i + 1]) * 16 + hex_digit(name[i + 2])) : name[i];
        i += is_code ? 2 : 0;
    }
    add(Operand::name, std::string_view(unescaped_).substr(first));
}

void OperatorReader::read_number()
{
    bool is_negative = bytes_[at_] == '-';
    // Several signs in a row count as one, and the first decides: "--5" is -5.
    while (at_ < bytes_.size() && (bytes_[at_] == '-' || bytes_[at_] == '+'))
        ++at_;
    // Digits are gathered as a whole number and divided once at the end: 12.75 becomes 1275 / 100.
    // So rounding errors do not add up from digit to digit.
    double value = 0, unit = 1;
    for (; at_ < bytes_.size() && is_digit(bytes_[at_]); ++at_)
        value = value * 10 + (bytes_[at_] - '0');
    if (at_ < bytes_.size() && bytes_[at_] == '.')
        for (++at_; at_ < bytes_.size() && is_digit(bytes_[at_]); ++at_) {
            value = value * 10 + (bytes_[at_] - '0');
            unit *= 10;
        }
    while (at_ < bytes_.size() && (bytes_[at_] == '-' || bytes_[at_] == '.' || is_digit(bytes_[at_])))
        ++at_; // broken writers print "12.-5"
    value /= unit;
    // Hundreds of digits overflow to infinity, or to no number at all once divided by an infinite
    // unit; both become 0, so callers get finite numbers.
    operands_.push_back({Operand::number, !std::isfinite(value) ? 0 : is_negative ? -value : value});
}

// The bytes of a picture may hold "EI" themselves: the real one stands alone and is followed by text.
void OperatorReader::skip_picture()
{
    constexpr std::size_t LOOK_AHEAD = 16;
    for (std::size_t end = bytes_.find("EI", at_); end != std::string_view::npos;
         end = bytes_.find("EI", end + 1)) {
        // The byte before "EI" exists, because the operator ID stands in front of at_.
        std::string_view behind = bytes_.substr(end + 2, LOOK_AHEAD);
        bool is_alone =
            kind_of(bytes_[end - 1]) == space && (behind.empty() || kind_of(behind[0]) != regular);
        // Zero bytes are spaces to kind_of but common in pictures, so they are refused here, as
        // are other bytes that are not printable. "EI" at the very end is accepted with nothing
        // behind it.
        if (is_alone && std::ranges::all_of(behind, [](char letter) {
                return kind_of(letter) == space ? letter != 0 : letter > ' ' && letter < 127;
            })) {
            at_ = end + 2;
            return;
        }
    }
    // Without a real end the rest belongs to the picture, and next finds no more operators.
    at_ = bytes_.size();
}

}
