#pragma once

/// The battle values of a critter that have stages.
enum battle_stat : int {
    STAT_ATTACK,
    STAT_DEFENSE,
    STAT_SPECIAL_ATTACK,
    STAT_SPECIAL_DEFENSE,
    STAT_SPEED,
    STAT_ACCURACY,
    STAT_EVASION,
    STAT_CRIT,
    NO_STAT
};
