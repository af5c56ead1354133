/*
 * Works out what a hero gained in one raid by subtracting a stored baseline from the values of the
 * whole run. MarkNewRaidPending asks for a baseline, the next capture with a player-controlled
 * hero stores it, and the result getters subtract it if raidOnly is set. Skill points have no
 * baseline: they are counted up while one is active. ClearSession sets everything back to zero.
 * The state lives in the preferences under the class index, so two heroes with the same index
 * would share it. The functions for shelves and the score bonus stand apart from this.
 */
#include "game/flow/raid.h"

#include "engine/storage/split.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/kept_raid.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/chosen_class.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/statistics.h"
#include "game/items/equipment.h"
#include "game/ui/forge/crafting_forge_ui.h"
#include "game/ui/inventory/worn.h"

using engine::Ref;
using Prefs = FileBasedPrefs;
using Statistics = CharacterStatisticDatabase;
using Tracker = RaidSessionTracker;

namespace {

// The index comes first here, as in "2_raidSkillGained", whereas Key puts it in the middle, as in
// "raidBaseline_2_coins".
std::string ownKey(int charIndex, const char* suffix) { return std::to_string(charIndex) + suffix; }

int statistic(Statistics::StatisticTypes type, int charIndex) {
  return Statistics::GetValue_CurrentRaid(type, CharacterClasses(charIndex));
}

// The defaults are the state after ClearSession: with a baseline of zero, a raid's result equals
// the run's value.
struct Baseline {
  int coins = 0, gems = 0;
  Tracker::Kills kills;
  int clearedFloors = 0, score = 0, carriedScore = 0, skippedFloors = 0;
};

// Writes each field every time, so nothing remains from an earlier raid. It also ends the pending
// state, so that later spawns in the same raid don't move the baseline.
void store(int charIndex, const Baseline& start, bool isActive) {
  // These names must match those in the result getters. With a different name the getter would
  // find no baseline, read 0 and show the whole run's value as the raid's.
  const std::pair<const char*, int> fields[] = {
      {"coins", start.coins},
      {"gems", start.gems},
      {"killed_normal", start.kills.normal},
      {"killed_upper", start.kills.upper},
      {"killed_elite", start.kills.elite},
      {"killed_champions", start.kills.champions},
      {"killed_bosses", start.kills.bosses},
      {"clearedFloors", start.clearedFloors},
      {"score", start.score},
      {keys::towerScoreOnStart, start.carriedScore},
      {"addClearedFloors", start.skippedFloors},
  };
  for (const auto& [field, value] : fields) Prefs::SetInt(Tracker::Key(charIndex, field), value);
  for (const char* suffix :
       {Tracker::SkillGainedSuffix, Tracker::SkillSpentSuffix, Tracker::PendingSuffix})
    Prefs::SetInt(ownKey(charIndex, suffix), 0);
  Prefs::SetInt(ownKey(charIndex, Tracker::ActiveSuffix), isActive);
}

int result(int current, int charIndex, const char* field, bool raidOnly) {
  return raidOnly ? Tracker::PositiveDelta(current, Tracker::Key(charIndex, field)) : current;
}

void countPoints(int charIndex, const char* suffix, int amount) {
  // Points from before the capture are not counted; store would reset the counter anyway.
  if (amount <= 0 || !Tracker::HasActiveBaseline(charIndex)) return;
  const std::string key = ownKey(charIndex, suffix);
  Prefs::SetInt(key, Prefs::GetInt(key, 0) + amount);
}

}  // namespace

std::string broughtFromShelves(const Character& hero) {
  std::vector<Ref<SO_Item>> all = CraftingForgeUI::inventoryWithSlots(hero);
  // Counts downwards and includes both ends, so Art3 must not have a higher number than Ring1, or
  // no worn item is added.
  for (int place = worn::Ring1; place >= worn::Art3; --place) all.push_back(worn::at(hero, place));
  std::string names;
  for (const Ref<SO_Item>& item : all)
    if (item && item->goesOntoShelf()) names += item->Name + ";";
  return names;
}

