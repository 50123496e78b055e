#pragma once

#include "battle/effects.h"

#include <functional>

/// Does one thing in its first update and ends. As an end effect it acts when a flight, a jump or a picture is over; as
/// a child it ends alone.
class effects_then : public effect_kind<effects_then, effects> {
public:
    effects_then(critter& host, std::function<void()> what) : effect_kind(host), act(std::move(what)) {}

    void run() override {
        if (removed)
            return;
        act();
        remove_Me(true);
    }

private:
    std::function<void()> act;
};
