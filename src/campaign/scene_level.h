#pragma once

#include "campaign/party_picture.h"
#include "campaign/screen_moviescene.h"
#include "records/account.h"
#include "shell/check.h"

#include <memory>
#include <optional>
#include <string_view>

/// The scene before a story level. Labels in its clip start music and cries; it leads to the level.
class scene_level_intros : public screen_MovieScene {
public:
    using screen_MovieScene::screen_MovieScene;

    void init() override;

protected:
    void run_Screen() override;
    void end_MovieScene() override;
    int get_My_Progress() override;
    virtual std::unique_ptr<gameObj_Screen> get_Next_Screen();
    /// Does what the label of this frame says.
    void follow_Label();

private:
    /// The frame whose label has acted: a scene may rest on it.
    int followed = 0;
};

/// The scene after a story level that was won. It leads to the level select.
class scene_level_ending : public scene_level_intros {
public:
    using scene_level_intros::scene_level_intros;

    void init() override;

protected:
    void run_Screen() override;
    int get_My_Progress() override { return wonBefore; }
    std::unique_ptr<gameObj_Screen> get_Next_Screen() override;

private:
    /// It can only be skipped when it has been seen. Its level counts as won when it begins.
    const int wonBefore = account::playerProfile->get_Level_Completed();
    std::optional<party_picture> party;
};

struct movieSceneUtility {
    /// The scene of a key: the number of a story level followed by "_start" or "_end". None for any other key.
    static std::unique_ptr<screen_MovieScene> get_Scene(std::string_view which, _obj* whichParent);
    /// Puts the scene before the current level, hidden, into the screen before it, so that it can be drawn by then.
    static void expect_Intro(clip& screen);
};

/// Looks for the scenes of all story levels, and in them for labels that mean nothing.
void check_Scenes(fault_list& faults);
