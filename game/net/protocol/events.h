#pragma once

#include "engine/net/event.h"

namespace net = engine::net;

// Single messages between players. Values that are not set arrive as 0 or empty. Events that their
// sender had no right to raise are ignored (`IsAllowed`).

// Only accepted from the owner of the entity.
template <class Self>
class OwnersEvent : public net::EventOf<Self> {
 public:
  using net::EventOf<Self>::EventOf;
  bool IsAllowed() const override { return this->IsFromOwner(); }
};

// Never lost, because the games would differ afterwards.
template <class Self>
class ReliableEvent : public net::EventOf<Self> {
 public:
  ReliableEvent() = default;
  explicit ReliableEvent(const engine::Ref<net::Entity>& entity)
      : net::EventOf<Self>(entity, net::EntityTargets::Everyone,
                           net::Reliability::ReliableOrdered) {}
};

template <class Self>
class HostsEvent : public net::EventOf<Self> {
 public:
  using net::EventOf<Self>::EventOf;
  bool IsAllowed() const override { return this->IsFromHost(); }
};

// --- Attacks, raised on the attacker ---

class AttackEvent_Spd : public OwnersEvent<AttackEvent_Spd> {
 public:
  using OwnersEvent::OwnersEvent;
  net::Int AttackIndex{*this, "AttackIndex", {0, 48}};
  net::Bool Pressed{*this, "Pressed"};  // false: released
};

class AttackEvent_Strength : public OwnersEvent<AttackEvent_Strength> {
 public:
  using OwnersEvent::OwnersEvent;
  net::Int SkillIndex{*this, "SkillIndex", {0, 255}};
  net::Bool Pressed{*this, "Pressed"};
};

class AttackEvent_Special : public OwnersEvent<AttackEvent_Special> {
 public:
  using OwnersEvent::OwnersEvent;
  net::Int SkillIndex{*this, "SkillIndex", {0, 255}};
  net::Bool Pressed{*this, "Pressed"};
};

// Never lost, because the boss would fight differently.
class AttackEvent_BossAttack : public OwnersEvent<AttackEvent_BossAttack> {
 public:
  AttackEvent_BossAttack() = default;
  explicit AttackEvent_BossAttack(const engine::Ref<net::Entity>& boss)
      : OwnersEvent(boss, net::EntityTargets::Everyone, net::Reliability::ReliableOrdered) {}
  net::Int attackIndex{*this, "attackIndex", {0, 255}};

  static int codeOf(std::string_view attack);  // 0: unknown
  static std::string_view attackOf(int code);  // empty: unknown
};

// --- Raised on other creatures and heroes ---

class Event_OnGetDamage : public ReliableEvent<Event_OnGetDamage> {
 public:
  using ReliableEvent::ReliableEvent;
  static constexpr int mostShare = 31;
  net::Float Damage{*this, "Damage", {-32, 2048, 0.1f}};
  net::EntityLink Source{*this, "Source"};  // the attacker
  net::EntityLink ArrowSource{*this, "ArrowSource"};
  net::Bool showPopup{*this, "showPopup"};
  net::Int Gold{*this, "Gold", {0, 255}};      // coins for the kill, in percent of the monster's
  net::Int Outcome{*this, "Outcome", {0, 3}};  // a HitOutcome
  // Shares of the damage types; the last is for damage without a type. If the outcome is known,
  // these describe the damage that reached the armour.
  net::Array<net::Int> Shares{*this, "Shares", 10, engine::Int2{0, mostShare}};
  net::Float IgnoredArmour{*this, "IgnoredArmour", {0, 100, 1}};  // percent
  net::Bool Power{*this, "Power"};                                // can break through a guard
  net::Float Critical{*this, "Critical", {0, 100, 1}};            // chance in percent
  net::Bool Haunts{*this, "Haunts"};                              // the victim returns as a shadow

  // The attacker may have died from his own attack.
  bool IsAllowed() const override {
    return Source.id() ? Source.owner() == RaisedBy() : IsFromOwner();
  }
};

class Event_CreatureAddEffect : public ReliableEvent<Event_CreatureAddEffect> {
 public:
  using ReliableEvent::ReliableEvent;
  net::Bool Buff{*this, "Buff"};
  net::Float Time{*this, "Time", {-1, 200, 0.1f}};  // seconds; -1: unlimited
  net::Text EffPath{*this, "EffPath"};              // name of the asset, up to the first bracket
  net::Float Value{*this, "Value", {-100, 512, 0.1f}};
};

class Event_CreatureSetAsControlled : public ReliableEvent<Event_CreatureSetAsControlled> {
 public:
  using ReliableEvent::ReliableEvent;
  net::Bool Controlled{*this, "Controlled"};
  net::EntityLink Wizard{*this, "Wizard"};  // the hero in control; empty at the end
  net::Float Time{*this, "Time", {0, 100, 0.1f}};

  bool IsAllowed() const override { return !Controlled() || Wizard.owner() == RaisedBy(); }
};

class Event_OnRoll : public OwnersEvent<Event_OnRoll> {
 public:
  using OwnersEvent::OwnersEvent;
};

// Not sent any more, as it is part of the creature's state.
class Event_SendMobStats : public OwnersEvent<Event_SendMobStats> {
 public:
  using OwnersEvent::OwnersEvent;
  net::Int Level{*this, "Level", {0, 255}};
  net::Int Upgrade{*this, "Upgrade", {0, 15}};
  net::Float Damage{*this, "Damage", {0, 512, 0.1f}};
  net::Int Armor{*this, "Armor", {0, 255}};
  net::Colours Color{*this, "Color"};
  net::Float Size{*this, "Size", {0, 3, 0.05f}};
};

