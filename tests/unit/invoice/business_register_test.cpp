/*
 * Scripts a local HTTP server to play the business register and counts its requests, which shows
 * when get_company_data_from_ares asks again and when it answers from memory.
 */
#include "tarvik/invoice/business_register.h"

#include "support/fake_time.h"
#include "support/http_server.h"
#include "tarvik/http/errors.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

using testing::IsEmpty;
using testing::SizeIs;

const std::string PATH = "/ekonomicke-subjekty-v-be/rest/ekonomicke-subjekty-res/";

TEST(BusinessRegister, RemembersAnswersButNoFailures)
{
    testing_support::ScriptedServer server;
    setenv("TARVIK__BUSINESS_REGISTER", server.url().c_str(), 1);
    FakeTime time;
    // The 503 and the 429 are each tried again until the 200 comes, so the first lookup costs
    // three requests and the second round of the loop none.
    server.answer(PATH + "10000001", {{503}, {429}, {200, R"({"zaznamy": []})"}});
    server.answer(PATH + "10000003", {{403}, {200, "{}"}});
    server.answer(PATH + "10000004", {{503}});

    for (int i = 0; i < 2; ++i) {
        EXPECT_FALSE(get_company_data_from_ares("10000002")); // 404
        EXPECT_TRUE(get_company_data_from_ares("10000001"));
    }
    EXPECT_THAT(server.requests(PATH + "10000001"), SizeIs(3));
    EXPECT_THAT(server.requests(PATH + "10000002"), SizeIs(1));
    // A 403 gives no data and is not remembered, so the next lookup asks again.
    EXPECT_FALSE(get_company_data_from_ares("10000003"));
    EXPECT_TRUE(get_company_data_from_ares("10000003"));
    EXPECT_THROW(get_company_data_from_ares("10000004"), HttpError);
    EXPECT_THAT(server.requests(PATH + "10000004"), SizeIs(6));
    EXPECT_THROW(get_company_data_from_ares("10000004"), HttpError); // without the same long wait
    EXPECT_THAT(server.requests(PATH + "10000004"), SizeIs(7));
    for (const char* other : {"", "1234567", "1234567890", "1234 5678", "../../12"})
        EXPECT_FALSE(get_company_data_from_ares(other));
    // 3 + 1 + 2 + 7 requests, so the malformed numbers above sent none.
    EXPECT_THAT(server.requests(), SizeIs(13));
}

}
}
