#include "game/maps/play/death_rules.h"

#include "engine/scene/scene_object.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/maps/play.h"
#include "game/maps/play/settings_context.h"
#include "game/maps/revive.h"
#include "game/ui/result/death_screen.h"

using engine::Ref;
using Deaths = QD_CustomMapRulesDeathHandler;
using Mode = QD_MapPlayerDeathMode;
using Places = QD_CustomMapRespawnLocationResolver;
using Policy = QD_CustomMapRulesDeathPolicy;
using State = QD_CustomMapRulesRuntimeState;

// --- Counters ---

State& State::GetOrCreate() {
  static State state;
  return state;
}

void State::Reset() { GetOrCreate() = {}; }

// --- The rules ---

bool Policy::IsCustomMapRulesActive() {
  return CustomMapManager::Current() && QD_MapRuntimeSettingsContext::Current();
}

bool Policy::ShouldDefeatAfterDeath(int deathCount, int defeatAfterDeaths) {
  return defeatAfterDeaths > 0 && deathCount >= defeatAfterDeaths;
}

bool QD_CustomMapDeathPersistencePolicy::ShouldSaveDeadCharacterItems(Locations location) {
  return location != Locations::CUSTOM_MAP;
}

// --- Death and respawn ---

Deaths::HandleResult Deaths::TryHandleBeforeDefeat(const Ref<Character>& character) {
  const auto run = GameManager::Instance;
  if (!character || !run || !Policy::IsCustomMapRulesActive()) return HandleResult::NotApplicable;
  if (DeathScreenNew::isOpen()) return HandleResult::ProceedDefeat;
  State& state = State::GetOrCreate();
  if (state.DeathFlowInProgress) return HandleResult::RespawnStarted;
  const QD_MapRulesSettings& rules = QD_MapRuntimeSettingsContext::Current()->RulesSettings();
  if (rules.onPlayerDeath == Mode::CustomHandledByEvents) return HandleResult::ProceedDefeat;
  if (rules.onPlayerDeath != Mode::Respawn) return HandleResult::NotApplicable;
  ++state.DeathCount;
  if (Policy::ShouldDefeatAfterDeath(state.DeathCount, rules.defeatAfterDeaths))
    return HandleResult::ProceedDefeat;
  const engine::SceneObject& hero = character->object();
  const auto spawn =
      Places::Resolve(rules.respawnLocation, rules.respawnCustomZoneId,
                      CustomMapManager::Current()->CurrentMap.get(), hero.position(), hero.angle());
  state.DeathFlowInProgress = true;
  run->start(RespawnCoroutine(character, spawn, rules));
  return HandleResult::RespawnStarted;
}

namespace {

// Reports the respawn to the scenario.
void TryEmitAfterRulesRespawn(const Ref<Character>& character, const QD_MapRulesSettings& rules) {
  using Values = QD_CustomMapRulesRespawnEventValues;
  const State& state = State::GetOrCreate();
  if (Policy::IsCustomMapRulesActive() &&
      QD_MapRuntimeSettingsContext::Current()->RulesSettings().onPlayerDeath == Mode::Respawn)
    CustomMapManager::Current()->NotifyPlayerRespawned(
        character, Values::BuildSnapshot(state.DeathCount, state.RespawnCount,
                                         rules.defeatAfterDeaths, rules.respawnLocation));
}

}  // namespace

engine::Routine Deaths::RespawnCoroutine(Ref<Character> character, Places::ResolvedSpawn spawn,
                                         QD_MapRulesSettings rules) {
  {
    const engine::OnExit over([] { State::GetOrCreate().DeathFlowInProgress = false; });
    if (character) {
      character->object().position(spawn.Position);
      character->object().angle(spawn.Rotation);
    }
    co_await QD_CharacterReviveUtility::ReviveCoroutine(GameManager::Instance, character, false,
                                                        false);
  }
  if (!character) co_return;
  ++State::GetOrCreate().RespawnCount;
  TryEmitAfterRulesRespawn(character, rules);
}
