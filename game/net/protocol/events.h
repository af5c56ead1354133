#pragma once

#include "engine/net/event.h"

namespace net = engine::net;

// What players tell each other once. A value that the sender leaves out arrives as 0, empty or
// none. Who speaks for a creature, a player or the host must own it, or nobody hears him.

// Counts only from the program that owns the entity on which it was raised.
template <class Self>
class OwnersEvent : public net::EventOf<Self> {
 public:
  using net::EventOf<Self>::EventOf;
  bool IsAllowed() const override { return this->IsFromOwner(); }
};

// Were one lost, the players' worlds would differ from then on.
template <class Self>
class SureEvent : public net::EventOf<Self> {
 public:
  SureEvent() = default;
  explicit SureEvent(const engine::Ref<net::Entity>& entity)
      : net::EventOf<Self>(entity, net::EntityTargets::Everyone,
                           net::Reliability::ReliableOrdered) {}
};

template <class Self>
class HostsEvent : public net::EventOf<Self> {
 public:
  using net::EventOf<Self>::EventOf;
  bool IsAllowed() const override { return this->IsFromHost(); }
};

// --- Attacks, on the attacker ---

class AttackEvent_Spd : public OwnersEvent<AttackEvent_Spd> {
 public:
  using OwnersEvent::OwnersEvent;
  net::Int AttackIndex{*this, "AttackIndex", {0, 48}};
  net::Bool Pressed{*this, "Pressed"};  // false: the button was released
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

// A boss that missed one would fight another fight, so that none may get lost.
class AttackEvent_BossAttack : public OwnersEvent<AttackEvent_BossAttack> {
 public:
  AttackEvent_BossAttack() = default;
  explicit AttackEvent_BossAttack(const engine::Ref<net::Entity>& boss)
      : OwnersEvent(boss, net::EntityTargets::Everyone, net::Reliability::ReliableOrdered) {}
  net::Int attackIndex{*this, "attackIndex", {0, 255}};

  static int codeOf(std::string_view attack);  // 0: there is no such attack
  static std::string_view attackOf(int code);  // empty: the same
};

// --- On other creatures and heroes ---

class Event_OnGetDamage : public SureEvent<Event_OnGetDamage> {
 public:
  using SureEvent::SureEvent;
  static constexpr int mostShare = 31;
  net::Float Damage{*this, "Damage", {-32, 2048, 0.1f}};
  net::EntityLink Source{*this, "Source"};  // the attacker
  net::EntityLink ArrowSource{*this, "ArrowSource"};
  net::Bool showPopup{*this, "showPopup"};
  net::Int Gold{*this, "Gold", {0, 255}};      // that the attacker gets for a kill; percent
  net::Int Outcome{*this, "Outcome", {0, 3}};  // a HitOutcome
  // How much of the damage each type has, beside the others; the last is for what has none. With an
  // outcome it is what met the armour.
  net::Array<net::Int> Shares{*this, "Shares", 10, engine::Int2{0, mostShare}};
  net::Float IgnoredArmour{*this, "IgnoredArmour", {0, 100, 1}};  // percent
  net::Bool Power{*this, "Power"};                                // it may break a guard
  net::Float Critical{*this, "Critical", {0, 100, 1}};            // chance; percent
  net::Bool Haunts{*this, "Haunts"};                              // whom it kills comes back

  // The attacker may have died of his own blow.
  bool IsAllowed() const override {
    return Source.id() ? Source.owner() == RaisedBy() : IsFromOwner();
  }
};

class Event_CreatureAddEffect : public SureEvent<Event_CreatureAddEffect> {
 public:
  using SureEvent::SureEvent;
  net::Bool Buff{*this, "Buff"};
  net::Float Time{*this, "Time", {-1, 200, 0.1f}};  // seconds; -1: it lasts
  net::Text EffPath{*this, "EffPath"};              // the asset's, up to the first bracket
  net::Float Value{*this, "Value", {-100, 512, 0.1f}};
};

class Event_CreatureSetAsControlled : public SureEvent<Event_CreatureSetAsControlled> {
 public:
  using SureEvent::SureEvent;
  net::Bool Controlled{*this, "Controlled"};
  net::EntityLink Wizard{*this, "Wizard"};  // the hero who controls it; none when that ends
  net::Float Time{*this, "Time", {0, 100, 0.1f}};

