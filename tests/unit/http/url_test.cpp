#include "tarvik/http/url.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

TEST(Url, KnowsThisMachine)
{
    for (const char* url :
         {"http://localhost", "https://u:p@LOCALHOST:1/x", "http://127.0.0.1:9/", "http://[::1]:9"})
        EXPECT_TRUE(is_on_this_machine(url)) << url;
    for (const char* url : {"http://localhost.example.com", "http://127.0.0.1.example.com",
                            "http://example.com/127.0.0.1", "http://128.0.0.1"})
        EXPECT_FALSE(is_on_this_machine(url)) << url;
}

TEST(ValidateUrl, NeedsASchemeAndAHostOrPath)
{
    for (const char* url : {"https://example.com", "http://[::1]:80/x", "mailto:a@example.com",
                            "file:///tmp/a", "HTTP://x?q=1"})
        EXPECT_TRUE(validate_url(url)) << url;
    for (const char* url : {"", "example.com", "/a/b", "http://", "http://?q=1", "://x", "1http://x",
                            "a b://x", "http://[::1/x"})
        EXPECT_FALSE(validate_url(url)) << url;
}

}
}
