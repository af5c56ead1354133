#pragma once

#include <functional>
#include <map>
#include <span>
#include <string>
#include <vector>

#include "engine/core/maths.h"
#include "engine/scene/scene_object.h"

class Partner;

constexpr double eyesFrame = 1 / 30.;                // seconds
constexpr const char* arena = "_miniBoss_SUN_MONK";  // wide and bare, once its boss is gone
constexpr engine::Vec2 centre{18, 13};               // of it

// Of its template: the host's scene may have given it a name of its own.
std::string sharedNameOf(const engine::SceneObject& object);

struct Sight {
  int first = 0, frames = 0;  // of all that look the same
};

// What the player of this process sees of a fight, from frame to frame.
class Eyes {
 public:
  // Whatever shows itself already is no part of the fight, unless `isAll`.
  explicit Eyes(bool isAll, bool seesHeroes = false);

  void look();  // after each frame
  // He was struck, and had seen nothing that could have told him so.
  void feelBlow();

  std::string told() const;  // to another player's process

 private:
  void note(const engine::SceneObject& object, const std::string& root);
  bool threatens(const engine::Component& part, const std::string& look) const;

  bool seesHeroes_;
  std::map<std::string, Sight> sights_;
  std::string places_;  // of creatures
  std::vector<engine::Ref<engine::SceneObject>> furniture_;
  std::vector<bool> threats_;  // by frame
  int frame_ = 0;
};

using Differences = std::map<std::string, std::string>;  // what, and how

// What the host saw otherwise than the guest, with how long and when.
Differences differences(const std::string& host, const std::string& guest);

// What may differ in which turn, as patterns; an empty one fits all.
struct Exception {
  const char *turn, *what, *why;
};

// One turn after another, played before a host and a guest.
class SharedShow {
 public:
  // What may differ in this one. Splashes and the like may in all of them.
  SharedShow(Partner& partner, std::span<const Exception> exceptions)
      : partner_(partner), exceptions_(exceptions) {}

  // By the variable ONLY, a pattern.
  static bool isWanted(const std::string& name);

  void end() const;  // throws if they saw different things

 protected:
  // What differs by chance does not do so twelve times.
  void repeat(const std::string& name, const std::function<Differences(int tries)>& turn);
  // Of all that is shared, only the heroes and the run's own stay.
  static void clear();

  Partner& partner_;

 private:
  bool mayDiffer(const std::string& turn, const std::string& what) const;

  std::span<const Exception> exceptions_;
  std::string faults_;
};
