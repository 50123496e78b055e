/*
 * Loads the critter catalogue from its text tables and answers questions about single critters
 * from it. The constructor reads the tables into one map by species number, and the shown methods
 * only look things up there afterwards. get_Critter_Info writes the parts that are asked for into
 * the critter's record and returns a list of attacks. What depends on a form goes through
 * get_Form, whose name is the key into the forms of a species; where a form has nothing of its
 * own, the usual values count. Levelling and relearning share get_Learned, so both see the same
 * attacks.
 */
#include "records/finder_critter_info.h"

#include "catalogue/constants.h"
#include "platform/data_file.h"
#include "records/profile_critter.h"
#include "shell/rndm.h"

#include <algorithm>
#include <iterator>
#include <string_view>
#include <utility>

namespace {

/// The shadow form of 150 in one battle is the same species.
constexpr int shadowSpecial = 15000;
constexpr int shadowSpecialSpecies = 150;
// Whoever of species 720 holds this item has form 1, otherwise form 0.
constexpr int itemOfSecondForm = 84;

/// Who learns a last attack for each of its types at the highest level, in this order.
constexpr std::pair<int, int> lastAttacks[] = {
    {DRAGON, 613}, {GRASS, 610},    {FIRE, 611},   {WATER, 612}, {NORMAL, 614}, {FIGHT, 615},
    {FLYING, 616}, {POISON, 617},   {GROUND, 618}, {ROCK, 619},  {BUG, 620},    {GHOST, 621},
    {STEEL, 622},  {ELECTRIC, 623}, {PHYSIC, 624}, {ICE, 625},   {DARK, 627},   {FAIRY, 628}};

/// Who can be taught nothing at all.
constexpr int unteachable[] = {10,  11,  13,  14,  129, 132, 201, 202, 235, 265,
                               266, 268, 360, 374, 401, 412, 415, 602, 664, 665};

/// What a wild one may carry, tried in order until one comes true.
struct carried_item {
    int num;
    int item;
    double chance;
};
// A species may have several rows, like 366: its second item is tried only when the first has
// failed, so the order of the rows affects the odds.
constexpr carried_item carried[] = {{19, 12, 0.05},  {79, 32, 0.01},  {116, 63, 0.08}, {117, 63, 0.08}, {147, 63, 0.08},
                                    {148, 63, 0.08}, {161, 11, 0.05}, {162, 11, 0.05}, {170, 78, 0.05}, {171, 78, 0.05},
                                    {318, 77, 0.05}, {319, 77, 0.05}, {366, 77, 0.05}, {366, 78, 0.05}};

// Returns 0 when nothing is carried.
int draw_Item(int num) {
    for (const carried_item& one : carried) {
        if (one.num == num && Rndm::boolean(one.chance))
            return one.item;
    }
    return 0;
}

std::vector<int> to_Numbers(std::string_view text) {
    std::vector<int> numbers;
    for (const std::string_view word : read_Words(text))
        numbers.push_back(to_Number(word));
    return numbers;
}

// Tries each word against the names of all codes from GRASS to FAIRY. A word that names none of
// them is dropped, so a cell without a type name gives an empty list, which for a form means the
// usual types.
std::vector<int> to_Types(std::string_view text) {
    std::vector<int> types;
    for (const std::string_view word : read_Words(text)) {
        for (int type = GRASS; type <= FAIRY; ++type) {
            if (get_Type_Name(type) == word)
                types.push_back(type);
        }
    }
    return types;
}

/// Pairs like "7:120", a level and an attack.
std::vector<learned_attack> to_Learned(std::string_view text) {
    std::vector<learned_attack> learned;
    for (const std::string_view word : read_Words(text)) {
        // Without a colon, find returns npos; the limit keeps both substr calls inside the word,
        // where a start beyond its end would throw.
        const auto colon = std::min(word.find(':'), word.size() - 1);
        learned.push_back({.atk = to_Number(word.substr(colon + 1)), .lvl = to_Number(word.substr(0, colon))});
    }
    return learned;
}

// Copies up to five numbers from position first on, and those that are missing stay 0. A species
// row has life in front: 60, 50, 40, 30, 20, 10 read from position 1 gives attack 50 and speed 10.
// A form row has no life and is read from 0.
std::array<int, 5> to_Stats(const std::vector<int>& numbers, std::size_t first) {
    std::array<int, 5> stats{};
    for (std::size_t i = 0; i < stats.size() && first + i < numbers.size(); ++i)
        stats[i] = numbers[first + i];
    return stats;
}

int get_Form_By_Item(const profile_critter& who) {
    return who.get_HeldItem() == itemOfSecondForm ? 1 : 0;
}

// The maps compare with std::less<>, so a string_view finds its entry without a string being made.
// The pointer belongs to the map; null means no entry.
template <class Map>
const typename Map::mapped_type* find_In(const Map& map, std::string_view key) {
    const auto found = map.find(key);
    return found == map.end() ? nullptr : &found->second;
}

/// The form that counts for a critter now, "" for the usual one. Some have it by what they are or hold.
std::string_view get_Form(const profile_critter& who, const species& kind, int num) {
    static constexpr std::string_view numbered[] = {"", "form1", "form2", "form3", "form4"};
    // Mega evolution goes before every other form. The second mega form counts only if the species
    // has one; otherwise it is "mega".
    if (who.megaEvolve && kind.forms.contains("mega"))
        return who.megaWhich == 2 && kind.forms.contains("mega2") ? "mega2" : "mega";
    if (num == 678)
        return who.gender == profile_critter::BOY ? "" : "notboy";
    // Species 720 is judged by the item it holds at this moment, not by the stored form.
    const int form = num == 720 ? get_Form_By_Item(who) : who.form;
    // The stored form is the index into the names: 2 gives "form2", while -1 or 5 lies outside and
    // counts as the usual form.
    return form >= 0 && form < static_cast<int>(std::size(numbered)) ? numbered[form] : "";
}

// Writes only what the body fills in; no stats, or a height or weight of 0, leave the record
// alone. That is why a form can be laid over the usual body.
void write_Body(profile_critter& who, const species_body& body) {
    if (body.stats) {
        who.base_Attack = (*body.stats)[0];
        who.base_Defense = (*body.stats)[1];
        who.base_Special_Attack = (*body.stats)[2];
        who.base_Special_Defense = (*body.stats)[3];
        who.speed = (*body.stats)[4];
    }
    if (body.height > 0)
        who.base_Height = body.height;
    if (body.weight > 0)
        who.base_Weight = body.weight;
}

void write_Identity(profile_critter& who, const species& kind, int num) {
    if (kind.reward)
        who.reward = *kind.reward;
    who.name = kind.name;
    who.base_Experience = kind.experience;
    who.base_HP = kind.life;
    who.boyChance = kind.boyChance;
    who.catchRate = kind.catchRate;
    who.breedCycle = kind.breedCycle;
    // Most people of the story show no life, and nothing can aim at them.
    if (num >= 2000 && num <= 2010) {
        // Numbers 2009 and 2010 are the exception: for them both marks are taken back, so they
        // show life and can be aimed at.
        who.noLifeBar = num <= 2008;
        who.cantSelect = num <= 2008 ? 1 : 0;
    }
    // Drawn just once, since the form is no longer 0 at the next call. This and the line for 555
    // come before get_Form is asked, which reads the form.
    if (num == 201 && who.form == 0)
        who.form = Rndm::integer(1, 11);
    if (num == 555 && who.form != 2)
        who.form = 1;
    // The usual body goes first, then the form over it. The other way round, the usual values
    // would wipe out the form's.
    write_Body(who, kind.body);
    const species_body* changed = find_In(kind.forms, get_Form(who, kind, num));
    if (changed)
        write_Body(who, *changed);
    // Types are replaced as a whole: a form with types of its own keeps none of the usual ones.
    std::vector<int> types = changed && !changed->types.empty() ? changed->types : kind.body.types;
    // A charged critter has its charge as an additional type: a shiny of TYPE_SHADOW + 3 adds type
    // code 3. Plain TYPE_SHADOW adds nothing.
    if (who.shiny > TYPE_SHADOW)
        types.push_back(who.shiny - TYPE_SHADOW);
    who.set_Types(std::move(types));
}

// A form with a list of its own learns from that alone; the usual list is not added to it.
std::vector<learned_attack> get_Own_Attacks(const profile_critter& who, const species& kind, int num) {
    const auto* ofForm = find_In(kind.learnedByForm, get_Form(who, kind, num));
    return ofForm ? *ofForm : kind.learned;
}

learned_attack to_Taught(int attack) {
    return {.atk = attack};
}

} // namespace

