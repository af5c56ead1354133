#pragma once

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"

using namespace engine;

// The reports from physics, in order: "trap entered hero".
inline std::vector<std::string> reported;

inline std::vector<std::string> readReports() { return std::exchange(reported, {}); }

class Ear : public Component {
 public:
  std::function<void(Collider&)> onEntered;

  void note(const char* what, Collider& other) {
    reported.push_back(object().name + " " + what + " " + other.object().name);
  }
  void triggerEntered(Collider& c) override {
    note("entered", c);
    if (onEntered) onEntered(c);
  }
  void triggerLeft(Collider& c) override { note("left", c); }
  void contactBegan(Collider& c) override { note("bumped", c); }
};

// Also gets the reports from each step inside a trigger.
class PatientEar : public Ear {
 public:
  void triggerStayed(Collider& c) override { note("felt", c); }
};

// Keeps its children when it is destroyed.
class Saviour : public Component {
 public:
  void destroyed() override {
    while (object().childCount()) object().child(0)->setParent({});
  }
};

enum class Solid : int { Yes, No };

struct Thing {
  std::string name;
  Vec2 at;
  float radius = 0.5f;
  Solid solid = Solid::Yes;
  bool moves = true;  // whether it has a body
  int layer = 0, group = 0;
};

Ref<SceneObject> make(const Thing& thing);
Ref<SceneObject> make(const Thing& thing, const Ref<SceneObject>& parent);
std::vector<std::string> names(const std::vector<Ref<Collider>>& found);

// A game in which each frame is one physics step. All layers collide.
class PhysicsTest : public testing::Test {
 protected:
  std::optional<Game> game{std::in_place, GameOptions{.headless = true, .frameSeconds = 0.02}};

  PhysicsTest() { reported.clear(); }
  void steps(int n) {
    for (int i = 0; i < n; ++i) game->frame();
  }
};
