#pragma once

#include "game/dungeon/usables/usable_object.h"
#include "game/items/forward.h"

// A torch holder. Heroes can take the burning torch, or put one in.
class UO_Torch : public IUO {
 public:
  engine::Ref<engine::SceneObject> activeTorch;  // shown while the torch burns
  engine::Ref<engine::SceneObject> torchDrop;    // inactive until it is taken
  engine::Ref<SO_Item> torchItem;
  float activateChance = 0.5f;
  bool active = false;        // the torch burns
  bool manualLoaded = false;  // `active` comes from a save

  void Initialize() override;
  void Initialize(bool burns);
  bool Condition(engine::Ref<Creature> hero) override;
  void OnUse() override;
  void OnUseDisable();
  void DisableIUO() override;
  bool sharedFlag() const override { return active; }
  void sharedFlag(bool burns) override { Initialize(burns); }
  void showUse() override;
};
