/*
 * Keeps the list of those who have hit a critter, pays them experience when it falls, and lays its
 * candy back on the stage. Hits fill the list through new_Hit_Me; the fall then drops the dead
 * from it and splits one sum among the rest. Each of them books its part in receive_Experience and
 * shows it through show_Battle_Text.
 */
#include "battle/battle_messages.h"
#include "battle/battle_text.h"
#include "battle/candy.h"
#include "battle/critter.h"
#include "battle/critter_block.h"
#include "catalogue/formulas.h"
#include "records/account.h"
#include "records/profile_critter.h"

#include <algorithm>

// The list holds plain pointers that it does not own, each critter once and never the critter
// itself. A second entry would give that hitter a second share and shrink the others.
void critter::new_Hit_Me(critter& who) {
    if (&who != this && !check_If_He_Hit_Me(who))
        hit_Me_List.push_back(&who);
}

bool critter::check_If_He_Hit_Me(const critter& who) const {
    return std::ranges::find(hit_Me_List, &who) != hit_Me_List.end();
}

void critter::give_Exp_To_Those_Who_Hit_Me() {
    if (myProfile.base_Experience == 0)
        return;
    std::erase_if(hit_Me_List, [](const critter* who) { return !who->alive; });
    if (hit_Me_List.empty())
        return;
    // With base_Experience 70, level 10 and two living hitters, a catchable critter gives 700 / 14
    // = 50 to each, one that cannot be caught 500. A hitter at or below the bonus level gets 65
    // instead of 50.
    const double whole = (myProfile.canCapture ? 1.0 : 10.0) * myProfile.base_Experience * myProfile.get_Level();
    double share = to_Int(whole / (7.0 * static_cast<double>(hit_Me_List.size())));
    if (sponsor == "hacked")
        share *= 100;
    else if (sponsor == "tobin")
        share *= 1000;
    if (get_Trainer_Pass(*this))
        share *= 2;
    const int bonusLevel = get_Bonus_Level(*this);
    // A level-up may heal, show and queue things, but it adds no hitters.
    for (std::size_t i = 0; i < hit_Me_List.size(); ++i) {
        critter& hitter = *hit_Me_List[i];
        const bool bonus = hitter.myProfile.get_Level(true) <= bonusLevel;
        hitter.receive_Experience(to_Int(bonus ? share * 1.3 : share));
    }
}

// Returns true if the experience paid for a level; the level itself is not raised here.
bool critter::receive_Experience(int amount) {
    if (!alive || ask(stops_Experience))
        return false;
    if (myProfile.shiny >= 1)
        amount = to_Int(amount * 1.5);
    const int level = myProfile.get_Level(true);
    const int need = get_Exp_To_Level(level);
    // The sum is formed as a double, so the addition itself cannot overflow an integer.
    myProfile.experience = to_Int(1.0 * myProfile.experience + amount);
    const bool reached = myProfile.experience >= need && myProfile.experience > 0;
    const bool levelled = reached && (LEVEL_CAP == -1 || level < LEVEL_CAP);
    // The rest carries over: 90 plus 30 with 100 needed leaves 20. At the cap the value is held at
    // the need instead of growing on. One call pays for one level at most.
    if (levelled)
        myProfile.experience -= need;
    else if (reached)
        myProfile.experience = need;
    if (!levelled)
        myProfile.saveInfo.needExp = true;
    show_Battle_Text("+" + std::to_string(amount) + "xp", 25, 0x0099FF, true);
    return levelled;
}

void critter::return_Candy() {
    if (!myCandy)
        return;
    candy& left = *myCandy;
    myCandy = nullptr;
    left.taken = false;
    left.captured = false;
    put_Candy_Back_On_Level(*this, left);
    left.gfx.x = x;
    left.gfx.y = y;
}

void critter::show_Battle_Text(const std::string& text, int size, rgb colour, bool isCrit) {
    if (!account::SHOW_BATTLE_TEXT)
        return;
    // A critter in play that also has a panel shows the text twice, one on the bench only on its
    // panel.
    const auto show = [&](bool onPanel) {
        add_Path_Effect(*this, std::make_unique<path_effect_simple_text>(*this, text, size, colour, isCrit, onPanel),
                        true);
    };
    if (inPlay)
        show(false);
    if (myBlock)
        show(true);
}
