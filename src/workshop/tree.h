#pragma once

#include "platform/clip.h"

#include <ostream>
#include <string>

/// Prints what is on the display list, one node a line: name, art, frame, text and place on the stage.
void print_Tree(const clip& root, std::ostream& out);

/// The class of an object by its own name.
std::string get_Class_Name(const node& what);
/// The names of the node and all that hold it, from the outside in.
std::string get_Path(const node& what);
std::string describe_Box(const rect& box);
