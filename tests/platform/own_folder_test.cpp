/*
 * Checks that the assets folder is found and an unknown name gives an empty path.
 */
#include "platform/own_folder.h"

#include <gtest/gtest.h>

TEST(own_folder, is_found_beside_the_program_when_the_project_has_been_moved) {
    EXPECT_TRUE(std::filesystem::is_directory(find_Own_Folder("assets") / "art"));
    EXPECT_EQ(find_Own_Folder("noSuchFolder"), "");
}
