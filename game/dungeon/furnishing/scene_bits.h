#pragma once

#include <string>

#include "engine/core/component.h"

// Calls an operation by name when a hero walks in.
class TriggerEvent : public engine::Component {
 public:
  engine::Ref<engine::Component> ScriptObj;  // all components of its object are asked
  std::string Event;
  bool once = true;
  bool SendObject = false;  // the operation gets the name of the hero's object
  bool mustBeAlive = true;

  void triggerEntered(engine::Collider& other) override;
};

// Stays only in a part of the year, and with a chance.
class SeasonsObject : public engine::Component {
 public:
  bool active = true;
  float chance = 1;
  float random = -1;  // not rolled yet
  bool enableInMultiplayer = true;
  bool debugDate = false;  // not read
  int startMonth = 0;
  int startDay = 0;
  int endMonth = 0;
  int endDay = 0;
  std::string test_ID;  // key of the store that switches it on

  void created() override;
  bool ActualSeason();
  bool ChanceResult();
  static bool allows(const engine::Component& child);  // true without a seasonal parent
};

// Gives the floor another title; below a seasonal object only in its season.
class LocationCustomTitle : public engine::Component {
 public:
  std::string customTitleID;

  void created() override;
};

// Marks a place, and is never seen.
class TempXP_Bonus : public engine::Component {
 public:
  void created() override;
};

// A light that shines only with the option for more lights.
class OtherLight_Enabled : public engine::Component {
 public:
  engine::Ref<engine::Light> _light;

  void enabled() override;
};

// A gate that opens for whoever walks up to it.
class CastleRain_OpenGateOnEnter : public engine::Component {
 public:
  engine::Ref<engine::Animator> gates_anim;

  void triggerEntered(engine::Collider& other) override;
};
