/*
 * Plays one level from its start to its end by driving the real game tick by tick, and measures
 * how long a person would have needed. Each round either answers an open dialog or watches,
 * dodges, looks now and then, notes what is there and lets the game go on. A look takes one copy
 * of the foes, and the choices that follow in it work on that. What is learned about the level
 * goes into the caller's memory and so outlives the hand.
 */
#include "hand.h"

#include "beginner.h"
#include "campaign/level_utility.h"
#include "level/popups_learn_move.h"
#include "level/popups_lost.h"
#include "menus/screen_level_select.h"
#include "records/account.h"
#include "shell/messages.h"

// Story, style, memory and experience are kept as references, so they have to outlive the hand.
hand::hand(profile_story& whose, const style& way, memory& seen, const attack_experience& experience)
    : story(whose), how(way), known(seen), attacks(experience) {
    game.root.add_Child(root);
    game.listener = &root;
}

result hand::play(long mostUpdates, album* pictures) {
    account::playerProfile = &story;
    auto made = levelUtility::get_Level(&root);
    level = made.get();
    change_Screen(root, std::move(made));
    out.candies = static_cast<int>(level->myBattle.get_Candy_List().size());
    // Starts full, so that the first look comes at once.
    long sinceLook = how.lookEvery;
    while (root.get_Screen() == level) {
        // Ticks with a dialog open count as dialog time and not as updates, so they use up neither
        // the limit nor the patience below.
        if (level->get_Popup()) {
            answer_Dialog();
            game.tick();
            ++out.dialogTicks;
            continue;
        }
        if (level->get_Speed() != 4)
            level->change_Speed(4);
        // Ends at the limit or 8000 updates after the last progress, whichever is sooner: with a
        // limit of 100000 and progress at 20000, just after 28000.
        if (out.updates > std::min(mostUpdates, lastProgress + 8000)) {
            out.gaveUp = true;
            break;
        }
        // The eyes are quicker than the hand: at speed 1 it does one thing in 0.8 seconds.
        if (++ticks % 2 == 0)
            watch_Objects();
        // Six is even, so the objects have been watched in this same tick before anybody dodges.
        if (ticks % 6 == 0)
            dodge();
        if (sinceLook >= how.lookEvery) {
            look();
            sinceLook = 0;
            // A catch can open a dialog during the look. It is answered before the game goes on.
            if (level->get_Popup())
                continue;
        }
        remember();
        game.tick();
        // The tick may have ended the level and changed the screen, and then the pointer must not
        // be used any more.
        if (root.get_Screen() == level) {
            if (pictures && !story.playingTrainingLevel)
                pictures->look(game, *level, story.currentPlayingLevel);
            for (const critter* foe : level->myBattle.get_Enemy_List()) {
                // A new foe starts from its full life, so what it lost before it was first seen
                // counts too. Healing takes nothing away: 100, 70, 80, 60 makes 30 + 0 + 20 = 50.
                int& was = lives.try_emplace(foe, foe->totalLife).first->second;
                out.damage += std::max(0, was - foe->life);
                was = foe->life;
            }
        }
        sinceLook += 4;
        out.updates += 4;
        // Whoever has to get out of the way plays at speed 1.
        out.secondsFast += 4 / (objects.empty() ? 120.0 : 30.0);
    }
    out.won = !lost && !out.gaveUp;
    // Ten moves, ten switches, two catches and 60 dialog ticks make 10 + 3 + 3 + 2 = 18 seconds,
    // the same at both speeds.
    const double hands = out.moves * 1.0 + out.switches * 0.3 + out.catches * 1.5 + out.dialogTicks / 30.0;
    out.secondsFast += hands;
    out.secondsSlow = out.updates / 30.0 + hands;
    ++known.tries;
    known.bestWave = std::max(known.bestWave, out.wave);
    finish();
    return out;
}

