#pragma once

#include "campaign/screen_moviescene.h"
#include "menus/input_frame.h"

class profile_critter;

/// The one with which every story begins.
std::unique_ptr<profile_critter> make_First_Friend();

/// The first scene of a new story: the player chooses a version and a name and meets the first critter.
class screen_New_Game_Story_Intro : public screen_MovieScene {
public:
    explicit screen_New_Game_Story_Intro(_obj* parent) : screen_MovieScene(parent, "cutscene_intro") {}

protected:
    bool should_Show_Skip_Button() override { return false; }
    void mouse_Up_Custom(const mouse_event& event) override;
    void run_Screen() override;
    void end_MovieScene() override;

private:
    input_frame nameFrame{"char_Name"};
};
