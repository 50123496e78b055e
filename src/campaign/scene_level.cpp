/*
 * Plays the scenes before and after story levels and checks their clips. The current frame is
 * compared with the last one acted on at each run, and a new frame's label may start music, a cry
 * or a spark, or end the music. The ending shares this and also runs the party picture, whose last
 * guest cries on landing. Keys such as "3_start" choose the class and the clip, and also the
 * starting label where several scenes share a clip. The checks use the same tables as the playing
 * code, so both agree on which labels mean something.
 */
#include "campaign/scene_level.h"

#include "campaign/level_utility.h"
#include "painter/critter_clips.h"
#include "platform/library.h"
#include "records/account.h"
#include "shell/messages.h"

#include <algorithm>
#include <charconv>

namespace {

struct music_cue {
    std::string_view label;
    const char* sound;
};
// A label ending in "Music" needs a row here, or check_Scenes reports it; "endMusic" is handled
// apart.
constexpr music_cue musicCues[] = {
    {"trail1Music", "music_trail_theme"},
    {"trail2Music", "music_trail_theme"},
    {"gymMysteriousMusic", "music_gym_mysterious"},
    {"championMusic", "music_champion_battle"},
    {"villainMusic", "music_villain_encounter"},
    {"scienceLabMusic", "music_lab_theme"},
    {"grottoMusic", "music_forest_cave_theme"},
    {"woodlandMusic", "music_forest_cave_theme"},
    {"cottageMusic", "music_house_theme"},
    {"homeTownMusic", "music_home_town"},
    {"portCityMusic", "music_port_city"},
    {"shipMusic", "music_ship_theme"},
    {"stoneCityMusic", "music_stone_city"},
    {"victoryMusic", "music_victory"},
    {"evolveMusic", "evolveMusic"},
    {"evolveDoneMusic", "evolveDoneMusic"},
};

/// The critters whose cries can be heard in a scene.
constexpr std::string_view cries[] = {"001", "015", "019", "025", "041", "050",
                                      "129", "130", "131", "172", "256", "491"};

// Compares text, so the zeros in front matter: "025" is found, "25" is not.
bool can_Cry(std::string_view species) {
    return std::ranges::find(cries, species) != std::end(cries);
}

void cry(_obj& scene, std::string_view species) {
    if (can_Cry(species))
        play_Sound(scene, "cry_" + std::string(species), "levelEffect", SOUND_EFFECT_TYPE);
}

} // namespace

void scene_level_intros::init() {
    screen_MovieScene::init();
    levelUtility::expect_Level(*myBG);
    // Has to follow the base init, which sets the starting frame and stops all sound; music
    // started earlier would be cut off at once.
    follow_Label();
}

void scene_level_intros::run_Screen() {
    // A scene that does not rest at its end must not begin anew.
    if (myBG->get_Frame() == myBG->get_Total_Frames())
        myBG->stop();
    // A label acts once on arrival. Without this test a scene resting on a music label would start
    // the track again at each run.
    if (myBG->get_Frame() != followed)
        follow_Label();
}

void scene_level_intros::follow_Label() {
    followed = myBG->get_Frame();
    const auto& labels = myBG->get_Art()->labels;
    const auto here = labels.find(myBG->get_Frame());
    if (here == labels.end())
        return;
    const std::string_view label = here->second;
    if (label == "endMusic") {
        stop_Sound(*this);
    } else if (label == "attackSpark") {
        play_Sound(*this, "sound_spark", "levelEffect", SOUND_EFFECT_TYPE);
    } else if (label.starts_with("cry")) {
        // "cry025" hands on "025".
        cry(*this, label.substr(3));
    } else if (const auto cue = std::ranges::find(musicCues, label, &music_cue::label); cue != std::end(musicCues)) {
        // The old track ends first, so that two never play over each other.
        stop_Sound(*this);
        play_Sound(*this, cue->sound, "levelMusic", SOUND_MUSIC_TYPE, 10);
    }
}

void scene_level_intros::end_MovieScene() {
    auto next = get_Next_Screen();
    stop_Sound(*this);
    change_Screen(*this, std::move(next));
}

int scene_level_intros::get_My_Progress() {
    // With level 5 attempted, the scenes before levels 1 to 5 offer the skip button, and the one
    // before level 6 does not.
    return account::playerProfile->get_Level_Attempted();
}

std::unique_ptr<gameObj_Screen> scene_level_intros::get_Next_Screen() {
    return get_Level_Screen(*this);
}

