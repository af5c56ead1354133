#pragma once

#include <cstdint>
#include <functional>

#include "game/items/forward.h"
#include "game/net/protocol/listeners.h"
#include "game/net/protocol/states.h"

// Everybody sees the same thing lie there, and one of them gets it.
class DropNetController : public EntityEventListener<DropState> {
 public:
  bool loadState = false;  // other players rebuild the item from what is sent

  // Caches
  engine::Ref<ItemDrop> drop;
  std::function<void()> onceMine;  // for a hero of this program who waits for the owner's word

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

  // The owner's item, to the others and from him
  void WriteData();  // once it is final
  void ReadData();
  void SetPlayerDrop();
  void SetRecipe();  // tells the other players, when this peer made the drop
  void EnsureCursesApplied() { ApplyCursesFromState(); }
  void ApplyCursesFromState();

  // Being taken
  bool isTaken() const { return isTaken_; }  // or somebody of this program has asked for it
  void PlayerGetDrop(std::uint64_t id_Connection);
  void OnGetItem();
  using AnyEvent::OnEvent;
  void OnEvent(Event_OnGetItem& event) override;

 private:
  engine::Routine WriteDataDelay();
  engine::Routine waitForKind();
  void onceItIsThere(std::function<void(SO_Item&)> change);
  void drawOutline();
  void refuseMoney();

  engine::Routine leave();
  void vanish();

  bool isTaken_ = false;
  engine::RoutineHandle leaving_;
};
