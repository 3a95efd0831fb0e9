#include "tarvik/base/errors.h"

#include "tarvik/base/type_name.h"

namespace tarvik {

std::string error_name(const std::exception& error)
{
    return type_name(typeid(error));
}

}
