#pragma once

#include "shell/screen.h"

/// A scene that plays by itself and waits here and there for the player. Its clip brings the buttons: `btn_next` plays
/// on, `btn_end` ends it, and so does `btn_skip`, which only those see who know the scene. A clip that holds several
/// scenes has a label where each of them begins, and so can its `btn_end`, which then says something else in each.
class screen_MovieScene : public gameObj_Screen {
public:
    screen_MovieScene(_obj* parent, std::string sceneClip, std::string whichBeginning = {})
        : gameObj_Screen(parent), myScene(std::move(sceneClip)), beginning(std::move(whichBeginning)) {}

    void init() override;

protected:
    virtual void end_MovieScene() {}
    virtual bool should_Show_Skip_Button();
    /// How far the player has come; from the level being played on, its scenes can be skipped.
    virtual int get_My_Progress() { return 0; }
    /// A click beside the three buttons.
    virtual void mouse_Up_Custom(const mouse_event&) {}

    std::string get_BG_GFX() const override { return myScene; }
    void mouse_Up_Screen(const mouse_event& event) override;

private:
    std::string myScene;
    std::string beginning;
};
