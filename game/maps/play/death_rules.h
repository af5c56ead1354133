#pragma once

#include "engine/core/component.h"
#include "game/heroes/forward.h"
#include "game/maps/file/settings.h"
#include "game/maps/play/respawn_place.h"
#include "game/scenario/model/context.h"

enum class Locations : int;

// What a map has counted since it began.
struct QD_CustomMapRulesRuntimeState {
  int DeathCount = 0;  // only where heroes come back
  int RespawnCount = 0;
  bool DeathFlowInProgress = false;  // he is just coming back

  static QD_CustomMapRulesRuntimeState& GetOrCreate();
  static void Reset();
};

struct QD_CustomMapRulesDeathPolicy {
  static bool IsCustomMapRulesActive();
  static bool ShouldDefeatAfterDeath(int deathCount, int defeatAfterDeaths);
};

// The rules of the map by which a hero dies, or comes back.
struct QD_CustomMapRulesDeathHandler {
  NESTED_ENUM(HandleResult, NotApplicable = 0, RespawnStarted = 1, ProceedDefeat = 2)

  // Only RespawnStarted keeps the run from ending.
  static HandleResult TryHandleBeforeDefeat(const engine::Ref<Character>& character);
  static engine::Routine RespawnCoroutine(engine::Ref<Character> character,
                                          QD_CustomMapRespawnLocationResolver::ResolvedSpawn spawn,
                                          QD_MapRulesSettings rules);
};

struct QD_CustomMapDeathPersistencePolicy {
  static bool ShouldSaveDeadCharacterItems(Locations location);
};
