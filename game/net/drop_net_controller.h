#pragma once

#include <cstdint>

#include "engine/core/component.h"
#include "game/items/forward.h"

class DropNetController : public engine::Component {
 public:
  bool loadState = false;  // other players rebuild the item from what is sent

  // Caches
  engine::Ref<ItemDrop> drop;

  bool isAttached() const;  // peers know it

  void started() override;
  void Attached();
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
