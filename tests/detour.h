#pragma once

#include <memory>

// How far away the server is.
struct Distance {
  int delay = 0;             // milliseconds, each way
  int lost = 0;              // of a hundred messages; which ones does not depend on luck
  bool isElsewhere = false;  // in another network (networks.h); has no delay yet
};

// A way to a server of this machine that makes it a distant one. It begins at another address, with
// the same ports.
class Detour {
 public:
  static constexpr const char* address = "127.0.0.2";

  Detour(Distance distance, int webPort, int relayPort);
  ~Detour();

 private:
  struct Road;
  std::unique_ptr<Road> road_;
};
