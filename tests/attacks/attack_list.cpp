// Prints what every attack does, one line each: a critter uses it once, always from the same seed. Run it before and
// after a change to what attacks share, and compare.

#include "attacks/attack_row.h"
#include "battle/effects.h"
#include "battle/stages.h"
#include "practice.h"
#include "root/assets.h"

#include <cstdio>
#include <set>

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

void list(const attack_row& row) {
    practice field(static_cast<std::uint32_t>(row.num) + 1);
    critter& user = field.add_Tower(0, 60, field.new_Record(55));
    critter& ally = field.add_Tower(-40, 60);
    critter& target = field.add_Standing(60);
    critter& other = field.add_Standing(0);
    for (critter* who : {&user, &ally, &target, &other}) {
        who->totalLife = 4000;
        who->life = 2000;
        who->myProfile.move1 = 1;
        // Nothing is without effect on water.
        who->myProfile.set_Types({WATER});
        field.teach(*who, 1)->disabled = 1;
        new_Attack(*who)->do_Change_Attack(*who, 1);
        new_Attack(*who)->do_Change_Defense(*who, 1);
    }
    user.add_Effect(std::make_unique<effects_CountDown>(user, "sure_hit_count", 100));
    // A copy of somebody else has other attacks than this.
    const std::shared_ptr<attack> with = field.teach(user, row.num);
    witness seen[] = {witness(target), witness(other), witness(user), witness(ally)};
    int cooldown = 0;
    for (int i = 0; i < watched; ++i) {
        field.update();
        if (!cooldown && with->myCooldown > 0) {
            cooldown = with->myCooldown;
            with->disabled = 1;
        }
        for (witness& one : seen)
            one.look();
    }
    std::printf("%3d %-18s cd %d | target%s | other%s | user%s | ally%s\n", row.num, with->myName.c_str(), cooldown,
                seen[0].tell().c_str(), seen[1].tell().c_str(), seen[2].tell().c_str(), seen[3].tell().c_str());
}
} // namespace

int main(int count, char** words) {
    open_Assets(KOVA3_ASSETS);
    for (const attack_row* row : get_Attack_Rows())
        if (count < 2 || row->num == std::atoi(words[1]))
            list(*row);
}