void putOntoShelves(const std::string& things) {
  // Increments once per occurrence: "hood;bread;bread;" does so once for hood and twice for bread.
  // The check skips an empty piece after the last semicolon.
  for (const std::string& name : engine::texts::split(things, ';'))
    if (!name.empty()) Prefs::Increment(name);
}

int scoreWithBonus(int score, int percent) {
  // A score of 101 with 50 percent gives 1.5 * 101 = 151.5, so 151. A float is exact for whole
  // numbers up to 16,777,216; larger scores can be slightly off.
  const float factor = static_cast<float>(percent) / 100 + 1;
  return engine::toIntTowardZero(std::floor(factor * static_cast<float>(score)));
}

std::string RaidSessionTracker::Key(int charIndex, const std::string& field) {
  return "raidBaseline_" + std::to_string(charIndex) + "_" + field;
}

int RaidSessionTracker::GetCharPrefsIndex(Ref<Character> character) {
  const auto player = character ? engine::as<PlayerController>(character->ctrl) : nullptr;
  // Falls back to player 0 for a null character or one without a PlayerController.
  return classOfPlayer(player && player->playerID() == 1 ? 1 : 0);
}

// --- The baseline ---

void RaidSessionTracker::MarkNewRaidPending(int charIndex) {
  Prefs::SetInt(ownKey(charIndex, PendingSuffix), 1);
}

bool RaidSessionTracker::IsPending(int charIndex) {
  return Prefs::GetInt(ownKey(charIndex, PendingSuffix), 0) == 1;
}

bool RaidSessionTracker::HasActiveBaseline(int charIndex) {
  return Prefs::GetInt(ownKey(charIndex, ActiveSuffix), 0) == 1;
}

void RaidSessionTracker::TryCaptureFromCharacterSpawn(Ref<Character> character) {
  TryCaptureBaseline(character, GetCharPrefsIndex(character));
}

void RaidSessionTracker::TryCaptureBaseline(Ref<Character> character, int charIndex) {
  // Without a pending raid the existing baseline stays as it is.
  if (!IsPending(charIndex) || !character) return;
  const auto player = engine::as<PlayerController>(character->ctrl);
  // The raid stays pending, so a later call can still capture it once a player controls the hero.
  if (!player) return;
  // The getters are called with raidOnly false because the baseline needs full values; with true,
  // they would be reduced by the previous baseline.
  store(charIndex,
        {.coins = GetCoinsForResults(charIndex, false),
         .gems = GetGemsForResults(charIndex, false),
         .kills = GetKilledMobsForResults(*character, charIndex, false),
         .clearedFloors = player->clearedFloors,
         .score = player->GetScore(),
         .carriedScore = GetTowerScoreCarryForResults(charIndex, false),
         .skippedFloors = KeptRaid::of(charIndex).skippedFloors()},
        true);
}

// Also cancels a pending capture, so MarkNewRaidPending must come after this, not before.
void RaidSessionTracker::ClearSession(int charIndex) { store(charIndex, {}, false); }

void RaidSessionTracker::ClearAllLocalSessions(Ref<GameManager> run) {
  if (!run) return;
  for (const Ref<Character>& hero : run->Player_Local()) ClearSession(GetCharPrefsIndex(hero));
}

// --- Skill points ---

void RaidSessionTracker::AddSkillPointsGained(int charIndex, int amount) {
  countPoints(charIndex, SkillGainedSuffix, amount);
}

void RaidSessionTracker::AddSkillPointsSpent(int charIndex, int amount) {
  countPoints(charIndex, SkillSpentSuffix, amount);
}

int RaidSessionTracker::GetSkillPointsGained(int charIndex) {
  return Prefs::GetInt(ownKey(charIndex, SkillGainedSuffix), 0);
}

