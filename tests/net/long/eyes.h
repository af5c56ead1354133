#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/core/maths.h"
#include "engine/scene/scene_object.h"

constexpr double eyesFrame = 1 / 30.;  // seconds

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

// What the host saw otherwise than the guest, with how long and when.
std::map<std::string, std::string> differences(const std::string& host, const std::string& guest);