  bool IsAllowed() const override { return !Controlled() || Wizard.owner() == RaisedBy(); }
};

class Event_OnRoll : public OwnersEvent<Event_OnRoll> {
 public:
  using OwnersEvent::OwnersEvent;
};

// Nobody sends it: the creature's state tells the same.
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

// The same.
class Event_CharChangeEquip : public net::EventOf<Event_CharChangeEquip> {
 public:
  using EventOf::EventOf;
  net::Text HeadPath{*this, "HeadPath"};
  net::Text WeaponPath{*this, "WeaponPath"};
  net::Text BodyPath{*this, "BodyPath"};
  net::Text ShieldPath{*this, "ShieldPath"};
};

// The same, of a puddle.
class Event_ChangeBloodType : public net::EventOf<Event_ChangeBloodType> {
 public:
  using EventOf::EventOf;
  net::Bool Poison{*this, "Poison"};
  net::Int RandomSpriteIndex{*this, "RandomSpriteIndex", {-1, 62}};
};

// --- On things, by whoever uses them ---

class Event_OnUseUO : public SureEvent<Event_OnUseUO> {
 public:
  using SureEvent::SureEvent;
};

class Event_OnGetItem : public SureEvent<Event_OnGetItem> {
 public:
  using SureEvent::SureEvent;
  net::Bool IsRecipe{*this, "IsRecipe"};
};

class Event_ContainerDamage : public SureEvent<Event_ContainerDamage> {
 public:
  using SureEvent::SureEvent;
  net::Float Damage{*this, "Damage", {0, 8, 0.1f}};
  net::Int index{*this, "index", {-1, 3}};  // which one of a group
  net::EntityLink ArrowSource{*this, "ArrowSource"};
};

// Of a door. Its owner turns it.
class Event_DoorTurned : public SureEvent<Event_DoorTurned> {
 public:
  using SureEvent::SureEvent;
  bool IsAllowed() const override { return IsFromOwner(); }
  net::Bool Opened{*this, "Opened"};
};

// --- For the whole run ---

// Something has come out of a nest.
class Event_NestOpened : public SureEvent<Event_NestOpened> {
 public:
  using SureEvent::SureEvent;
  bool IsAllowed() const override { return IsFromOwner(); }
  net::EntityLink Brought{*this, "Brought"};
  net::Int Count{*this, "Count", {0, 255}};  // so far
  net::Bool IsSpent{*this, "IsSpent"};       // it was the last one
};

// Of one that gives way. No wall is shared, so all know it by its place.
class Event_WallDamage : public net::EventOf<Event_WallDamage> {
 public:
  using EventOf::EventOf;
  net::Vector Position{*this, "Position", net::wholeFloat, net::wholeFloat};
  net::Float Damage{*this, "Damage", {0, 128, 0.1f}};
  net::Bool IsEmpty{*this, "IsEmpty"};  // nothing comes out of it
};

class Event_ShowPopup : public net::EventOf<Event_ShowPopup> {
 public:
  using EventOf::EventOf;
  net::Vector Position{*this, "Position", net::wholeFloat, net::wholeFloat};
  net::Text PopupText{*this, "PopupText"};  // with a "/": a term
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

// A client asks the host for the floor.
class GlobalEvent_ForceDungRequest : public net::EventOf<GlobalEvent_ForceDungRequest> {
 public:
  using EventOf::EventOf;
};

class GlobalEvent_ReturnToTheFortress : public net::EventOf<GlobalEvent_ReturnToTheFortress> {
 public:
  using EventOf::EventOf;
};

// Nobody sends the next three: the run's state tells the same.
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

// --- On the players of a room ---

class LobbyEvent_KickPlayer : public HostsEvent<LobbyEvent_KickPlayer> {
 public:
  using HostsEvent::HostsEvent;
  net::Bool ServerDisconnect{*this, "ServerDisconnect"};  // the host leaves, and nobody can stay
};

// The line is its owner's, whatever `Sender` says.
class Chat_SendMessage : public OwnersEvent<Chat_SendMessage> {
 public:
  using OwnersEvent::OwnersEvent;
  net::Int Sender{*this, "Sender", {0, 10}};  // a place in the room
  net::Text Message{*this, "Message"};
};