// Not sent any more, as it is part of the hero's state.
class Event_CharChangeEquip : public net::EventOf<Event_CharChangeEquip> {
 public:
  using EventOf::EventOf;
  net::Text HeadPath{*this, "HeadPath"};
  net::Text WeaponPath{*this, "WeaponPath"};
  net::Text BodyPath{*this, "BodyPath"};
  net::Text ShieldPath{*this, "ShieldPath"};
};

// Not sent any more, as it is part of the puddle's state.
class Event_ChangeBloodType : public net::EventOf<Event_ChangeBloodType> {
 public:
  using EventOf::EventOf;
  net::Bool Poison{*this, "Poison"};
  net::Int RandomSpriteIndex{*this, "RandomSpriteIndex", {-1, 62}};
};

// --- Raised on objects by the player who uses them ---

class Event_OnUseUO : public ReliableEvent<Event_OnUseUO> {
 public:
  using ReliableEvent::ReliableEvent;
};

class Event_OnGetItem : public ReliableEvent<Event_OnGetItem> {
 public:
  using ReliableEvent::ReliableEvent;
  net::Bool IsRecipe{*this, "IsRecipe"};
};

class Event_ContainerDamage : public ReliableEvent<Event_ContainerDamage> {
 public:
  using ReliableEvent::ReliableEvent;
  net::Float Damage{*this, "Damage", {0, 8, 0.1f}};
  net::Int index{*this, "index", {-1, 3}};  // in a group of containers
  net::EntityLink ArrowSource{*this, "ArrowSource"};
};

// For doors. The owner opens or closes them.
class Event_DoorTurned : public ReliableEvent<Event_DoorTurned> {
 public:
  using ReliableEvent::ReliableEvent;
  bool IsAllowed() const override { return IsFromOwner(); }
  net::Bool Opened{*this, "Opened"};
};

// --- For the whole run ---

// A nest has released a creature.
class Event_NestOpened : public ReliableEvent<Event_NestOpened> {
 public:
  using ReliableEvent::ReliableEvent;
  bool IsAllowed() const override { return IsFromOwner(); }
  net::EntityLink Brought{*this, "Brought"};
  net::Int Count{*this, "Count", {0, 255}};  // number so far
  net::Bool IsSpent{*this, "IsSpent"};       // nothing is left
};

// For breakable walls, which are found by their position because they are not shared objects.
class Event_WallDamage : public net::EventOf<Event_WallDamage> {
 public:
  using EventOf::EventOf;
  net::Vector Position{*this, "Position", net::wholeFloat, net::wholeFloat};
  net::Float Damage{*this, "Damage", {0, 128, 0.1f}};
  net::Bool IsEmpty{*this, "IsEmpty"};  // no loot
};

class Event_ShowPopup : public net::EventOf<Event_ShowPopup> {
 public:
  using EventOf::EventOf;
  net::Vector Position{*this, "Position", net::wholeFloat, net::wholeFloat};
  net::Text PopupText{*this, "PopupText"};  // a key for translation if it contains "/"
  net::Colours Color{*this, "Color"};
};

class GlobalEvent_GetMoney : public net::EventOf<GlobalEvent_GetMoney> {
 public:
  using EventOf::EventOf;
  net::Int ValueGold{*this, "ValueGold", {0, 127}};
  net::Int ValueGems{*this, "ValueGems", {0, 63}};
  net::Int GetHeal{*this, "GetHeal", {0, 7}};
  net::Int GetMana{*this, "GetMana", {0, 7}};
};

class GlobalEvent_GetXP : public net::EventOf<GlobalEvent_GetXP> {
 public:
  using EventOf::EventOf;
  net::Int Value{*this, "Value", {1, 2048}};
  net::EntityLink XpSource{*this, "XpSource"};
};

// A guest asks the host for the floor.
class GlobalEvent_ForceDungRequest : public net::EventOf<GlobalEvent_ForceDungRequest> {
 public:
  using EventOf::EventOf;
};

class GlobalEvent_ReturnToTheFortress : public net::EventOf<GlobalEvent_ReturnToTheFortress> {
 public:
  using EventOf::EventOf;
};

// The next three are not sent any more, as they are part of the run's state.
class Event_DungeonGenerated : public HostsEvent<Event_DungeonGenerated> {
 public:
  using HostsEvent::HostsEvent;
  net::TokenLink Floor{*this, "Floor"};
};

class GlobalEvent_PlayerSpawn : public net::EventOf<GlobalEvent_PlayerSpawn> {
 public:
  using EventOf::EventOf;
  net::EntityLink Character{*this, "Character"};
  net::Vector Position{*this, "Position", {-64, 128, 0.1f}, {-64, 128, 0.1f}};
};

class GlobalEvent_ForceDungSend : public HostsEvent<GlobalEvent_ForceDungSend> {
 public:
  using HostsEvent::HostsEvent;
  net::Int DungSizeX{*this, "DungSizeX", {0, 255}};
  net::Int DungSizeY{*this, "DungSizeY", {0, 255}};
};

// --- Raised on the players of a room ---

class LobbyEvent_KickPlayer : public HostsEvent<LobbyEvent_KickPlayer> {
 public:
  using HostsEvent::HostsEvent;
  net::Bool ServerDisconnect{*this, "ServerDisconnect"};  // the host is leaving
};

// The sender is the owner of the entity, not `Sender`.
class Chat_SendMessage : public OwnersEvent<Chat_SendMessage> {
 public:
  using OwnersEvent::OwnersEvent;
  net::Int Sender{*this, "Sender", {0, 10}};  // place in the room
  net::Text Message{*this, "Message"};
};