finder_Critter_Info::finder_Critter_Info() {
    read_Species();
    read_Forms();
    read_Attacks();
}

void finder_Critter_Info::read_Species() {
    const std::string text = read_Data_File("species.txt");
    for (const data_row& row : read_Rows(text)) {
        species& one = all[row.number(0)];
        const std::vector<int> stats = to_Numbers(row.cell(3));
        one.name = row.cell(1);
        one.life = stats.empty() ? 0 : stats[0];
        one.experience = row.number(4);
        one.boyChance = row.real(7);
        one.catchRate = row.number(8);
        one.breedCycle = row.number(9);
        // A dash leaves the field as it was made: no reward, so write_Identity keeps the one in
        // the record, and below it NEVER_EVOLVES as the level.
        if (row.cell(10) != "-")
            one.reward = row.number(10);
        if (row.cell(11) != "-")
            one.evolveLevel = row.number(11);
        one.body = {.types = to_Types(row.cell(2)),
                    .stats = to_Stats(stats, 1),
                    .height = row.real(5),
                    .weight = row.real(6),
                    .abilities = to_Numbers(row.cell(12))};
    }
}

void finder_Critter_Info::read_Forms() {
    const std::string text = read_Data_File("forms.txt");
    for (const data_row& row : read_Rows(text)) {
        // The index operator makes a species that is not there yet. A number that stands in this
        // table but not in species.txt would thus become a species without a name, and find would
        // return it.
        species_body& form = all[row.number(0)].forms[std::string(row.cell(1))];
        form.types = to_Types(row.cell(2));
        if (row.cell(3) != "-")
            form.stats = to_Stats(to_Numbers(row.cell(3)), 0);
        form.height = row.real(4);
        form.weight = row.real(5);
        // With a dash the list stays empty, and get_Critter_Info then takes the usual abilities.
        if (row.cell(6) != "-")
            form.abilities = to_Numbers(row.cell(6));
    }
}

