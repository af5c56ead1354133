#pragma once

#include <vector>

#include "engine/core/component.h"
#include "game/camp/forward.h"
#include "game/combat/forward.h"
#include "game/items/forward.h"
#include "game/skills/level.h"

// Gives its hero everything that the camp can teach.
class SandboxHero : public engine::Component {
 public:
  void started() override;
};

// Fights the nearest visible enemy, without any tactics.
class SandboxFighter : public engine::Component {
 public:
  static constexpr int createdOrder = 0;

  float sight = 3.5f;
  float reach = 0.85f;  // stops at this distance
  int attack = 0;       // argument of Controller::Attack

  void created() override;
  void physicsStep() override;
};

// Walks from place to place, around obstacles.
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

// Equips its hero with items: all at once, or one after the other in a loop.
class SandboxWardrobe : public engine::Component {
 public:
  std::vector<engine::Ref<SO_ItemEquip>> things;
  float pause = 0;  // seconds between two items; 0: all at once

  void started() override;

 private:
  engine::Routine dress();
};

// Gives its creature one effect after the other, and heals it fully each time.
class SandboxPatient : public engine::Component {
 public:
  std::vector<engine::Ref<IEffect>> effects;
  float pause = 2;  // seconds between two effects

  void started() override;

 private:
  engine::Routine treat();
};

// Makes its creature use a skill again and again, without its price.
class SandboxCaster : public engine::Component {
 public:
  SkillLvl skill;
  float pause = 3;  // seconds before each use

  void started() override;
  void physicsStep() override;

 private:
  engine::Routine cast();
};

// Gives its hero companions without buying them.
class SandboxCompanions : public engine::Component {
 public:
  std::vector<Pets> kinds;

  void started() override;

 private:
  engine::Routine spread();
};

// Marks a place, and is invisible.
class TempXP_Bonus : public engine::Component {
 public:
  void created() override;
};
