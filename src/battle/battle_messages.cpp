/*
 * Wraps messages of the battle in functions, so that callers need not build them. Each function
 * fills a message on its own stack and hands it to the send_Message of the given object; whoever
 * answers writes into that same message. The answer is read as soon as the call returns, so a
 * receiver has to reply before then and must not keep a reference to the message.
 */
#include "battle/battle_messages.h"

#include "battle/ability.h"
#include "battle/attack.h"
#include "battle/held_item.h"
#include "battle/path_effect.h"

void send_Critter_Fainted(_obj& from, critter& who) {
    critter_fainted_message say{{}, who};
    from.send_Message(say);
}

void send_Critter_Escape(_obj& from, critter& who) {
    critter_escape_message say{{}, who};
    from.send_Message(say);
}

void send_Critter_Tower_Fainted(_obj& from, critter& who) {
    critter_tower_fainted_message say{{}, who};
    from.send_Message(say);
}

void send_Evolved(_obj& from, critter& who) {
    evolved_message say{{}, who};
    from.send_Message(say);
}

std::unique_ptr<ability> get_Critter_Ability(_obj& from, critter& who) {
    get_critter_ability_message ask{{}, who, {}};
    from.send_Message(ask);
    // Without an answer the critter gets a plain ability, so the caller never receives null.
    return ask.answer ? std::move(ask.answer) : std::make_unique<ability>(who);
}

std::unique_ptr<ability> get_Critter_Ability_By_Num(_obj& from, critter& who, int num) {
    get_critter_ability_by_num_message ask{{}, who, num, {}};
    from.send_Message(ask);
    return ask.answer ? std::move(ask.answer) : std::make_unique<ability>(who);
}

// There is no fallback as for abilities: a request that nobody answers returns null.
std::shared_ptr<attack> get_Critter_Attack(_obj& from, int num, critter* owner) {
    get_critter_attack_message ask{{}, num, owner, {}};
    from.send_Message(ask);
    return std::move(ask.answer);
}

std::unique_ptr<held_item> get_Held_Item(_obj& from, critter& who, int num) {
    get_held_item_message ask{{}, who, num, {}};
    from.send_Message(ask);
    // A returned member is not moved by itself, and a unique_ptr cannot be copied.
    return std::move(ask.answer);
}

bool send_Used_Held_Item(_obj& from, int num, critter& who, bool canPickup) {
    used_held_item_message say{{}, num, who, canPickup};
    from.send_Message(say);
    return say.claimed;
}

void put_Candy_Back_On_Level(_obj& from, candy& which) {
    put_candy_back_message say{{}, which};
    from.send_Message(say);
}

// The list is lent, not copied, so it can change or vanish with its holder.
const std::vector<candy*>* get_Candy_List(_obj& from) {
    get_candy_list_message ask;
    from.send_Message(ask);
    return ask.answer;
}

void add_Path_Effect(_obj& from, std::unique_ptr<path_effect> which, bool front, int index) {
    // Ownership goes into the message; an effect that no receiver takes out is destroyed by the
    // time this function returns.
    add_path_effect_message say{{}, std::move(which), front, index};
    from.send_Message(say);
}

int get_Bonus_Level(_obj& from) {
    bonus_level_message ask;
    from.send_Message(ask);
    return ask.answer;
}

void send_Life_Beam_Tunnel(_obj& from, critter& who, int what) {
    life_beam_tunnel_message say{{}, who, what};
    from.send_Message(say);
}

void send_Last_Attack_On_Me(_obj& from, critter& fainted, critter& attacker) {
    last_attack_on_me_message say{{}, fainted, attacker};
    from.send_Message(say);
}

void send_Add_Darkness(_obj& from, int amount) {
    add_darkness_message say{{}, amount};
    from.send_Message(say);
}

bool get_Trainer_Pass(_obj& from) {
    get_trainer_pass_message ask;
    from.send_Message(ask);
    return ask.answer;
}
