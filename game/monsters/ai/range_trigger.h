#pragma once

#include <vector>

#include "engine/core/component.h"
#include "game/combat/forward.h"
#include "game/foundation/constants.h"
#include "game/items/forward.h"

// The circle in which a creature or projectile notices enemies.
class RangeTrigger : public engine::Component {
 public:
  std::vector<engine::Ref<Creature>> targetsList;  // only enemies
  std::vector<engine::Ref<ItemDrop>> dropList;     // filled if collectItems is set
  engine::Ref<ArrowController> AC;                 // the projectile that this belongs to
  c::Factions faction = c::Factions::Human;
  bool _containersIsTarget = false;
  engine::Ref<engine::CircleCollider> _coll;
  engine::Ref<Creature> _ownerCreature;
  std::vector<engine::Ref<engine::Collider>> ignoreTargets;
  bool collectItems = false;

  void created() override;
  void started() override;

  float radius();
  float worldRadius();
  engine::Ref<engine::CircleCollider> EnsureCollider();
  void SyncFactionFromOwner();
  void UpdateList();
  void UpdateListItems();
  void ManualOverlap(engine::LayerMask targets);

  void triggerEntered(engine::Collider& other) override;
  void triggerLeft(engine::Collider& other) override;

 private:
  engine::Routine awaitShooter();
  void keepFriendsUnnoticed();
};
