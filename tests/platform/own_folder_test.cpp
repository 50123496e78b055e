#include "platform/own_folder.h"

#include <gtest/gtest.h>

TEST(OwnFolder, IsFoundBesideTheProgramWhenTheProjectHasBeenMoved) {
    EXPECT_TRUE(std::filesystem::equivalent(find_Own_Folder("assets", "/gone"), KOVA3_ASSETS));
    EXPECT_EQ(find_Own_Folder("noSuchFolder", "/gone"), "");
}
