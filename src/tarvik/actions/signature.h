#pragma once

#include "tarvik/record/record.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace tarvik {

struct Argument
{
    enum class Kind
    {
        ordinary,   // by position or by name
        any_number, // takes what is left by position
        by_name,
    };

    std::string name;
    Kind kind = Kind::ordinary;
    std::optional<Value> default_value; // nothing = must be given
    std::string doc;                    // one line
};

// How scripts call a function whose arguments are the fields of a record.
class Signature
{
public:
    struct Style
    {
        bool all_by_name = false;
        std::string (*shared_doc)(std::string_view argument) =
            nullptr; // for fields without a text of their own
    };
    Signature(std::string function, const RecordType& arguments, Style style);
    Signature(std::string function, const RecordType& arguments)
        : Signature(std::move(function), arguments, Style())
    {
    }

    const std::string& function() const { return function_; }
    const std::vector<Argument>& arguments() const { return arguments_; }

    // The record. TypeError for arguments that are missing, unknown or of another type.
    std::shared_ptr<void> bind(const ValueList& positional, const ValueMap& named) const;

private:
    const std::string function_;
    const RecordType& record_;
    std::vector<Argument> arguments_;
};

}
