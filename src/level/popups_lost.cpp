#include "level/popups_lost.h"

#include "catalogue/texts.h"
#include "platform/data_file.h"
#include "platform/text_field.h"
#include "records/profile_critter.h"
#include "records/profile_story.h"
#include "shell/hot_spots.h"

#include <string>
#include <vector>

namespace {

/// As many as the level asks for fight with the attacks that the lesson names, or else half of the party.
bool is_Followed(std::string_view lesson, const screen_Level& level) {
    int came = 0, follow = 0;
    for (const profile_critter* who : level.get_Profile().partyList) {
        if (!who)
            continue;
        const std::string& attack = get_Attack_Text(who->get_Move(who->moveSelected)).name;
        ++came;
        follow += !attack.empty() && lesson.find(attack) != std::string_view::npos;
    }
    const int asked = level.count_Asked(lesson);
    return asked > 0 ? follow >= asked : 2 * follow >= came;
}

/// What a level teaches, one thing after each defeat. What the party has taken to heart comes last.
std::string get_Lesson(const screen_Level& level) {
    profile_story& story = level.get_Profile();
    std::vector<std::string> lessons;
    const std::string text = read_Data_File("lessons.txt");
    for (const data_row& row : read_Rows(text)) {
        if (row.number(0) == story.get_Story_Level())
            lessons.emplace_back(row.cell(1));
    }
    while (story.lesson < lessons.size() && is_Followed(lessons[story.lesson], level))
        ++story.lesson;
    return lessons.empty() ? "" : lessons[story.lesson++ % lessons.size()];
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
    ++screenLevel.get_Profile().defeats;
    lesson = get_Lesson(screenLevel);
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
