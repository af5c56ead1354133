#pragma once

#include <chrono>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/scene/game.h"
#include "tests/detour.h"

// One of several games that run frame by frame in step, each in its own process, so that no game's
// clock runs ahead. Only the network works in real time, so messages arrive some frames later.
class Partner {
 public:
  static inline Partner* present = nullptr;  // null: this process has no party

  const int number;   // of this partner, from 0 on
  double pause = 16;  // real milliseconds per frame; below 16, the game runs faster than the server
  std::function<void()> afterFrame;

  // All waiting times are in seconds of game time. Waiting too long fails the test.
  void frame();
  void stall(double seconds);  // pauses only this game, as if its disk were slow
  void stallUntil(int partner, const std::string& where);  // until that partner has got there
  void stallUntil(const std::string& where);               // until all others have met there
  void run(double seconds);
  void until(const std::string& what, const std::function<bool()>& happened, double patience = 60);

  // Waits until all remaining partners get to the same point. All must pass the same text.
  void meet(const std::string& where, const std::string& text = "");
  // The same for different texts. Returns them by partner number.
  std::map<int, std::string> exchange(const std::string& where, const std::string& text,
                                      double patience = 60);
  bool isGone(int partner) const { return gone_.contains(partner); }

  // Kills this process, as a power cut would. The others keep playing.
  [[noreturn]] void die();
  void killServer();  // for all partners

 private:
  friend std::string playInStep(const engine::GameOptions&,
                                const std::vector<std::function<void(Partner&)>>&, const Distance&);
  Partner(engine::Game& game, int number, int count, int line, bool isNear)
      : number(number), game_(game), count_(count), line_(line), isNear_(isNear) {}
  void waitForServer();
  void endFrame(std::chrono::steady_clock::time_point begun, bool hangs = false);
  void tell(char what, const std::string& where = "", const std::string& text = "");
  bool haveAllSaid(const std::string& where);

  engine::Game& game_;
  int count_, line_;  // count_: partners; line_: socket to the process that counts the frames
  bool isNear_;       // whether the server is near
  int asked_ = 0;     // frames since a receipt was requested from the server; 0: not requested
  std::set<int> gone_;
  std::map<std::string, std::map<int, std::string>> said_;  // by meeting point and partner
};

// Runs each part in a game of its own. The first failure ends all. Returns the faults, if any.
std::string playInStep(const engine::GameOptions& options,
                       const std::vector<std::function<void(Partner&)>>& parts,
                       const Distance& distance = {});
