/*
 * Turns a species number, a variant and an optional record into a clip that is ready to show. The
 * looks become a name made of prefix, number and form; that name is looked up with several
 * fallbacks, so odd looks still give a picture. The clip is then scaled to its height on the map
 * and set playing. Critters on the map and on buttons both take this path, and a button then fits
 * the result into its box and holds it still. Player pictures are named separately, by avatar,
 * action and direction.
 */
#include "battle/finder_graphic.h"

#include "battle/critter.h"
#include "catalogue/constants.h"
#include "catalogue/formulas.h"
#include "catalogue/utilities.h"
#include "painter/avatar_clips.h"
#include "painter/critter_clips.h"
#include "platform/library.h"
#include "platform/report.h"
#include "records/profile_critter.h"
#include "shell/rndm.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <string>

namespace {

// Item numbers, both ends included, that index the table below: item 126 is entry 2 and gives
// "_ground".
enum held_plate : int { FIRST_PLATE = 124, LAST_PLATE = 140 };

/// The form that a plate gives its holder, from the first plate on.
constexpr std::array plateForms = {"_dragon", "_dark",  "_ground", "_fighting", "_fire",    "_ice",
                                   "_bug",    "_steel", "_grass",  "_psychic",  "_fairy",   "_flying",
                                   "_water",  "_ghost", "_rock",   "_poison",   "_electric"};
// With a name too few, the last plate would read past the end of the table.
static_assert(plateForms.size() == LAST_PLATE - FIRST_PLATE + 1);

// Variants above TYPE_SHADOW get no prefix; `find_Art` marks them at the end of the name instead.
std::string get_Prefix(int variant) {
    return variant == TYPE_SHADOW ? "ss_" : variant == TYPE_SHINY ? "s_" : "";
}

/// What a record says of a picture.
struct look_wish {
    int form = 0;
    int gender = 0;
    int heldItem = 0;
    bool isMega = false;
    bool isSecondMega = false;

    look_wish() = default;
    explicit look_wish(const profile_critter& record)
        : form(record.form), gender(record.gender), heldItem(record.get_HeldItem()), isMega(record.megaEvolve),
          isSecondMega(record.megaWhich == 2) {}
};

// Mega evolution goes before anything the species asks for. Form 0 counts as no form, and a
// species without a case here ignores its form number.
std::string get_Form(int num, int variant, const look_wish& wish) {
    if (wish.isMega)
        return wish.isSecondMega ? "_m_2" : "_m";
    const std::string numbered = wish.form != 0 ? "_" + std::to_string(wish.form) : "";
    switch (num) {
    case 19:
        return variant == TYPE_SHINY || variant == TYPE_SHADOW ? "" : "_2";
    case 152:
        return "_2";
    case 201:
        // Drawn anew in each call, so a caller must keep the result: asking again may name another
        // picture.
        return numbered.empty() ? "_" + std::to_string(Rndm::integer(1, 11)) : numbered;
    case 493:
        return wish.heldItem >= FIRST_PLATE && wish.heldItem <= LAST_PLATE
                   ? plateForms[static_cast<std::size_t>(wish.heldItem - FIRST_PLATE)]
                   : "";
    case 668:
    case 678:
        return wish.gender == profile_critter::BOY ? "_m" : "_f";
    case 555:
        return numbered.empty() ? "_1" : numbered;
    case 351:
    case 681:
        return numbered;
    case 720:
        return numbered.empty() ? "" : "_t";
    default:
        return "";
    }
}

std::string get_Clip_Name(int num, int variant, const std::string& form) {
    return "critter_" + get_Prefix(variant) + painting::get_Number_Text(num) + form;
}

/// The room that a picture takes from the front, with the wisps of a charge that the rules leave out of its body.
rect get_Drawn_Box(const clip& picture) {
    const auto& bodies = picture.get_Art()->bodies;
    return bodies.empty() ? picture.get_Bounds() : picture.get_Matrix().apply(bodies.front().second);
}

/// The clip of that name, or else the plain one of the number, or else a shape that stands for any critter.
std::shared_ptr<const clip_art> find_Art(int num, int variant, const std::string& form) {
    const std::string wanted = get_Clip_Name(num, variant, form);
    // Variant TYPE_SHADOW + 3 asks for the name with "+3" first and then for the same name without
    // it.
    if (variant > TYPE_SHADOW) {
        if (auto art = library::get().find(wanted + "+" + std::to_string(variant - TYPE_SHADOW)))
            return art;
    }
    if (auto art = library::get().find(wanted))
        return art;
    report_Once("there is no clip \"" + wanted + "\"; the plain one stands in");
    // The form is given up before the variant: all four endings are tried with the wanted variant,
    // then with the normal one and last with the shadow one.
    for (const int other : {variant, static_cast<int>(TYPE_NORMAL), static_cast<int>(TYPE_SHADOW)}) {
        for (const char* plain : {"", "_1", "_2", "_f"}) {
            if (auto art = library::get().find(get_Clip_Name(num, other, plain)))
                return art;
        }
    }
    // Made when it is first needed and shared by all later calls.
    static const std::shared_ptr<const clip_art> anybody =
        painting::make_Critter_Clip("critter", {}, painting::variant::regular);
    return anybody;
}

} // namespace

