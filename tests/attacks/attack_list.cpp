// Prints what every attack does, one line each: a critter uses it once, always from the same seed. Run it before and
// after a change to what attacks share, and compare.

#include "attacks/attack_row.h"
#include "effects/effects.h"
#include "effects/stages.h"
#include "practice.h"
#include "shell/assets.h"

#include <cstdio>
#include <map>
#include <set>

namespace {
constexpr int watched = 420;

/// Notes whatever happens to a critter while it is watched.
class witness {
public:
    explicit witness(critter& watchedOne) : who(watchedOne), lastLife(who.life) {}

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
        for (const auto& [name, stage] : stages)
            text += " " + name + (stage > 0 ? "+" : "") + std::to_string(stage);
        for (const std::string& key : keys)
            text += " " + key;
        return text.empty() ? " -" : text;
    }

private:
    void note(const effects& one) {
        if (one.removed)
            return;
        if (effects_stack::is_Me(one))
            stages[one.myType.substr(6)] = static_cast<const effects_stack&>(one).stackNum;
        else if (!one.myType.empty() && !one.myType.starts_with("stackGfx") && !one.myType.starts_with("shot_hit"))
            keys.insert(one.myType);
        for (const auto& child : one.get_Stacking_Effects())
            note(*child);
    }

    critter& who;
    int lastLife;
    int lost = 0;
    int gained = 0;
    int hits = 0;
    std::map<std::string, int> stages;
    std::set<std::string> keys;
};

void list(const attack_row& row) {
    practice field(static_cast<std::uint32_t>(row.num) + 1);
    critter& user = field.add_Tower(0, 60);
    critter& ally = field.add_Tower(-40, 60);
    critter& target = field.add_Standing(60);
    critter& other = field.add_Standing(0);
    for (critter* who : {&user, &ally, &target, &other}) {
        who->totalLife = 4000;
        who->life = 2000;
    }
    attack& with = field.teach(user, row.num);
    witness seen[] = {witness(target), witness(other), witness(user), witness(ally)};
    int cooldown = 0;
    for (int i = 0; i < watched; ++i) {
        field.update();
        if (!cooldown && with.myCooldown > 0) {
            cooldown = with.myCooldown;
            with.disabled = 1;
        }
        for (witness& one : seen)
            one.look();
    }
    std::printf("%3d %-18s cd %d | target%s | other%s | user%s | ally%s\n", row.num, with.myName.c_str(), cooldown,
                seen[0].tell().c_str(), seen[1].tell().c_str(), seen[2].tell().c_str(), seen[3].tell().c_str());
}
} // namespace

int main(int count, char** words) {
    open_Assets(KOVA3_ASSETS);
    for (const attack_row* row : get_Attack_Rows())
        if (count < 2 || row->num == std::atoi(words[1]))
            list(*row);
}
