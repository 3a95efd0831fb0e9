#pragma once

namespace tarvik {

// For warnings that a process gives only once: each answers false on its first call and true from then on.
class WarningCalledOnce
{
public:
    static bool metadata_core_version();
    static bool skip_waiting_argument();
};

}
