/*
 * Makes the clips of people on demand: a clip name is taken apart into person, action and
 * direction, and the matching creature is built and turned into pages. The people are read from
 * avatars.txt on first use and kept, and both the name lookup and find_Clip work from that one
 * table. add_Avatar_Clips must run before the library can ask find_Clip for a name.
 */
#include "painter/avatar_clips.h"

#include "painter/creature.h"
#include "platform/art.h"
#include "platform/data_file.h"
#include "platform/library.h"

#include <map>
#include <memory>
#include <utility>

namespace {

using namespace painting;

struct avatar {
    std::string name;
    /// A letter for each thing it can be seen doing.
    std::string actions;
    design look;
};

const std::map<int, avatar>& get_Avatars() {
    static const std::map<int, avatar> avatars = [] {
        std::map<int, avatar> all;
        const std::string text = read_Data_File("avatars.txt");
        for (const data_row& row : read_Rows(text)) {
            // A number that comes twice fills the same entry again, so the later row wins in each
            // column.
            avatar& one = all[row.number(0)];
            one.name = row.cell(1);
            one.actions = row.cell(2);
            one.look.plan = "person";
            one.look.stage = row.number(3);
            one.look.coat = row.cell(4);
            one.look.build = row.cell(5);
            one.look.parts = split_Words(row.cell(6));
            one.look.pattern = split_Words(row.cell(7));
            one.look.face = split_Words(row.cell(8));
        }
        return all;
    }();
    return avatars;
}

struct action_row {
    char letter;
    std::string_view word;
    /// What belongs to it.
    const char* tool;
    bool walks;
};
constexpr action_row actions[] = {{'s', "stand_", "", false},
                                  {'w', "walk_", "", true},
                                  {'f', "fish_", "rod", false},
                                  {'u', "surf_", "board", false},
                                  {'b', "bike_", "bike", false}};

constexpr std::pair<std::string_view, view> directions[] = {
    {"front", view::front}, {"left", view::left}, {"back", view::back}};

std::shared_ptr<const clip_art> make_Clip(const std::string& name, const avatar& who, const action_row& action,
                                          view from) {
    // Works on a copy, since the table of people is shared by all clips.
    design look = who.look;
    // Children reach to the shoulders of the others.
    look.px = look.stage == 1 ? 42 : 50;
    // The tool has to join the parts before the creature is built, because the creature keeps its
    // own copy of the design.
    if (*action.tool)
        look.parts.emplace_back(action.tool);
    const auto made = std::make_shared<creature>(look, variant::regular);
    const auto seen = std::make_shared<posed_view>(*made, from);
    const rect box = get_Room(*made).get(from);
    // Brings the box to the wanted height: a box 100 units high at 50 px gives 0.5. The width
    // follows by the same factor.
    const double scale = look.px / box.height;
    const point middle = box.middle();
    const rect body{-box.width / 2 * scale, -look.px / 2, box.width * scale, look.px};

    constexpr int moments = 16;
    auto art = std::make_shared<clip_art>();
    art->name = name;
    art->frames = action.walks ? moments : 1;
    art->bodies = {{1, body}};
    art_item flipbook;
    for (int i = 0; i < art->frames; ++i) {
        // Each page holds both pointers, so the creature lives as long as any page that draws its
        // view. Phases run from 0 to 15/16, so the step back to page 0 repeats no moment.
        flipbook.pages.push_back(std::make_shared<drawn_picture>(body, [made, seen, middle, scale, i] {
            drawing all;
            all.push({scale, 0, 0, scale, -middle.x * scale, -middle.y * scale});
            const drawing moment = seen->draw(1.0 * i / moments);
            all.acts.insert(all.acts.end(), moment.acts.begin(), moment.acts.end());
            all.pop();
            return all;
        }));
    }
    flipbook.drawn = flipbook.pages.front();
    art->items.push_back(std::move(flipbook));
    return art;
}

// "char_keeper_boy_walk_left" leaves "keeper_boy_walk_left"; the name "keeper_boy_" takes the
// front, and the rest must be exactly "walk_" and "left". Anything else gives null.
std::shared_ptr<const clip_art> find_Clip(std::string_view text) {
    constexpr std::string_view start = "char_";
    if (!text.starts_with(start))
        return nullptr;
    const std::string_view rest = text.substr(start.size());
    for (const auto& [number, who] : get_Avatars()) {
        // A name that is only the beginning of a longer one does no harm: its remainder matches no
        // action and direction, and the search goes on.
        if (!rest.starts_with(who.name))
            continue;
        for (const action_row& action : actions) {
            for (const auto& [word, from] : directions) {
                if (who.actions.find(action.letter) != std::string::npos &&
                    rest.substr(who.name.size()) == std::string(action.word) + std::string(word))
                    return make_Clip(std::string(text), who, action, from);
            }
        }
    }
    return nullptr;
}

} // namespace

std::string get_Avatar_Name(int avatar) {
    const auto found = get_Avatars().find(avatar);
    return found == get_Avatars().end() ? "" : found->second.name;
}

void add_Avatar_Clips() {
    library::get().add_Maker(find_Clip);
}
