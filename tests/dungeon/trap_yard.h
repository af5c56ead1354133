#pragma once

#include "game/combat/effects/effect_asset.h"
#include "tests/dungeon/cellar.h"

// The cellar at depth 10, for tests of traps and zones.
class TrapYard : public Cellar {
 protected:
  static constexpr engine::Vec2 middle{10, 10};

  void SetUp() override {
    Cellar::SetUp();
    run.curDungLvl = 10;
  }

  // A monster that stands still, with 100 health and no armour.
  engine::Ref<Creature> goblin(engine::Vec2 at = middle) {
    const auto ai = monster("GoblinSwordsman", at);
    ai->_enableAI = ai->autoAddToGM = false;
    const auto mob = ai->get<Mob>();
    mob->Init();
    mob->hpMax = mob->HP = 100;
    mob->hp_reg = 0;
    return mob;
  }

  template <class T>
  static T& zone(float radius = 0.5f, engine::Vec2 at = middle) {
    const auto object = engine::createObject("zone");
    object->position(at);
    auto& circle = object->add<engine::CircleCollider>();
    circle.radius(radius);
    circle.isTrigger(true);
    return object->add<T>();
  }

  void move(const engine::Ref<Creature>& creature, engine::Vec2 to) {
    creature->object().position(to);
    pass(0.06);
  }

  template <class T = Debuff>
  static engine::Ref<T> effect(const char* name) {
    return engine::resources::find<T>(name);
  }
};
