#include "tarvik/services/service.h"

#include "tarvik/base/type_name.h"

#include <typeinfo>

namespace tarvik {

const TarvikLoggerAdapter& BaseService::logger() const
{
    std::call_once(named_, [this] {
        logger_ = get_logger_advanced("core." + logger_tag_ + "." + type_name(typeid(*this)), robot_id_);
    });
    return *logger_;
}

}
