/*
 * Gives the game fixed calls for reporting its progress, its resources and the moments of a run.
 * AnalyticsManager is the side that game code calls, and its methods for the tutorial and unlocked
 * levels pass named events on to EventAnalyticsManager. The functions there have empty bodies, so
 * arguments are still evaluated and then dropped.
 */
#pragma once

#include <string>

#include "engine/core/component.h"
#include "game/combat/forward.h"

ENUM(ResourceFlowType, Source = 0, Sink = 1)
ENUM(ProgressionStatus, Undefined = 0, Start = 1, Complete = 2, Fail = 3)

// The game reports here what players do, but nothing is recorded.
class EventAnalyticsManager : public engine::Component {
 public:
  // Nested in the class, so callers of SendEvent_Resource must name the resource through it.
  NESTED_ENUM(ResourceTypes, Gold = 0, Gems = 1, SkillPoints = 2)

  static void SendEvent(const std::string& eventName, int customValue = -9999) {}
  static void SendEvent_Resource(ResourceFlowType eventType, ResourceTypes resource,
                                 int customValue, const std::string& itemType,
                                 const std::string& itemID) {}
  static void SendProgress(ProgressionStatus eventType, const std::string& gameMod,
                           const std::string& locationID, const std::string& activeScene,
                           int floor) {}
  static void SetCustomID(const std::string& userID) {}
  static void SetPlayerClass(int playerClass) {}
};

// Moments of the game that are reported, and the kills that the bestiary counts.
class AnalyticsManager : public engine::Component {
 public:
  float timer = 0;  // seconds

  // Sets the timer back to zero, and calling it again simply restarts the count.
  void StartTimer() { timer = 0; }
  void SendOnApplicationQuit() {}
  void OnGameOver(const std::string& character, int floors, int clears,
                  const std::string& locationName, int lvls, int gold, int gems) {}

  // This and OnLevelUnlocked have their bodies in the source file, which keeps the preferences out
  // of this header.
  static void OnTutorialStarted();
  static void OnLevelUnlocked(const std::string& levelName);
  // Has no empty body, unlike OnStartGame and the calls after it, so calls to it cannot be dropped
  // as if they did nothing.
  static void OnKillingMob(engine::Ref<Creature> creature);
  static void OnStartGame(const std::string& characterName, const std::string& skill_spd,
                          const std::string& skill_pwr, const std::string& skill_spec,
                          int characterLvl) {}
  static void OnSelectLocation(const std::string& location, int floorNumber, bool newGame) {}
  static void OnPlayerDied(const std::string& location, int floorNumber,
                           const std::string& killerID, int killerLvl, int characterLvl,
                           int floorsCleared, int raidTime) {}
  static void OnBuildingConstructed(const std::string& buildingName, int buildingLvl,
                                    int raindsCount, int guildLvl) {}
};
