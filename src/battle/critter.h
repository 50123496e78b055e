#pragma once

#include "battle/battle_field.h"
#include "battle/effects_enabled.h"
#include "battle/picture_colours.h"
#include "battle/questions.h"
#include "battle/stat.h"
#include "battle/walk_point.h"
#include "platform/clip.h"
#include "shell/game_obj.h"

#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

class _critter_block;
class ability;
class effects_stack;
class held_item;
class spot;
struct candy;

/// One creature on the battlefield: an enemy or a friend that walks a path, or, as a `critter_Tower`, one that stands
/// on a spot. The level owns it until it ends, also after it has fainted, escaped or been caught, so that whatever
/// still flies may point at it. Its record belongs to the story profile or to the level.
class critter : public gameObj, public _effects_enabled, public picture_colours {
public:
    critter(_battle_field& level, profile_critter& record);
    ~critter() override;

    static constexpr int GLOBAL_COOLDOWN = 10;
    /// How far its attacks reach to each side, in pixels of the map. The ring that shows it is fitted to this.
    static constexpr double REACH = 130;

    _battle_field& myLevel;
    profile_critter& myProfile;

    // --- life -------------------------------------------------------------------------------------------------------
    /// On the field: placed on a spot or walking a path. The level sets it.
    bool inPlay = false;
    int life = 0;
    int totalLife = 0;
    /// Can be caught now.
    bool weakened = false;
    /// Its hitters, in the order of their first hits: they share the experience when it falls. Damage alone enters
    /// nobody: an attack enters its user in the list of whom it is aimed at, and what else has the right to it says so.
    critter_list hit_Me_List;
    /// The number of the last item it used up and nobody picked up; -1 for none.
    int recycleItem = -1;

    // --- attacks ----------------------------------------------------------------------------------------------------
    std::shared_ptr<attack> attack1, attack2, attack3, attack4;
    /// The selected one of the four.
    std::shared_ptr<attack> myAttack;
    int myCooldown = 0;
    int totalCooldown = 0;
    double modAttackSpeed = 1;
    critter* lastTarget = nullptr;

    // --- walking ----------------------------------------------------------------------------------------------------
    double xSpeed = 0;
    double ySpeed = 0;
    std::string dir = "front";
    walk_points walkList;
    std::string whichPath;
    int currentPoint = 0;
    walk_point mapTarget;
    bool turnedAround = false;
    candy* myCandy = nullptr;
    spot* currentSpot = nullptr;
    /// Its place in the party, from 1 on; 0 for whoever is not in it.
    int partySlot = 0;
    /// Where it stood when it last was in play.
    point lastPlace;

    // --- states that several effects share: each raises the count and lowers it again --------------------------------
    int stopped = 0;
    int trapped = 0;
    int specialTrapped = 0;
    int infatuated = 0;
    int disabled = 0;
    bool is_Still() const;
    /// On the field and standing: only then can anything reach it.
    bool is_There() const { return alive && inPlay; }
    /// Escaped or caught: only the party comes back from where it is.
    bool has_Left() const { return !inPlay && partySlot == 0; }
    /// Where it stands, or stood when it last was in play.
    point get_Place() const { return inPlay ? point{x, y} : lastPlace; }
    double get_Life_Share() const { return 1.0 * life / totalLife; }

    // --- pictures ---------------------------------------------------------------------------------------------------
    /// What is seen of its body: the picture and what effects show on it. The level may show all of that larger, higher
    /// or fainter than the body is, and no rule asks it.
    clip figure;
    /// None until it first enters the field; may be replaced at any time.
    std::unique_ptr<clip> myGfx;
    std::unique_ptr<clip> lifeBar;
    std::unique_ptr<clip> critterStats;
    std::unique_ptr<clip> yourRange;
    /// The panel of a party critter.
    _critter_block* myBlock = nullptr;
    /// One animation owns the transparency of the picture.
    bool lockAlpha = false;

    /// What contacts are tested with, in coordinates of the map: the body, and the reach of its attacks, which is the
    /// same for everybody.
    rect get_Body() const;
    rect get_Range() const { return {x - REACH, y - REACH, 2 * REACH, 2 * REACH}; }

    // --- values that others change: they leave an entry in the record ------------------------------------------------
    void add_Factor(const void* source, battle_stat which, double factor);
    void remove_Factors(const void* source);
    /// The factor of a battle value now: stage, entries, ability. For `STAT_CRIT` the chance in percent.
    double get_Factor(battle_stat which) const;
    int get_Stage(battle_stat which) const;
    effects_stack* get_Stack(battle_stat which) const;

