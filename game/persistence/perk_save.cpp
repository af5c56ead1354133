// DungeonSaving: saving and restoring a hero's perks and bonuses.
#include <algorithm>
#include <limits>
#include <map>
#include <numeric>
#include <span>

#include "engine/core/log.h"
#include "engine/storage/texts.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/heroes/perks/perk.h"
#include "game/heroes/perks/perk_db.h"
#include "game/heroes/perks/perk_screen.h"
#include "game/input/key_binding.h"
#include "game/persistence/dungeon_saving.h"
#include "game/persistence/records.h"

namespace {

using engine::Ref;
using Catalogue = PassiveSkillsDatabase;
using Numbers = std::vector<int>;

// Limits for damaged saves, far above what is possible in a run.
constexpr int mostRepeats = 999;
constexpr int mostProgress = 1'000'000;

void warn(const char* text, std::int64_t first = 0, std::int64_t second = 0) {
  engine::log::warning(
      engine::texts::format(text, {std::to_string(first), std::to_string(second)}));
}

// Ignores extra entries of the longer list.
std::vector<std::pair<int, int>> paired(const Numbers& ids, const Numbers& values) {
  std::vector<std::pair<int, int>> pairs;
  // A damaged save can have lists of different lengths, and the unmatched tail is dropped: ids {4,
  // 7} with values {2} give just (4, 2).
  for (std::size_t i = 0; i < std::min(ids.size(), values.size()); ++i)
    pairs.emplace_back(ids[i], values[i]);
  return pairs;
}

// An ID that the catalogue does not know, or a perk without levels, gets the fallback, so that
// picks can still be counted for it.
int highestLevelOf(int id) {
  const auto perk = Catalogue::GetPassiveSkill(id);
  return perk && !perk->skillLvls.empty() ? perk->maxLvl() : DungeonSaving::FallbackMaxSkillRank;
}

// Reduces the counts to the budget, which must be less than their sum. Small counts are kept, and
// the others share the rest equally.
void shareFairly(std::span<int> counts, int budget) {
  // Pointers to the caller's counts, so that the results are written in place. Zero counts need
  // nothing and stay out of the sharing.
  std::vector<int*> waiting;
  for (int& count : counts)
    if (count > 0) waiting.push_back(&count);
  // Each pass serves the counts that fit into an equal share, which leaves more for the others,
  // until a pass serves none. With counts {1, 5, 9} and budget 10 the share is 3, so 1 is served.
  // Then 9 is left for two, the share is 4, and nobody else fits. Because the budget is below the
  // sum, the counts still waiting always add up to more than what is left, so the list cannot
  // become empty and the division is valid.
  for (bool served = true; served;) {
    // Fixed for the whole pass, because the predicate below lowers the budget while it runs.
    const int share = budget / int(waiting.size());
    served = std::erase_if(waiting, [&](const int* count) {
               if (*count > share) return false;
               budget -= *count;
               return true;
             }) > 0;
  }
  const int left = int(waiting.size());
  // The remainder goes to the first ones, one each. In the example 9 becomes 5 and 4, and the
  // result is {1, 5, 4}. No count grows, as those still waiting are larger than the rounded-down
  // share.
  for (int i = 0; i < left; ++i) *waiting[std::size_t(i)] = budget / left + (i < budget % left);
}

// Sets the level on a clone, so that the perk passed in, which comes from the catalogue, keeps its
// own.
Ref<PassiveSkill> cardAt(const Ref<PassiveSkill>& perk, int level, Character& hero) {
  const auto card = engine::clone(perk);
  card->SetLvl(level, hero);
  return card;
}

// An unknown ID costs the hero that one perk. The loop goes on with the rest.
void restorePerks(const Dung& record, Character& hero) {
  for (const auto& [id, level] : paired(record.passiveSkillsList, record.skillsLvlsList)) {
    if (const auto perk = Catalogue::GetPassiveSkill(id))
      hero.AddPassiveSkill(cardAt(perk, level, hero));
    else
      warn("LoadCharacter_Perks: perk with ID {0} not found", id);
  }
}

void restoreBonuses(const Dung& record, Character& hero) {
  if (record.oneTimeBonusesList.empty() || record.bonusesCountList.empty()) return;
  // Uses the counter and lists of the record, not the hero's current state, so the result does not
  // depend on what has been restored so far.
  const int budget = DungeonSaving::GetPermanentBonusBudget(
      record.perksCounter, record.passiveSkillsList, record.skillsLvlsList);
  Numbers ids, counts;
  DungeonSaving::TryGetClampedOneTimeBonuses(record.oneTimeBonusesList, record.bonusesCountList,
                                             budget, ids, counts);
  // Only lists the bonuses. Applying them again would give gold and gems each time a save is read.
  for (const auto& [id, count] : paired(ids, counts))
    for (int i = 0; i < std::min(count, mostRepeats); ++i)
      hero.PassiveSkills().AddPerk(Catalogue::GetOneTimeBonus(id));
}

}  // namespace

