// Plays a scripted attack against a small party and prints what happened in which update:
// boss_play NUMBER [UPDATES] [LIFE] [SPECIES], where LIFE is what the boss has left of 100 at the start, and SPECIES
// what its friends are.
// The party stands on spots 1 to 4 round the boss, two friends of the boss beside them.

#include "arena.h"
#include "attacks/attack_row.h"
#include "attacks/boss.h"
#include "battle/battle_text.h"
#include "battle/stages.h"

#include <cmath>
#include <cstdarg>
#include <cstdio>
#include <map>
#include <set>

namespace {

// Falls back to "a picture" when the clip, its art or the art's name is lacking, so callers can
// hand over whatever get_Gfx gives, null included.
std::string get_Clip_Name(const clip* shown) {
    return shown && shown->get_Art() && !shown->get_Art()->name.empty() ? shown->get_Art()->name : "a picture";
}

/// What can be seen of one critter.
struct sight {
    int life = 0;
    point place;
    bool isThere = true;
    // Serves as a sorted set of labels: the value is 1 throughout and compare looks at the keys
    // alone.
    std::map<std::string, int> worn;

    explicit sight(const critter& who) : life(who.life), place(who.get_Place()), isThere(who.is_There()) {
        // Indexed by battle_stat, so the order must follow that enum up to NO_STAT.
        static constexpr const char* names[] = {"attack", "defence",  "special attack", "special defence",
                                                "speed",  "accuracy", "evasion",        "critical hits"};
        for (int which = 0; which < NO_STAT; ++which) {
            // The stage is part of the label, so going from 1 to 2 prints "attack +2" and then "no
            // more: attack +1". Below zero to_string brings the minus sign itself, as in "speed
            // -1".
            if (const int stage = who.get_Stage(static_cast<battle_stat>(which)))
                worn[std::string(names[which]) + (stage > 0 ? " +" : " ") + std::to_string(stage)] = 1;
        }
        for (const effects* one : who.get_Effect_List())
            look(*one);
        if (who.stopped > 0)
            worn["stands still"] = 1;
        if (who.myProfile.cantSelect > 0)
            worn["out of reach"] = 1;
        if (who.trapped + who.specialTrapped > 0)
            worn["kept"] = 1;
        if (who.disabled > 0)
            worn["cannot attack"] = 1;
    }
    // Collects labels from an effect and, by calling itself, from those stacked on it. An effect
    // turned away by the first test takes its children with it, while one whose picture merely
    // gets no label still has its children looked at.
    void look(const effects& one) {
        if (one.removed || effects_stack::is_Me(one) || one.myType.starts_with("shot_hit"))
            return;
        if (const auto* shown = dynamic_cast<const effects_simple_ani*>(&one); shown && shown->get_Gfx()) {
            const std::string name = get_Clip_Name(shown->get_Gfx());
            if (name != "gfx_hit" && !name.starts_with("stack_") && !name.starts_with("particle_"))
                worn[name] = 1;
        } else if (effects_stamp::is_Me(one)) {
            worn["\"" + one.myType + "\""] = 1;
        }
        for (const auto& child : one.get_Stacking_Effects())
            look(*child);
    }
};

int now = 0;

void say(const std::string& who, const std::string& what) {
    std::printf("%6d  %-9s %s\n", now, who.c_str(), what.c_str());
}

void compare(const std::string& name, const sight& before, const sight& after, int totalLife) {
    const int lost = before.life - after.life;
    // Rounds to whole percent in integers: 126 lost of 1000 gives 126 + 5 = 131 and so 13 %, while
    // a loss of 4 gives 9 / 10 and is printed as 0 %.
    if (lost != 0)
        say(name,
            (lost > 0 ? "loses " : "gains ") + std::to_string((std::abs(lost) * 1000 / totalLife + 5) / 10) + " %");
    if (before.isThere != after.isThere)
        say(name, after.isThere ? "is there" : "is gone");
    // Only the step within one update counts, because play replaces the earlier sight each time: a
    // slow walk goes unprinted however far it leads, a jump of more than 20 does not.
    if (std::hypot(before.place.x - after.place.x, before.place.y - after.place.y) > 20)
        say(name, "is at " + std::to_string(static_cast<int>(after.place.x)) + ", " +
                      std::to_string(static_cast<int>(after.place.y)));
    for (const auto& [what, one] : after.worn) {
        if (!before.worn.contains(what))
            say(name, what);
    }
    for (const auto& [what, one] : before.worn) {
        if (!after.worn.contains(what))
            say(name, "no more: " + what);
    }
}

void play(int number, int updates, int life, int species) {
    arena field;
    std::vector<std::pair<std::string, critter*>> cast;
    critter& boss = field.add_Standing(0);
    cast.emplace_back("boss", &boss);
    for (const double x : {-130.0, 280.0})
        cast.emplace_back("friend " + std::to_string(cast.size()), &field.add_Standing(x));
    for (int spot = 1; spot <= 4; ++spot)
        cast.emplace_back("spot " + std::to_string(spot), &field.place(spot));
    for (const auto& [name, who] : cast) {
        // With 1000 as full life ten points are one percent, hence the factor for the boss's life
        // below.
        who->totalLife = who->life = 1000;
        who->myProfile.canAttackTowers = true;
        // Everybody but the boss gets an attack and is kept from using it, so that what is printed
        // comes from the boss. The first sights are taken later, so this "cannot attack" is not
        // reported as news.
        if (who != &boss)
            field.teach(*who, 1)->disabled = 1;
        if (name.starts_with("friend"))
            who->myProfile.num = species;
    }
    boss.life = 10 * life;
    field.teach(boss, number);
    // Keyed by address with the name beside it, because an effect can be gone by the time its end
    // is printed and must not be read then.
    std::map<const path_effect*, std::string> known;
    std::vector<sight> seen;
    for (const auto& [name, who] : cast)
        seen.emplace_back(*who);
    for (now = 1; now <= updates; ++now) {
        field.run(1);
        for (std::size_t i = 0; i < cast.size(); ++i) {
            const sight after(*cast[i].second);
            compare(cast[i].first, seen[i], after, cast[i].second->totalLife);
            seen[i] = after;
        }
        std::map<const path_effect*, std::string> there;
        for (const path_effect* one : field.pathEffectList) {
            if (dynamic_cast<const path_effect_simple_text*>(one))
                continue;
            const std::string name = get_Clip_Name(one->get_Gfx());
            there[one] = name;
            if (!known.contains(one))
                say("field", name + " at " + std::to_string(static_cast<int>(one->x)) + ", " +
                                 std::to_string(static_cast<int>(one->y)));
        }
        for (const auto& [one, name] : known) {
            if (!there.contains(one))
                say("field", "no more: " + name);
        }
        known = std::move(there);
    }
}

} // namespace

int main(int count, char** words) {
    // Words that are not numbers become 0 in atoi and are looked up like any other number; without
    // a row the usage is printed and 1 returned.
    const attack_row* row = count > 1 ? find_Attack_Row(std::atoi(words[1])) : nullptr;
    if (!row) {
        std::puts("boss_play NUMBER [UPDATES] [LIFE] [SPECIES]   plays a scripted attack and prints what happens");
        return 1;
    }
    play(row->num, count > 2 ? std::atoi(words[2]) : 2000, count > 3 ? std::atoi(words[3]) : 100,
         count > 4 ? std::atoi(words[4]) : 0);
}
