/*
 * Keeps each class's achievements as integers in FileBasedPrefs, in one family of keys for all
 * time and one for the current raid. The public methods build a Counter through allTime or ofRaid,
 * then read it, overwrite it or add to it. Nothing is cached in between, so the store is the one
 * shared state and each call sees the latest value. Without a class argument, the class of the
 * leader is looked up during the call. At the end of a raid the raid family is set back to zero
 * for the leader's class, and the totals stay.
 */
#include "game/heroes/statistics.h"

#include <algorithm>
#include <cstdint>
#include <limits>
#include <string>

#include "engine/core/types/type.h"
#include "game/foundation/prefs.h"
#include "game/heroes/chosen_class.h"

RECORD(CharacterStatisticDatabase::CharStatsData, childsData)

ASSET(CharacterStatisticDatabase, _statsData)

namespace {

using Statistics = CharacterStatisticDatabase;

// Both prefixes are part of saved keys. Changing one would cut players off from the values they
// have already stored.
constexpr char allTimeFamily[] = "statsMain_char";
constexpr char raidFamily[] = "statsCur_char";

CharacterClasses leaderClass() { return CharacterClasses(classOfLeader()); }

// A stored value.
struct Counter {
  std::string key;

  int get() const { return FileBasedPrefs::GetInt(key); }
  // With onlyLarger, an equal or smaller value leaves the store untouched: 7 stored and 5 given
  // keeps 7. Without it, 5 is written.
  void update(int value, bool onlyLarger) const {
    if (!onlyLarger || value > get()) FileBasedPrefs::SetInt(key, value);
  }
  void add(int amount, bool onlyLarger) const {
    using Limits = std::numeric_limits<int>;
    // The sum is formed in 64 bits so that it cannot overflow, then limited to the range of int.
    // Adding 1 to the largest int therefore keeps the largest int instead of wrapping to a
    // negative number.
    const std::int64_t sum = std::int64_t(get()) + amount;
    update(int(std::clamp<std::int64_t>(sum, Limits::min(), Limits::max())), onlyLarger);
  }
};

// Class number 2 and the name coins give statsMain_char2_coins in the all-time family.
Counter counter(const char* family, CharacterClasses hero, const std::string& name) {
  return {family + std::to_string(int(hero)) + "_" + name};
}

// One template serves both enums, and the key holds the member's name but not its enum. A name
// used in both enums would make them share a value, and renaming a member starts it again under a
// new key. The default class is evaluated at each call, so it follows a change of leader.
Counter allTime(auto type, CharacterClasses hero = leaderClass()) {
  return counter(allTimeFamily, hero, engine::enumName(type));
}

Counter ofRaid(auto type, CharacterClasses hero = leaderClass()) {
  return counter(raidFamily, hero, engine::enumName(type));
}

// Stored values of 3, 8 and 5 give 8 for a record and 16 otherwise. Starting from 0 means that a
// record is never reported below 0.
int ofAllHeroes(auto type, bool isRecord) {
  int all = 0;
  for (const auto& hero : engine::enumTable<CharacterClasses>().members) {
    const int his = allTime(type, CharacterClasses(hero.value)).get();
    all = isRecord ? std::max(all, his) : all + his;
  }
  return all;
}

}  // namespace

// --- Main values ---

int Statistics::GetValue_Main(StatisticTypes type) { return allTime(type).get(); }

int Statistics::GetValue_Main(StatisticTypes type, CharacterClasses characterClass) {
  return allTime(type, characterClass).get();
}

int Statistics::GetValue_CurrentRaid(StatisticTypes type) { return ofRaid(type).get(); }

int Statistics::GetValue_CurrentRaid(StatisticTypes type, CharacterClasses characterClass) {
  return ofRaid(type, characterClass).get();
}

void Statistics::UpdateValue_Main(StatisticTypes type, int newValue, bool onlyLarger) {
  allTime(type).update(newValue, onlyLarger);
}

void Statistics::UpdateValue_Main(StatisticTypes type, CharacterClasses characterClass,
                                  int newValue, bool onlyLarger) {
  allTime(type, characterClass).update(newValue, onlyLarger);
}

void Statistics::UpdateValue_CurrentRaid(StatisticTypes type, int newValue, bool onlyLarger) {
  ofRaid(type).update(newValue, onlyLarger);
}

void Statistics::UpdateValue_CurrentRaid(StatisticTypes type, CharacterClasses characterClass,
                                         int newValue, bool onlyLarger) {
  ofRaid(type, characterClass).update(newValue, onlyLarger);
}

void Statistics::UpdateValue_All(StatisticTypes type, int newValue, bool onlyLarger) {
  // Each counter is compared with its own stored value. With a record of 9 in total and 2 in this
  // raid, a new 6 changes the raid value and leaves the total.
  for (const Counter& each : {allTime(type), ofRaid(type)}) each.update(newValue, onlyLarger);
}

