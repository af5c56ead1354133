#pragma once

#include "game/net/protocol/events.h"

// Events handled by FloorNews.

// A hero's ring has made a victim explode. Each game calculates the damage to its own creatures.
class Event_CorpseExploded : public net::EventOf<Event_CorpseExploded> {
 public:
  using EventOf::EventOf;
  net::EntityLink Killer{*this, "Killer"};
  net::Vector Position{*this, "Position", net::wholeFloat, net::wholeFloat};
  net::Float Radius{*this, "Radius", {0, 6, 0.1f}};
  net::Int Faction{*this, "Faction", {0, 8}};                                    // of the victims
  net::Array<net::Float> Damage{*this, "Damage", 9, net::Range{0, 2048, 0.1f}};  // by type

  bool IsAllowed() const override { return Killer.owner() == RaisedBy(); }
};

// Effects of an attack besides its ordinary damage, which only the attacker's game knows.
class Event_Harm : public net::EventOf<Event_Harm> {
 public:
  using EventOf::EventOf;
  net::EntityLink Victim{*this, "Victim"};
  net::Array<net::Float> Damage{*this, "Damage", 9, net::Range{0, 2048, 0.1f}};  // by type
  net::Int Meter{*this, "Meter", {0, 3}};  // fills this bar instead; 0: none
  net::Float Value{*this, "Value", {0, 512, 0.1f}};
  // Whether a kill counts for the sender's hero. False for hits on parts of a boss.
  net::Bool Credited{*this, "Credited"};
  net::Bool Reflected{*this, "Reflected"};              // otherwise, the attacker is not shown
  net::Float Critical{*this, "Critical", {0, 100, 1}};  // chance in percent
};

// Asks the owner of a creature whether it has died. The owner answers with the same event.
class Event_Fate : public net::EventOf<Event_Fate> {
 public:
  using EventOf::EventOf;
  static constexpr int mostQuestions = 65535;
  net::EntityLink Victim{*this, "Victim"};
  net::Int Question{*this, "Question", {0, mostQuestions}};
  net::Bool Fallen{*this, "Fallen"};
};

// Sent to the player who has killed the creature.
class Event_HarmKilled : public HostsEvent<Event_HarmKilled> {
 public:
  using HostsEvent::HostsEvent;
  net::EntityLink Victim{*this, "Victim"};
};

// A perk's visible effect on a hero or his companion.
class Event_PerkLook : public net::EventOf<Event_PerkLook> {
 public:
  using EventOf::EventOf;
  net::EntityLink Creature{*this, "Creature"};
  net::Int Perk{*this, "Perk", {0, 8191}};
  net::Bool Shown{*this, "Shown"};       // false: remove it
  net::Int Look{*this, "Look", {0, 7}};  // effect number, for heroes
  net::Int Level{*this, "Level", {0, 15}};
  net::Vector HitPoint{*this, "HitPoint", net::wholeFloat, net::wholeFloat};  // for heroes

  bool IsAllowed() const override { return Creature.owner() == RaisedBy(); }
};

// Poison that was there before a player arrived.
class Event_PoisonPuddle : public HostsEvent<Event_PoisonPuddle> {
 public:
  using HostsEvent::HostsEvent;
  net::Vector Position{*this, "Position", net::wholeFloat, net::wholeFloat};
  net::Float Time{*this, "Time", {0, 30, 0.1f}};  // seconds left
};

// Fire that was there before a player arrived.
class Event_BurningGround : public HostsEvent<Event_BurningGround> {
 public:
  using HostsEvent::HostsEvent;
  net::Text Fire{*this, "Fire"};  // template, from the list of traps
  net::Vector Position{*this, "Position", net::wholeFloat, net::wholeFloat};
  net::Float Time{*this, "Time", {0, 30, 0.1f}};  // seconds left
  net::Float Damage{*this, "Damage", {0, 512, 0.1f}};
  net::Float Size{*this, "Size", {0, 3, 0.05f}};
  net::Int Faction{*this, "Faction", {0, 8}};
  net::EntityLink Source{*this, "Source"};  // the creature that causes the damage; may be empty
};

// An effect on the ground that a skill has left.
class Event_SkillTrace : public net::EventOf<Event_SkillTrace> {
 public:
  using EventOf::EventOf;
  net::Text Trace{*this, "Trace"};  // template
  net::Vector Position{*this, "Position", {-64, 128, 0.01f}, {-64, 128, 0.01f}};
  net::Float Time{*this, "Time", {0, 30, 0.1f}};       // seconds left
  net::Float Damage{*this, "Damage", {0, 512, 0.1f}};  // for fire
};

// An effect has ended early.
class Event_EffectEnds : public net::EventOf<Event_EffectEnds> {
 public:
  using EventOf::EventOf;
  net::EntityLink Creature{*this, "Creature"};
  net::Text Effect{*this, "Effect"};  // name of the asset
};

// Pushes a creature. Its owner moves it.
class Event_Push : public net::EventOf<Event_Push> {
 public:
  using EventOf::EventOf;
  net::EntityLink Victim{*this, "Victim"};
  net::Vector From{*this, "From", {-64, 128, 0.05f}, {-64, 128, 0.05f}};
  net::Float Strength{*this, "Strength", {0, 5, 0.05f}};
};

// Reduces a creature's armour for all further attacks.
class Event_ArmourWorn : public net::EventOf<Event_ArmourWorn> {
 public:
  using EventOf::EventOf;
  net::EntityLink Victim{*this, "Victim"};
  net::Vector From{*this, "From", {-64, 128, 0.05f}, {-64, 128, 0.05f}};
  net::Float Amount{*this, "Amount", {0, 512, 0.1f}};
  net::Bool Chiselled{*this, "Chiselled"};  // by a weapon, not a skill
};

// A trader who stops fighting wants stolen items back that the host's heroes do not have.
class Event_AskedBack : public HostsEvent<Event_AskedBack> {
 public:
  using HostsEvent::HostsEvent;
  net::Array<net::Int> Things{*this, "Things", 16, engine::Int2{0, 999999}};  // item IDs; 0: none
};

// A hero has brought a tame beetle to the camp.
class Event_BeetleFound : public HostsEvent<Event_BeetleFound> {
 public:
  using HostsEvent::HostsEvent;
};
