#pragma once

#include "engine/net/entity.h"
#include "engine/net/listener.h"
#include "game/net/protocol/events.h"

// The bases of all that shares the game with other players. They hear every event and do nothing;
// a component overrides `OnEvent` for those it cares about.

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

// Of the whole session.
class GlobalEventListener : public net::GlobalListener, public AnyEvent {};

// Of the entity on its object or on one above, whose state is a `TState`.
template <class TState>
class EntityEventListener : public net::EntityListener, public AnyEvent {
 public:
  bool isAttached() const {  // the other players know it
    const engine::Ref<net::Entity> shared = entity();
    return shared && shared->isAttached();
  }
  bool isOwner() const {  // and this program decides for it
    const engine::Ref<net::Entity> shared = entity();
    return shared && shared->isOwner();
  }
  TState& state() const { return entity()->template state<TState>(); }
};
