#pragma once

#include "game/dungeon/usables/usable_object.h"
#include "tests/dungeon/cellar.h"

// The cellar, for tests in which the warrior walks up to objects and uses them.
class UseYard : public Cellar {
 protected:
  static constexpr engine::Vec2 farOff{1, 1};

  // Walks up to an object from afar and uses it. Returns whether it was offered.
  bool use(const engine::Ref<IUO>& thing, engine::Vec2 beside = {0, -0.7f}) {
    goTo(farOff);
    goTo(engine::Vec2(thing->object().position()) + beside);
    const bool isOffered = thing->UO->serves(warrior);
    if (isOffered) thing->UO->OnUse();
    pass(0.06);
    return isOffered;
  }
  void goTo(engine::Vec2 place) {
    warrior->object().position(place);
    pass(0.06);
  }
  void give(const char* name) { warrior->inventory.push_back(ItemDrop::ItemCopy(item(name))); }

  template <class T>
  static engine::Ref<T> usable(engine::Vec2 at = {10, 10}) {
    const auto object = engine::createObject("usable");
    object->setActive(false);
    object->position(at);
    object->add<engine::CircleCollider>().isTrigger(true);
    object->add<UsableObject>();
    T& use = object->add<T>();
    object->setActive(true);
    return &use;
  }
};
