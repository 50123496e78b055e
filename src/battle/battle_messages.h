#pragma once

#include "battle/battle_field.h"
#include "shell/message.h"

#include <memory>
#include <vector>

class ability;
class attack;
class held_item;
struct candy;

// What the objects of a battle say to the level, and what they ask of the root. Send them with the functions below.

struct critter_fainted_message : message_of<MSG_CRITTER_FAINTED> {
    critter& who;
};

struct critter_escape_message : message_of<MSG_CRITTER_ESCAPE> {
    critter& who;
};

struct critter_tower_fainted_message : message_of<MSG_CRITTER_TOWER_FAINTED> {
    critter& who;
};

struct get_critter_ability_message : message_of<MSG_GET_CRITTER_ABILITY> {
    critter& who;
    std::unique_ptr<ability> answer;
};

struct get_critter_ability_by_num_message : message_of<MSG_GET_CRITTER_ABILITY_BY_NUM> {
    critter& who;
    int num;
    std::unique_ptr<ability> answer;
};

struct get_critter_attack_message : message_of<MSG_GET_CRITTER_ATTACK> {
    int num;
    critter* owner;
    std::shared_ptr<attack> answer;
};

struct get_held_item_message : message_of<MSG_GET_HELD_ITEM> {
    critter& who;
    int num;
    std::unique_ptr<held_item> answer;
};

struct used_held_item_message : message_of<MSG_USED_HELD_ITEM> {
    int num;
    critter& who;
    bool canPickup;
    bool claimed = false;
};

struct put_candy_back_message : message_of<MSG_PUT_CANDY_BACK_ON_LEVEL> {
    candy& which;
};

struct get_candy_list_message : message_of<MSG_GET_CANDY_LIST> {
    const std::vector<candy*>* answer = nullptr;
};

struct add_path_effect_message : message_of<MSG_LEVEL_ADD_PATH_EFFECT> {
    std::unique_ptr<path_effect> which;
    bool front;
    int index;
};

struct evolved_message : message_of<MSG_EVOLVED> {
    critter& who;
};

struct bonus_level_message : message_of<MSG_STRING> {
    int answer = 0;
};

struct level_msg_message : message_of<MSG_LEVEL_MSG> {
    int what;
};

struct life_beam_tunnel_message : message_of<MSG_LIFE_BEAM_TUNNEL> {
    critter& who;
    int what;
};

// No level of the story has anybody who answers these: whoever asks goes on with the values below.

struct last_attack_on_me_message : message_of<MSG_LAST_ATTACK_ON_ME> {
    critter& fainted;
    critter& attacker;
};

struct add_darkness_message : message_of<MSG_ADD_DARKNESS> {
    int amount;
};

struct get_trainer_pass_message : message_of<MSG_GET_TRAINER_PASS> {
    bool answer = false;
};

/// An enemy, a friendly walker or a trainer's critter has fainted: the wave hears of it, and the reward is paid.
void send_Critter_Fainted(_obj& from, critter& who);
/// A walker has left at an end of its path.
void send_Critter_Escape(_obj& from, critter& who);
void send_Critter_Tower_Fainted(_obj& from, critter& who);
void send_Evolved(_obj& from, critter& who);

/// The ability that its record chooses; always an object.
std::unique_ptr<ability> get_Critter_Ability(_obj& from, critter& who);
std::unique_ptr<ability> get_Critter_Ability_By_Num(_obj& from, critter& who, int num);
/// None for 0 and for numbers without an attack. Without an owner it only serves to be read.
std::shared_ptr<attack> get_Critter_Attack(_obj& from, int num, critter* owner);
/// None for 0 and for what nobody can hold.
std::unique_ptr<held_item> get_Held_Item(_obj& from, critter& who, int num);
/// True when an ability claims the used item.
bool send_Used_Held_Item(_obj& from, int num, critter& who, bool canPickup);

/// The level shows the clip of the candy on the map again; the sender places it.
void put_Candy_Back_On_Level(_obj& from, candy& which);
/// None where there is no level.
const std::vector<candy*>* get_Candy_List(_obj& from);
/// Puts an object on the field: on the map, at a depth or on top, or in front of it.
void add_Path_Effect(_obj& from, std::unique_ptr<path_effect> which, bool front = false, int index = -1);
/// Critters up to this level gain more experience.
int get_Bonus_Level(_obj& from);

void send_Life_Beam_Tunnel(_obj& from, critter& who, int what);
void send_Last_Attack_On_Me(_obj& from, critter& fainted, critter& attacker);
void send_Add_Darkness(_obj& from, int amount);
bool get_Trainer_Pass(_obj& from);