void finder_Critter_Info::read_Attacks() {
    const std::string learned = read_Data_File("learned.txt");
    for (const data_row& row : read_Rows(learned)) {
        species& one = all[row.number(0)];
        (row.cell(1).empty() ? one.learned : one.learnedByForm[std::string(row.cell(1))]) = to_Learned(row.cell(2));
    }
    const std::string taught = read_Data_File("taught.txt");
    for (const data_row& row : read_Rows(taught))
        all[row.number(0)].taught = to_Numbers(row.cell(1));
    const std::string groups = read_Data_File("taught-groups.txt");
    for (const data_row& row : read_Rows(groups)) {
        taught_group& group = taughtGroups.emplace_back();
        group.attack = row.number(0);
        for (const std::string_view word : read_Words(row.cell(1))) {
            // The check of all tables names the line.
            const auto [first, last] = read_Span(word).value_or(std::pair(1, 0));
            // A span that could not be read has become 1 to 0 and is passed over here.
            if (first > last)
                continue;
            // The list grows to the highest number named and never shrinks, so spans may come in
            // any order. A span from 5 to 8 needs nine places, 0 to 8, and marks the last four.
            group.has.resize(std::max(group.has.size(), static_cast<std::size_t>(last) + 1));
            std::fill(group.has.begin() + first, group.has.begin() + last + 1, true);
        }
    }
    const std::string byCharge = read_Data_File("charged.txt");
    for (const data_row& row : read_Rows(byCharge)) {
        // A row may name several types, and each gets the same list.
        for (const int type : to_Types(row.cell(0)))
            charged[type] = to_Learned(row.cell(1));
    }
}

