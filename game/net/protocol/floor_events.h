#pragma once

#include "game/net/protocol/events.h"

// What FloorNews tells.

// A hero's ring has let his victim explode. Each game reckons what that does to its own creatures.
class Event_CorpseExploded : public net::EventOf<Event_CorpseExploded> {
 public:
  using EventOf::EventOf;
  net::EntityLink Killer{*this, "Killer"};
  net::Vector Position{*this, "Position", net::wholeFloat, net::wholeFloat};
  net::Float Radius{*this, "Radius", {0, 6, 0.1f}};
  net::Int Faction{*this, "Faction", {0, 8}};  // of those who get hurt
  net::Array<net::Float> Damage{*this, "Damage", 9, net::Range{0, 2048, 0.1f}};  // by its types

  bool IsAllowed() const override { return Killer.owner() == RaisedBy(); }
};

// What a blow does besides its damage, and only the game of who has struck can know.
class Event_Harm : public net::EventOf<Event_Harm> {
 public:
  using EventOf::EventOf;
  net::EntityLink Victim{*this, "Victim"};
  net::Array<net::Float> Damage{*this, "Damage", 9, net::Range{0, 2048, 0.1f}};  // by its types
  net::Int Meter{*this, "Meter", {0, 3}};  // that it fills instead; 0: none
  net::Float Value{*this, "Value", {0, 512, 0.1f}};
  // Its kill counts for the sender's hero; else only a part of a boss was struck.
  net::Bool Credited{*this, "Credited"};
  net::Bool Reflected{*this, "Reflected"};              // else nothing shows who has done it
  net::Float Critical{*this, "Critical", {0, 100, 1}};  // chance; percent
};

// What has become of a creature, asked of its owner and answered by him.
class Event_Fate : public net::EventOf<Event_Fate> {
 public:
  using EventOf::EventOf;
  static constexpr int mostQuestions = 65535;
  net::EntityLink Victim{*this, "Victim"};
  net::Int Question{*this, "Question", {0, mostQuestions}};
  net::Bool Fallen{*this, "Fallen"};
};

// To the player whose harm has killed it.
class Event_HarmKilled : public HostsEvent<Event_HarmKilled> {
 public:
  using HostsEvent::HostsEvent;
  net::EntityLink Victim{*this, "Victim"};
};

// What a perk shows on a hero, or on one of his companions.
class Event_PerkLook : public net::EventOf<Event_PerkLook> {
 public:
  using EventOf::EventOf;
  net::EntityLink Creature{*this, "Creature"};
  net::Int Perk{*this, "Perk", {0, 8191}};
  net::Bool Shown{*this, "Shown"};       // false: nothing of it any more
  net::Int Look{*this, "Look", {0, 7}};  // which one, on a hero
  net::Int Level{*this, "Level", {0, 15}};
  net::Vector HitPoint{*this, "HitPoint", net::wholeFloat, net::wholeFloat};  // of a hero

  bool IsAllowed() const override { return Creature.owner() == RaisedBy(); }
};

// Poison that lies there already: the host tells it whoever arrives after the others.
class Event_PoisonPuddle : public HostsEvent<Event_PoisonPuddle> {
 public:
  using HostsEvent::HostsEvent;
  net::Vector Position{*this, "Position", net::wholeFloat, net::wholeFloat};
  net::Float Time{*this, "Time", {0, 30, 0.1f}};  // seconds until it has dried
};

// What burns there already.
class Event_BurningGround : public HostsEvent<Event_BurningGround> {
 public:
  using HostsEvent::HostsEvent;
  net::Text Fire{*this, "Fire"};  // its template among the traps
  net::Vector Position{*this, "Position", net::wholeFloat, net::wholeFloat};
  net::Float Time{*this, "Time", {0, 30, 0.1f}};  // seconds until it is out
  net::Float Damage{*this, "Damage", {0, 512, 0.1f}};
  net::Float Size{*this, "Size", {0, 3, 0.05f}};
  net::Int Faction{*this, "Faction", {0, 8}};
  net::EntityLink Source{*this, "Source"};  // the creature whose blows they are; none: nobody's
};

// What a skill has left where it struck, as only its user's game knows.
class Event_SkillTrace : public net::EventOf<Event_SkillTrace> {
 public:
  using EventOf::EventOf;
  net::Text Trace{*this, "Trace"};  // its template
  net::Vector Position{*this, "Position", {-64, 128, 0.01f}, {-64, 128, 0.01f}};
  net::Float Time{*this, "Time", {0, 30, 0.1f}};       // seconds until it is gone
  net::Float Damage{*this, "Damage", {0, 512, 0.1f}};  // of a fire
};

// An effect has ended before its time.
class Event_EffectEnds : public net::EventOf<Event_EffectEnds> {
 public:
  using EventOf::EventOf;
  net::EntityLink Creature{*this, "Creature"};
  net::Text Effect{*this, "Effect"};  // its asset's name
};

// A blow pushes its victim away. Its owner moves it.
class Event_Push : public net::EventOf<Event_Push> {
 public:
  using EventOf::EventOf;
  net::EntityLink Victim{*this, "Victim"};
  net::Vector From{*this, "From", {-64, 128, 0.05f}, {-64, 128, 0.05f}};
  net::Float Strength{*this, "Strength", {0, 5, 0.05f}};
};

// A blow leaves its victim less armour, for all who strike it later.
class Event_ArmourWorn : public net::EventOf<Event_ArmourWorn> {
 public:
  using EventOf::EventOf;
  net::EntityLink Victim{*this, "Victim"};
  net::Vector From{*this, "From", {-64, 128, 0.05f}, {-64, 128, 0.05f}};
  net::Float Amount{*this, "Amount", {0, 512, 0.1f}};
  net::Bool Chiselled{*this, "Chiselled"};  // its weapon did it, not a skill
};

// A trader makes peace, and asks back what the host's heroes do not have.
class Event_AskedBack : public HostsEvent<Event_AskedBack> {
 public:
  using HostsEvent::HostsEvent;
  net::Array<net::Int> Things{*this, "Things", 16, engine::Int2{0, 999999}};  // their IDs; 0: none
};

// One of the heroes has brought a tame beetle to the camp.
class Event_BeetleFound : public HostsEvent<Event_BeetleFound> {
 public:
  using HostsEvent::HostsEvent;
};
