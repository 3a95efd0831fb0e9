#include "scripted_session.h"

#include "support/message_of.h"
#include "support/temporary_folder.h"
#include "support/waiting.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/base/files.h"
#include "tarvik/device/factory.h"

#include <future>
#include <gmock/gmock.h>

namespace tarvik {

using testing::ElementsAre;
using testing::Pair;

class RDPClipboardTest : public testing::Test
{
protected:
    explicit RDPClipboardTest(bool takes_unicode = true) : session(takes_unicode)
    {
        RDPDeviceSpecsV2 specs{
            .server = RDPDeviceSpecsV2::Connection{"127.0.0.1", "robot", "pass word", "", session.port()},
            .extra_options = {"/cert:tofu"},
        };
        device = get_device("rdp-1", specs);
        device->start();
    }

    ScriptedSession session;
    TemporaryFolder folder;
    std::unique_ptr<BaseDevice> device;
};

TEST_F(RDPClipboardTest, TypesEveryCharacter)
{
    EXPECT_EQ(session.password(), "pass word");
    device->type_text({}, "Žluťoučký kůň 🐎", true);
    comes_true([this] { return session.typed().ends_with("🐎"); });
    EXPECT_EQ(session.typed(), "Žluťoučký kůň 🐎");
}

TEST_F(RDPClipboardTest, KeepsThePointerOnTheScreen)
{
    EXPECT_TRUE(comes_true([this] { return session.pointer().has_value(); }))
        << "some servers paint one that nobody has moved into the picture";
    device->move_over(BoundBox(0, 0, 10, 10), -30, 7);
    EXPECT_TRUE(comes_true([this] { return session.pointer() == Point(0, 12); }));
}

TEST_F(RDPClipboardTest, StaysConnectedWhenTheRemoteMachineBeeps)
{
    session.beep();
    session.copy_text("still here");
    EXPECT_EQ(device->get_clipboard_value(), "still here");
}

class RDPKeysTest : public RDPClipboardTest
{
protected:
    RDPKeysTest() : RDPClipboardTest(false) {}
};

TEST_F(RDPKeysTest, PastesWhatTheKeysLack)
{
    session.copy_text("copied before");
    auto typing = std::async(std::launch::async, [&] { device->type_text({}, "Grüße für 5 €", false); });
    const std::vector<int> paste{0x1D, 0x2F, 0x2F, 0x1D}; // Ctrl+V
    ASSERT_TRUE(comes_true([&] { return session.keys() == paste; }));
    EXPECT_EQ(session.paste_text(), "Grüße für 5 €");
    typing.get();
    EXPECT_EQ(session.paste_text(), "copied before");

    EXPECT_THROW(device->type_text({}, "Rübe", true), ValueError) << "a secret is never on a clipboard";
    EXPECT_EQ(session.paste_text(), "copied before");
}

TEST_F(RDPKeysTest, PastesWhereTheFormerTextIsNeverGiven)
{
    session.copy_nothing();
    auto typing = std::async(std::launch::async, [&] { device->type_text({}, "Grüße", false); });
    ASSERT_TRUE(comes_true([&] { return session.keys().size() == 4; }));
    EXPECT_EQ(session.paste_text(), "Grüße");
    typing.get();
    EXPECT_EQ(session.paste_text(), "");
}

// As with a server that can't hand an emoji on.
TEST_F(RDPKeysTest, TellsWhenATextThatWasTakenNeverShows)
{
    for (const bool shows_text : {true, false}) {
        const std::size_t keys_before = session.keys().size();
        auto typing = std::async(std::launch::async, [&] { device->type_text({}, "Hi \U0001F40E", false); });
        ASSERT_TRUE(comes_true([&] { return session.keys().size() == keys_before + 4; }));
        EXPECT_EQ(session.paste_text(), "Hi \U0001F40E");
        if (shows_text)
            session.show_something();
        const std::string problem = message_of<ClipboardException>([&] { typing.get(); });
        EXPECT_EQ(problem.find("shows nothing of it") != problem.npos, !shows_text) << problem;
    }
}

// A caller repeats what throws a ReconnectingError.
TEST(RDPTyping, IsNotRepeatedWhenTheConnectionIsLostMeanwhile)
{
    ScriptedSession session;
    TcpRelay relay(session.port());
    RDPDeviceSpecsV2 specs{
        .server = RDPDeviceSpecsV2::Connection{"127.0.0.1", "robot", "pass word", "", relay.port()},
        .enable_auto_reconnect = true,
        .extra_options = {"/cert:tofu"},
    };
    auto device = get_device("rdp-1", specs);
    device->start();
    auto typing =
        std::async(std::launch::async, [&] { device->type_text({}, std::string(1'000'000, 'x'), false); });
    ASSERT_TRUE(comes_true([&] { return !session.typed().empty(); }));
    relay.cut();
    EXPECT_THROW(typing.get(), ConnectionError);
}

TEST_F(RDPClipboardTest, ExchangesTexts)
{
    EXPECT_EQ(device->get_clipboard_value(), "");
    session.copy_text("first\r\nsecond 🐎");
    EXPECT_EQ(device->get_clipboard_value(), "first\nsecond 🐎");

    device->set_clipboard_value("one\ntwo");
    EXPECT_EQ(session.paste_text(), "one\r\ntwo");
    EXPECT_EQ(device->get_clipboard_value(), "one\ntwo");
}

TEST_F(RDPClipboardTest, GivesFilesToTheSession)
{
    std::string large(3'000'000, 'x');
    std::filesystem::create_directories(folder.path() / "data/inner/empty");
    write_file(folder.path() / "data/žluť.txt", "yellow");
    write_file(folder.path() / "data/inner/large", large);
    write_file(folder.path() / "data/nothing", "");

    device->transfer_files_to_guests_clipboard(folder.path() / "data");
    EXPECT_FALSE(device->get_clipboard_transfer_finished());
    EXPECT_THAT(session.paste_files(),
                ElementsAre(Pair("data\\", ""), Pair("data\\inner\\", ""), Pair("data\\inner\\empty\\", ""),
                            Pair("data\\inner\\large", large), Pair("data\\nothing", ""),
                            Pair("data\\žluť.txt", "yellow")));
    EXPECT_TRUE(device->get_clipboard_transfer_finished());
    EXPECT_THROW(device->transfer_files_to_guests_clipboard(folder.path() / "missing"), FileNotFoundError);
}

TEST_F(RDPClipboardTest, KeepsTheSessionsFilesInTheirFolder)
{
    std::string large(3'000'000, 'x');
    std::filesystem::path target = folder.path() / "target";
    std::filesystem::create_directories(target);
    std::filesystem::create_directory_symlink(folder.path(), target / "link");
    write_file(target / "before", "");
    session.copy_files({{"data\\", ""},
                        {"data\\large", large},
                        {"..\\..\\up", "1"},
                        {"C:\\Windows\\system", "2"},
                        {"/etc/passwd", "3"}});

    std::vector<std::string> names;
    for (const auto& path : device->transfer_files_from_guests_clipboard(target))
        names.push_back(path.lexically_relative(target));
    EXPECT_THAT(names, testing::UnorderedElementsAre("before", "link", "data", "data/large", "up", "Windows",
                                                     "Windows/system", "etc", "etc/passwd"));
    EXPECT_EQ(read_file(target / "data/large"), large);

    session.copy_files({{"link\\outside", "4"}});
    EXPECT_THROW(device->transfer_files_from_guests_clipboard(target), ClipboardException);
    EXPECT_FALSE(exists(folder.path() / "outside"));
}

}
