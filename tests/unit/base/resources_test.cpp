/*
 * Checks that the resource folder of a build contains config.yaml.
 */
#include "tarvik/base/resources.h"

#include <gtest/gtest.h>

TEST(Resources, AreFoundFromTheBuild)
{
    EXPECT_TRUE(exists(tarvik::resource_folder() / "config.yaml"));
}
