// Player and Witness: the result of a run.
#include "tests/play/runs/result.h"

#include <fmt/format.h>

#include "engine/scene/scene.h"
#include "engine/ui/control.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/kinds.h"
#include "game/monsters/mob.h"
#include "game/ui/inventory/inventory_manager.h"
#include "tests/play/player/player.h"
#include "tests/play/player/witness.h"

using engine::Ref;
using Line = DeathResultLine::ResultType;

// Line types that the screen doesn't show are missing from the map, so callers must handle an
// absent key.
ResultLines resultLines() {
  ResultLines lines;
  for (const auto& line : DeathScreenNew::Instance->resultsArray)
    lines[line->GetResultType()] = line->text_result->text();
  return lines;
}

// Keeps pressing until the buttons appear.
bool Player::readResult() {
  if (!DeathScreenNew::isOpen()) return false;
  doing_ = "reading the result";
  // Acts on one frame in 15: at frame 30 the hands let go and tap, at frame 45 they only let go.
  // This way, a tap is released before the next one.
  if (frames_ % 15 != 0) return true;
  hands_.letGo();
  if (frames_ % 30 == 0 && !DeathScreenNew::Instance->IsFinished()) hands_.tapSubmit();
  return true;
}

void Witness::countDeeds(const Character& hero) {
  const Ref<GameManager> run = GameManager::Instance;
  if (!run->IsInitialized()) return;
  // The first counted call fixes the starting values, so it must happen before the hero gains gems
  // or levels.
  if (!deeds_) deeds_ = {.gemsAtFirst = FileBasedPrefs::GetInt("gems"), .levelAtFirst = hero.lvl};
  // Must come before the erasing below. Otherwise, monsters that vanished with the previous place
  // would count as deaths.
  if (deeds_->place != run) deeds_->alive.clear();
  deeds_->place = run;
  // A monster counts once, when it is found dead or gone after an earlier call saw it alive.
  deeds_->deaths +=
      int(std::erase_if(deeds_->alive, [](const auto& m) { return !m || !m->alive; }));
  for (const Ref<Mob>& monster : engine::findAll<Mob>())
    if (monster->alive) deeds_->alive.insert(monster);
  // Stores depths in a set, so a floor that stays cleared for many frames counts once.
  if (run->floorWasCleared && !run->BossArena &&
      run->locationType != LocationTypes::generatedSublocation)
    deeds_->cleared.insert(run->curDungLvl);
  const bool isTrading =
      run->screenState == GameManager::ScreenStates::INVENTORY && run->Inventory->sell;
  // Stays true once set. From then on, the gold shown may be less than the counter, but not more.
  deeds_->earnedMore |= isTrading || hero.getGoldModEffect > 0 ||
                        FileBasedPrefs::GetInt("bld_autoLoot") > 0 ||
                        hero.GetPassiveParam(PerkEffectTypes::params_coinsModPercent) > 0;
}

// For runs that were watched from the first floor on.
void Witness::checkResult(const Character& hero) {
  countDeeds(hero);
  const ResultLines lines = resultLines();
  const auto expect = [&](Line line, int counted, bool atMost = false) {
    std::string text = lines.contains(line) ? lines.at(line) : "0";
    // Turns "1,250" into 1250. At least one digit must remain, or std::stoi throws.
    std::erase_if(text, [](char c) { return !std::isdigit(static_cast<unsigned char>(c)); });
    if (const int shown = std::stoi(text); atMost ? shown > counted : shown != counted)
      note(fmt::format("the result says {} for {}, and he counted {}", shown,
                       engine::enumName(line), counted));
  };
  expect(Line::SkillPoints, hero.lvl - deeds_->levelAtFirst);
  expect(Line::KilledMonsters, hero.killedMobs_normal + hero.killedMobs_upper +
                                   hero.killedMobs_elite + hero.killedMobs_champions +
                                   hero.killedMobs_bosses);
  // If he killed 7 monsters and traps killed 2, the line shows 7 and the limit is 9.
  expect(Line::KilledMonsters, deeds_->deaths, true);  // includes deaths in traps
  // This line shows the gold found on floors, without what merchants, equipment and perks add.
  expect(Line::CollectedCoins, GameManager::Instance->coinsCounter, deeds_->earnedMore);
  expect(Line::CollectedGems, FileBasedPrefs::GetInt("gems") - deeds_->gemsAtFirst);
  expect(Line::FloorsCleared, int(deeds_->cleared.size()));
  expect(Line::Score, GameManager::isEndless() ? hero.get<PlayerController>()->GetScore() : 0);
}
