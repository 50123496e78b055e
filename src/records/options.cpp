#include "records/options.h"

#include "platform/services.h"
#include "records/account.h"

void save_Options() {
    settings_store& store = *get_Services().settings;
    store.set("MusicVolume", account::MUSIC_VOLUME);
    store.set("EffectVolume", account::EFFECTS_VOLUME);
    store.set("ShowBattleText", account::SHOW_BATTLE_TEXT);
    store.flush();
}