    /// Whatever it carries answers: its ability, and then the item in its hands. Yes, no or the number that was asked
    /// for when neither has anything to say.
    bool ask(hook which, const question& about = {}) const;
    double scale(hook which, double x, const question& about = {}) const;

    /// The ability in force: its own, or the last one that somebody put on it.
    ability* myAbility = nullptr;
    void put_Ability(const void* source, std::unique_ptr<ability> other);
    void take_Ability(const void* source);
    /// True when somebody in play gives it that aura.
    bool under(aura which) const { return myLevel.is_Under(*this, which); }

    // --- the whole critter ------------------------------------------------------------------------------------------
    void init() override;
    /// One battle update.
    void run() override;
    void reset_Total_Life();
    void evolve();
    void do_Mega_Evolve(bool activate = true);
    virtual void level_Up() {}

    // --- attacks: slots 1 to 4 ---------------------------------------------------------------------------------------
    attack* get_Attack(int slot) const;
    virtual void reset_Attack();
    void set_My_Attack();
    /// By the player's choice; false when there is none in that slot or nothing else can be chosen now.
    bool select_Attack(int slot);
    void set_Attack(int slot, int number);
    /// Learns an attack into the first empty slot and answers that slot, 0 when there is none.
    int add_Attack(int number);
    void reset_Block_Attacks();

    // --- held item --------------------------------------------------------------------------------------------------
    held_item* get_Held_Item() const { return myHeldItem.get(); }
    /// A new object that this critter could hold.
    std::unique_ptr<held_item> find_Held_Item(int number);
    /// Into empty hands, and but for stolen ones into the record, which can be saved at any time.
    virtual bool add_Held_Item(std::unique_ptr<held_item> item);
    virtual bool remove_Held_Item(held_item& item);
    virtual bool drop_Held_Item();
    void run_Held_Item_Cooldown();
    bool use_Held_Item();

    // --- pictures ---------------------------------------------------------------------------------------------------
    /// Puts it on the field, and takes it off.
    void set_Graphic();
    void remove_Graphic();
    void reset_Graphic(bool useTransform = true);
    void init_LifeBar();
    /// Puts life bar and label over the picture.
    void fit_Labels();
    void set_CritterStats();
    void update_Life();

    // --- damage, healing, experience ---------------------------------------------------------------------------------
    /// The one way to lose life. The effectiveness only decides how the hit sounds and how large its number is written;
    /// it is not a number where there is none. The answer is what counted in the end.
    virtual int take_Damage(critter* fromWho, int howMuch, std::unique_ptr<effects> newEffect, double effectiveness,
                            attack* whichAttack = nullptr, bool isCrit = false, bool makeSound = true);
    /// The one way to gain life; the answer is the points gained.
    virtual int take_Healing(critter* fromWho, int howMuch, attack* whichAttack = nullptr);
    void take_Recoil_Damage(int totalDamage, double percentage);
    /// True when it lives on attacks of such a type: it is healed instead of hurt.
    bool feeds_On(attack& with, critter* from) const;
    /// Returns damage to an attacker, which lists this one among its hitters for it.
    void hit_Back(critter& attacker, int amount, const char* hitClip = "gfx_hit");
    virtual bool receive_Experience(int amount);
    virtual void revive(double share);
    void return_Candy();
    void give_Exp_To_Those_Who_Hit_Me();
    void new_Hit_Me(critter& who);
    bool check_If_He_Hit_Me(const critter& who) const;
    void show_Battle_Text(const std::string& text, int size, rgb colour, bool isCrit);

    // --- walking ----------------------------------------------------------------------------------------------------
    void init_Location(walk_points points, const std::string& path, int whichPoint = 0);
    void change_Path(walk_points points, const std::string& path, int whichPoint = 0, bool stayInPlace = false);
    void turnAround(bool dontTurnAroundTwice, bool fromMove);
    void set_Direction(const std::string& which);
    /// To be called after every change of what the speed is made of.
    void set_Speed();
    double get_Effective_Speed() const;
    double get_Effective_Weight() const;
    void check_Candy(const std::vector<candy*>& list);
    /// Meets all objects of the field that it touches; that of the field itself only looks for one.
    void check_Path_Effects(const std::vector<path_effect*>& list, bool isTower = false);

