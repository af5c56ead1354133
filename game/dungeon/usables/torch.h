#pragma once

#include "game/dungeon/usables/usable_object.h"
#include "game/items/forward.h"

// A holder from which a burning torch is taken, and into which one is put.
class UO_Torch : public IUO {
 public:
  engine::Ref<engine::SceneObject> activeTorch;  // seen while it burns
  engine::Ref<engine::SceneObject> torchDrop;    // waits hidden
  engine::Ref<SO_Item> torchItem;
  float activateChance = 0.5f;
  bool active = false;        // it burns
  bool manualLoaded = false;  // a save has said whether it does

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
