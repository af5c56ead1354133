#include "game/dungeon/run/scores.h"

#include "engine/core/log.h"
#include "engine/platform/game_services.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/dungeon/run/run_end.h"
#include "game/flow/analytics.h"
#include "game/flow/places.h"
#include "game/flow/tower/tower_mods.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/statistics.h"

using Prefs = FileBasedPrefs;
using Statistics = CharacterStatisticDatabase;

namespace {

using Kind = Statistics::StatisticTypesChilds;

int heroScore(GameManager& run) {
  const auto hero = heroOfLeader();
  const auto controller = hero ? hero->get<PlayerController>() : nullptr;
  return controller ? controller->GetScore() : 0;
}

int towerScore(GameManager& run) {
  const auto mods = run.get<TowerGame_ModsManager>();
  const auto bonus = static_cast<float>(mods ? mods->GetModifiersBonus() : 0);
  return engine::toIntTowardZero((bonus * 0.01f + 1) * static_cast<float>(heroScore(run)));
}

void record(Statistics::StatisticTypes type, int value) {
  Statistics::UpdateValue_All(type, value, true);
}
void record(Kind type, int value) { Statistics::UpdateValue_All(type, value, true); }

bool raiseRecord(const std::string& place, int score) {
  const std::string key = place + "_score";
  if (!GameManager::isEndless() || Prefs::GetInt(key, 0) >= score) return false;
  Prefs::SetInt(key, score);
  return true;
}

}  // namespace

void recordRun(int score, int depth, const WorldPlace* place) {
  record(Statistics::StatisticTypes::maxFloor, depth);
  if (!GameManager::isEndless()) return;
  record(Statistics::StatisticTypes::maxScore, score);
  if (GameManager::isTower()) {
    raiseRecord("tower", score);
    record(Kind::maxScore_Tower, score);
    record(Kind::maxFloor_Tower, depth);
  } else if (place) {
    raiseRecord(place->name(), score);
    record(place->deepestFloor, depth);
    record(place->bestScore, score);
  }
}

void reportScore(const std::string& list, int score) {
  if (run_end::isTestPlay()) return;  // scores of test runs stay private
  engine::services::reportScore(list, score, [list](bool taken) {
    if (!taken) engine::log::info("The score was not taken: " + list);
  });
}

void GameManager::SendAnalytics() {
  using Events = EventAnalyticsManager;
  const struct {
    int& count;
    ResourceFlowType flow;
    Events::ResourceTypes what;
    const char* how;
  } flows[] = {
      {collect_gold_counter, ResourceFlowType::Source, Events::ResourceTypes::Gold, "Collect"},
      {collect_gems_counter, ResourceFlowType::Source, Events::ResourceTypes::Gems, "Collect"},
      {spend_gold_counter, ResourceFlowType::Sink, Events::ResourceTypes::Gold, "Spend"},
      {spend_gems_counter, ResourceFlowType::Sink, Events::ResourceTypes::Gems, "Spend"},
  };
  for (const auto& [count, flow, what, how] : flows) {
    if (count > 0) Events::SendEvent_Resource(flow, what, count, how, engine::enumName(location));
    count = 0;
  }
}

void GameManager::SaveScoreLocal(Locations loc, bool useBossArena) {
  // A boss's hall counts for the place that leads there.
  const WorldPlace* own = WorldPlace::find(loc);
  if (!own && useBossArena) own = WorldPlace::find(GetLocation());
  recordRun(Prefs::GetInt(keys::towerScoreOnStart, 0) +
                (isTower() ? towerScore(*this) : heroScore(*this)),
            Prefs::GetInt(keys::curDeep, 1), own);
  Prefs::SetInt(keys::towerScoreOnStart, 0);
}

void GameManager::PlatformLeaderboards(Locations loc, bool useBossArena) {
  if (GameManager::isTower()) return reportScore("tower", towerScore(*this));
  if (!GameManager::isEndless() || !AchievementsManager::IsSignedIn()) return;
  const WorldPlace* own = WorldPlace::find(loc);
  if (!own && useBossArena) own = WorldPlace::find(GetLocation());
  if (own)
    engine::guarded("leaderboard", this, [&] { reportScore(own->name(), heroScore(*this)); });
}

bool GameManager::SaveLeaderboards(int newScore) {
  // Side locations count for the place that led there.
  const bool isBesideTheWay = BossArena || !WorldPlace::find(location);
  const WorldPlace* before =
      isBesideTheWay ? WorldPlace::find(Prefs::GetString(keys::prevLocation, "")) : nullptr;
  return raiseRecord(isTower() ? "tower"
                     : before  ? before->name()
                               : engine::enumName(location),
                     newScore);
}

// --- Achievements ---

bool AchievementsManager::IsSignedIn() { return engine::services::isSignedIn(); }

void AchievementsManager::SendAchievement(const std::string& id) {
  if (engine::texts::isBlank(id) || Prefs::GetInt(id, 0) != 0 || !IsSignedIn() ||
      run_end::isTestPlay())
    return;
  try {
    engine::services::unlockAchievement(id, [id](bool confirmed) {
      if (confirmed)
        Prefs::SetInt(id, 1);
      else
        engine::log::warning("Failed to unlock achievement: " + id);
    });
  } catch (const std::exception& e) {
    engine::log::warning("Achievement unlock failed for ID " + id + ": " + e.what());
  }
}
