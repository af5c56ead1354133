#pragma once

#include "game/dungeon/forward.h"
#include "game/net/protocol/listeners.h"
#include "game/net/protocol/states.h"

// Lets all players see that an object was used.
class UsableObjectNetController : public EntityEventListener<UsableObjectState> {
 public:
  NESTED_ENUM(WhoCanUse, All = 0, OnlyServer = 1, OnlyClient = 2, OnlyUser = 3)

  engine::Ref<UsableObject> customUO;
  WhoCanUse whoCanUse = WhoCanUse::All;

  // Shared state. Of a door: it needs a key. Of a torch: it burns.
  bool CustomBool() const;
  void CustomBool(bool value);
  void SendEvent_UO();
};
