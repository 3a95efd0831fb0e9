/*
 * Names an error by its dynamic type, but lets a ScriptError answer for itself.
 */
#include "tarvik/base/errors.h"

#include "tarvik/base/type_name.h"

namespace tarvik {

std::string error_name(const std::exception& error)
{
    auto* script = dynamic_cast<const ScriptError*>(&error);
    return script ? script->type_name() : type_name(typeid(error));
}

}