// Both numbers of 150 lead to the same entry, so callers may compare the pointers to learn whether
// two numbers mean one species.
const species* finder_Critter_Info::find(int num) const {
    const auto found = all.find(num == shadowSpecial ? shadowSpecialSpecies : num);
    return found == all.end() ? nullptr : &found->second;
}

std::vector<learned_attack> finder_Critter_Info::get_Critter_Info(profile_critter& who,
                                                                  const critter_info_needs& needs) {
    // The borrowed species counts only when the caller asks for it; otherwise a transformed
    // critter is still looked up as itself.
    const int num = needs.useTransform && who.transformed ? who.tnum : who.num;
    if (num == 720)
        who.form = get_Form_By_Item(who);
    const species* kind = find(num);
    if (kind && needs.nameCost)
        write_Identity(who, *kind, num);
    const int item = needs.heldItem ? draw_Item(num) : 0;
    if (needs.abilities) {
        // Emptied even when the species is unknown, so that no abilities of an earlier species
        // remain.
        who.abilityList.clear();
        if (kind) {
            const species_body* form = find_In(kind->forms, get_Form(who, *kind, num));
            who.abilityList = form && !form->abilities.empty() ? form->abilities : kind->body.abilities;
        }
    }
    // Has to come after write_Identity, which sets the name. evolve relies on this when it clears
    // the nickname.
    if (needs.nameCost && who.nickname.empty())
        who.nickname = who.name;
    // Replaces whatever was held, and 0 takes the item away when nothing was drawn.
    if (needs.heldItem)
        who.set_HeldItem(item);

    std::vector<learned_attack> answer;
    if (kind && needs.moves)
        answer = get_Own_Attacks(who, *kind, num);
    if (needs.TM) {
        if (kind)
            std::ranges::transform(kind->taught, std::back_inserter(answer), to_Taught);
        // For a critter that cannot be taught this empties the whole answer, including its own
        // attacks if moves was asked for too.
        add_Taught_To_Many(who, answer);
    } else {
        add_Learned_By_Variant(who, answer);
    }
    return answer;
}

void finder_Critter_Info::add_Learned_By_Variant(const profile_critter& who, std::vector<learned_attack>& to) const {
    if (who.shiny >= TYPE_SHADOW) {
        // Nothing is charged with Shadow: that row is for the shadows themselves.
        const int charge = who.shiny == TYPE_SHADOW ? SHADOW : who.shiny - TYPE_SHADOW;
        // The second test concerns a shiny of TYPE_SHADOW + SHADOW: the subtraction gives SHADOW
        // there too, but the critter is no shadow and gets nothing from that row.
        if (const auto more = charged.find(charge);
            more != charged.end() && (charge == SHADOW) == (who.shiny == TYPE_SHADOW))
            to.insert(to.end(), more->second.begin(), more->second.end());
    }
    if (who.get_Level(true) >= MAX_LEVEL_2) {
        // One attack for each type it has, in the order of the table: a critter of DRAGON and
        // FLYING gets 613, then 616. get_Move_Level offers only the first attack of a level, so
        // the order counts.
        for (const auto& [type, attack] : lastAttacks) {
            if (who.is_Type(type))
                to.push_back({.atk = attack, .lvl = MAX_LEVEL_2});
        }
    }
}