void scene_level_ending::init() {
    // No level follows, so there is no map to be drawn ahead.
    screen_MovieScene::init();
    follow_Label();
    // Built only now because it needs the clip at its starting frame. It moves through later
    // frames by itself, and their labels stay silent, as follow_Label is not called meanwhile.
    // run_Screen uses the party without a test, so init must come first.
    party.emplace(*myBG, *account::playerProfile);
}

void scene_level_ending::run_Screen() {
    scene_level_intros::run_Screen();
    if (const int last = party->run())
        cry(*this, painting::get_Number_Text(last));
}

std::unique_ptr<gameObj_Screen> scene_level_ending::get_Next_Screen() {
    return get_Level_Select_Screen(*this);
}

namespace {

/// Two levels share one clip, in which each scene begins at a label like its key.
std::string get_Scene_Clip(int level, bool isStart) {
    // Level 3 gives "cutscene_3_intro" and "cutscene_3_end"; levels 18 and 19 give the same name
    // for both moments.
    const bool isShared = level == 18 || level == 19;
    return isShared ? "cutscene_temp" : "cutscene_" + std::to_string(level) + (isStart ? "_intro" : "_end");
}

/// Wherever a scene rests, a button has to lead on.
void check_Rests(fault_list& faults, const std::string& name, const std::shared_ptr<const clip_art>& art) {
    clip scene(art);
    // A button can be in the clip and still be absent from this frame, so being found is not
    // enough.
    const auto is_There = [&scene](const char* button) {
        const node* const found = scene.find(button);
        return found && found->is_On_Frame();
    };
    for (int frame = 1; frame <= scene.get_Total_Frames(); ++frame) {
        scene.play_From(frame);
        if (!scene.is_Playing() && !is_There("btn_next") && !is_There("btn_end"))
            faults.add(name, "rests on frame " + std::to_string(frame) + ", and neither btn_next nor btn_end leads on");
    }
}

} // namespace

void movieSceneUtility::expect_Intro(clip& screen) {
    const int level = account::playerProfile->currentPlayingLevel;
    clip& scene = screen.add_Child(new_Clip(get_Scene_Clip(level, true)));
    scene.stop();
    // In a shared clip this picks the right scene; a clip without the label stays where it was
    // stopped.
    if (const std::string beginning = std::to_string(level) + "_start"; scene.has_Label(beginning))
        scene.stop_At(beginning);
    scene.visible = false;
    scene.isExpected = true;
}

std::unique_ptr<screen_MovieScene> movieSceneUtility::get_Scene(std::string_view which, _obj* whichParent) {
    int level = 0;
    // For "12_end" this reads 12 and leaves "_end". Without digits, or with a number too large for
    // an int, level stays 0 and the key is refused below.
    const auto rest = std::from_chars(which.data(), which.data() + which.size(), level).ptr;
    const std::string_view moment(rest, static_cast<std::size_t>(which.data() + which.size() - rest));
    const bool isStart = moment == "_start";
    // Each scene has just one key: "03_end" is refused for its leading zero, and "3_ending"
    // because the whole rest has to match.
    if (which.starts_with('0') || level < 1 || level > account::TOTAL_LEVELS || (!isStart && moment != "_end"))
        return nullptr;
    const std::string clipName = get_Scene_Clip(level, isStart);
    if (isStart)
        return std::make_unique<scene_level_intros>(whichParent, clipName, std::string(which));
    return std::make_unique<scene_level_ending>(whichParent, clipName, std::string(which));
}

void check_Scenes(fault_list& faults) {
    for (int level = 1; level <= levelUtility::count_Levels(false); ++level) {
        for (const bool isStart : {true, false}) {
            const std::string name = get_Scene_Clip(level, isStart);
            check_Clip(faults, name, {"btn_end", "btn_skip"});
            const auto art = library::get().find(name);
            // Without a clip there are no frames or labels to look through.
            if (!art)
                continue;
            check_Rests(faults, name, art);
            for (const auto& [frame, label] : art->labels) {
                // Other labels pass unreported, such as "18_start", which only marks where a scene
                // begins.
                const bool isMusic = label.ends_with("Music") && label != "endMusic";
                if ((isMusic && std::ranges::find(musicCues, label, &music_cue::label) == std::end(musicCues)) ||
                    (label.starts_with("cry") && !can_Cry(label.substr(3))))
                    faults.add(name, "nothing plays at the label \"" + label + "\"");
            }
        }
    }
}
