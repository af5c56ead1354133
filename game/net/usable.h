#pragma once

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"
#include "game/dungeon/forward.h"

// Lets all players see that an object was used.
class UsableObjectNetController : public engine::Component {
 public:
  NESTED_ENUM(WhoCanUse, All = 0, OnlyServer = 1, OnlyClient = 2, OnlyUser = 3)

  engine::Ref<UsableObject> customUO;
  WhoCanUse whoCanUse = WhoCanUse::All;

  void SendEvent_UO() { UNBUILT(); }
};
