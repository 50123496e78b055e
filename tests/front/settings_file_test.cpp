/*
 * Writes settings through one object and reads them back through another, so that only what
 * reached the file counts. The other tests hand it a damaged file and a path that cannot be
 * created.
 */
#include "front/settings_file.h"

#include <fstream>

#include <gtest/gtest.h>
#include <unistd.h>

namespace {

class settings_files : public testing::Test {
protected:
    settings_files() : folder(testing::TempDir() + "kova3-settings-" + std::to_string(getpid())) {
        std::filesystem::remove_all(folder);
    }
    ~settings_files() override { std::filesystem::remove_all(folder); }

    // Has to stay above the other path, which is built from it.
    const std::filesystem::path folder;
    const std::filesystem::path file = folder / "kova3/settings";
};

TEST_F(settings_files, keeps_every_kind_of_value) {
    settings_file first(file);
    first.set("MusicVolume", 0.42);
    first.set("ShowBattleText", false);
    // Tabs and line breaks also separate the parts of the file, so they must be escaped. The
    // backslash followed by n must not come back as a line break.
    first.set("Email", std::string("a\tb\\n\nc"));
    first.flush();
    const settings_file second(file);
    EXPECT_EQ(second.get("MusicVolume"), settings_store::value(0.42));
    EXPECT_EQ(second.get("ShowBattleText"), settings_store::value(false));
    EXPECT_EQ(second.get("Email"), settings_store::value(std::string("a\tb\\n\nc")));
    EXPECT_EQ(second.get("EffectVolume"), std::nullopt);
}

TEST_F(settings_files, goes_on_with_what_makes_sense) {
    std::filesystem::create_directories(file.parent_path());
    // A word for a number, a nan and a line without tabs are each passed over; the good line after
    // them must still be read.
    std::ofstream(file) << "MusicVolume\tnumber\tloud\nTempo\tnumber\tnan\nnonsense\nEffectVolume\tnumber\t0.5\n";
    settings_file broken(file);
    EXPECT_EQ(broken.get("MusicVolume"), std::nullopt);
    EXPECT_EQ(broken.get("Tempo"), std::nullopt);
    EXPECT_EQ(broken.get("EffectVolume"), settings_store::value(0.5));
}

TEST_F(settings_files, survives_a_place_that_cannot_be_written) {
    std::ofstream(folder) << "a file where the folder should be";
    settings_file lost(file);
    lost.set("MusicVolume", 1.0);
    lost.flush();
    EXPECT_EQ(lost.get("MusicVolume"), settings_store::value(1.0));
}

} // namespace
