#pragma once

#include "engine/net/entity.h"
#include "engine/net/listener.h"
#include "game/net/protocol/events.h"

// Base classes for everything that is shared with other players. They ignore all events; components
// override `OnEvent` for those they need.

template <class Event>
class Ignores : public net::Hears<Event> {
 public:
  void OnEvent(Event&) override {}
};

template <class... Events>
class IgnoresAll : public Ignores<Events>... {
 public:
  using Ignores<Events>::OnEvent...;
};

using AnyEvent =
    IgnoresAll<AttackEvent_Spd, Event_OnUseUO, Event_OnGetDamage, Event_OnGetItem,
               Event_ContainerDamage, Event_ShowPopup, Event_CharChangeEquip,
               Event_DungeonGenerated, GlobalEvent_GetMoney, GlobalEvent_GetXP,
               GlobalEvent_PlayerSpawn, Event_SendMobStats, AttackEvent_Strength,
               AttackEvent_Special, Event_OnRoll, Event_CreatureAddEffect, Event_ChangeBloodType,
               Event_CreatureSetAsControlled, GlobalEvent_ForceDungRequest, AttackEvent_BossAttack,
               LobbyEvent_KickPlayer, GlobalEvent_ForceDungSend, Chat_SendMessage,
               GlobalEvent_ReturnToTheFortress, Event_DoorTurned, Event_WallDamage>;

// For events without an entity.
class GlobalEventListener : public net::GlobalListener, public AnyEvent {};

// For events of the entity on its object or above, with a state of type `TState`.
template <class TState>
class EntityEventListener : public net::EntityListener, public AnyEvent {
 public:
  bool isAttached() const {  // whether it is shared
    const engine::Ref<net::Entity> shared = entity();
    return shared && shared->isAttached();
  }
  bool isOwner() const {  // whether this game controls it
    const engine::Ref<net::Entity> shared = entity();
    return shared && shared->isOwner();
  }
  TState& state() const { return entity()->template state<TState>(); }
};
