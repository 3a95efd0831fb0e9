#include "editor/ui/window/files_widget.h"
#include "editor/ui/window/notification_list_widget.h"
#include "support/temporary_folder.h"
#include "support/widgets.h"
#include "tarvik/base/files.h"

#include <QGroupBox>
#include <QToolButton>
#include <QTreeWidget>

#include <gmock/gmock.h>

namespace tarvik::editor {

namespace {

std::vector<std::string> rows_of(const QTreeWidget& tree)
{
    std::vector<std::string> rows;
    for (QTreeWidgetItemIterator item(const_cast<QTreeWidget*>(&tree)); *item; ++item)
        rows.push_back(((*item)->parent() ? "  " : "") + (*item)->text(0).toStdString());
    return rows;
}

bool is_colorful(const QIcon& icon)
{
    const QImage picture = icon.pixmap(16).toImage();
    for (int x = 0; x < picture.width(); ++x)
        if (picture.pixelColor(x, picture.height() / 4).saturation() > 100)
            return true;
    return false;
}

TEST(NotificationListWidget, GathersMessagesByTheirSections)
{
    NotificationListWidget panel;
    const std::vector<Notification> messages{{"A", "info", "x"},
                                             {"B", "error", "", "", "Done"},
                                             {"C", "Warning", "y"},
                                             {"D", "inactive", "x", "Orders"}};
    panel.update_notifications(messages);
    const auto& tree = *panel.findChild<QTreeWidget*>();
    EXPECT_THAT(rows_of(tree),
                testing::ElementsAre("Done", "Orders   (2)", "  Info", "  Inactive", "y   (1)", "  Info"));
    EXPECT_EQ(panel.notifications(), messages);
    EXPECT_TRUE(is_colorful(tree.topLevelItem(0)->icon(0))); // an error
    EXPECT_FALSE(is_colorful(tree.topLevelItem(1)->child(0)->icon(0)));
    panel.resize(500, 300);
    take_picture(panel, "notifications");
    panel.update_notifications({});
    EXPECT_EQ(tree.topLevelItemCount(), 0);
}

TEST(FilesWidget, ShowsFoldersLiveAndClearsThem)
{
    const TemporaryFolder folder;
    for (const char* file : {"b.txt", "A.txt"})
        write_file(folder.path() / file, std::string(1536, 'x'));
    std::filesystem::create_directory(folder.path() / "a");
    FilesWidget files;
    files.set_temp_dir(folder.path());
    const QList<QGroupBox*> sections = files.findChildren<QGroupBox*>();
    const QGroupBox& temporary = **std::ranges::find_if(sections, &QWidget::isEnabled);
    const QTreeWidget& tree = *temporary.findChild<QTreeWidget*>();
    EXPECT_TRUE(shows([&] { return tree.topLevelItemCount() == 3; }));
    EXPECT_THAT(rows_of(tree), testing::ElementsAre("A.txt  (1 KB)", "b.txt  (1 KB)", "a"));
    take_picture(files, "files");

    write_file(folder.path() / "a" / "new", "");
    EXPECT_TRUE(shows([&] { return rows_of(tree).back() == "  new  (0 B)"; }));

    Answers answers;
    answers.buttons = {QMessageBox::No, QMessageBox::Yes};
    auto* clear = temporary.findChildren<QToolButton*>()[1];
    clear->click();
    EXPECT_TRUE(std::filesystem::exists(folder.path() / "b.txt"));
    clear->click();
    EXPECT_TRUE(shows([&] { return rows_of(tree) == std::vector<std::string>{"(empty)"}; }));
    EXPECT_TRUE(std::filesystem::exists(folder.path()));
}

}

}
