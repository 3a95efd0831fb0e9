#pragma once

#include <string>

namespace tarvik {

inline constexpr const char* SECRET_VARIABLE_PREFIX = "SECRET_"; // of variables whose values are encrypted
inline constexpr const char* SECRET_KEY_VARIABLE = "TARVIK_SECRET_KEY";

// The plain text of an encrypted variable. The key is in this process's environment. Throws ValueError for a
// key of another length, and RuntimeError that names the variable where the key does not fit.
std::string decrypt_variable(const std::string& name, const std::string& value);

}
