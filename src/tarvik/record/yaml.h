#pragma once

#include "tarvik/record/value.h"

#include <string>
#include <string_view>

namespace tarvik {

// Reads one document with the scalar types of YAML 1.1, in which "no" is false, "1_000" a number and
// "2026-12-31" a date, and with merged mappings ("<<"). Null for an empty text. Throws ValueError with the
// line and column of the mistake; the message quotes nothing of the text, which may hold secrets.
Value parse_yaml(std::string_view text);

struct YamlStyle
{
    bool sort_keys = false;
};

// Writes block style, each text so that every reader gets it back as a text. Secrets become the serialiser's
// placeholder.
std::string to_yaml(const Value& value, const YamlStyle& style = {});

}
