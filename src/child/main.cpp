#include "tarvik/ipc/helper_program.h"
#include "tarvik/runner/runner_process.h"

int main()
{
    return tarvik::run_helper({{"runner", tarvik::run_runner}});
}