    // --- fighting ---------------------------------------------------------------------------------------------------
    /// The attack step of an update, given everybody whom it might attack.
    void checkEnemy(const critter_list& enemies);
    bool check_If_Able_To_Attack() const;
    void do_Attack_On_Self();
    /// Before any attack: true when a confused critter has struck itself instead.
    bool hits_Itself_Confused();
    void run_Cooldown();
    void reset_Attack_CD();
    /// Takes out of the list whom it cannot reach.
    void get_Near_Targets(critter_list& list) const;
    virtual bool is_Tower() const { return false; }
    /// Puts the list into the order in which the targets are tried.
    void filter(critter_list& list);
    void do_Miss();
    std::string get_Face_Direction(const critter& who) const;
    virtual void get_Direction(const critter& who);

    // --- effects ----------------------------------------------------------------------------------------------------
    /// What effects tint, fade and measure; none before it exists.
    clip* get_Ref_Graphic() { return myGfx.get(); }
    /// Where effects show their clips.
    clip& get_Add_Effect_Here_Graphic() { return figure; }

protected:
    virtual bool check_If_Attack_Enabled() const;
    virtual void do_When_Fainted();
    virtual void send_Faint_Msg();
    /// What ended in an update is freed at the start of the next one.
    void free_Ended();

    /// Experience brings it no higher; -1 for no cap.
    int LEVEL_CAP = -1;

private:
    friend class _battle_field;

    void use_Last_Ability();
    std::unique_ptr<clip> get_Critter_Graphic(bool useTransform);
    void take_Picture();
    /// Whoever enters a path shows whether it can be caught: never, or, as a rare variant, at once.
    void look_Catchable();

    int take_Hit(critter* fromWho, int amount, attack& with, bool isCrit);
    void answer_Hit(critter& attacker, int amount, attack& with, bool isCrit);
    void punish_Contact(critter& attacker, const std::string& shieldKey);
    void lose_Life(int amount);
    void play_Hit_Sound(double effectiveness);
    void faint_From(critter* fromWho, attack* whichAttack, int amount);
    void check_For_Fall_Together(critter& who);
    void check_For_Grudge(critter& who);
    void I_Fainted();

    bool aim_At_Point(int index);
    void set_Next_Location();
    void get_Next_Location();
    void check_If_Hit_Target();
    void leave_Path();
    void carry_Off_Candy();

    /// Some abilities let their holder rest between all of its attacks.
    void begin_Pause();
    bool can_Be_Tried(critter& who, attack& with) const;
    void attack_All(const critter_list& targets, attack& with);
    bool roll_Hit(critter& target, attack& with);
    bool reflects(critter& target, attack& with);
    void filter_By_Command(critter_list& list) const;
    double get_Weakness(const critter& other) const;

    std::string sponsor;
    /// From its entry into the field until it leaves: what its ability hears of.
    bool entered = false;
    /// Its life is at 0 and what follows from that is under way.
    bool fainting = false;
    /// It has once fainted without a mark that strikes back, and no such mark works for it any more.
    bool fixFallTogetherGrudge = false;

    /// The ability of its own comes first; the others belong to whatever put them there.
    std::vector<std::pair<const void*, std::unique_ptr<ability>>> abilities;
    std::unique_ptr<held_item> myHeldItem;
    std::vector<std::unique_ptr<ability>> endedAbilities;
    std::vector<std::unique_ptr<held_item>> endedItems;

    /// Kept between two looks for targets, so that looking costs no memory.
    critter_list candidates;
    /// The body of the picture as long as that shows the same frame.
    struct picture_body {
        const clip* of = nullptr;
        int frame = 0;
        rect box;
    };
    mutable picture_body body;
    /// The size in which the picture came.
    double pictureScale = 1;
};

// Here, since everybody asks it of everybody in each update.
inline rect critter::get_Body() const {
    const clip* shown = myGfx.get();
    if (!shown)
        return {};
    if (body.of != shown || body.frame != shown->get_Frame()) {
        body.of = shown;
        body.frame = shown->get_Frame();
        body.box = shown->get_Content_Bounds();
    }
    if (shown->rotation != 0) {
        const rect turned = shown->get_Matrix().apply(body.box);
        return {x + turned.x, y + turned.y, turned.width, turned.height};
    }
    return {x + shown->x + body.box.x * shown->scaleX, y + shown->y + body.box.y * shown->scaleY,
            body.box.width * shown->scaleX, body.box.height * shown->scaleY};
}
