#pragma once

#include <cstdint>
#include <functional>

#include "game/items/forward.h"
#include "game/net/protocol/listeners.h"
#include "game/net/protocol/states.h"

// Shares an item on the floor, which only one player can take.
class DropNetController : public EntityEventListener<DropState> {
 public:
  bool loadState = false;  // other games recreate the item from the state

  // Caches
  engine::Ref<ItemDrop> drop;
  std::function<void()> onOwned;  // called if a hero of this game gets it

  void started() override;
  void Attached() override;
  void Detached() override;
  void OnChangeIsPlayerDrop();
  void OnChangeEmptySlots();
  void OnChangeUpgradeProgress();
  void OnChangeRemovedCount();
  void OnChangeWasCreatedInFortress();
  void OnPlayerGetDrop();
  void OnCursesChanged();
  void OnCoinsChanged();

  // The item's data, sent by its owner
  void WriteData();  // after the item's last change
  void ReadData();
  void SetPlayerDrop();
  void SetRecipe();  // sent if this game created the item
  void EnsureCursesApplied() { ApplyCursesFromState(); }
  void ApplyCursesFromState();

  // Picking it up
  bool isTaken() const { return isTaken_; }  // also if a hero of this game is waiting for it
  void PlayerGetDrop(std::uint64_t id_Connection);
  void OnGetItem();
  using AnyEvent::OnEvent;
  void OnEvent(Event_OnGetItem& event) override;

 private:
  engine::Routine WriteDataDelay();
  engine::Routine waitForKind();
  void onceItemArrived(std::function<void(SO_Item&)> change);
  void drawOutline();
  void refuseMoney();

  engine::Routine leave();
  void vanish();

  bool isTaken_ = false;
  engine::RoutineHandle leaving_;
};
