#include "level/popups_lost.h"

#include "platform/data_file.h"
#include "platform/text_field.h"
#include "records/profile_story.h"
#include "shell/hot_spots.h"

#include <string>
#include <vector>

namespace {

/// What a level teaches, one thing after each defeat.
std::string get_Lesson(int level, int defeats) {
    std::vector<std::string> lessons;
    const std::string text = read_Data_File("lessons.txt");
    for (const data_row& row : read_Rows(text)) {
        if (row.number(0) == level)
            lessons.emplace_back(row.cell(1));
    }
    return lessons.empty() ? "" : lessons[static_cast<std::size_t>(defeats - 1) % lessons.size()];
}

} // namespace

void popups_Lost::init() {
    popup_Level::init();
    screenLevel.hide_UI();
    myBG->get_Clip("actual/sweets").stop_At(screenLevel.myBattle.candyCaptured() ? "stolen" : "safe");
    myBG->get_Text("actual/whyLost").text = screenLevel.say_Why_Lost();
    std::string& lesson = myBG->get_Text("actual/lesson").text;
    // The lessons are for those who have fought.
    const bool hasFought = !screenLevel.myBattle.get_Tower_List().empty();
    myBG->get_Text("actual/comfort").visible = hasFought;
    if (!hasFought) {
        lesson = "Nobody came along: fill your party first!";
        return;
    }
    // The level teaches how to beat its own wave, and the advice may not even fit a party that wakes another. Its first
    // lesson, the best one, waits for the first defeat by that wave.
    if (screenLevel.is_Secret()) {
        lesson = "A secret wave, and a strong one! Go back to the chapters: Secrets tells who wakes it.";
        return;
    }
    profile_story& story = screenLevel.get_Profile();
    ++story.defeats;
    lesson = get_Lesson(story.get_Story_Level(), story.defeats);
}

void popups_Lost::mouse_Up(const mouse_event& event) {
    static constexpr hot_spot<popups_Lost> spots[] = {{"actual/btn_end", &popups_Lost::leave}};
    click_Hot_Spots(*this, *myBG, event, spots);
}

void popups_Lost::key_Down(const key_event& event) {
    if (event.leads_On())
        leave();
}

void popups_Lost::leave() {
    if (myBG->get_Label() != "end")
        return;
    remove_Me();
    screenLevel.end_Level();
}
