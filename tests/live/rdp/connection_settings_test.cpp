#include "tarvik/device/rdp/connection_settings.h"

#include "support/temporary_folder.h"
#include "tarvik/base/errors.h"
#include "tarvik/base/files.h"

#include <gmock/gmock.h>
#include <memory>

namespace tarvik {

using testing::HasSubstr;
using testing::Not;

class ConnectionSettingsTest : public testing::Test
{
protected:
    std::string problem_with(const std::vector<std::string>& options) const
    {
        try {
            apply_options(*settings, options);
            return "";
        } catch (const std::exception& error) {
            return error.what();
        }
    }

    std::unique_ptr<rdpSettings, decltype(&freerdp_settings_free)> settings{freerdp_settings_new(0),
                                                                            freerdp_settings_free};
};

TEST_F(ConnectionSettingsTest, TakeWhatFreerdpsParserDoesNot)
{
    EXPECT_EQ(problem_with({"/v:office:3390", "/u:robot", "/p:a:b /c", "/d:CORP", "/g:gate", "/gu:guest",
                            "/gp:%&", "/w:1280", "/h:1024", "/bpp:24", "+auto-reconnect", "/kbd:unicode:on"}),
              "");
    EXPECT_STREQ(settings->ServerHostname, "office");
    EXPECT_EQ(settings->ServerPort, 3390);
    EXPECT_STREQ(settings->Username, "robot");
    EXPECT_STREQ(settings->Password, "a:b /c");
    EXPECT_STREQ(settings->GatewayHostname, "gate");
    EXPECT_STREQ(settings->GatewayUsername, "guest");
    EXPECT_STREQ(settings->GatewayPassword, "%&");
    EXPECT_EQ(settings->DesktopWidth, 1280);
    EXPECT_TRUE(settings->AutoReconnectionEnabled);
    EXPECT_FALSE(settings->UnicodeInput) << "only the server knows";
    EXPECT_EQ(settings->KeyboardLayout, 0x409);
    EXPECT_EQ(problem_with({"/v:office", "/kbd:0x405"}), "");
    EXPECT_EQ(settings->KeyboardLayout, 0x405);
}

TEST_F(ConnectionSettingsTest, TakeTheSizeThatComesLast)
{
    EXPECT_EQ(problem_with({"/v:office", "/w:1920", "/h:1080", "/size:800x600"}), "");
    EXPECT_EQ(settings->DesktopWidth, 800);
    EXPECT_EQ(settings->DesktopHeight, 600);
    EXPECT_EQ(problem_with({"/v:office", "/w:1920", "/h:1080", "/w:1000"}), "");
    EXPECT_EQ(settings->DesktopWidth, 1000);
}

TEST_F(ConnectionSettingsTest, CheckTheServerUnlessAnOptionSaysOtherwise)
{
    TemporaryFolder folder;
    std::filesystem::path file = folder.path() / "office.rdp";
    write_file(file, "full address:s:office\r\nauthentication level:i:0\r\n");
    EXPECT_EQ(problem_with({file, "/u:robot"}), "");
    EXPECT_STREQ(settings->ServerHostname, "office");
    EXPECT_EQ(settings->AuthenticationLevel, 2);
    EXPECT_FALSE(settings->RdpSecurity) << "it knows no certificates";

    EXPECT_EQ(problem_with({"/v:office", "/sec:rdp", "/cert:ignore"}), "");
    EXPECT_TRUE(settings->RdpSecurity);
    EXPECT_TRUE(settings->IgnoreCertificate);
}

TEST_F(ConnectionSettingsTest, NameTheOptionThatIsWrong)
{
    EXPECT_THAT(problem_with({"/v:office", "/p:secret", "/proxi:http://me:secret@proxy"}),
                AllOf(HasSubstr("'/proxi'"), Not(HasSubstr("secret"))));
    EXPECT_THAT(problem_with({"/v:office", "/drive:data,/no/such/folder"}),
                HasSubstr("Shared folder path '/no/such/folder' doesn't exist"));
    EXPECT_THAT(problem_with({"/no/such/file.rdp"}), HasSubstr("no RDP connection file '/no/such/file.rdp'"));
}

}
