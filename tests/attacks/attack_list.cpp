// Prints what every attack does, one line each: a critter uses it once, always from the same seed. Run it before and
// after a change to what attacks share, and compare. A number prints that attack alone.
//
// With "--user ability 45" or "--target item 12", or several of that kind, it prints only the attacks that do something
// else then, first without and then with it. An ability that draws lots shifts what others draw, so look at more than
// one pair. The attack always hits: what changes nothing but the accuracy does not show.

#include "attacks/attack_row.h"
#include "battle/effects.h"
#include "battle/stages.h"
#include "catalogue/texts.h"
#include "platform/own_folder.h"
#include "practice.h"
#include "root/assets.h"

#include <cstdio>
#include <set>
#include <span>
#include <string_view>
#include <vector>

namespace {
constexpr int watched = 420;

constexpr const char* stageNames[] = {"atk", "def", "spatk", "spdef", "speed", "acc", "eva", "crit"};

/// Notes whatever happens to a critter while it is watched.
class witness {
public:
    explicit witness(critter& watchedOne) : who(watchedOne), lastLife(who.life) {
        for (int which = 0; which < NO_STAT; ++which)
            before.push_back(who.get_Stage(static_cast<battle_stat>(which)));
        for (const auto& one : who.get_Effect_List())
            known.insert(one->myType);
    }

    void look() {
        if (who.life != lastLife) {
            (who.life < lastLife ? lost : gained) += std::abs(who.life - lastLife);
            hits += who.life < lastLife;
            lastLife = who.life;
        }
        for (const auto& one : who.get_Effect_List())
            if (one)
                note(*one);
    }
    std::string tell() const {
        std::string text;
        if (lost)
            text += " -" + std::to_string(lost) + " in " + std::to_string(hits);
        if (gained)
            text += " +" + std::to_string(gained);
        for (int which = 0; which < NO_STAT; ++which) {
            const int moved = who.get_Stage(static_cast<battle_stat>(which)) - before[static_cast<std::size_t>(which)];
            if (moved)
                text += std::string(" ") + stageNames[which] + (moved > 0 ? "+" : "") + std::to_string(moved);
        }
        for (const std::string& key : keys)
            text += " " + key;
        return text.empty() ? " -" : text;
    }

private:
    void note(const effects& one) {
        if (one.removed)
            return;
        if (!effects_stack::is_Me(one) && !one.myType.empty() && !one.myType.starts_with("stackGfx") &&
            !one.myType.starts_with("shot_hit") && !known.contains(one.myType))
            keys.insert(one.myType);
        for (const auto& child : one.get_Stacking_Effects())
            note(*child);
    }

    critter& who;
    int lastLife;
    int lost = 0;
    int gained = 0;
    int hits = 0;
    std::vector<int> before;
    std::set<std::string> known;
    std::set<std::string> keys;
};

/// What the user or the target of all attacks has besides.
struct gift {
    bool isForUser = false;
    bool isItem = false;
    int number = 0;
};

void give(practice& field, critter& who, const gift& what) {
    if (what.isItem) {
        who.add_Held_Item(who.find_Held_Item(what.number));
        return;
    }
    // Some attacks copy what the record says.
    who.myProfile.abilityList = {what.number};
    field.give_Ability(who, what.number);
}

std::string tell(const attack_row& row, const std::vector<gift>& gifts) {
    practice field(static_cast<std::uint32_t>(row.num) + 1);
    critter& user = field.add_Tower(0, 60, field.new_Record(55));
    critter& ally = field.add_Tower(-40, 60);
    critter& target = field.add_Standing(60);
    critter& other = field.add_Standing(0);
    for (critter* who : {&user, &ally, &target, &other}) {
        who->totalLife = 4000;
        who->life = 2000;
        // Love needs two of them.
        who->myProfile.gender = who->is_Tower() ? profile_critter::BOY : profile_critter::GIRL;
        who->myProfile.move1 = 1;
        // Nothing is without effect on water.
        who->myProfile.set_Types({WATER});
        field.teach(*who, 1)->disabled = 1;
        new_Attack(*who)->do_Change_Attack(*who, 1);
        new_Attack(*who)->do_Change_Defense(*who, 1);
    }
    for (const gift& one : gifts)
        give(field, one.isForUser ? user : target, one);
    // By then whoever waits to show its name has done so.
    field.run(120);
    user.add_Effect(std::make_unique<effects_CountDown>(user, "sure_hit_count", 100));
    // A copy of somebody else has other attacks than this.
    const std::shared_ptr<attack> with = field.teach(user, row.num);
    witness seen[] = {witness(target), witness(other), witness(user), witness(ally)};
    int cooldown = 0;
    for (int i = 0; i < watched; ++i) {
        field.run(1);
        if (!cooldown && with->myCooldown > 0) {
            cooldown = with->myCooldown;
            ++with->disabled;
        }
        for (witness& one : seen)
            one.look();
    }
    return "cd " + std::to_string(cooldown) + " | target" + seen[0].tell() + " | other" + seen[1].tell() + " | user" +
           seen[2].tell() + " | ally" + seen[3].tell();
}

/// Reads "--user ability 45" and its like; false for anything else.
bool read_Gifts(std::span<char*> words, std::vector<gift>& gifts) {
    for (; words.size() >= 3; words = words.subspan(3)) {
        const std::string_view who = words[0];
        const std::string_view what = words[1];
        if ((who != "--user" && who != "--target") || (what != "ability" && what != "item"))
            return false;
        gifts.push_back({who == "--user", what == "item", std::atoi(words[2])});
    }
    return words.empty();
}
} // namespace

int main(int count, char** given) {
    std::span words(given + 1, given + count);
    const int only = words.empty() ? 0 : std::atoi(words[0]);
    std::vector<gift> gifts;
    if (!read_Gifts(words.subspan(only ? 1 : 0), gifts)) {
        std::puts("attack_list [NUMBER] [--user|--target ability|item NUMBER]...   prints what attacks do");
        return 1;
    }
    if (only && !find_Attack_Row(only)) {
        std::puts("There is no such attack. A new one is known here after cmake --build build/test");
        return 1;
    }
    open_Assets(find_Own_Folder("assets"));
    for (const attack_row* row : get_Attack_Rows()) {
        if (only && row->num != only)
            continue;
        const std::string plain = tell(*row, {});
        const std::string changed = gifts.empty() ? plain : tell(*row, gifts);
        if (!gifts.empty() && !only && changed == plain)
            continue;
        std::printf("%3d %-18s %s\n", row->num, get_Attack_Text(row->num).name.c_str(), plain.c_str());
        if (!gifts.empty())
            std::printf("%22s %s\n", "with it", changed.c_str());
    }
}
