#pragma once

#include "menus/level_buttons.h"
#include "menus/menu_screen.h"
#include "platform/tween.h"
#include "records/account.h"

/// The hub of a loaded story: its chapters, the training, the secrets, and the way back through a save.
class screen_Chapter_Select : public menu_screen {
public:
    using menu_screen::menu_screen;

    void init() override;

protected:
    std::string get_BG_GFX() const override { return "bg_story_Chapters"; }
    void mouse_Up_Screen(const mouse_event& event) override;
    void run_Screen() override;

private:
    int get_Unlocked_Chapter() const;
    level_buttons get_Buttons() const { return {*myBG, "chapter_", 1, account::TOTAL_CHAPTERS}; }
    void show_Stories();
    void show_Secrets();
    void show_Training();
    void save();

    hopping trainingHops;
    hopping secretsHops;
};

/// Hints to the hidden waves, a page for each chapter.
class screen_Story_Secrets : public menu_screen {
public:
    using menu_screen::menu_screen;

    void init() override;
    /// The story is over, and nobody has looked here yet: the buttons on the way hop.
    static bool are_Next();

protected:
    std::string get_BG_GFX() const override { return "bg_story_Secrets"; }
    void mouse_Up_Screen(const mouse_event& event) override;
};
