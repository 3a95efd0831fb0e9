/*
 * Tests an account by dropping the stored token and fetching the profile with a new one, while a
 * replaced sleep turns the first real wait between attempts into an exception.
 */
#include "tarvik/cloud/sign_in.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/sleep.h"
#include "tarvik/cloud/cloud_client.h"

namespace tarvik {

cloud::UserProfile sign_in(const CloudClientOptions& options, const std::stop_token& stop)
{
    const ScopedSleep no_further_attempt([&](double seconds) {
        if (stop.stop_requested())
            throw TimeoutError("Nobody waits for the answer any more.");
        if (seconds == 0)
            return;
        HttpClient().send({.url = options.host}); // throws why there is no answer
        throw TimeoutError("The server is too busy or out of order. Try again later.");
    });
    CloudClient client(options);
    // Without this, a token kept from an earlier run could hide wrong credentials.
    client.clean_token();
    return client.get_profile();
}

}
