#pragma once

#include "menus/level_buttons.h"
#include "menus/menu_screen.h"
#include "platform/tween.h"

/// What all level selects have in common: a way back to the chapters, a save button, and levels that lead to the choice
/// of the party.
class screen_Level_Select : public menu_screen {
public:
    using menu_screen::menu_screen;

    void init() override;

protected:
    void mouse_Up_Screen(const mouse_event& event) override;

    /// The numbers of the first and the last button.
    virtual int starting_Level() const = 0;
    virtual int total_Levels() const = 0;
    /// The last level that the player may enter, and the last that there is.
    virtual int get_Unlocked() const = 0;
    virtual int get_Playable() const = 0;
    virtual bool is_Training() const = 0;

    level_buttons get_Buttons() const { return {*myBG, "level_", starting_Level(), total_Levels()}; }
};

/// The levels of a chapter. Its name is that of the first; those of the others, screen_Level_Select_Chapter_1 to
/// screen_Level_Select_Chapter_3, ran one behind the chapters.
class screen_Level_Select_Intro : public screen_Level_Select {
public:
    static constexpr int levelsInChapter = 5;
    /// The last chapter may be shorter.
    static int count_Chapters();

    explicit screen_Level_Select_Intro(_obj* parent, int whichChapter = 1)
        : screen_Level_Select(parent), chapter(whichChapter) {}

    void init() override;

protected:
    void run_Screen() override;
    std::string get_BG_GFX() const override { return "bg_story_Chapter_" + std::to_string(chapter) + "_Select"; }
    int starting_Level() const override { return total_Levels() - levelsInChapter + 1; }
    int total_Levels() const override { return chapter * levelsInChapter; }
    int get_Unlocked() const override;
    int get_Playable() const override;
    bool is_Training() const override { return false; }

private:
    /// The first of the party waits on the level that comes next, or where the way to it leads.
    void send_Scout();
    /// After the last level of a chapter the way on leads back through the others.
    bool is_Done() const;

    const int chapter;
    std::unique_ptr<clip> scout;
    hopping scoutHops;
    hopping backHops;
};

/// The training levels, which progress in the story unlocks.
class screen_Training_Level_Select : public screen_Level_Select {
public:
    using screen_Level_Select::screen_Level_Select;

protected:
    std::string get_BG_GFX() const override { return "bg_story_Training_1_Select"; }
    int starting_Level() const override { return 1; }
    int total_Levels() const override;
    int get_Unlocked() const override;
    int get_Playable() const override;
    bool is_Training() const override { return true; }
};

/// Finds the select that a level or a chapter belongs to. The caller shows it.
struct utility_Level_Select {
    static std::unique_ptr<gameObj_Screen> get_Level_Select_By_Level(int whichLevel, _obj* parent);
    static std::unique_ptr<gameObj_Screen> get_Level_Select_By_Chapter(int whichChapter, _obj* parent);
};
