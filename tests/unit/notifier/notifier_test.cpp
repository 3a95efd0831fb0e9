/*
 * Checks how notifications are worded and collected, from a single message up to the whole report
 * of a notifier. Pieces make a message, a message with a type and a title makes a notification,
 * blocks hold notifications, and a notifier joins its blocks. Each level is compared with exact
 * plain text and, in part, with its HTML and Markdown forms. The last test also listens to the
 * logger, as notifications are logged while they are added, not when the report is written.
 */
#include "support/message_of.h"
#include "support/recording_handler.h"
#include "tarvik/base/errors.h"
#include "tarvik/notifier/base_notifier.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::StartsWith;

const Style BOLD{.bold = true}, BOTH{.bold = true, .italic = true};

MsgPtr message(Msg text)
{
    return std::make_shared<Msg>(std::move(text));
}

TEST(Msg, IsPutTogetherFromPieces)
{
    // Empty pieces vanish with their separators, and an item needs both a name and a value. Names
    // get one capital and small letters, beyond ASCII too ("éTAT" becomes "État"), while values
    // stay as given ("a.PDF").
    const std::vector<std::pair<Msg, std::string>> cases{
        {Msg("Done").item("ORDER", "A-1"), "Done, Order 'A-1'"},
        {Item("order", "A-1").text("is late"), "Order 'A-1' is late"},
        {Item("order", "A-1").item("éTAT", "a.PDF"), "Order 'A-1', État 'a.PDF'"},
        {Msg("").text("").item("order", "").item("", "A-1"), ""},
        {Msg("Done").text("").item("order", ""), "Done"},
    };
    for (const auto& [line, text] : cases) {
        EXPECT_EQ(line.message(), text);
        EXPECT_EQ(line.is_empty(), text.empty());
    }
}

TEST(Msg, StylesNamesAndTextsButNoValues)
{
    Msg line = Item("order", "<A&1>", BOTH).item("file", "a").text("<i>late</i>").text("now", BOLD);
    // None of these calls overrides a style that a piece has: "late" stays italic from its own
    // tag, and "File" ends up bold without the italics of the last call.
    line.modify_style(std::nullopt).modify_style(BOLD).modify_style(BOTH);
    EXPECT_EQ(line.message_html(),
              "<i><b>Order</b></i> '&lt;A&amp;1&gt;', <b>File</b> 'a' <i>late</i> <b>now</b>");
    EXPECT_EQ(line.message_markdown(), "***Order*** '<A&1>', **File** 'a' <i>late</i> **now**");
    // The right side is built from plain text and has lost the styles, so equality must not depend
    // on them.
    EXPECT_EQ(line, Msg(line.message()));
}

TEST(Notification, IsWrittenInThreeForms)
{
    Notification line("Too late", message(Item("order", "A-1")), NotificationType::ERROR, BOLD);
    line.add_sub_msg(" check the stock").add_sub_msg(message(Item("file", "a"))).add_sub_msg("gone");
    // A negative index counts from the end, so "gone" goes and the two before it stay.
    line.remove_sub_msg(-1);
    EXPECT_EQ(line.plain_text(), "Too late - Order 'A-1'\n  -  check the stock\n  - File 'a'");
    EXPECT_THAT(
        line.markdown(),
        AllOf(StartsWith("![Too late](https://"),
              EndsWith("/badge/Too%20late-red.svg) Order 'A-1'\n\t-  check the stock\n\t- **File** 'a'")));
    EXPECT_THAT(line.html(), AllOf(HasSubstr("badge-error"), HasSubstr("#d9534f"), HasSubstr(">Too late<"),
                                   EndsWith("<br>&emsp;-  check the stock<br>&emsp;- <b>File</b> 'a'")));
    line.set_notification_type(NotificationType::SUCCESS);
    EXPECT_THAT(line.html(), HasSubstr("badge-success"));
    EXPECT_THAT(line.tags(), StartsWith("m_type=40,timestamp="));
}

