#pragma once

#include <vector>

#include "engine/core/component.h"
#include "game/camp/forward.h"
#include "game/combat/forward.h"
#include "game/items/forward.h"
#include "game/skills/level.h"

// Its hero can do what the camp would teach him.
class SandboxHero : public engine::Component {
 public:
  void started() override;
};

// Fights the nearest enemy that it sees, without any cunning.
class SandboxFighter : public engine::Component {
 public:
  static constexpr int createdOrder = 0;

  float sight = 3.5f;
  float reach = 0.85f;  // it stops at this distance
  int attack = 0;       // what Controller::Attack takes

  void created() override;
  void physicsStep() override;
};

// Walks from place to place, round whatever stands between them.
class SandboxWalker : public engine::Component {
 public:
  static constexpr int createdOrder = 0;

  std::vector<engine::Vec2> places;

  void created() override;
  void started() override;
  void frame() override;

 private:
  std::size_t next_ = 0;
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

// Gives its creature one effect after the other, and each time all its life back.
class SandboxPatient : public engine::Component {
 public:
  std::vector<engine::Ref<IEffect>> effects;
  float pause = 2;  // seconds between two

  void started() override;

 private:
  engine::Routine treat();
};

// Lets its creature do what a skill does, again and again and for nothing.
class SandboxCaster : public engine::Component {
 public:
  SkillLvl skill;
  float pause = 3;  // seconds before each use

  void started() override;
  void physicsStep() override;

 private:
  engine::Routine cast();
};

// Brings its hero companions that he never paid for.
class SandboxCompanions : public engine::Component {
 public:
  std::vector<Pets> kinds;

  void started() override;

 private:
  engine::Routine spread();
};
