#pragma once

#include <string>
#include <vector>

// Networks as in houses of their own, on this machine: in each a player reaches the server, and
// nobody else. Whoever is forked between two calls lives in the one that was entered last.
class Networks {
 public:
  static bool areAllowed();  // only the administrator may make some

  Networks();
  ~Networks();  // this process is back in its own
  Networks(const Networks&) = delete;
  Networks& operator=(const Networks&) = delete;

  void enterPlayers(int number);  // from 1 on, once each
  void enterServers();
  static std::string serverFor(int player);  // its address there

 private:
  int own_, servers_;
};
