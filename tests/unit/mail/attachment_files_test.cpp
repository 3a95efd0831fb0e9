/*
 * Saves attachments into a temporary folder and checks the names they get, their contents and the
 * time it takes.
 */
#include "support/temporary_folder.h"
#include "tarvik/base/files.h"
#include "tarvik/mail/attachment_files.h"

#include <ctime>
#include <gmock/gmock.h>

using namespace tarvik;
using namespace testing;

TEST(SaveAttachments, StaysInTheFolderAndReplacesNothing)
{
    TemporaryFolder folder;
    Attachments attachments;
    const std::vector<std::string> GIVEN{
        "a.PDF", "a.pdf", "../up.txt", "..", "", "x\n.txt", std::string(400, 'n') + ".xlsx"};
    // The second byte of a payload is its index, taken before the attachment is added: "00", "01"
    // and so on. It shows below that files come back in the given order and none overwrote
    // another.
    for (const std::string& name : GIVEN)
        attachments.push_back(std::make_shared<EmailAttachment>(
            EmailAttachment{.filename = name,
                            .content_type = "application/pdf",
                            .payload = {'0', static_cast<std::uint8_t>('0' + attachments.size())}}));
    std::vector<std::string> names;
    for (const auto& file : save_attachments(attachments, folder.path())) {
        EXPECT_EQ(file.parent_path(), folder.path());
        EXPECT_EQ(read_file(file), "0" + std::to_string(names.size()));
        names.push_back(file.filename());
    }
    // Names without a usable part still get a file, with the ending that fits the content type.
    EXPECT_THAT(names, ElementsAre("a.pdf", "a_1.pdf", "up.txt", EndsWith(".pdf"), EndsWith(".pdf"), "x.txt",
                                   AllOf(StartsWith("nnn"), EndsWith(".xlsx"))));
}

TEST(SaveAttachments, TakesNoLongerForManyOfOneName)
{
    const TemporaryFolder folder;
    // One attachment shared 8000 times. Trying the numbers from 1 again for each file would take
    // about 32 million checks.
    const Attachments attachments(8000,
                                  std::make_shared<EmailAttachment>(EmailAttachment{.filename = "a.txt"}));
    // Processor time, so waiting for other programs counts little.
    const std::clock_t start = std::clock();
    EXPECT_EQ(save_attachments(attachments, folder.path()).back().filename(), "a_7999.txt");
    EXPECT_LT((std::clock() - start) / CLOCKS_PER_SEC, 5);
}
