#pragma once

#include "game/dungeon/forward.h"
#include "game/net/protocol/listeners.h"
#include "game/net/protocol/states.h"

class IUO;

// Shares the use of an object with all players. If the object is also a container, for example, its
// state is that of the container.
class UsableObjectNetController : public EntityEventListener<net::State> {
 public:
  // The games that perform the action. All others only show it.
  NESTED_ENUM(WhoCanUse, All = 0, OnlyServer = 1, OnlyClient = 2, OnlyUser = 3)

  engine::Ref<UsableObject> customUO;  // empty: on the same object
  bool instantiateOnStart = false;     // the host replaces the scene's object
  WhoCanUse whoCanUse = WhoCanUse::All;

  void started() override;
  void Attached() override;

  // Shared flag. Doors: needs a key. Torches: is burning.
  bool CustomBool() const;
  void CustomBool(bool value);
  void UpdateCustomBool();

  void SendEvent_DoorTurned(bool opened);  // sent by its owner

  void SendEvent_UO();
  using AnyEvent::OnEvent;
  void OnEvent(Event_OnUseUO& event) override;
  void OnEvent(Event_DoorTurned& event) override;

 private:
  UsableObjectState* ownState() const;  // null if not attached, or with the state of another kind
  engine::Ref<UsableObject> usable() const;
  bool isAllowed(const engine::Ref<IUO>& what, const Event_OnUseUO& event) const;
  bool isPerformedHere(const Event_OnUseUO& event) const;
  void performUse(const engine::Ref<UsableObject>& used, const Event_OnUseUO& event);
  void takeStairs(const Event_OnUseUO& event);
};
