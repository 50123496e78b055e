#pragma once

#include <string>

struct sockaddr;

/// An address as people write it; empty for the other end of a socket file.
std::string write_Address(const sockaddr& address);

/// Tells senders apart by their addresses; empty for a text that is none. People share an address of the old kind and
/// own many of the new kind, so of those only the first 48 bits count: one customer can have all that begin with them.
/// Of several addresses the last counts: a balancer puts its own word behind what it was told by whoever asked it.
std::string get_Sender(const std::string& told);