int RaidSessionTracker::GetSkillPointsSpent(int charIndex) {
  return Prefs::GetInt(ownKey(charIndex, SkillSpentSuffix), 0);
}

// --- Results ---

Tracker::Kills& Tracker::Kills::operator+=(const Kills& others) {
  // A new rank must be added here, in total, in store and in GetKilledMobsForResults.
  for (const auto rank :
       {&Kills::normal, &Kills::upper, &Kills::elite, &Kills::champions, &Kills::bosses})
    this->*rank += others.*rank;
  return *this;
}

int RaidSessionTracker::GetCoinsForResults(int charIndex, bool raidOnly) {
  return result(statistic(Statistics::StatisticTypes::coins, charIndex), charIndex, "coins",
                raidOnly);
}

int RaidSessionTracker::GetGemsForResults(int charIndex, bool raidOnly) {
  return result(statistic(Statistics::StatisticTypes::gems, charIndex), charIndex, "gems",
                raidOnly);
}

Tracker::Kills RaidSessionTracker::GetKilledMobsForResults(const Character& character,
                                                           int charIndex, bool raidOnly) {
  // The order must match the members of Kills, which are filled by position.
  return {result(character.killedMobs_normal, charIndex, "killed_normal", raidOnly),
          result(character.killedMobs_upper, charIndex, "killed_upper", raidOnly),
          result(character.killedMobs_elite, charIndex, "killed_elite", raidOnly),
          result(character.killedMobs_champions, charIndex, "killed_champions", raidOnly),
          result(character.killedMobs_bosses, charIndex, "killed_bosses", raidOnly)};
}

int RaidSessionTracker::GetClearedFloorsForResults(const PlayerController& pc, int charIndex,
                                                   bool raidOnly, int& clearsMod) {
  // If 5 floors were skipped before the capture and none since, this is 0 for the raid but 5 for
  // the run.
  clearsMod =
      result(KeptRaid::of(charIndex).skippedFloors(), charIndex, "addClearedFloors", raidOnly);
  return result(pc.clearedFloors, charIndex, "clearedFloors", raidOnly);
}

int RaidSessionTracker::GetScoreForResults(const PlayerController& pc, int charIndex,
                                           bool raidOnly) {
  return result(pc.GetScore(), charIndex, "score", raidOnly);
}

int RaidSessionTracker::GetTowerScoreCarryForResults(int charIndex, bool raidOnly) {
  // The current value has a single key for all classes; just the baseline copy is stored by class.
  return result(Prefs::GetInt(keys::towerScoreOnStart, 0), charIndex, keys::towerScoreOnStart,
                raidOnly);
}

int RaidSessionTracker::GetRaidScorePopupValue(Ref<PlayerController> pc, int charIndex,
                                               int scoreModPercent) {
  // Without an active baseline, the difference could be the score of the whole run, so nothing is
  // shown as gained.
  if (!HasActiveBaseline(charIndex) || !pc) return 0;
  const int score = GetScoreForResults(*pc, charIndex, true);
  // From 600 at the start to 900 now is 300; with 50 percent the popup shows 450.
  return scoreModPercent < 1 ? score : scoreWithBonus(score, scoreModPercent);
}

bool RaidSessionTracker::IsSurvivalGameOver(DeathScreenNew::GameOverType type) {
  using enum DeathScreenNew::GameOverType;
  return type == RaidEnd || type == ReturnToTheFortress;
}

int RaidSessionTracker::PositiveDelta(int current, const std::string& baselineKey) {
  // Computed in 64 bits because the difference of two ints may not fit into one. If coins fall
  // from 100 to 80 the result is 0, not -20, and a difference that is too large becomes the
  // greatest int.
  const std::int64_t delta = std::int64_t(current) - Prefs::GetInt(baselineKey, 0);
  return static_cast<int>(std::clamp<std::int64_t>(delta, 0, std::numeric_limits<int>::max()));
}
