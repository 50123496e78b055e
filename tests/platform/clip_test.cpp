/*
 * Checks the bare clip with art made by hand, so no asset files are needed: frame actions that
 * send a clip back to its label, and a child that ends before its holder.
 */
#include "platform/clip.h"

#include <gtest/gtest.h>

namespace {

/// Four segments of frames, each sent back to its own label at its end.
std::shared_ptr<clip_art> walking_Art() {
    auto art = std::make_shared<clip_art>();
    art->frames = 65;
    art->labels = {{1, "front"}, {18, "left"}, {34, "back"}, {50, "right"}};
    // Each action keeps its own copy of the label and so does not depend on the loop that made it.
    for (const auto& [last, label] : {std::pair{17, "front"}, {33, "left"}, {49, "back"}, {65, "right"}})
        art->actions[last] = [label = std::string(label)](clip& c) { c.play_From(label); };
    return art;
}

TEST(clip, cycles_in_the_segment_it_was_sent_to) {
    clip walker(walking_Art());
    for (int tick = 0; tick < 40; ++tick)
        walker.advance();
    walker.play_From("left");
    EXPECT_EQ(walker.get_Frame(), 18);
    // The segment runs from 18 to 33, so 100 ticks take it round at least six times.
    for (int tick = 0; tick < 100; ++tick) {
        walker.advance();
        EXPECT_EQ(walker.get_Label(), "left");
    }
}

TEST(clip, leaves_the_list_of_its_holder_when_it_ends) {
    clip holder;
    {
        clip guest;
        guest.name = "guest";
        // Added by reference, the guest stays a local and ends with the block; the holder must not
        // keep a pointer to it.
        holder.add_Child(guest);
        EXPECT_EQ(holder.find("guest"), &guest);
    }
    EXPECT_TRUE(holder.get_Children().empty());
}

} // namespace
