#pragma once

/// Makes the clips that have a frame for each attack or ability and show its name or description: "attack_name",
/// "attack_text", "ability_text", and the buttons "attack_row" and "ability_row". Those that end in "_slim" take less
/// room. Their last frame is "empty".
void add_Text_Clips();