void finder_Critter_Info::add_Taught_To_Many(const profile_critter& who, std::vector<learned_attack>& to) const {
    // The tests are for the critter itself, also while it has another's shape.
    const int num = who.num;
    if (std::ranges::find(unteachable, num) != std::end(unteachable)) {
        to.clear();
        return;
    }
    const auto add = [&to](int attack) { to.push_back(to_Taught(attack)); };
    for (const taught_group& group : taughtGroups) {
        // Each list is only as long as its highest number requires, so a larger number is simply
        // not in the group.
        if (num >= 0 && static_cast<std::size_t>(num) < group.has.size() && group.has[static_cast<std::size_t>(num)])
            add(group.attack);
    }
    // From here on come attacks that need no table: these four for everybody who can be taught,
    // and the next two for all but 486.
    std::ranges::for_each(std::array{213, 79, 354, 480}, add);
    if (num != 486)
        std::ranges::for_each(std::array{143, 83}, add);
    const auto isOne = [num](auto... which) { return ((num == which) || ...); };
    // Critters without a gender are left out, except for the four in the first list; the second
    // list is left out whatever the gender. So 121 gets the attack even when genderless, and 290
    // never does.
    if ((who.gender != profile_critter::GENDERLESS || isOne(120, 121, 151, 615)) && !isOne(290, 597, 598, 636, 637))
        add(481);
    add(415);
}

// Goes by the critter's own number, also while it is transformed. An unknown species has no
// attacks of its own but may still get those of its variant.
std::vector<learned_attack> finder_Critter_Info::get_Learned(const profile_critter& who) const {
    std::vector<learned_attack> learned;
    if (const species* kind = find(who.num))
        learned = get_Own_Attacks(who, *kind, who.num);
    add_Learned_By_Variant(who, learned);
    return learned;
}

bool finder_Critter_Info::check_If_Critter_Has_Move(int moveNum, const profile_critter& who) {
    return who.move1 == moveNum || who.move2 == moveNum || who.move3 == moveNum || who.move4 == moveNum;
}

// Gives all attacks up to the present level, including those it knows now. At level 30, an attack
// of level 30 is in and one of level 31 is not.
std::vector<int> finder_Critter_Info::relearn_Moves(const profile_critter& who) {
    std::vector<int> attacks;
    for (const learned_attack& one : get_Learned(who)) {
        if (one.lvl <= who.get_Level(true))
            attacks.push_back(one.atk);
    }
    return attacks;
}

// Looks for exactly the present level, so after a gain of several levels it must be asked at each
// one, or the attacks between are missed. The answer is 0 when there is nothing to learn or the
// first attack found is known already.
int finder_Critter_Info::get_Move_Level(const profile_critter& who) {
    const std::vector<learned_attack> learned = get_Learned(who);
    // Of several at one level only the first is ever offered.
    const auto now = std::ranges::find(learned, who.get_Level(true), &learned_attack::lvl);
    return now == learned.end() || check_If_Critter_Has_Move(now->atk, who) ? 0 : now->atk;
}

// The chance is a percentage, and a negative one means no gender. The draw is a whole number, so a
// fraction has no effect: with 87.5, a draw of 87 is a boy and 88 a girl.
int finder_Critter_Info::get_Gender(double boyChance) {
    if (boyChance < 0)
        return profile_critter::GENDERLESS;
    if (boyChance == 0)
        return profile_critter::GIRL;
    if (boyChance >= 100)
        return profile_critter::BOY;
    return Rndm::integer(1, 100) <= boyChance ? profile_critter::BOY : profile_critter::GIRL;
}

int finder_Critter_Info::get_Evolve_Level(int which) {
    const species* kind = find(which);
    return kind ? kind->evolveLevel : NEVER_EVOLVES;
}

std::string finder_Critter_Info::get_Description(const profile_critter& who) const {
    const species* kind = find(who.num);
    if (!kind)
        return "Not Available.";
    const std::string text = read_Data_File("descriptions.txt");
    const std::string_view form = get_Form(who, *kind, who.num);
    std::string_view found;
    for (const data_row& row : read_Rows(text)) {
        // The last fitting row wins. A row without a form fits every form, so it has to stand
        // before the rows of single forms, or it would replace their text. If no row fits, the
        // answer is an empty text.
        if (find(row.number(0)) == kind && (row.cell(1).empty() || row.cell(1) == form))
            found = row.cell(2);
    }
    return std::string(found);
}
