/*
 * Checks the tables of species, forms, attacks and abilities, first row by row and then against
 * each other. The rows of species and forms come first, because they yield the set of pairs of
 * number and form by which the later files are judged. A file with one row for each owner works on
 * its own copy of that set and strikes off whoever it has met. At the end the catalogue is built
 * from all files, to find gaps that no single row can show.
 */
#include "attacks/attack_row.h"
#include "attacks/attack_utility.h"
#include "catalogue/constants.h"
#include "catalogue/last_numbers.h"
#include "catalogue/texts.h"
#include "painter/critter_clips.h"
#include "platform/data_file.h"
#include "records/finder_critter_info.h"
#include "records/profile_critter.h"
#include "root/check_all.h"

#include <algorithm>
#include <array>
#include <functional>
#include <map>
#include <set>

namespace {

// Both limits are compared with size(), so they count bytes and not letters.
constexpr std::size_t longestName = 11;
constexpr std::size_t longestButtonText = 12;

void check_Types(const row_check& check, std::string_view text) {
    const std::vector<std::string_view> words = read_Words(text);
    // Two equal words are refused: a single type is written once.
    check.need(words.size() == 1 || (words.size() == 2 && words[0] != words[1]), "there must be one type or two");
    for (const std::string_view word : words) {
        int type = GRASS;
        // SHADOW is stepped over without a comparison, so its name counts as unknown here; whoever
        // allows it must test for it before the call. A word that fits nothing leaves type at
        // FAIRY + 1.
        while (type <= FAIRY && (type == SHADOW || get_Type_Name(type) != word))
            ++type;
        check.need(type <= FAIRY, "there is no type \"" + std::string(word) + "\"");
    }
}

void check_Attack(const row_check& check, std::string_view number) {
    // Type 0 stands for an attack that does not exist; the check of attacks.txt asks the same way.
    check.need(get_Attack_Type(to_Number(number)) != 0, "there is no attack \"" + std::string(number) + "\"");
}

// The caller decides through the set who must differ from whom: names are compared only with those
// that went into the same set before.
void check_Name(const row_check& check, std::string_view name, std::size_t longest,
                std::set<std::string, std::less<>>& known) {
    const std::string quoted = "\"" + std::string(name) + "\"";
    check.need(name.size() >= 3 && name.size() <= longest, quoted + " is too short or too long");
    // The test for an empty name must come first, as name[0] is read after it.
    check.need(!name.empty() && name[0] >= 'A' && name[0] <= 'Z', quoted + " does not begin with a capital");
    check.need(known.emplace(name).second, quoted + " is there twice");
}

/// The forms of all species by number and name, with "" for the usual one; other files name nobody else.
using known_forms = std::set<std::pair<int, std::string>>;

known_forms check_Species_Rows(fault_list& faults) {
    std::set<std::string, std::less<>> names;
    known_forms known;
    std::set<int> abilities;
    check_Rows(faults, "species.txt", 13, [&](const row_check& check) {
        const data_row& row = check.row;
        // The range is only the outer frame. 2011 lies within it and is still refused below,
        // because it falls between the persons up to 2010 and those from 4000 on.
        const int num = check.number(row.cell(0), 1, 4003, "the number");
        // The usual form is entered with an empty name. The forms below look for just this pair.
        check.need(known.emplace(num, "").second, "the number is there twice");
        const bool isSpecies = is_Species(num);
        check.need(isSpecies || (num >= 2000 && num <= 2010) || num >= 4000,
                   "the number is neither a species' nor a person's; the last species is " +
                       std::to_string(LAST_SPECIES));
        // Only species need a name of their own; the name of a person is not checked.
        if (isSpecies)
            check_Name(check, row.cell(1), longestName, names);
        check_Types(check, row.cell(2));
        // Persons may have values up to 1000, species only up to 255.
        const std::vector<int> stats = check.numbers(row.cell(3), 0, isSpecies ? 255 : 1000, "a value");
        check.need(stats.size() == 6, "there must be six values");
        check.number(row.cell(4), isSpecies ? 1 : 0, 1000, "the experience");
        check.number(row.cell(5), 0.1, 14.5, "the height");
        check.number(row.cell(6), 0.1, 5000.0, "the weight");
        constexpr std::array chances = {-1.0, 0.0, 25.0, 50.0, 75.0, 87.5, 100.0};
        const double boys = check.number(row.cell(7), -1.0, 100.0, "the chance of a boy");
        // Comparing doubles for equality works here, as each of these numbers, 87.5 too, is exact
        // in binary. A chance of 30 is within the range above but is reported here.
        check.need(std::ranges::count(chances, boys) == 1, "the chance of a boy is none of those in use");
        check.number(row.cell(8), 0, 255, "the catch rate");
        check.number(row.cell(9), 1, 255, "the breeding time");
        if (row.cell(10) != "-")
            check.number(row.cell(10), 0, 1000, "the reward");
        if (row.cell(11) != "-")
            check.number(row.cell(11), 2, static_cast<int>(MAX_LEVEL), "the level at which it evolves");
        // 0 is allowed in this file, while a form must name abilities from 1 on.
        const std::vector<int> own = check.numbers(row.cell(12), 0, LAST_ABILITY, "an ability");
        check.need(!isSpecies || (!own.empty() && own.size() <= 3), "there must be one to three abilities");
        // A set drops what is double: 5, 5, 7 leaves two of three, and the sizes differ.
        check.need(std::set(own.begin(), own.end()).size() == own.size(), "has an ability twice");
        abilities.insert(own.begin(), own.end());
    });
    check_Rows(faults, "forms.txt", 7, [&](const row_check& check) {
        const data_row& row = check.row;
        constexpr std::array<std::string_view, 7> forms = {"mega",  "mega2", "form1", "form2",
                                                           "form3", "form4", "notboy"};
        // This needs species.txt to have been read first, for a form can only be added to a number
        // that is already known.
        check.need(known.contains({row.number(0), ""}), "there is no species " + std::string(row.cell(0)));
        check.need(std::ranges::count(forms, row.cell(1)) == 1,
                   "there is no form \"" + std::string(row.cell(1)) + "\"");
        // From here on the pair counts as an owner, so learned.txt and descriptions.txt may have a
        // row for this form.
        check.need(known.emplace(row.number(0), row.cell(1)).second, "the form is there twice");
        if (row.cell(2) != "-")
            check_Types(check, row.cell(2));
        // A dash means that the form gives no values of its own. Otherwise there are five here,
        // against six in species.txt.
        if (row.cell(3) != "-")
            check.need(check.numbers(row.cell(3), 0, 255, "a value").size() == 5, "there must be five values");
        if (row.cell(4) != "-")
            check.number(row.cell(4), 0.1, 30.0, "the height");
        if (row.cell(5) != "-")
            check.number(row.cell(5), 0.1, 5000.0, "the weight");
        if (row.cell(6) != "-") {
            const std::vector<int> own = check.numbers(row.cell(6), 1, LAST_ABILITY, "an ability");
            abilities.insert(own.begin(), own.end());
        }
    });
    // Abilities of forms were gathered as well, so one that only a form has is not missed. 0 is
    // left out.
    for (int ability = 1; ability <= LAST_ABILITY; ++ability) {
        if (!abilities.contains(ability))
            faults.add("species.txt", "nobody has ability " + std::to_string(ability));
    }
    return known;
}

/// For files with one row for each species, or each of its forms.
void check_Owner(const row_check& check, known_forms& left, std::string_view form = "") {
    // erase returns how many pairs it took away. The first row of an owner gives 1; a second one,
    // or an unknown owner, gives 0. Owners that are left over at the end are not reported here.
    check.need(left.erase({check.row.number(0), std::string(form)}) == 1,
               "there is no species \"" + std::string(check.row.cell(0)) + "\" with the form \"" + std::string(form) +
                   "\", or it is there twice");
}

void check_Attack_Lists(fault_list& faults, const known_forms& known) {
    // Each word is a level and an attack with a colon between them: "12:345" is split at place 2
    // into level 12 and attack 345.
    const auto learned = [](const row_check& check, std::string_view text) {
        for (const std::string_view word : read_Words(text)) {
            // Without a colon, find gives a huge number. The limit to the size makes the whole
            // word the level.
            const auto colon = std::min(word.find(':'), word.size());
            const int level = check.number(word.substr(0, colon), 0, static_cast<int>(MAX_LEVEL_2), "a level");
            check.need(level != 1, "nothing is learned at level 1: write 0 for what is known from the start");
            // The second limit keeps substr from throwing when there is no colon; the attack is
            // then an empty text.
            check_Attack(check, word.substr(std::min(colon + 1, word.size())));
        }
    };
    // The lambda owns its copy of the pairs and strikes them off from row to row, which is why it
    // is mutable. The set of the caller stays whole for the next file.
    check_Rows(faults, "learned.txt", 3, [&, left = known](const row_check& check) mutable {
        check_Owner(check, left, check.row.cell(1));
        learned(check, check.row.cell(2));
    });
    check_Rows(faults, "charged.txt", 2, [&](const row_check& check) {
        // SHADOW has to be let through before check_Types, which does not know it.
        if (check.row.cell(0) != get_Type_Name(SHADOW))
            check_Types(check, check.row.cell(0));
        learned(check, check.row.cell(1));
    });
    check_Rows(faults, "taught.txt", 2, [left = known](const row_check& check) mutable {
        // No form is given, so only the usual form of a species can have a row here.
        check_Owner(check, left);
        for (const std::string_view attack : read_Words(check.row.cell(1)))
            check_Attack(check, attack);
    });
    check_Rows(faults, "taught-groups.txt", 2, [](const row_check& check) {
        check_Attack(check, check.row.cell(0));
        for (const std::string_view word : read_Words(check.row.cell(1)))
            check.need(read_Span(word).has_value(), "\"" + std::string(word) + "\" is no number of a species");
    });
}

/// What only shows when all files are put together.
void check_Catalogue(fault_list& faults, const known_forms& known) {
    // Kept by number alone: a description of one form is enough to count the species as described.
    std::set<int> described;
    check_Rows(faults, "descriptions.txt", 3, [&described, left = known](const row_check& check) mutable {
        check_Owner(check, left, check.row.cell(1));
        check.need(check.row.cell(2).size() >= 4, "says nothing");
        described.insert(check.row.number(0));
    });
    finder_Critter_Info catalogue;
    for (const auto& [num, kind] : catalogue.get_All()) {
        const auto need = [&, where = "species " + std::to_string(num)](bool holds, const std::string& what) {
            if (!holds)
                faults.add(where, what);
        };
        // A number that only another file mentions still gets an entry in the catalogue, but
        // without a name.
        need(!kind.name.empty(), "is in other files, but not in species.txt");
        need(!is_Species(num) || !kind.learned.empty(), "has no row in learned.txt");
        need(painting::has_Look(num), "has no row in looks.txt");
        // The chosen ability is kept by its place when the form changes.
        for (const auto& [form, body] : kind.forms)
            need(body.abilities.empty() || body.abilities.size() == kind.body.abilities.size(),
                 "has more or fewer abilities as \"" + form + "\"");

        profile_critter who;
        who.num = num;
        need(described.contains(num), "has no row in descriptions.txt");
        std::set<int> taught;
        for (const learned_attack& one : catalogue.get_Critter_Info(who, {.TM = true}))
            need(taught.insert(one.atk).second, "can be taught attack " + std::to_string(one.atk) + " twice");

        // A level above MAX_LEVEL is never reached, so nothing has to come of it.
        if (kind.evolveLevel <= MAX_LEVEL) {
            // The evolution may depend on whichStone, so three values are tried in turn. It is
            // enough if one of them leads to another number that the catalogue has.
            const bool becomesSomething = std::ranges::any_of(std::array{0, 18, 26}, [&](int hint) {
                who.whichStone = hint;
                return who.get_Evolution() != who.num && catalogue.find(who.get_Evolution());
            });
            need(becomesSomething, "evolves into nothing");
        }
    }
}

/// Whoever learns attacks has to tell them apart by name; those of scenes and bosses may be called like another one.
bool has_Own_Name(int attack) {
    const attack_row* row = find_Attack_Row(attack);
    // An attack without a row has no need of a name of its own, and the null pointer is not
    // followed.
    return row && !row->scripted;
}

void check_Texts(fault_list& faults, const char* file, const char* what, int last, bool (*exists)(int),
                 bool (*needsOwnName)(int) = nullptr) {
    std::set<std::string, std::less<>> names;
    std::set<int> numbers;
    check_Rows(faults, file, 3, [&](const row_check& check) {
        const int num = check.row.number(0);
        // The number is noted only if it exists, so that a wrong one does not get into the set.
        check.need(exists(num) && numbers.insert(num).second, "the number means nothing or is there twice");
        std::set<std::string, std::less<>> alone;
        // A name that may be shared is checked against a fresh, empty set and so is never a
        // double. It does not enter names either, so the order of the rows makes no difference.
        // Without needsOwnName every name must be unique.
        check_Name(check, check.row.cell(1), longestButtonText, !needsOwnName || needsOwnName(num) ? names : alone);
        check.need(!check.row.cell(2).empty(), "has no description");
    });
    for (int num = 1; num <= last; ++num) {
        // Gaps in the numbering are allowed: a number that does not exist needs no row.
        if (exists(num) && !numbers.contains(num))
            faults.add(file, std::string("has no row for ") + what + " " + std::to_string(num));
    }
}

} // namespace

void check_Species(fault_list& faults) {
    // This must come first, as the next two checks look up every owner in its result.
    const known_forms known = check_Species_Rows(faults);
    check_Attack_Lists(faults, known);
    check_Catalogue(faults, known);
    check_Texts(
        faults, "attacks.txt", "attack", LAST_ATTACK, [](int num) { return get_Attack_Type(num) != 0; }, has_Own_Name);
    check_Texts(faults, "abilities.txt", "ability", LAST_ABILITY,
                [](int num) { return num >= 1 && num <= LAST_ABILITY; });
}
