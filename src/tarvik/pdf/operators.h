#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace tarvik::pdf {

struct Operand
{
    enum Kind : char
    {
        number,
        string,
        name, // without its slash
        array,
        array_end,
        dictionary,
        dictionary_end,
        word, // true, false, null
    };

    Kind kind;
    double value = 0;
    std::string_view text = {};
};

// Reads what contents of pages and character maps are made of: operators, each behind its operands. Reads on
// whatever stands there; every step takes at least one byte.
class OperatorReader
{
public:
    explicit OperatorReader(std::string_view bytes); // stay where they are as long as this object

    bool next(); // false at the end
    std::string_view name() const { return name_; }
    const std::vector<Operand>& operands() const { return operands_; } // until the next call

    // Of the n-th operand from the end, 0 being the last; 0 for one that is missing or no number.
    double number(std::size_t from_end) const;

private:
    void read_string();
    void read_hex_string();
    void read_name();
    void read_number();
    void skip_picture(); // behind the operator ID, up to EI
    void add(Operand::Kind kind, std::string_view text = {}) { operands_.push_back({kind, 0, text}); }

    const std::string_view bytes_;
    std::size_t at_ = 0;
    std::string_view name_;
    std::vector<Operand> operands_;
    std::string unescaped_; // texts that stand in the file in another form; never grows beyond its capacity
};

}
