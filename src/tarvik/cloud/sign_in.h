#pragma once

#include "tarvik/cloud/account.h"
#include "tarvik/cloud/usage.h"

#include <stop_token>

namespace tarvik {

// Signs in anew and gives the profile of the account, to test it. Somebody waits for the answer, so the first
// failure counts, where the client would try for an hour what may pass.
cloud::UserProfile sign_in(const CloudClientOptions& options, const std::stop_token& stop = {});

}
