/*
 * Sends made-up pointer, key and typing events to a stage that holds a small form, and checks the
 * look of its button, the pointer's shape, the focus and the text of the fields. Some changes come
 * with no event, such as a clip being shown or hidden; the stage notices these only at its next
 * tick, so the tests call tick() before they look. Where a press matters, a listener writes down
 * whether it and its release were over a given button.
 */
#include "platform/library.h"
#include "platform/own_folder.h"
#include "platform/services.h"
#include "platform/stage.h"
#include "platform/svg_art.h"
#include "platform/text_field.h"

#include <gmock/gmock.h>

namespace {

// "cover" lies exactly over "send" but lets the pointer through until a test changes that. "mail"
// starts with a text and takes eight letters; "pass" starts empty and is masked.
constexpr const char* form = R"svg(
<svg xmlns="http://www.w3.org/2000/svg">
  <g data-name="send" data-button="yes" data-press="enter"><rect width="100" height="30"/></g>
  <g data-name="cover" data-mouse="no"><rect width="100" height="30"/></g>
  <text data-name="mail" data-input="yes" data-longest="8" data-box="0 100 100 20">ada</text>
  <text data-name="pass" data-input="password" data-box="0 150 100 20"/>
</svg>)svg";

class stages : public testing::Test {
protected:
    stages() {
        std::vector<std::string> faults;
        // The root owns the form, and "shown" only points to it: once the form has been removed,
        // the pointer must not be used.
        shown = &game.root.add_Child(std::make_unique<clip>(read_Svg_Clip("form", form, faults)));
        EXPECT_THAT(faults, testing::IsEmpty());
    }
    // The event takes shift before control, the other way round from the parameters here. So
    // press(KEY_HOME, false, true) is Shift+Home and press('X', true) is Ctrl+X.
    void press(int key, bool control = false, bool shift = false) { game.key_Down({key, shift, control}); }

    stage game;
    clip* shown;
};

// Notes presses and releases in order; "button" is to be set before the first of them, as is_Over
// compares with it.
struct listener : stage_listener {
    std::vector<std::string> heard;
    const clip* button = nullptr;
    void run() override {}
    void mouse_Down(const mouse_event& e) override { heard.push_back(e.is_Over(button) ? "down" : "down elsewhere"); }
    void mouse_Up(const mouse_event& e) override { heard.push_back(e.is_Over(button) ? "up" : "up elsewhere"); }
    void mouse_Move(const mouse_event&) override {}
    void key_Down(const key_event&) override {}
    void key_Up(const key_event&) override {}
};

TEST_F(stages, lets_a_press_slip_off_its_button) {
    listener root;
    game.listener = &root;
    clip& button = shown->get_Clip("send");
    root.button = &button;
    game.mouse_Move({50, 15});
    EXPECT_EQ(button.look, pointer_look::hot);
    EXPECT_EQ(game.get_Pointer(), pointer_shape::hand);
    game.mouse_Down({50, 15});
    EXPECT_EQ(button.look, pointer_look::down);
    // 300 is beyond the button's width of 100. The look goes back to up while the mouse is still
    // held, and the release then counts as elsewhere.
    game.mouse_Move({300, 15});
    EXPECT_EQ(button.look, pointer_look::up);
    game.mouse_Up({300, 15});
    EXPECT_THAT(root.heard, testing::ElementsAre("down", "up elsewhere"));
}

TEST_F(stages, outlives_the_button_that_was_pressed) {
    game.mouse_Down({50, 15});
    // Takes the form away between press and release. The move, the release and the tick that
    // follow must cope without the pressed button.
    game.root.remove_Child(*shown);
    game.mouse_Move({51, 15});
    game.mouse_Up({51, 15});
    game.tick();
    EXPECT_EQ(game.get_Pointer(), pointer_shape::arrow);
}

TEST_F(stages, shows_what_appears_under_a_resting_pointer) {
    clip& button = shown->get_Clip("send");
    button.visible = false;
    game.mouse_Move({50, 15});
    EXPECT_EQ(game.get_Pointer(), pointer_shape::arrow);
    // The pointer does not move here; the tick alone has to find out what now lies under it.
    button.visible = true;
    game.tick();
    EXPECT_EQ(game.get_Pointer(), pointer_shape::hand);
    EXPECT_EQ(button.look, pointer_look::hot);
    button.visible = false;
    game.tick();
    EXPECT_EQ(game.get_Pointer(), pointer_shape::arrow);
    // Whoever goes over to the keys sees one choice, not two.
    button.visible = true;
    press(KEY_TAB);
    press(KEY_TAB);
    game.tick();
    EXPECT_NE(game.get_Focus(), nullptr);
    EXPECT_EQ(button.look, pointer_look::up);
    // Any movement gives the choice back to the pointer.
    game.mouse_Move({51, 15});
    EXPECT_EQ(button.look, pointer_look::hot);
}

