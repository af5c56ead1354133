#pragma once

#include "engine/core/component.h"
#include "game/heroes/forward.h"
#include "game/maps/file/settings.h"
#include "game/maps/play/respawn_place.h"
#include "game/scenario/model/context.h"

enum class Locations : int;

// Counters since the start of the map.
struct QD_CustomMapRulesRuntimeState {
  int DeathCount = 0;  // only if heroes respawn
  int RespawnCount = 0;
  bool DeathFlowInProgress = false;  // the hero is being respawned

  static QD_CustomMapRulesRuntimeState& GetOrCreate();
  static void Reset();
};

struct QD_CustomMapRulesDeathPolicy {
  static bool IsCustomMapRulesActive();
  static bool ShouldDefeatAfterDeath(int deathCount, int defeatAfterDeaths);
};

// Applies the map's rules when a hero dies.
struct QD_CustomMapRulesDeathHandler {
  NESTED_ENUM(HandleResult, NotApplicable = 0, RespawnStarted = 1, ProceedDefeat = 2)

  // The run continues only after RespawnStarted.
  static HandleResult TryHandleBeforeDefeat(const engine::Ref<Character>& character);
  static engine::Routine RespawnCoroutine(engine::Ref<Character> character,
                                          QD_CustomMapRespawnLocationResolver::ResolvedSpawn spawn,
                                          QD_MapRulesSettings rules);
};

struct QD_CustomMapDeathPersistencePolicy {
  static bool ShouldSaveDeadCharacterItems(Locations location);
};
