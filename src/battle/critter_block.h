#pragma once

#include "platform/geometry.h"

/// What a party critter tells its panel.
class _critter_block {
public:
    virtual void run() = 0;
    /// On the bench, on the field or fainted.
    virtual void set_BG() = 0;
    virtual void set_Attacks() = 0;
    virtual void reset_Graphic(bool useTransform) = 0;
    virtual void update_Gender(bool useTransform) = 0;
    virtual void update_ExpBar() = 0;
    virtual void update_Life_Bar() = 0;
    virtual void update_Lvl() = 0;
    virtual void update_Held_Item() = 0;
    /// Where on the stage its texts hop out.
    virtual point get_Text_Place() const = 0;

protected:
    ~_critter_block() = default;
};
