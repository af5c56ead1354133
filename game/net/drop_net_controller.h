#pragma once

#include <cstdint>

#include "game/items/forward.h"
#include "game/net/protocol/listeners.h"
#include "game/net/protocol/states.h"

class DropNetController : public EntityEventListener<DropState> {
 public:
  bool loadState = false;  // other players rebuild the item from what is sent

  // Caches
  engine::Ref<ItemDrop> drop;

  void started() override;
  void Attached() override;
  void OnChangeIsPlayerDrop();
  void OnChangeEmptySlots();
  void OnChangeUpgradeProgress();
  void OnChangeRemovedCount();
  void OnChangeWasCreatedInFortress();
  void OnPlayerGetDrop();
  void OnCursesChanged();
  void WriteData();
  void EnsureCursesApplied();
  void ApplyCursesFromState();
  void PlayerGetDrop(std::uint64_t id_Connection);
  void OnGetItem();
  void SetPlayerDrop();
  void SetRecipe();  // tells the other players, when this peer made the drop
};
