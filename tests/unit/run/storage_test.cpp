#include "tarvik/base/files.h"
#include "tarvik/run/temporary_file_storage.h"
#include "tarvik/run/unique_priority_queue.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

struct Item
{
    char name;
    bool operator==(const Item&) const = default;
    friend std::string text_form(const Item& item) { return std::string(1, item.name); }
};

TEST(UniquePriorityQueue, GivesTheHighestPriorityFirstAndEqualOnesInOrder)
{
    UniquePriorityQueue<Item> queue;
    queue.add({'A'});
    queue.add({'B'}, 5);
    queue.add({'C'});
    queue.add({'A'});
    EXPECT_EQ(queue.size(), 3u);
    try {
        queue.add({'A'}, 1);
        FAIL();
    } catch (const ValueError& error) {
        EXPECT_EQ(error.message(), "Value A is already registered with different priority");
    }
    std::string order;
    while (!queue.empty())
        order += queue.pop().name;
    EXPECT_EQ(order, "BAC");
    EXPECT_THROW(queue.pop(), IndexError);
    EXPECT_THROW(queue.remove({'A'}), ValueError);
}

TEST(TemporaryFileStorage, IsPrivateAndGoneAfterClose)
{
    TemporaryFileStorage storage;
    auto folder = storage.unique_folder();
    EXPECT_NE(folder, storage.unique_folder());
    write_file(folder / "note", "x");
    EXPECT_EQ(std::filesystem::status(storage.root_path()).permissions(), std::filesystem::perms::owner_all);
    storage.close();
    storage.close();
    EXPECT_FALSE(std::filesystem::exists(storage.root_path()));
}

}
}