void Statistics::AddValue_Main(StatisticTypes type, int newValue) {
  // Totals are added to without the record rule, so a negative amount lowers them.
  allTime(type).add(newValue, false);
}

void Statistics::AddValue_CurrentRaid(StatisticTypes type, int newValue, bool onlyLarger) {
  ofRaid(type).add(newValue, onlyLarger);
}

void Statistics::AddValue_All(StatisticTypes type, int newValue, bool onlyLarger) {
  for (const Counter& each : {allTime(type), ofRaid(type)}) each.add(newValue, onlyLarger);
}

void Statistics::AddValue_All_Simple(StatisticTypes type, bool onlyLarger) {
  // Adding 1 gives a larger sum except at the upper limit of int, where the value stays as it is.
  // The flag therefore does not alter the result here.
  AddValue_All(type, 1, onlyLarger);
}

int Statistics::GetValue_AllHeroes(StatisticTypes type) {
  return ofAllHeroes(type, type == StatisticTypes::maxFloor || type == StatisticTypes::maxScore);
}

int Statistics::GetValue_AllHeroes(StatisticTypesChilds type) {
  // This relies on the numbering: from maxFloor_Tower (151) upwards there are just the maxFloor
  // and maxScore details. npcs_trapperAttack (142) is still summed. A new detail that is to be
  // summed needs a number below 151.
  return ofAllHeroes(type, type >= StatisticTypesChilds::maxFloor_Tower);
}

// --- Details ---

int Statistics::GetValue_Main(StatisticTypesChilds type) { return allTime(type).get(); }

int Statistics::GetValue_Main(StatisticTypesChilds type, CharacterClasses characterClass) {
  return allTime(type, characterClass).get();
}

int Statistics::GetValue_CurrentRaid(StatisticTypesChilds type) { return ofRaid(type).get(); }

int Statistics::GetValue_CurrentRaid(StatisticTypesChilds type, CharacterClasses characterClass) {
  return ofRaid(type, characterClass).get();
}

void Statistics::UpdateValue_Main(StatisticTypesChilds type, int newValue, bool onlyLarger) {
  allTime(type).update(newValue, onlyLarger);
}

void Statistics::UpdateValue_Main(StatisticTypesChilds type, CharacterClasses characterClass,
                                  int newValue, bool onlyLarger) {
  allTime(type, characterClass).update(newValue, onlyLarger);
}

void Statistics::UpdateValue_CurrentRaid(StatisticTypesChilds type, int newValue, bool onlyLarger) {
  ofRaid(type).update(newValue, onlyLarger);
}

void Statistics::UpdateValue_CurrentRaid(StatisticTypesChilds type, CharacterClasses characterClass,
                                         int newValue, bool onlyLarger) {
  ofRaid(type, characterClass).update(newValue, onlyLarger);
}

void Statistics::UpdateValue_All(StatisticTypesChilds type, int newValue, bool onlyLarger) {
  for (const Counter& each : {allTime(type), ofRaid(type)}) each.update(newValue, onlyLarger);
}

void Statistics::AddValue_Main(StatisticTypesChilds type, int newValue) {
  allTime(type).add(newValue, false);
}

void Statistics::AddValue_CurrentRaid(StatisticTypesChilds type, int newValue, bool onlyLarger) {
  ofRaid(type).add(newValue, onlyLarger);
}

// A detail is counted apart from its main value. Adding to killed_elite does not raise
// killedCreatures, so a caller that wants both must add to both.
void Statistics::AddValue_All(StatisticTypesChilds type, int newValue, bool onlyLarger) {
  for (const Counter& each : {allTime(type), ofRaid(type)}) each.add(newValue, onlyLarger);
}

void Statistics::AddValue_All_Simple(StatisticTypesChilds type, bool onlyLarger) {
  AddValue_All(type, 1, onlyLarger);
}

// --- The end of a raid ---

void Statistics::RemoveCurrentRaidData() {
  // The keys remain, with the value 0. Raid values of other classes are not touched, so the leader
  // must still be the hero whose raid is ending.
  for (const std::string& key : keysOfRaid(leaderClass())) FileBasedPrefs::SetInt(key, 0);
}

std::vector<std::string> Statistics::keysOfRaid(CharacterClasses hero) {
  // The keys come from the same function that the counters use, and the names from the enum
  // tables, so a new member is reset without a change here.
  std::vector<std::string> keys;
  for (const auto* table :
       {&engine::enumTable<StatisticTypes>(), &engine::enumTable<StatisticTypesChilds>()})
    for (const auto& member : table->members)
      keys.push_back(counter(raidFamily, hero, member.name).key);
  return keys;
}
