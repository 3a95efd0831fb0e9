/*
 * Asks the public register of companies over HTTP and remembers its answers for the whole process.
 * get_company_data_from_ares turns away what is no company number, looks into the shared store,
 * and only then calls ask, which repeats failed requests. When ask gives up, it notes an outage
 * that all threads see, and until that ends each request gets a single attempt.
 */
#include "tarvik/invoice/business_register.h"

#include "tarvik/base/ascii.h"
#include "tarvik/base/limited_size_dict.h"
#include "tarvik/base/retry.h"
#include "tarvik/http/errors.h"
#include "tarvik/http/http_client.h"
#include "tarvik/logging/retry_log.h"

#include <algorithm>
#include <atomic>
#include <cstdlib>
#include <mutex>

namespace tarvik {

namespace {

constexpr const char* ADDRESS = "https://ares.gov.cz";
constexpr const char* ADDRESS_KEY = "TARVIK__BUSINESS_REGISTER";
const std::string COMPANY_PATH = "/ekonomicke-subjekty-v-be/rest/ekonomicke-subjekty-res/";

constexpr int ATTEMPTS = 6;
constexpr double OUTAGE = 600; // seconds for which nobody waits again for a register that did not answer

struct KnownCompanies // of all readers of this process
{
    // On the clock of monotonic_time; 0 means no outage. It is atomic because ask reads and writes
    // it without the mutex.
    std::atomic<double> outage_until = 0;
    std::mutex mutex;
    LimitedSizeDict<std::string, std::optional<Value>> companies{128};

    // The outer optional is empty for a number not in the store, the inner one for a company that
    // the register does not know. Test and access share one lock, so the entry cannot vanish
    // between them.
    std::optional<std::optional<Value>> find(const std::string& number)
    {
        std::lock_guard lock(mutex);
        if (!companies.contains(number))
            return {};
        return companies.use(number);
    }
    void store(const std::string& number, const std::optional<Value>& company)
    {
        std::lock_guard lock(mutex);
        companies.store(number, company);
    }
};

KnownCompanies& known_companies()
{
    static KnownCompanies known;
    return known;
}

bool is_company_number(const std::string& text)
{
    // "12345678" passes, "CZ12345678" and "1234567" do not. Thus nothing but digits is added to
    // the path of the request.
    return (text.size() == 8 || text.size() == 9) && std::ranges::all_of(text, ascii::is_digit);
}

bool may_pass(const std::exception& error)
{
    return dynamic_cast<const HttpError*>(&error) != nullptr;
}

HttpResponse ask(const std::string& number)
{
    const char* address = std::getenv(ADDRESS_KEY);
    HttpClient http({.inactivity = 120});
    HttpRequest request{.url = (address ? address : ADDRESS) + COMPANY_PATH + number,
                        .headers = {{"accept", "application/json"}}};
    std::atomic<double>& outage_until = known_companies().outage_until;
    auto attempt = [&] {
        HttpResponse response = http.send(request);
        // Thrown so that retry sees a failure. Other statuses, 404 among them, are answers and end
        // the outage for everyone.
        if (response.status == 429 || response.status >= 500)
            throw HttpStatusError(std::move(response));
        outage_until = 0;
        return response;
    };
    try {
        // The number of attempts is fixed before the first one. One is still made during an
        // outage, or a register that is back would go unnoticed.
        return retry({.attempts = monotonic_time() < outage_until ? 1 : ATTEMPTS,
                      .wait = doubling_wait(2, 120),
                      .again = may_pass,
                      .on_failure = log_retries("modules.reader.business_register")},
                     attempt);
    } catch (const HttpError&) {
        // Counted from the latest failure: one at second 1000 lasts until 1600, and another at
        // 1500 moves that to 2100.
        outage_until = monotonic_time() + OUTAGE;
        throw;
    }
}

}

std::optional<Value> get_company_data_from_ares(const std::string& identification_number)
{
    if (!is_company_number(identification_number))
        return {};
    if (auto known = known_companies().find(identification_number))
        return *known;
    // No lock is held while waiting for the register, so other threads can still use the store.
    HttpResponse response = ask(identification_number);
    std::optional<Value> company;
    if (response.status == 200)
        company = response.json();
    // A 404 is stored as an empty company, and the next call returns that without asking.
    if (response.status == 200 || response.status == 404) // others may answer better another time
        known_companies().store(identification_number, company);
    return company;
}

}
