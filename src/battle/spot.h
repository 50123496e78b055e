#pragma once

class clip;
class critter;
class node;
class profile_critter;

/// A place on the map where a critter can stand. The map's clip of that name is hidden, but still says where it is.
class spot {
public:
    /// The clip is named "spot_" + number, with a type behind that where only one may stand there: "spot_4_water".
    explicit spot(clip& shown);

    clip& gfx;
    critter* myCritter = nullptr;
    bool limited = false;
    int limitedType = 0;

    bool is_Full() const { return myCritter != nullptr; }
    /// True when a critter of these types may stand here.
    bool check_Limited(const profile_critter& who) const;
    bool isCollision(const node& what) const;
    int get_Spot_Number() const;

private:
    void set_Limited();
};
