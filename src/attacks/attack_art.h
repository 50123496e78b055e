#pragma once

/// Makes the clips that attacks show: "atk_", the number of the attack, and what the clip is for (shot, beam, field,
/// strike, bite, rider, cast, hit, bind, shield, stage, after). The row of the attack says what it looks like, its type
/// gives the colours. A drawing of that name among the files takes the place of the made one.
void add_Attack_Art();
