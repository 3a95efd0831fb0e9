#pragma once

#include "tarvik/base/errors.h"
#include "tarvik/record/value.h"

#include <string>

namespace tarvik::editor {

TARVIK_ERROR(WrongPassphraseError, public virtual ValueError);

// A text that only its passphrase opens: Argon2id makes the key, XChaCha20-Poly1305 encrypts.
ValueMap protect(const std::string& text, const std::string& passphrase);
std::string open_protected(const Value& protected_text, const std::string& passphrase); // throws ValueError

}
