#pragma once

#include "maps/lines.h"
#include "maps/scenery.h"

#include <string>
#include <string_view>
#include <vector>

/// A map as its author writes it: what is where. docs/maps.md tells how.
struct map_source {
    struct leg {
        std::string direction; // "left", "right", "front", "back"
        double length = 0;
    };
    struct path {
        std::string name;
        point start;
        std::vector<leg> legs;
        /// Walkers leave at its far end; else they turn there and come back.
        bool isThrough = false;
        bool hasRoad = true;
        /// How far in from the edge its gate stands, where the level opens with that edge out of sight.
        double gateIn = 0;
        /// What lies on the road: empty for trodden earth, "paved", "boards" or "rails".
        std::string surface;

        /// The corners, the start first.
        line get_Points() const;
    };
    struct spot {
        point at;
        std::string type; // empty for anyone, or "rock", "grass", "flying", "water"
    };
    /// A closed shore line, or the line of a river with its width.
    struct water {
        line way;
        double width = 0;
    };
    /// A closed piece of another ground, or of wood.
    struct area {
        std::string kind;
        line outline;
    };
    /// High ground; the outline is its foot.
    struct plateau {
        double height = 0;
        line foot;
    };
    /// "fence", "hedge" or "wall" along a line.
    struct barrier {
        std::string kind;
        line way;
    };
    struct thing {
        std::string kind;
        point at;
        double scale = 1;
        /// Where the map names it; 0 for what grows by itself.
        int written = 0;
    };

    double width = 800;
    double height = 580;
    std::string land = "meadow";
    std::string light = "day";
    /// For the pictures of scenes: how much of it, from its upper edge, is sky. What is near its foot is far away.
    double sky = 0;
    unsigned seed = 1;
    /// How thickly the painter plants the free ground, 1 being usual.
    double growth = 1;
    /// What grows by itself, each as often as it is named, and how large; empty for the usual mixture.
    std::vector<std::string> plants;
    double plantSize = 1;

    std::vector<path> paths;
    /// Narrow roads that nobody walks.
    std::vector<path> lanes;
    std::vector<spot> spots;
    std::vector<point> candies;
    std::vector<water> waters;
    /// The foot of each cliff; the high ground lies behind it.
    std::vector<line> cliffs;
    std::vector<plateau> plateaus;
    std::vector<area> grounds;
    std::vector<area> groves;
    std::vector<barrier> barriers;
    std::vector<thing> things;
    /// Places for people; the kind is figure and posture, such as "trainer_Stand_left".
    std::vector<thing> people;
};

/// Reads a map. A line that cannot be read, or that names what is not there, is left out and said in `faults`.
map_source read_Map(std::string_view text, const scenery& kit, std::vector<std::string>& faults);

/// The names of the walk points of a path, as the level reads them: path, index, way on and way back.
std::vector<std::string> get_Walk_Names(const map_source::path& path);
