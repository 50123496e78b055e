/*
 * Ties an effect worn by one critter to a handle kept elsewhere, through a shared pointer that is
 * emptied when the effect ends.
 */
#include "battle/held.h"

#include "battle/critter.h"
#include "battle/effects.h"

namespace {

/// The one place where the holder and the effect know each other, whichever ends first.
class effects_held : public effect_kind<effects_held, effects> {
public:
    effects_held(critter& host, std::shared_ptr<effects*> known) : effect_kind(host), link(std::move(known)) {
        *link = this;
    }
    ~effects_held() override { *link = nullptr; }

protected:
    // Emptied already here, as an ended effect is freed only later.
    void do_At_Remove() override { *link = nullptr; }

private:
    std::shared_ptr<effects*> link;
};

} // namespace

// The shared pointer comes first: the effect writes itself into it when made.
held::held(critter& who, std::unique_ptr<effects> what) : worn(std::make_shared<effects*>(nullptr)) {
    auto root = std::make_unique<effects_held>(who, worn);
    root->add_Stacking_Effect(std::move(what));
    who.add_Effect(std::move(root));
}

void held::end() {
    if (is_On())
        (*worn)->remove_Me();
    worn.reset();
}
