/*
 * Checks that file names keep letters of any script while spaces, underscores and dashes in a row
 * shrink to one dash, and that a name already taken gets a number.
 */
#include "editor/core/texts/names.h"

#include <gtest/gtest.h>

namespace tarvik::editor {
namespace {

TEST(Names, OfFilesKeepLettersOfAnyScript)
{
    for (const auto& [text, slug] : std::vector<std::pair<std::string, std::string>>{
             {"  Žluťoučký_Kůň -- faktury!", "žluťoučký-kůň-faktury"},
             {"../../etc/passwd", "etcpasswd"},
             {"- 発注書 2027 _", "発注書-2027"},
             {"?!", ""},
         })
        EXPECT_EQ(slugify(text), slug);
}

TEST(Names, AreMadeNewWithANumber)
{
    EXPECT_EQ(find_new_usable_name({"a", "a-1"}, "a"), "a-2");
    EXPECT_EQ(find_new_usable_name({"b"}, "a"), "a");
}

}
}
