#pragma once

#include "game/dungeon/forward.h"
#include "game/net/protocol/listeners.h"
#include "game/net/protocol/states.h"

class IUO;

// Lets all players see that an object was used. It may be something else too, such as a container,
// and have the state of that.
class UsableObjectNetController : public EntityEventListener<net::State> {
 public:
  // Whose games do what a use does. The others only show that it has happened.
  NESTED_ENUM(WhoCanUse, All = 0, OnlyServer = 1, OnlyClient = 2, OnlyUser = 3)

  engine::Ref<UsableObject> customUO;  // none: the one beside it
  bool instantiateOnStart = false;     // the host replaces the scene's object
  WhoCanUse whoCanUse = WhoCanUse::All;

  void started() override;
  void Attached() override;

  // Shared state. Of a door: it needs a key. Of a torch: it burns.
  bool CustomBool() const;
  void CustomBool(bool value);
  void UpdateCustomBool();

  void SendEvent_DoorTurned(bool opened);  // by its owner

  void SendEvent_UO();
  using AnyEvent::OnEvent;
  void OnEvent(Event_OnUseUO& event) override;
  void OnEvent(Event_DoorTurned& event) override;

 private:
  UsableObjectState* ownState() const;  // none: not attached, or something else's
  engine::Ref<UsableObject> usable() const;
  bool isAllowed(const engine::Ref<IUO>& what, const Event_OnUseUO& event) const;
  bool performs(const Event_OnUseUO& event) const;
  void actFor(const engine::Ref<UsableObject>& used, const Event_OnUseUO& event);
  void takeStairs(const Event_OnUseUO& event);
};
