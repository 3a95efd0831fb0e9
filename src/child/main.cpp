#include "streaming_process.h"
#include "tarvik/runner/runner_process.h"

int main()
{
    return tarvik::run_helper({{"runner", tarvik::run_runner}, {"streaming", tarvik::run_streaming}});
}
