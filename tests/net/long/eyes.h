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
constexpr const char* arena = "_miniBoss_SUN_MONK";  // large and empty once its boss is gone
constexpr engine::Vec2 centre{18, 13};               // of the arena

// The name of the object's template, because the host's scene may have another name for it.
std::string sharedNameOf(const engine::SceneObject& object);

struct Sight {
  int first = 0, frames = 0;  // of all frames with something that looks the same
};

// Records what this process's player sees of a fight in each frame.
class Eyes {
 public:
  // Ignores what is already visible at the start, unless `isAll`.
  explicit Eyes(bool isAll, bool seesHeroes = false);

  void look();  // must be called after each frame
  // Called when the player was hit. Counts as a fault if nothing visible has announced the hit.
  void feelBlow();

  std::string told() const;  // as text for another player's process

 private:
  void note(const engine::SceneObject& object, const std::string& root);
  bool threatens(const engine::Component& part, const std::string& look) const;

  bool seesHeroes_;
  std::map<std::string, Sight> sights_;
  std::string places_;  // of creatures
  std::vector<engine::Ref<engine::SceneObject>> furniture_;
  std::vector<bool> threats_;  // for each frame
  int frame_ = 0;
};

using Differences = std::map<std::string, std::string>;  // what differs, and how

// Returns what the host and the guest have seen differently, with times.
Differences differences(const std::string& host, const std::string& guest);

// Something that may differ in some turns. `turn` and `what` are patterns; empty matches all.
struct Exception {
  const char *turn, *what, *why;
};

// A series of turns in front of a host and a guest.
class SharedShow {
 public:
  // `exceptions`: what may differ in this show. Splashes and the like may always differ.
  SharedShow(Partner& partner, std::span<const Exception> exceptions)
      : partner_(partner), exceptions_(exceptions) {}

  // Whether the name matches the pattern in the environment variable ONLY.
  static bool isWanted(const std::string& name);

  void end() const;  // throws an exception if they saw different things

 protected:
  // Repeats a turn up to twelve times, because random differences don't appear each time.
  void repeat(const std::string& name, const std::function<Differences(int tries)>& turn);
  // Removes all shared objects except the heroes and the run's own.
  static void clear();

  Partner& partner_;

 private:
  bool mayDiffer(const std::string& turn, const std::string& what) const;

  std::span<const Exception> exceptions_;
  std::string faults_;
};
