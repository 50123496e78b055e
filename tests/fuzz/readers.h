#pragma once

#include <string_view>

// What the fuzzers throw at the readers, and what the tests throw again. Both end the program when a reader takes what
// it should have refused.

/// A reply of the save service, read by the game.
void read_Reply(std::string_view body);
/// A save request of the game, read and stored by the service.
void read_Request(std::string_view body);
