// AnalyticsManager: what the bestiary and the heroes' statistics count of a kill.
#include "engine/core/types/type.h"
#include "game/flow/analytics.h"
#include "game/foundation/keys/bestiary.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/heroes/statistics.h"
#include "game/monsters/mob.h"
#include "game/ui/popups/notifications_manager.h"

using Prefs = FileBasedPrefs;
using Statistics = CharacterStatisticDatabase;

namespace {

// Kills before the one that reaches a rank.
constexpr std::pair<int, const char*> ranks[] = {
    {0, " - I"}, {49, " - II"}, {199, " - III"}, {349, " - IV"}, {499, " - V"}};

// killsBefore is the stored count without the current kill, so 49 means that this is the fiftieth
// and announces rank II. Counts rise by one per kill, and the test for equality keeps the kills
// between two ranks silent.
void announceRank(const Mob& mob, int killsBefore) {
  // Nothing is announced while the stored level of the bestiary is 0, or for a mob with no
  // locations. The caller counts the kill all the same.
  if (Prefs::GetInt(keys::bld_bestiary, 0) <= 0 || mob.locations.empty()) return;
  const auto notices = NotificationsManager::Instance;
  for (const auto& [kills, rank] : ranks)
    if (kills == killsBefore && notices)
      notices->ShowMessage(NotificationsManager::PenMessages::bestiary,
                           mob.creatureLocalizedName.text() + rank, {1, 1, 1, 1}, {}, 0);
}

// Mini-bosses and bosses share one counter. A value outside the enum gives _none, which the caller
// leaves uncounted.
Statistics::StatisticTypesChilds killsOf(MobPriority rank) {
  using Kind = Statistics::StatisticTypesChilds;
  switch (rank) {
    case MobPriority::normal:
      return Kind::killed_normal;
    case MobPriority::upper:
      return Kind::killed_upper;
    case MobPriority::elite:
      return Kind::killed_elite;
    case MobPriority::hero:
      return Kind::killed_champions;
    case MobPriority::miniBoss:
    case MobPriority::boss:
      return Kind::killed_bosses;
  }
  return Kind::_none;
}

}  // namespace

void AnalyticsManager::OnKillingMob(engine::Ref<Creature> creature) {
  const auto mob = engine::as<Mob>(creature);
  if (!mob || mob->faction == c::Factions::Human) return;
  const std::string& id = mob->creatureID;
  // Must come before the increment, because announceRank expects the old count: a first kill reads
  // 0 and announces rank I.
  announceRank(*mob, Prefs::GetInt(keys::besty_count_ + id, 0));
  Prefs::Increment(keys::besty_count_ + id);
  // Keeps the highest level killed so far; a missing record reads as 0.
  if (Prefs::GetInt(keys::besty_max_ + id, 0) < mob->lvl)
    Prefs::SetInt(keys::besty_max_ + id, mob->lvl);
  // The key joins the affix's enum name and the creature's id, so each pair has its own count.
  if (mob->upper != MobUppers::normal)
    Prefs::Increment(keys::besty_upper_ + engine::enumName(mob->upper) + "_" + id);
  // Each counted kill raises this total, and then the counter of its rank if it has one.
  Statistics::AddValue_All_Simple(Statistics::StatisticTypes::killedCreatures, false);
  if (const auto kills = killsOf(mob->mobPriority);
      kills != Statistics::StatisticTypesChilds::_none)
    Statistics::AddValue_All_Simple(kills, false);
}
