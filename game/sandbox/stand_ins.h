#pragma once

#include <vector>

#include "engine/core/component.h"
#include "game/items/forward.h"

// Moves its object by whatever device the first player uses, and swings what it holds.
class SandboxHero : public engine::Component {
 public:
  float speed = 3;  // cells a second
  std::vector<engine::Ref<engine::Sound>> blows;

  void physicsStep() override;
  void frame() override;
  void AttackEvent(float strength);  // the clip's moment at which the blade lands
  int blowsLanded = 0;

 private:
  engine::Vec2 aim();
};

// Walks from place to place, round whatever stands between them.
class SandboxWalker : public engine::Component {
 public:
  std::vector<engine::Vec2> places;

  void started() override;
  void frame() override;

 private:
  std::size_t next_ = 0;
};

// Hurts one monster after the other, so that hits, deaths and corpses can be watched.
class SandboxPit : public engine::Component {
 public:
  std::vector<engine::Ref<engine::SceneObject>> prey;  // templates
  float damage = 5;
  float pause = 0.7f;  // seconds between hits

  void started() override;

 private:
  engine::Routine feed();
};

// Puts things on its hero: all at once, or one after the other and round again.
class SandboxWardrobe : public engine::Component {
 public:
  std::vector<engine::Ref<SO_ItemEquip>> things;
  float pause = 0;  // seconds between two; 0: all at once

  void started() override;

 private:
  engine::Routine dress();
};
