#pragma once

#include "painter/design.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct clip_art;

namespace painting {

/// What the name of a critter clip says, such as "critter_ss_006_m_2": a number, a variant, and a form.
struct clip_name {
    int num = 0;
    variant which = variant::regular;
    /// Mega pictures are both: a variant of their own colours and a form.
    bool isMega = false;
    /// "_m" or "_fire", or the letter of another face: scenes show an awake one as "critter_025b".
    std::string form;
    /// The type that it is charged with; "critter_025+4" is the regular one with fire round it.
    int charge = 0;
};

/// None for a text that is no name of a critter clip, or one of a critter that has no such picture.
std::optional<clip_name> read_Clip_Name(std::string_view name);
/// A number as it stands in those names, with at least three digits.
std::string get_Number_Text(int num);

/// The names of all critter clips of one kind, by number: "" for the regular ones, "s_" for shiny ones, "ss_" for
/// shadows.
std::vector<std::string> get_Clip_Names(const std::string& kind);

/// How the critter of that name looks: the row of its form, or else of its species.
design get_Design(const clip_name& name);

/// Whether somebody has said how the species looks; others are plain blobs.
bool has_Look(int num);

/// The clip of a design: four directions, each a walk of sixteen moments.
std::shared_ptr<const clip_art> make_Critter_Clip(const std::string& name, const design& how, variant which);

} // namespace painting

/// Makes all critters known to the library. Nothing is drawn before it is seen.
void add_Critter_Clips();
