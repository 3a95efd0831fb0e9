#include "tarvik/http/url.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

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