// Fills the fields without the suffix _2, whichever hero is passed. For a second hero this suits a
// record of his own, which Dung::keepSecondCharacter can copy into the shared one.
void DungeonSaving::SaveCharacter_Perks(Dung& record, Ref<Character> hero) {
  record.charRerollCounter = hero->perksRerollCounter;
  // The record may already hold older lists. Both are emptied together and then filled in the same
  // loop, because an ID and its level belong together by index alone.
  record.passiveSkillsList = record.skillsLvlsList = {};
  for (const auto& perk : hero->PassiveSkills().skills()) {
    record.passiveSkillsList.push_back(Catalogue::GetSkillID(*perk));
    record.skillsLvlsList.push_back(perk->lvl());
  }
  record.oneTimeBonusesList = record.bonusesCountList = {};
  for (const auto& bonus : hero->PassiveSkills().PerksToSave()) {
    record.oneTimeBonusesList.push_back(Catalogue::GetOneTimeBonusID(*bonus));
    record.bonusesCountList.push_back(bonus->count());
  }
  record.perksCounter = hero->PerksCounter();
  record.clearProgress = hero->ClearCounterProgress();
  // An open choice is kept if the screen shows it to this very hero. Otherwise the list is
  // emptied, so that loading does not offer him old cards or those of the other hero.
  const bool chooses = PassiveSkillsUI::isActive() && PassiveSkillsUI::Instance->_character == hero;
  record.showedPerks = chooses ? PassiveSkillsUI::Instance->GetShowedPerks() : Numbers();
}

// A counter of zero or less means that he has made no choices, so the lists are ignored even if
// they have entries.
void DungeonSaving::addPerks(const Dung& record, Character& hero) {
  if (record.perksCounter <= 0) return;
  restorePerks(record, hero);
  restoreBonuses(record, hero);
  hero.SetPerksCounter(std::min(record.perksCounter, mostProgress));
}

void DungeonSaving::LoadCharacter_Perks(const Dung& record, Ref<Character> hero) {
  if (!hero) return warn("LoadCharacter_Perks: character or dung is null");
  hero->perksRerollCounter = std::clamp(record.charRerollCounter, 0, mostRepeats);
  addPerks(record, *hero);
  // Last, because taking a card changes it.
  hero->ClearCounterProgress(std::clamp(record.clearProgress, 0, mostProgress));
  // The cards are built after the perks are restored, because their levels depend on the levels
  // that the hero has by then. An empty list means that no choice was open, and the screen is left
  // alone.
  if (auto cards = cardsOnOffer(record, *hero); !cards.empty())
    start(WaitPassiveSkillsUI(hero, std::move(cards)));
}

// --- No more bonuses than he had choices ---

int DungeonSaving::CountSavedSkillPicks(const Numbers& ids, const Numbers& levels) {
  // Levels start at 0, so reaching level 2 took three picks. An ID that occurs twice counts once,
  // with its highest level: IDs {3, 3, 8} with levels {0, 2, 1} give 3 + 2 = 5 picks, if the perks
  // have such levels. Levels beyond a perk's maximum are cut to it, so that a damaged level cannot
  // use up the whole budget.
  std::map<int, int> picksById;
  for (const auto& [id, level] : paired(ids, levels))
    picksById[id] = std::max(picksById[id], std::clamp(level, 0, highestLevelOf(id)) + 1);
  int picks = 0;
  for (const auto& [id, ofOne] : picksById) picks += ofOne;
  return picks;
}

