#pragma once

#include <string>
#include <string_view>

// How a value gets into a PowerShell command without becoming a part of it. Names of files come from
// anywhere.
namespace tarvik {

// Between double quotes. Variables such as $env:TEMP keep their meaning.
std::string powershell_quoted(std::string_view value);

// As it stands, when it is a plain word, with wildcards or not; else quoted.
std::string powershell_word(std::string_view value);

}
