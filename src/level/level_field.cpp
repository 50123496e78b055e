/*
 * Ties the battle to the level's screen. New critters are handed on to the battle together with
 * the ownership of their profiles. What happens to them comes back through send_Message, which
 * tells the messages apart by type and calls the method for each. One it does not know goes to
 * subClass_Message first, and to the base class only if that returns false.
 */
#include "battle/battle_messages.h"
#include "battle/critter.h"
#include "level/screen_level.h"
#include "records/profile_critter.h"
#include "records/profile_story.h"

#include <algorithm>

critter* screen_Level::add_Enemy_Critter(std::unique_ptr<profile_critter> who, double scale, const std::string& path,
                                         int point) {
    return myBattle.add_Enemy_Critter(std::move(who), scale, path, point);
}

critter* screen_Level::add_Friendly_Critter_on_Path(std::unique_ptr<profile_critter> who, const std::string& path,
                                                    int point, double scale) {
    return myBattle.add_Friendly_Critter_on_Path(std::move(who), path, point, scale);
}

void screen_Level::receive_Money(int amount) {
    if (amount == 0)
        return;
    // A negative amount takes money away, but the balance stops at zero: 30 with an amount of -50
    // becomes 0, not -20.
    currentProfile->setMoney(std::max(0, currentProfile->getMoney() + amount));
    update_Money();
}

void screen_Level::critter_Fainted(critter& who) {
    if (currentWave)
        currentWave->defeated_Critter(who.myProfile);
    const int factor = sponsor == "hacked" ? 50 : sponsor == "tobin" ? 1000 : 1;
    receive_Money(who.myProfile.reward * factor);
}

// For the wave an escape counts just like a defeat, but it pays no reward.
void screen_Level::critter_Escaped(critter& who) {
    if (currentWave)
        currentWave->defeated_Critter(who.myProfile);
}

bool screen_Level::send_Message(message& what) {
    if (auto* fainted = what.as<critter_fainted_message>())
        critter_Fainted(fainted->who);
    else if (auto* left = what.as<critter_escape_message>())
        critter_Escaped(left->who);
    else if (auto* bonus = what.as<bonus_level_message>())
        bonus->answer = critter_Bonus_Level();
    else if (what.as<critter_tower_fainted_message>())
        your_Tower_Fainted();
    else if (auto* evolved = what.as<evolved_message>())
        do_When_Critter_Evolves(evolved->who);
    else if (auto* own = what.as<level_msg_message>())
        level_Message(own->what);
    else if (auto* beam = what.as<life_beam_tunnel_message>())
        hit_Life_Beam(beam->who, beam->what);
    else
        return subClass_Message(what) || gameObj_Screen::send_Message(what);
    return true;
}