TEST(NotificationBlock, TidiesWhatItIsGivenAndRefusesNothingness)
{
    NotificationBlock block("b", "Supplier", false, BOLD, {}, {{NotificationType::SUCCESS, " BOOKED "}});
    auto order = message(Item("order", "A-1"));
    EXPECT_EQ(block.add(NotificationType::SUCCESS, "  éclair sent ")->plain_text(), "Booked - Éclair sent");
    block.custom("mine", order);
    EXPECT_EQ(order->message_html(), "<b>Order</b> 'A-1'"); // the caller's own message keeps the style
    EXPECT_EQ(message_of<ValueError>([&] { block.custom(" ", "a"); }),
              "Title of the notification cannot be empty");
    EXPECT_EQ(message_of<ValueError>([&] { block.custom("a", " "); }),
              "Message of the notification cannot be empty");
    // The two refused calls left nothing behind. The titles were trimmed and recased as well, "
    // BOOKED " to "Booked".
    EXPECT_EQ(block.plain_text(), "Supplier\nBooked - Éclair sent\nMine - Order 'A-1'");
    EXPECT_THROW(block.get_notification(2), IndexError);
    EXPECT_THROW(block.remove_notification(nullptr), ValueError);
    block.remove_notification(block.get_notification(0));
    EXPECT_EQ(block.num_notifications(), 1u);
}

TEST(NotificationBlock, SortsByTypeThenByText)
{
    // The third argument turns sorting on. Type goes before text: C is a success and precedes both
    // errors, which then follow as A and B.
    NotificationBlock block("b", "", true);
    auto broken = block.custom("x", "b", NotificationType::ERROR);
    block.custom("x", "c", NotificationType::SUCCESS);
    block.custom("x", "a", NotificationType::ERROR);
    EXPECT_EQ(block.plain_text(), "X - C\nX - A\nX - B");
    // Sorting touches the written text alone; indexes still follow the order of adding.
    EXPECT_EQ(block.get_notification(0), broken);
}

TEST(BaseNotifier, ReportsItsBlocks)
{
    RecordingHandler log(get_logger("notifier"), log_level::INFO);
    BaseNotifier notifier("Orders", "info", {{NotificationType::SUCCESS, "ok"}});
    EXPECT_EQ(notifier.report_plain_text(), "");
    auto supplier = notifier.create_block("Supplier A");
    notifier.create_block("Empty");
    // The second argument is the id, which is the title when left out. A known id returns the
    // existing block, whose title stays, and "Empty" remains the last block.
    EXPECT_EQ(notifier.create_block("Other title", "Supplier A"), supplier);
    EXPECT_EQ(notifier.last_block()->title, "Empty");
    supplier->custom("late", "one", NotificationType::ERROR)->add_sub_msg("why");
    supplier->custom("late", "quiet", NotificationType::ERROR, NotifierLog{"info", true});
    notifier.default_block()->add(NotificationType::SUCCESS, "sent");

    // The default block comes first though it was filled last, and the block without notifications
    // is left out.
    EXPECT_EQ(notifier.report_plain_text(),
              "Ok - Sent\n--------------------\nSupplier A\nLate - One\n  - why\nLate - Quiet");
    EXPECT_THAT(notifier.report_markdown(), HasSubstr("Sent\n\n---\n### Supplier A\n!["));
    EXPECT_EQ(notifier.metrics(), (NotificationMetrics{.success = 1, .error = 2}));
    // Records follow the order of adding, with the sub message as a record of its own. The "quiet"
    // error is missing here but was still counted and reported.
    EXPECT_THAT(log.messages(), ElementsAre("Late - One", "  - why", "Ok - Sent"));
    EXPECT_EQ(notifier.get_notification_title(NotificationType::SUCCESS), "ok");
    EXPECT_THROW(notifier.get_notification_title(NotificationType::ERROR), KeyError);
    EXPECT_EQ(message_of<ValueError>([&] { notifier.get_block("B"); }),
              "Block with id 'B' do not exist, in notifier with a title 'Orders'");
}

}
}
