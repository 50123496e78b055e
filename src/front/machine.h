#pragma once

#include <string>

/// Gives the game all that this machine offers: sound, settings, passwords, network, clipboard and chance.
void start_Services(const std::string& soundFolder);
/// Lets go of it all again, once the game has ended.
void end_Services();
