/*
 * Makes animated clips out of critter names. read_Clip_Name splits and checks a name, get_Design
 * gathers the look from looks.txt and the critter's own values, and make_Critter_Clip lays out 65
 * frames whose pictures are drawn on demand. make_Clip runs these in turn, wraps shadows in an
 * outer clip, and is what add_Critter_Clips hands to the library. The tables from forms.txt and
 * looks.txt are read at first use and then kept.
 */
#include "painter/critter_clips.h"

#include "catalogue/constants.h"
#include "catalogue/formulas.h"
#include "catalogue/last_numbers.h"
#include "catalogue/utilities.h"
#include "painter/creature.h"
#include "platform/art.h"
#include "platform/clip.h"
#include "platform/data_file.h"
#include "platform/library.h"
#include "records/profile_critter.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <charconv>
#include <cstdlib>
#include <map>
#include <mutex>
#include <set>

namespace painting {

namespace {

/// The numbered and worded forms that have a picture of their own; the numbers in brackets have no plain one.
struct form_row {
    int num;
    std::string_view suffixes;
    bool hasPlain = true;
};
// Searches take the first row of a number, so each number may stand here once. A number without a
// row has its plain picture only, apart from megas and the exceptions in exists.
constexpr form_row forms[] = {
    {152, "_2", false},
    {201, "_1 _2 _3 _4 _5 _6 _7 _8 _9 _10", false},
    {351, "_2 _3 _4"},
    {493,
     "_bug _dark _dragon _electric _fairy _fighting _fire _flying _ghost _grass _ground _ice _poison _psychic _rock "
     "_steel _water"},
    {555, "_1 _2", false},
    {668, "_m _f", false},
    {678, "_m _f", false},
    {681, "_1"},
    {720, "_t"},
};

/// Whoever has values of its own as a mega form has a picture as well.
bool has_Mega_Form(int num, std::string_view suffix) {
    // Keys are the number as written in the file plus the suffix, such as "6_m". A second cell of
    // just "mega" gives "_m", any longer word that starts so gives "_m_2".
    static const std::set<std::string, std::less<>> known = [] {
        std::set<std::string, std::less<>> all;
        const std::string text = read_Data_File("forms.txt");
        for (const data_row& row : read_Rows(text)) {
            if (row.cell(1).starts_with("mega"))
                all.insert(std::string(row.cell(0)) + (row.cell(1) == "mega" ? "_m" : "_m_2"));
        }
        return all;
    }();
    return known.contains(std::to_string(num) + std::string(suffix));
}

// Whole words are compared, so that "_1" is not found in "_10".
bool has_Word(std::string_view all, std::string_view word) {
    const std::vector<std::string_view> words = read_Words(all);
    return std::ranges::find(words, word) != words.end();
}

// The order matters: megas are settled by forms.txt before any other rule, then numbers outside
// the species, then 19, and only then the table of forms. For 19 the regular name needs "_2",
// while shiny and shadow go without.
bool exists(const clip_name& name) {
    const int n = name.num;
    if (name.isMega)
        return has_Mega_Form(n, name.form);
    // One species comes in its regular colours only.
    if (!is_Species(n) || n == 776) {
        // These numbers are regular only, without a form; 15000 is a shadow only.
        const bool isOther = n == 776 || (n >= 2000 && n <= 2010) || (n >= 4000 && n <= 4003);
        return name.form.empty() &&
               ((isOther && name.which == variant::regular) || (n == 15000 && name.which == variant::shadow));
    }
    // The regular picture of this one alone has another name.
    if (n == 19)
        return name.form == (name.which == variant::regular ? "_2" : "");
    const auto row = std::ranges::find(forms, n, &form_row::num);
    if (row == std::end(forms))
        return name.form.empty();
    return name.form.empty() ? row->hasPlain : has_Word(row->suffixes, name.form);
}

/// All rows of looks.txt by number and form, such as "25" or "493_fire". Further faces of a row have a letter: "25b" is
/// the second one.
const std::map<std::string, design>& get_Looks() {
    static const std::map<std::string, design> looks = [] {
        std::map<std::string, design> all;
        const std::string text = read_Data_File("looks.txt");
        for (const data_row& row : read_Rows(text)) {
            design d;
            d.stage = row.number(1);
            d.plan = row.cell(2);
            d.coat = row.cell(3);
            d.build = row.cell(4);
            d.parts = split_Words(row.cell(5));
            d.pattern = split_Words(row.cell(6));
            // A row with three faces is stored under "25", "25b" and "25c", all alike but for the
            // face. split_Faces gives at least one part, so a row with an empty face cell is
            // stored as well.
            std::string key(row.cell(0));
            char letter = 'a';
            for (const std::string_view face : split_Faces(row.cell(7))) {
                d.face = split_Words(face);
                // The first row wins where a key comes twice, as emplace leaves an entry that is
                // there.
                all.emplace(key, d);
                key = std::string(row.cell(0)) + ++letter;
            }
        }
        return all;
    }();
    return looks;
}

} // namespace

std::optional<clip_name> read_Clip_Name(std::string_view text) {
    constexpr std::string_view start = "critter_";
    if (!text.starts_with(start))
        return {};
    text.remove_prefix(start.size());
    clip_name name;
    if (text.starts_with("ss_")) {
        name.which = variant::shadow;
        text.remove_prefix(3);
    } else if (text.starts_with("s_")) {
        name.which = variant::shiny;
        text.remove_prefix(2);
    }
    // Reading stops at the first character that is no digit; what is left becomes the form. A
    // number too large for an int is a fault and gives no name.
    const auto [end, fault] = std::from_chars(text.data(), text.data() + text.size(), name.num);
    // Numbers need their leading zeros: "critter_025" is read as 25, "critter_25" is turned down.
    if (fault != std::errc() || end - text.data() < 3)
        return {};
    name.form = text.substr(static_cast<std::size_t>(end - text.data()));
    // The charge is cut off before the form is checked, so "critter_025+4" passes exists with an
    // empty form. A plus without a number gives 0, which means no charge.
    if (const auto plus = name.form.find('+'); plus != std::string::npos) {
        name.charge = std::atoi(name.form.c_str() + plus + 1);
        name.form.resize(plus);
    }
    // For 668 and 678 "_m" is an ordinary form from the table, not a mega.
    name.isMega = (name.form == "_m" || name.form == "_m_2") && name.num != 668 && name.num != 678;
    // A letter counts as a face if looks.txt has it, and then the rules in exists are not asked.
    const bool isFace = name.form.size() == 1 && get_Looks().contains(std::to_string(name.num) + name.form);
    if (!isFace && !exists(name))
        return {};
    return name;
}

std::string get_Number_Text(int num) {
    std::string text = std::to_string(num);
    return text.size() < 3 ? text.insert(0, 3 - text.size(), '0') : text;
}

std::vector<std::string> get_Clip_Names(const std::string& kind) {
    // One of them looks like another, but for its name.
    std::set<int> numbers{15000};
    // Keys such as "25b" and "493_fire" give 25 and 493, since atoi stops at the first character
    // that is no digit; the set drops repeats and sorts.
    for (const auto& [row, how] : get_Looks())
        numbers.insert(std::atoi(row.c_str()));
    std::vector<std::string> names;
    for (const int num : numbers) {
        const auto own = std::ranges::find(forms, num, &form_row::num);
        // Suffixes are only tried here, and read_Clip_Name decides below. Without a row in the
        // table "_2" can pass for 19 alone. Letters of faces are not tried, so those names are not
        // listed.
        std::vector<std::string_view> suffixes = read_Words(own == std::end(forms) ? "_2 _m _m_2" : own->suffixes);
        suffixes.insert(suffixes.begin(), "");
        const std::string start = "critter_" + kind + get_Number_Text(num);
        for (const std::string_view suffix : suffixes) {
            if (read_Clip_Name(start + std::string(suffix)))
                names.push_back(start + std::string(suffix));
        }
    }
    return names;
}

// Asks for the bare number: a row for one form alone, such as "493_fire", is not enough.
bool has_Look(int num) {
    return get_Looks().contains(std::to_string(num));
}

design get_Design(const clip_name& name) {
    const auto& looks = get_Looks();
    // Number 15000 borrows the look of 150 but keeps its own number in the profile below.
    const std::string number = std::to_string(name.num == 15000 ? 150 : name.num);
    // The row of the form comes first, then that of the number, then an empty design.
    // "critter_003_m" without a row "3_m" looks like "3".
    auto found = looks.find(number + name.form);
    if (found == looks.end())
        found = looks.find(number);
    design how = found == looks.end() ? design() : found->second;
    // The profile serves to ask for types and height. Number, mega and form have to be set before
    // get_Critter_Info is called with it.
    profile_critter who;
    who.num = name.num;
    who.megaEvolve = name.isMega;
    who.megaWhich = name.form == "_m_2" ? 2 : 1;
    // These forms are told apart by number: "_2" gives 2, past the underscore, and an empty form
    // 0.
    if (name.num == 201 || name.num == 351 || name.num == 555 || name.num == 681)
        who.form = name.form.empty() ? 0 : std::atoi(name.form.c_str() + 1);
    if (name.form == "_t")
        who.set_HeldItem(84);
    // May not be there yet; then the profile is used as it was set up here, and without a height
    // px keeps the value it has.
    if (utilities::CRITTER_INFO_UTILITY)
        utilities::CRITTER_INFO_UTILITY->get_Critter_Info(who, {.nameCost = true});
    how.types = who.get_Type_List();
    // One species takes the type of the plate that it holds.
    for (int type = GRASS; name.num == 493 && type <= FAIRY; ++type) {
        // Type names are brought to the spelling of the suffixes, so "Fire" becomes "_fire". The
        // number stands in the loop condition, so other critters skip the search.
        std::string word = "_" + get_Type_Name(type);
        word[1] = static_cast<char>(std::tolower(word[1]));
        if (word == name.form)
            how.types = {type};
    }
    if (who.base_Height > 0)
        how.px = get_Height_On_Map(name.num, who.base_Height);
    how.isMega = name.isMega;
    how.charge = name.charge;
    return how;
}

std::shared_ptr<const clip_art> make_Critter_Clip(const std::string& name, const design& how, variant which) {
    auto made = std::make_shared<creature>(how, which);
    const room needed = get_Room(*made);
    // The middle of the room is where the critter is.
    const point middle = needed.whole.middle();
    // Moves a box so that the middle lies at 0, and widens it all round. With the middle at x 30
    // and a margin of 4, a box at x 10 of width 40 becomes one at x -24 of width 48.
    const auto around_Middle = [middle](const rect& box, double margin) {
        return rect{box.x - middle.x - margin, box.y - middle.y - margin, box.width + 2 * margin,
                    box.height + 2 * margin};
    };

    /// Views are worked out when the first of their moments is drawn, which any thread may do.
    struct views {
        std::shared_ptr<const creature> from;
        std::array<std::unique_ptr<posed_view>, 3> posed;
        // One flag for each view, so that drawing the front does not work out the others. Three
        // are enough because right is left mirrored.
        std::array<std::once_flag, 3> isPosed;
        const posed_view& get(view which) {
            const auto i = static_cast<std::size_t>(which);
            // Threads that ask for the same view wait until it is made. If making it throws, the
            // flag stays open and the next call tries again.
            std::call_once(isPosed[i], [&] { posed[i] = std::make_unique<posed_view>(*from, which); });
            return *posed[i];
        }
    };
    // Held by shared pointer as flags can be neither copied nor moved. Each picture keeps a copy
    // of draw, and with it the creature, for as long as it lives.
    const auto seen = std::make_shared<views>();
    seen->from = std::move(made);

    const auto draw = [seen, middle](view from, bool isMirrored, double phase) {
        drawing all;
        // Brings the middle to 0 and, if mirrored, turns x about it: a point 5 to the right of the
        // middle lands at -5 instead of 5. The pop below must match this push.
        all.push({isMirrored ? -1.0 : 1.0, 0, 0, 1, isMirrored ? middle.x : -middle.x, -middle.y});
        const drawing walk = seen->get(from).draw(phase);
        all.acts.insert(all.acts.end(), walk.acts.begin(), walk.acts.end());
        all.pop();
        return all;
    };
    struct segment {
        const char* label;
        int first;
        int last;
        view from;
        bool isMirrored;
    };
    // First and last frame both count. The segments have to join without gaps and end at 65, the
    // number of frames, since pages are simply appended in this order.
    constexpr segment segments[] = {{"front", 1, 17, view::front, false},
                                    {"left", 18, 33, view::left, false},
                                    {"back", 34, 49, view::back, false},
                                    {"right", 50, 65, view::left, true}};
    auto art = std::make_shared<clip_art>();
    art->name = name;
    art->frames = 65;
    // Before the first frame stands all that is drawn of the front: pictures that have to fit somewhere ask for it.
    art->bodies.emplace_back(0, around_Middle(needed.drawn[static_cast<std::size_t>(view::front)], 0));
    art_item flipbook;
    for (const segment& s : segments) {
        art->labels[s.first] = s.label;
        // Each direction goes round in itself until the critter is sent another way.
        art->actions[s.last] = [label = std::string(s.label)](clip& c) { c.play_From(label); };
        art->bodies.emplace_back(s.first, around_Middle(needed.get(s.from), 0));
        // Limbs and lines reach a little over the body.
        const rect drawn =
            around_Middle(needed.drawn[static_cast<std::size_t>(s.from)], 0.12 * needed.whole.height + 4);
        std::vector<std::shared_ptr<drawn_picture>> walk;
        // One less than the frames, because the last one repeats the first: 16 moments for the
        // front, 15 for each other direction. The phase runs from 0 to just under 1, as 1 would be
        // 0 again.
        const int moments = s.last - s.first;
        for (int i = 0; i < moments; ++i)
            walk.push_back(std::make_shared<drawn_picture>(
                drawn, [draw, s, i, moments] { return draw(s.from, s.isMirrored, 1.0 * i / moments); }));
        // The pages form a ring: the first has the last one before it, so the walk has no seam.
        for (std::size_t i = 0; i < walk.size(); ++i)
            walk[i]->pageBefore = walk[i > 0 ? i - 1 : walk.size() - 1];
        flipbook.pages.insert(flipbook.pages.end(), walk.begin(), walk.end());
        // The last frame is the first again, and sends the clip there.
        flipbook.pages.push_back(walk.front());
    }
    flipbook.drawn = flipbook.pages.front();
    art->items.push_back(std::move(flipbook));
    return art;
}

namespace {

/// A shadow moves inside a clip that only says which way: the inner one plays on by itself.
std::shared_ptr<const clip_art> wrap_Shadow(const std::string& name, std::shared_ptr<const clip_art> inner, int num,
                                            bool isPlain) {
    auto outer = std::make_shared<clip_art>();
    outer->name = name;
    outer->frames = inner->frames;
    outer->labels = inner->labels;
    outer->bodies = inner->bodies;
    // Only the plain form of these numbers repeats its outer segments; the rest stop on the last
    // frame while the inner clip plays on.
    const bool goesRound =
        isPlain && (num <= 151 || num == 243 || num == 244 || num == 245 || num == 494 || num == 1010 || num == 15000);
    // Two of them start a frame late.
    const int late = isPlain && (num == 249 || num == 250) ? 1 : 0;
    // Labels are sorted by frame, so a segment ends just before the next label and the last one
    // with the clip: front runs from 1 to 17, right from 50 to 65.
    for (auto it = inner->labels.begin(); it != inner->labels.end(); ++it) {
        const auto next = std::next(it);
        const int last = next == inner->labels.end() ? inner->frames : next->first - 1;
        // The clip is found by the name given to the item below; the two must stay the same.
        outer->actions[it->first + late] = [label = it->second](clip& c) { c.get_Clip("actual").play_From(label); };
        if (goesRound)
            outer->actions[last] = [label = it->second](clip& c) { c.play_From(label); };
        else
            outer->actions[last] = [](clip& c) { c.stop(); };
    }
    art_item actual;
    actual.name = "actual";
    // Moved only now, since the loop above still reads the labels and frames of inner.
    actual.inner = std::move(inner);
    outer->items.push_back(std::move(actual));
    return outer;
}

// Gives null for a name that read_Clip_Name turns down, which includes the names of all other
// clips.
std::shared_ptr<const clip_art> make_Clip(std::string_view text) {
    const std::optional<clip_name> name = read_Clip_Name(text);
    if (!name)
        return nullptr;
    auto art = make_Critter_Clip(std::string(text), get_Design(*name), name->which);
    return name->which == variant::shadow
               ? wrap_Shadow(std::string(text), std::move(art), name->num, name->form.empty())
               : art;
}

} // namespace

} // namespace painting

void add_Critter_Clips() {
    library::get().add_Maker(painting::make_Clip);
}