std::unique_ptr<clip> finder_Graphic::get_Graphic_By_Num(int who, const clip* reference, int shiny,
                                                         const profile_critter* extra) {
    look_wish wish = extra ? look_wish(*extra) : look_wish();
    std::string form = get_Form(who, shiny, wish);
    // Whoever looks like another lends it form and mega evolution, but that one may have no such picture.
    if (extra && extra->num != who && !library::get().find(get_Clip_Name(who, shiny, form))) {
        // Gender and held item stay as they are and still shape the second name. The height below
        // is reckoned with the reset values too.
        wish.form = 0;
        wish.isMega = false;
        form = get_Form(who, shiny, wish);
    }
    auto made = std::make_unique<clip>(find_Art(who, shiny, form));
    if (reference) {
        made->glows = reference->glows;
        made->colour = reference->colour;
    }

    // A new record, because `extra` may be of another species: the height must be that of the one
    // who is drawn.
    profile_critter measured;
    measured.num = who;
    measured.set_HeldItem(wish.heldItem);
    measured.megaEvolve = wish.isMega;
    measured.form = wish.form;
    if (utilities::CRITTER_INFO_UTILITY)
        utilities::CRITTER_INFO_UTILITY->get_Critter_Info(measured, {.nameCost = true});
    // The height is taken in this one pose, before the clip plays. If it is 80 there and should be
    // 60 on the map, the scale becomes 0.75; a height of 0 leaves the scale alone, as nothing can
    // be divided by it.
    made->stop_At("left");
    const double drawn = made->get_Height();
    if (drawn > 0)
        made->scaleX = made->scaleY = get_Height_On_Map(who, measured.base_Height) / drawn;
    made->play_From("front");
    if (clip* inner = made->find_Clip("actual"))
        inner->play_From("front");
    if (shiny > TYPE_SHADOW) {
        const int type = shiny - TYPE_SHADOW;
        // As wide for small ones as for large ones.
        constexpr double width = 40;
        // The scale of the clip acts on its glow as well, so it is divided out: at scale 0.5 the
        // width is set to 80 and shows as 40. This replaces glows taken from the reference, while
        // its colour stays.
        made->glows = {{get_Type_Color(type == SHADOW ? 0 : type), width / std::abs(made->scaleY), 4}};
    }
    return made;
}

std::unique_ptr<clip> finder_Graphic::get_Critter_Graphic(const critter& who) {
    const profile_critter& record = who.myProfile;
    // The number may differ from that of the record, which is handed on all the same for its form,
    // gender and item.
    const auto [number, variant] = record.get_Looks();
    return get_Graphic_By_Num(number, who.myGfx.get(), variant, &record);
}

std::unique_ptr<clip> finder_Graphic::get_UI_Critter_Graphic(double btnMaxHeight, double btnMaxWidth, int who,
                                                             int shiny, bool grow, const profile_critter* extra) {
    std::unique_ptr<clip> made = get_Graphic_By_Num(who, nullptr, shiny, extra);
    // Stopped before it is measured, so that the box belongs to the frame that is shown.
    made->stop_At(1);
    if (const rect drawn = get_Drawn_Box(*made); !drawn.empty()) {
        // The tighter side decides. A picture 100 wide and 50 high in a room of 60 by 40 could
        // take 0.8 by height but only 0.6 by width, so it gets 0.6. Without `grow`, a small
        // picture keeps its size.
        const double fit = std::min(btnMaxHeight / drawn.height, btnMaxWidth / drawn.width);
        if (grow || fit < 1) {
            made->scaleX *= fit;
            made->scaleY *= fit;
        }
    }
    // The inner clip was set playing on its own and would go on moving.
    if (clip* inner = made->find_Clip("actual"))
        inner->stop_At(1);
    return made;
}

std::unique_ptr<clip> finder_Graphic::get_Player_Graphic(int avatar, const std::string& direction, int action) {
    struct action_word {
        int code;
        const char* word;
    };
    // A headbutt is shown standing.
    constexpr action_word words[] = {{0, "stand_"},  {201, "stand_"}, {50, "walk_"},
                                     {200, "fish_"}, {2, "surf_"},    {1, "bike_"}};
    // An action that is not in the table adds no word to the name.
    const auto* word = std::ranges::find(words, action, &action_word::code);
    const bool isMirrored = direction == "right";
    auto made = new_Clip("char_" + get_Avatar_Name(avatar) + (word == std::end(words) ? "" : word->word) +
                         (isMirrored ? "left" : direction));
    // The right side is the left picture mirrored.
    if (isMirrored)
        made->scaleX = -1;
    return made;
}