int DungeonSaving::GetPermanentBonusBudget(int perksCounter, const Numbers& ids,
                                           const Numbers& levels) {
  // Choices not spent on perk levels can have been bonuses: a counter of 12 with 9 picks leaves 3.
  // If the picks exceed the counter, the two contradict each other, and the whole counter becomes
  // the budget. A negative counter is taken as 0.
  const int counter = std::max(perksCounter, 0), picks = CountSavedSkillPicks(ids, levels);
  if (counter >= picks) return counter - picks;
  warn(
      "LoadCharacter_Perks: skill picks ({0}) exceed perksCounter ({1}), using perksCounter as "
      "bonus budget",
      picks, counter);
  return counter;
}

// Merges repeated IDs in the order in which they first appear and drops unknown ones, so callers
// can look up the merged IDs again. The result tells whether a known bonus was found, even if the
// budget has reduced its count to 0.
bool DungeonSaving::TryGetClampedOneTimeBonuses(const Numbers& ids, const Numbers& counts,
                                                int budget, Numbers& mergedIds,
                                                Numbers& mergedCounts) {
  mergedIds = mergedCounts = {};
  for (const auto& [id, count] : paired(ids, counts)) {
    if (!Catalogue::GetOneTimeBonus(id)) {
      warn("LoadCharacter_Perks: one-time bonus with ID {0} not found", id);
      continue;
    }
    const auto at = std::size_t(std::ranges::find(mergedIds, id) - mergedIds.begin());
    if (at == mergedIds.size()) {
      mergedIds.push_back(id);
      mergedCounts.push_back(0);
    }
    // The upper bound is the room left below the largest int, so the sum cannot overflow. A
    // negative count adds nothing: 5 followed by -3 stays 5.
    mergedCounts[at] += std::clamp(count, 0, std::numeric_limits<int>::max() - mergedCounts[at]);
  }
  ClampOneTimeBonusCountsToBudget(mergedCounts, int(mergedCounts.size()), budget);
  return !mergedIds.empty();
}

// Changes the first `length` counts in place. A length outside the list is cut to its size, and
// negative counts become 0 even if the budget is sufficient.
void DungeonSaving::ClampOneTimeBonusCountsToBudget(Numbers& counts, int length, int budget) {
  const std::span used(counts.data(), std::size_t(std::clamp(length, 0, int(counts.size()))));
  for (int& count : used) count = std::max(count, 0);
  // Added up in 64 bits, because a few huge counts from a damaged save would overflow an int.
  const auto requested = std::accumulate(used.begin(), used.end(), std::int64_t(0));
  budget = std::max(budget, 0);
  // Also guarantees what shareFairly needs: past this line the sum is greater than the budget, so
  // at least one count is positive.
  if (requested <= budget) return;
  shareFairly(used, budget);
  warn(budget == 0 ? "LoadCharacter_Perks: one-time bonuses capped to 0 (requested {0}, budget {1})"
                   : "LoadCharacter_Perks: one-time bonuses capped from {0} to {1} (permanent "
                     "bonus budget)",
       requested, budget);
}

// --- A choice that was open ---

std::vector<Ref<Perk>> DungeonSaving::cardsOnOffer(const Dung& record, Character& hero) {
  // Offers each saved card one level above the hero's present one. The levels are not in the save,
  // so they are worked out again here. Unknown IDs are left out without a warning.
  std::vector<Ref<Perk>> cards;
  for (const int id : record.showedPerks)
    if (const auto perk = Catalogue::GetPassiveSkill(id))
      cards.push_back(cardAt(perk, hero.PassiveSkills().GetSkillLvl(*perk) + 1, hero));
  return cards;
}

// The hero and the cards are passed by value, because the routine pauses and goes on after its
// caller has returned. References could be dangling by then.
engine::Routine DungeonSaving::WaitPassiveSkillsUI(Ref<Character> hero,
                                                   std::vector<Ref<Perk>> cards) {
  co_await engine::seconds(0.2);
  while (!PassiveSkillsUI::Instance) co_await engine::seconds(0.1);
  const auto screen = PassiveSkillsUI::Instance;
  if (KeyBinding::isSplitScreen()) {
    GM->screenState = GameManager::ScreenStates::OTHER;  // ends when the screen is closed
    KeyBinding::Instance->ActivatePlayerOnly(hero->playerID());
  }
  // The screen gets its hero and cards before it is reset and shown, so it does not open with
  // earlier data.
  screen->SetData(hero, std::move(cards));
  screen->ResetUI();
  screen->ShowUI();
}
