#pragma once

#include <string>
#include <vector>

// Simulates separate home networks on this machine. Players can reach the server from them, but not
// each other. A forked process stays in the network that was entered last.
class Networks {
 public:
  static bool areAllowed();  // creating networks needs root

  Networks();
  ~Networks();  // returns this process to its original network
  Networks(const Networks&) = delete;
  Networks& operator=(const Networks&) = delete;

  void enterPlayers(int number);  // from 1 on, each only once
  void enterServers();
  static std::string serverFor(int player);  // the server's address for this player

 private:
  int own_, servers_;
};