TEST_F(stages, lets_the_keys_do_what_the_pointer_does) {
    listener root;
    game.listener = &root;
    clip& button = shown->get_Clip("send");
    root.button = &button;
    // The first tick hands out the focus. "mail" already holds "ada", so it goes to "pass".
    game.tick();
    EXPECT_TRUE(shown->get_Text("pass").hasFocus) << "the first empty field is ready";
    press(KEY_SPACE);
    EXPECT_THAT(root.heard, testing::IsEmpty()) << "a blank is typed";
    // Enter in a field works the button marked data-press="enter", and the listener hears the same
    // press and release as from a mouse.
    press(KEY_ENTER);
    EXPECT_THAT(root.heard, testing::ElementsAre("down", "up"));
    game.tick();
    EXPECT_TRUE(shown->get_Text("pass").hasFocus) << "and still is when the button has led nowhere";
    // The way goes from "pass" on to the button. The focus is null there because it stands for
    // text fields only; the hot look shows the choice instead.
    press(KEY_TAB);
    EXPECT_EQ(game.get_Focus(), nullptr);
    EXPECT_EQ(button.look, pointer_look::hot);
    press(KEY_SPACE);
    // The arrow moves the choice as Tab does, here from the button on to "mail".
    press(KEY_DOWN);
    EXPECT_TRUE(shown->get_Text("mail").hasFocus);
    EXPECT_THAT(root.heard, testing::ElementsAre("down", "up", "down", "up"));
    // A button that something covers cannot be pressed.
    shown->get_Clip("cover").takesMouse = true;
    // The key press is held to the same rule as the pointer: with "cover" on top, the listener
    // hears nothing new.
    press(KEY_ENTER);
    EXPECT_THAT(root.heard, testing::SizeIs(4));
}

TEST_F(stages, edits_the_input_field_with_the_focus) {
    text_field& mail = shown->get_Text("mail");
    text_field& pass = shown->get_Text("pass");
    // No tick has given a field the focus yet, so this text goes nowhere. The two Tabs then reach
    // the button and after it "mail".
    game.type("lost");
    press(KEY_TAB);
    press(KEY_TAB);
    EXPECT_TRUE(mail.hasFocus);
    press(KEY_END);
    // "ada" and "@höme" make eight letters, so ".org" is cut off.
    game.type("@h\xC3\xB6me.org");
    EXPECT_EQ(mail.text, "ada@h\xC3\xB6me") << "eight letters, however many bytes they take";
    // Three steps left pass e, m and ö, the last being two bytes but one letter. Backspace then
    // takes the h.
    press(KEY_LEFT);
    press(KEY_LEFT);
    press(KEY_LEFT);
    press(KEY_BACKSPACE);
    EXPECT_EQ(mail.text, "ada@\xC3\xB6me");
    // Selects from the caret back to the start, which is "ada@", and the cut moves it to the
    // clipboard for the paste below.
    press(KEY_HOME, false, true);
    press('X', true);
    EXPECT_EQ(mail.text, "\xC3\xB6me");
    press(KEY_TAB);
    EXPECT_TRUE(pass.hasFocus);
    press('V', true);
    EXPECT_EQ(pass.text, "ada@");
    press('A', true);
    press('C', true);
    // Typing replaces the selected text instead of adding to it.
    game.type("secret");
    EXPECT_EQ(pass.text, "secret");
    // What is masked stays where it is.
    press('A', true);
    press('C', true);
    press('X', true);
    // Still the text cut from "mail": neither copying nor cutting has put the password on the
    // clipboard.
    EXPECT_EQ(get_Services().paste(), "ada@");
    EXPECT_EQ(pass.text, "secret");
    press(KEY_TAB, false, true);
    EXPECT_TRUE(mail.hasFocus);
    // A hidden field loses the focus at the next tick.
    shown->visible = false;
    game.tick();
    EXPECT_EQ(game.get_Focus(), nullptr);
}

TEST_F(stages, drags_the_knob_of_a_slider_in_steps) {
    // The slider takes its pictures from the library, so the folder must be set before one is
    // made.
    library::get().set_Folder(find_Own_Folder("assets") / "art");
    slider volume(0, 1, 0.01, 0.1, 0.3);
    volume.x = 200;
    volume.y = 300;
    game.root.add_Child(volume);
    listener root;
    root.button = &volume;
    game.listener = &root;
    EXPECT_DOUBLE_EQ(volume.get_Value(), 0.3);
    game.mouse_Down({volume.get_Clip("knob").x + 200, 300});
    // The knob runs over 152 units, starting 4 from the slider's left. 0.423 of the way is rounded
    // to the step of 0.01 and gives 0.42. The height of 340 does no harm, since a knob once held
    // follows sideways only.
    game.mouse_Move({200 + 4 + 152 * 0.423, 340});
    EXPECT_DOUBLE_EQ(volume.get_Value(), 0.42);
    // Far beyond the end the value stops at 1, and after the release the pointer no longer moves
    // it.
    game.mouse_Move({900, 340});
    EXPECT_DOUBLE_EQ(volume.get_Value(), 1);
    game.mouse_Up({900, 340});
    game.mouse_Move({200, 300});
    EXPECT_DOUBLE_EQ(volume.get_Value(), 1);
    EXPECT_THAT(root.heard, testing::ElementsAre("down elsewhere", "up elsewhere"));
}

} // namespace
