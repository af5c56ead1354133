#pragma once

#include <chrono>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/scene/game.h"
#include "tests/detour.h"

// One of several games in processes of their own that go on together, frame by frame: nobody's
// time runs ahead of the others'. Only the network keeps the time of the wall; what one sends
// arrives some frames later.
class Partner {
 public:
  static inline Partner* present = nullptr;  // who plays in this process, if it has a party

  const int number;   // of the party, from 0 on
  double pause = 16;  // real milliseconds for each frame: less than 16 runs ahead of the server
  std::function<void()> afterFrame;

  // All that waits is counted in seconds of play. Whoever waits in vain fails the test.
  void frame();
  void stall(double seconds);  // as by a slow disk: his game stands still, and the others go on
  void stallUntil(int partner, const std::string& where);  // he has come there
  void stallUntil(const std::string& where);  // as one that hangs, until all others have met there
  void run(double seconds);
  void until(const std::string& what, const std::function<bool()>& happened, double patience = 60);

  // Comes to a point where everybody comes, or is gone; all must have the same text there.
  void meet(const std::string& where, const std::string& text = "");
  // The same, whatever they say. Answers it, by the number of who said it.
  std::map<int, std::string> exchange(const std::string& where, const std::string& text,
                                      double patience = 60);
  bool isGone(int partner) const { return gone_.contains(partner); }

  // As by a power cut. The others go on.
  [[noreturn]] void die();
  void killServer();  // everybody's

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
  int count_, line_;  // of partners; to the process that counts the frames
  bool isNear_;       // the server
  int asked_ = 0;     // frames ago, for a receipt of the server
  std::set<int> gone_;
  std::map<std::string, std::map<int, std::string>> said_;  // by the place where all meet
};

// Each part plays in a game of its own, and the first one that fails ends the party. The answer
// tells what went wrong: nothing, when all is well.
std::string playInStep(const engine::GameOptions& options,
                       const std::vector<std::function<void(Partner&)>>& parts,
                       const Distance& distance = {});
