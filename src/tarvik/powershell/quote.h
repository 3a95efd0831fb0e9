#pragma once

#include <string>
#include <string_view>

// How a value gets into a PowerShell command without becoming a part of it. Names of files come from
// anywhere.
namespace tarvik {

// Between double quotes. Variables such as $env:TEMP keep their meaning.
std::string powershell_quoted(std::string_view value);

// What stands between the double quotes of a command to mean exactly the value: nothing in it is a variable,
// and no line ends, which would press Enter in the Run dialog.
std::string powershell_literal(std::string_view value);

// The value as a word of a command, in single quotes unless it is plain.
std::string powershell_literal_word(std::string_view value);

// One argument of a Windows program, which takes command lines apart by the rules of its C library.
std::string windows_argument(std::string_view argument);

// As it stands, when it is a plain word, with wildcards or not; else quoted.
std::string powershell_word(std::string_view value);

}