void hand::remember() {
    out.wave = std::max(out.wave, level->get_Wave() ? level->get_Wave()->get_Current_Wave() : 0);
    out.waves = level->get_Wave() ? level->get_Wave()->get_Total_Waves() : 0;
    out.candiesLeft = static_cast<int>(
        std::ranges::count_if(level->myBattle.get_Candy_List(), [](const candy* one) { return !one->captured; }));
    for (const critter* foe : level->myBattle.get_Enemy_List()) {
        if (std::ranges::find(met, &foe->myProfile) != met.end())
            continue;
        // Each foe is noted once here. Standing ones get their weight in look instead, 0.2 each
        // time, so the longer they stand, the more their types count.
        met.push_back(&foe->myProfile);
        if (!foe->is_Still())
            known.types[get_Look(*foe)] += 1;
        (foe->is_Still() ? known.standing : known.walking) += 1;
        out.highestEnemy = std::max(out.highestEnemy, foe->myProfile.get_Level());
        out.lowestEnemy = std::min(out.lowestEnemy, foe->myProfile.get_Level());
    }
    if (met.size() > 400)
        met.erase(met.begin(), met.begin() + 200);
}

void hand::key(int code) {
    game.key_Down({.code = code});
    game.key_Up({.code = code});
}

void hand::answer_Dialog() {
    const screen_Popup* dialog = level->get_Popup();
    lost = lost || dynamic_cast<const popups_Lost*>(dialog);
    // Which attacks are worth their place is settled at home, where all can be learned again.
    const bool isFull = dynamic_cast<const popups_Replace_Move*>(dialog);
    // When an attack is to be replaced, no key is pressed until the dialog has reached that label.
    // Then Escape turns the new attack down.
    if (!isFull || dialog->get_BG()->get_Label() == "end_replace_move")
        key(isFull ? KEY_ESCAPE : KEY_ENTER);
}

void hand::look() {
    if (!level->is_Level_Playing())
        return;
    foes = level->myBattle.get_Enemy_List();
    double life = 0;
    bool isDuel = !foes.empty();
    for (const critter* foe : foes) {
        life += foe->life;
        isDuel = isDuel && foe->is_Still();
        if (foe->is_Still())
            known.types[get_Look(*foe)] += 0.2;
    }
    // Nothing that the party can do hurts them any more.
    if (!isDuel || life < leastLife - 1)
        lastProgress = out.updates;
    isDuelNow = isDuel;
    // Outside a duel this goes back to a huge number, so the first look at the next duel counts as
    // progress. With a least life of 500, 499.5 is no progress, but 498 is.
    leastLife = isDuel ? std::min(leastLife, life) : 1e12;
    // A slow average that moves by a fiftieth each look: from 10, a field of 20 foes leads to
    // 10.2. Duels and empty fields are left out, or they would pull it down.
    if (!foes.empty() && !isDuel)
        known.crowd += 0.02 * (static_cast<double>(foes.size()) - known.crowd);
    choose_Hunters();
    choose_Focus();
    int actions = 2;
    catch_Some();
    if (level->get_Popup())
        return;
    if (isBursting)
        return;
    place_Waiting();
    if (story.get_Story_Level() == 16)
        feed_Boss();
    if (story.get_Story_Level() == 7)
        stop_Ball();
    // At most two moves a look, and none after the first that finds nothing to do.
    for (; actions > 0 && move_One(); --actions) {
    }
    choose_Attacks();
    choose_Targets();
}

std::vector<critter_Tower*> hand::get_Ready() const {
    std::vector<critter_Tower*> found;
    for (critter_Tower* who : level->myBattle.get_Tower_List()) {
        if (who->alive)
            found.push_back(who);
    }
    return found;
}

void hand::finish() {
    // The pointer is dropped before its screen is replaced. After giving up, the level is still on
    // the screen, and this takes it off.
    level = nullptr;
    // The level select tells of new training levels.
    change_Screen(root, std::make_unique<screen_Level_Select_Intro>(&root));
    account::playerProfile = &story;
}

result play_Level(profile_story& story, const style& how, memory& known, const attack_experience& attacks,
                  long mostUpdates, album* pictures) {
    if (how.isBeginner)
        return beginner(story, how, known, attacks).play(mostUpdates, pictures);
    return hand(story, how, known, attacks).play(mostUpdates, pictures);
}
