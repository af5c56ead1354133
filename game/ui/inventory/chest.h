#pragma once

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"
#include "game/heroes/forward.h"
#include "game/items/forward.h"

// What lies in a chest of the camp.
class ChestContainer : public engine::Component {
 public:
  static inline engine::Ref<ChestContainer> Instance;

  engine::Ref<engine::SceneObject> defaultSelected;
  engine::Ref<engine::Sound> sfx_open;
  float waitDelay = 0;  // real time; earlier presses are ignored

  void Initialize(engine::Ref<Character> character, const std::string& chestCustomID) { UNBUILT(); }
  void PutInTheChest_Item(engine::Ref<SO_Item> /*item*/) { UNBUILT(); }
  void HideChest() { UNBUILT(); }
  void returnFromBag() { UNBUILT(); }  // it has the focus again
};
