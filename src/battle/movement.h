#pragma once

#include "battle/effects.h"

/// Hangs one picture into another. It is not scaled like that.
void add_In_Own_Size(clip& carrier, clip& rider);

/// These move the picture inside its critter, or the look of it. Several may act at once: each takes back its own
/// share.

/// Bobs up and down. With the key "draw_attention" everybody aims at the critter first.
class effects_Jump : public effect_kind<effects_Jump, effects> {
public:
    explicit effects_Jump(critter& host, int speed = 10, int counterEnd = 2, int initialBoost = -1);

    void init() override;
    void run() override;

protected:
    void do_At_Remove() override;

private:
    void move(double up);

    int jumpSpeed;
    int jumpCounter = 0;
    int jumpCounterEnd;
    int initialBoost;
    double moved = 0;
};

/// One high jump; what is given jumps along.
class effects_High_Jump : public effect_kind<effects_High_Jump, effects> {
public:
    explicit effects_High_Jump(critter& host, int speed = 20, std::unique_ptr<clip> rider = nullptr);
    ~effects_High_Jump() override;

    void init() override;
    void run() override;

protected:
    void do_At_Remove() override;

private:
    int jumpSpeed;
    int originalJumpSpeed;
    double moved = 0;
    std::unique_ptr<clip> addGfx;
};

/// Carries its critter round in a lying eight.
class effects_Infinity_Movement : public effect_kind<effects_Infinity_Movement, effects> {
public:
    explicit effects_Infinity_Movement(critter& host);

    double time = 0;

    void init() override;
    void run() override;

protected:
    void do_At_Remove() override;

private:
    /// Its spot, also when it has just been moved to another; without one, where it began.
    point get_Middle() const;

    point originPoint;
};

/// To the side and back in turn, for so many updates.
class effects_Quick_Shake : public effect_kind<effects_Quick_Shake, effects> {
public:
    explicit effects_Quick_Shake(critter& host, int endStep = 1, double speed = 6, bool vertical = false,
                                 bool oppositeDir = false);

    double speed;

    void init() override;
    void run() override;

protected:
    void do_At_Remove() override;

private:
    void move();

    int endStep;
    bool vertical;
    bool oppositeDir;
    double moved = 0;
    std::string oldDir;
};

/// Shows its critter at another size, times its own.
class effects_scale_critter : public effect_kind<effects_scale_critter, effects> {
public:
    effects_scale_critter(critter& host, double scale, int endStep = -1);

    void init() override;
    void run() override;

protected:
    void do_At_Remove() override;

private:
    double newScale;
    int endStep;
};

/// Its critter is out of sight and uses no attack.
class effects_hide_critter : public effect_kind<effects_hide_critter, effects> {
public:
    explicit effects_hide_critter(critter& host);

    void init() override;
    void run() override;

protected:
    void do_At_Remove() override;

private:
    void show(bool shown);
};

/// A light round the picture.
class effects_Glow : public effect_kind<effects_Glow, effects> {
public:
    effects_Glow(critter& host, rgb colour);

    rgb whichColor;

    void init() override;

protected:
    void do_At_Remove() override;
};

/// Its critter lets go of its candy and takes no other.
class effects_drop_candy : public effect_kind<effects_drop_candy, effects> {
public:
    explicit effects_drop_candy(critter& host);

    void init() override;

protected:
    void do_At_Remove() override;
};

/// An attack has turned the critter round; none does so again.
class effects_TurnedAround : public effect_kind<effects_TurnedAround, effects> {
public:
    explicit effects_TurnedAround(critter& host);
};

/// The critter was startled once; it does not fall for that again.
class effects_fake_out : public effect_kind<effects_fake_out, effects> {
public:
    explicit effects_fake_out(critter& host);
};
