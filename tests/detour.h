#pragma once

#include <memory>

// The simulated distance to the server.
struct Distance {
  int delay = 0;             // milliseconds, each way
  int lost = 0;              // in percent of the messages; the same ones in every run
  bool isElsewhere = false;  // in a network of its own (networks.h); without a delay
};

// A proxy on this machine that makes its server seem far away. It has another address than the
// server, but the same ports.
class Detour {
 public:
  static constexpr const char* address = "127.0.0.2";

  Detour(Distance distance, int webPort, int relayPort);
  ~Detour();

 private:
  struct Road;
  std::unique_ptr<Road> road_;
};
