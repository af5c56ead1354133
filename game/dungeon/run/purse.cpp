/*
 * Keeps a run's gold and gems, and gives the heroes valor, which fills a bar and leads to the
 * choice of a perk. Gold goes through AddMoney, which gathers changes in moneyMod until
 * ForceUpdateGoldAndGems moves them into curMoney, so the balance is the sum of both. Gems do the
 * same with GemsMod, but their number is also written to the prefs at once. Valor is stored in the
 * heroes first, then ClearProgressIncrementCoroutine shows one bar after another. showValor,
 * endValor and offerPerk follow each other through tween callbacks, and _perkShowProcess makes the
 * coroutine wait for them.
 */
#include "game/dungeon/run/purse.h"

#include "engine/animation/animator.h"
#include "engine/animation/tween.h"
#include "engine/core/time.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/flow/fading.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"
#include "game/foundation/sfx.h"
#include "game/heroes/character.h"
#include "game/heroes/hero_bonuses.h"
#include "game/heroes/perks/perk.h"
#include "game/heroes/perks/perk_screen.h"
#include "game/heroes/statistics.h"
#include "game/input/player_input_manager.h"
#include "game/net/run_events.h"
#include "game/persistence/dungeon_saving.h"
#include "game/ui/hud/top_bar.h"
#include "game/ui/kit/display.h"

using engine::Colour;
using engine::Ref;
using Statistics = CharacterStatisticDatabase;
namespace tween = engine::tween;

namespace {

float halfASecondFromNow() { return engine::time::nowSeconds() + 0.5f; }

// Does nothing for an animator that is missing or switched off, so amounts can change while their
// display is hidden.
void pulse(const Ref<engine::Animator>& widget) {
  if (widget && widget->isActiveAndEnabled()) widget->trigger("Update");
}

// Returns as much of a change as fits into the count.
int clampedChange(int change, std::int64_t count) {
  // The sum is made in 64 bits, so it can't overflow before it is clamped. With a count of
  // 2147483600 and a change of 100, it is cut to 2147483647, and 47 is returned.
  return int(std::clamp<std::int64_t>(count + change, INT32_MIN, INT32_MAX) - count);
}

// Limits coins to what an integer can hold. Otherwise, a large bonus could make them negative.
int wholeCoins(float coins) {
  constexpr float most = 2147483520;  // greatest float below 2^31
  return engine::toIntTowardZero(std::min(coins, most));
}

// Adds the bonuses of equipment, tower and perks, and rounds down after each.
int withBonuses(GameManager& run, int coins, bool ownFind) {
  // Each step starts from the rounded result of the one before. With 10 coins, a gear bonus of 25,
  // a tower factor of 1.5 and a perk of 10, 12.5 becomes 12, then 18, and then 19.8 becomes 19.
  const float gear = bestBonus([](const Character& hero) { return float(hero.getGoldModEffect); });
  coins = wholeCoins((gear / 100 + 1) * static_cast<float>(coins));
  coins = wholeCoins(run.TowerModifier() * static_cast<float>(coins));
  const float perk = bestBonus([](const Character& hero) {
    return float(hero.GetPassiveParam(PerkEffectTypes::params_coinsModPercent));
  });
  // Other coins still get the bonuses of gear and tower, but not the one of the perk.
  if (ownFind) coins = wholeCoins((perk * 0.01f + 1) * static_cast<float>(coins));
  return coins;
}

}  // namespace

// --- Gold and gems ---

int purse::earn(int coins, int most) {
  GameManager& run = *GameManager::Instance;
  // Lowers the coins before bonuses, not the result, because AddMoney adds the bonuses again. With
  // 100 coins, a limit of 127 and bonuses of 50 %, the gain is 150, so 100 * 127 / 150 leaves 84,
  // which gives 126. At least one coin is taken off each time, so the loop ends even if rounding
  // would keep the number.
  for (int gain = 0; coins > 0 && (gain = withBonuses(run, coins, true)) > most;)
    coins = std::min(coins - 1, int(std::int64_t(coins) * most / gain));
  // The gain is measured, not calculated: it is 0 while the player is away, and smaller if the
  // balance reaches its limit.
  const int before = run.moneyMod;
  run.AddMoney(coins, true, false, false);
  return run.moneyMod - before;
}

// Saved at once, because a crash must not give back what the coins were paid for.
void purse::receive(int coins) {
  GameManager::Instance->AddMoney(coins, false, true, false);
  DungeonSaving::noteExchange();
}

// Needs no noteExchange() of its own, because AddMoney calls it for negative amounts.
void purse::spend(int coins) { GameManager::Instance->AddMoney(-coins, false, true, false); }

bool purse::collectMachineLoot() {
  const int coins = FileBasedPrefs::GetInt(keys::autoLootCoins);
  const int gems = FileBasedPrefs::GetInt(keys::autoLootGems);
  if (coins > 0) {
    // All players get the coins, but a message can only hold 127.
    const int most = GameManager::isOnline() ? 127 : coins;
    int gained = 0;
    // Online, 300 coins are paid as 127, 127 and 46. Bonuses are rounded for each part, so the
    // total must be summed from what earn() returns.
    for (int rest = coins; rest > 0; rest -= most) gained += earn(std::min(rest, most));
    Statistics::AddValue_All(Statistics::StatisticTypes::coins, gained, false);
  }
  if (gems > 0) GameManager::Instance->AddCrystall(gems, true, false);
  // Cleared after paying, so that the same loot isn't paid twice.
  FileBasedPrefs::SetInt(keys::autoLootCoins, 0);
  FileBasedPrefs::SetInt(keys::autoLootGems, 0);
  return coins > 0 || gems > 0;
}

void GameManager::AddMoney(int count, bool useMod, bool fromCloud, bool /*ignoreStatistics*/) {
  if (PlayerInputManager::isAway()) return;
  // Friends are sent the number before bonuses. Amounts marked fromCloud aren't sent on, or a
  // friend's find would go back and forth.
  if (_isConnected && count > 0 && !fromCloud)
    GlobalEventListener_Dungeon::SendEvent_GetGold(count);
  if (count > 0 && useMod) count = withBonuses(*this, count, !fromCloud);
  // The limit applies to settled and pending gold together, so that adding them up later can't
  // overflow.
  count = clampedChange(count, std::int64_t(curMoney) + moneyMod);
  moneyMod += count;
  nextMoney = halfASecondFromNow();
  pulse(moneyModAnim);
  if (count > 0) {
    coinsCounter += clampedChange(count, coinsCounter);
    collect_gold_counter += count;
  } else {
    spend_gold_counter -= count;
    if (count < 0) DungeonSaving::noteExchange();  // otherwise, a crash would give back the gold
  }
}

void GameManager::AddCrystall(int count, bool fromCloud, bool ignoreStatistics) {
  // With ignoreStatistics, even the check for being away is skipped, so such gems are booked in
  // any case, without a message or counters.
  if (_isConnected && !ignoreStatistics) {
    if (PlayerInputManager::isAway()) return;
    if (count > 0 && !fromCloud) GlobalEventListener_Dungeon::SendEvent_GetGems(count);
  }
  count = clampedChange(count, FileBasedPrefs::GetInt(keys::gems, 0));
  GemsMod += count;
  nextMoney = halfASecondFromNow();
  pulse(gemsModAnim);
  FileBasedPrefs::SetInt(keys::gems, FileBasedPrefs::GetInt(keys::gems, 0) + count);
  // Comes after the new number is stored. Unlike gold, gems are noted here when they are gained,
  // too.
  if (count != 0) DungeonSaving::noteExchange();
  if (ignoreStatistics) return;
  if (count > 0) {
    gemsCounter += clampedChange(count, gemsCounter);
    collect_gems_counter += count;
  } else {
    spend_gems_counter -= count;
  }
}

void GameManager::ShowGoldAndGems(bool show) {
  // Acts only if the state really changes. A second call with true would otherwise save the
  // disabled state as oldTab, and the tab could not be restored.
  if (rightBar && show != std::exchange(rightBar->isHiddenByPurse, show)) {
    if (show) oldTab = static_cast<int>(rightBar->cur_state);
    rightBar->cur_state = show ? UI_RightTopBar::States::disabled : UI_RightTopBar::States(oldTab);
    rightBar->UpdMinimapLvl();  // the artifact that shows the map may have been sold
    rightBar->UpdateTabs();
  }
  showGems = show;
}

void GameManager::ForceUpdateGoldAndGems() {
  // The changes must be written before they are moved into the totals, because that sets them to
  // 0.
  display::write(moneyModText, display::signedAmountText(moneyMod));
  display::write(gemsModText, display::signedAmountText(GemsMod));
  for (const auto& change : {moneyModText, gemsModText}) display::show(change, false);
  curMoney += std::exchange(moneyMod, 0);
  curGems += std::exchange(GemsMod, 0);
  display::write(curMoneyText, display::amountText(curMoney));
  display::write(curGemsText, display::amountText(curGems));
  if (showGems) {
    display::show(gemsIcon, true);
    display::show(curGemsText, true);
    if (gemsModAnim) gemsModAnim->set("Up", false);
  }
  for (const auto& change : {moneyModText, gemsModText}) display::show(change, true);
}

// --- Valor ---

namespace {

// Stairs stop game time and then wait for the bar, so the bar must use real time.
constexpr engine::Clock valorClock = engine::Clock::Real;

// Each step of the animation builds its own from the run, so callbacks needn't carry the widgets
// along.
struct ValorBar {
  Ref<engine::Label> text, level, nextLevel;
  Ref<engine::Image> back, fill;

  explicit ValorBar(const GameManager& run)
      : text(run.rich_clearProgress),
        level(run.rich_clears_prev),
        nextLevel(run.rich_clears_next),
        back(run.clearProgress_bg),
        fill(run.clearProgress_fill) {}
  bool isWhole() const { return text && level && nextLevel && back && fill; }
};

void fadeTo(const Ref<engine::Component>& widget, Colour colour, float seconds, float delay) {
  tween::colour(widget, colour, seconds).delay(delay).clock(valorClock);
}
void fadeOut(const Ref<engine::Component>& widget, float seconds, float delay) {
  fadeTo(widget, {0, 0, 0, 0}, seconds, delay);
}

engine::Tween punch(const Ref<engine::Label>& label, float strength, float delay, int vibrato,
                    float elasticity) {
  const Ref<engine::SceneObject> object = &label->object();
  // Back to normal size first, so that a punch cut short by this one leaves no wrong scale behind.
  object->localScale(1);
  return tween::punchScale(object, {strength, strength}, 0.4f, vibrato, elasticity)
      .delay(delay)
      .clock(valorClock);
}

std::string valorText(int progress) {
  return engine::texts::translate("Characters/Stats/ValorProgress") + ": " +
         std::to_string(progress);
}

// With a building of the fortress, deeper floors and stronger bosses give more.
int valorPoints(const GameManager& run, int value) {
  if (GameManager::isOnPlayersMap()) return value;  // the map's author decides
  // The value passed in counts only in boss arenas, and only from building level 2.
  const int building = FileBasedPrefs::GetInt("bld_perkPointsMod", 0);
  int amount = 1;
  if (run.location == Locations::_ambush || run.locationType == LocationTypes::generatedSublocation)
    amount = 1;
  else if (run.locationType == LocationTypes::bossArena)
    amount = building >= 2 ? std::max(value, 2) : 1;
  else if (building >= 1)
    amount = (run.curDungLvl + 9) / 10;
  // On floor 23 with building level 1, (23 + 9) / 10 gives 3, so a difficulty modifier of 2 makes
  // it 6. From floor 41 on, the amount stays at 5.
  return DifficultySettings::GetPerkPointsModifier(static_cast<int>(run.ActualDifficulty())) *
         std::clamp(amount, 1, 5);
}

bool canLearnMore(const Character& hero) {
  const int levels = FileBasedPrefs::GetInt(keys::bld_perkLvls);
  // Above level 2, there is always something to learn. Below that, a hero needs a free slot or a
  // perk under the highest level, which is 2, 3 or 4 for building levels 0, 1 and 2.
  if (levels > 2) return true;
  if (hero.GetAvailablePassiveSlotsCount() > 0) return true;
  const int highest = 2 + std::clamp(levels, 0, 2);
  return std::ranges::any_of(hero.PassiveSkills().skills(), [&](const Ref<PassiveSkill>& skill) {
    return skill && skill->lvl() < highest;
  });
}

// The perk cards would close an open menu, and a revival by a Cross of Life would restart the time
// behind them.
bool canChoose(const GameManager& run) { return GameManager::isInGame() && !run.isCrossReviving; }

engine::Routine offerLater(Ref<GameManager> run, Ref<Character> hero) {
  while (!canChoose(*run) || run->perkShowProcess() || PassiveSkillsUI::isActive())
    co_await engine::nextFrame();
  // Checked again, because the hero may be gone or the perk already chosen after the wait.
  if (hero && hero->ClearCounterProgress() >= hero->ClearCounterNextPerk())
    run->ShowGetSkillsScreen(hero);
}

// The bar is full, so the player may choose a perk.
void offerPerk(GameManager& run, Ref<Character> hero) {
  const ValorBar bar(run);
  fadeOut(bar.nextLevel, 1, 0.6f);
  if (!canLearnMore(*hero)) return run.CantUpgradePerks(hero);
  tween::punchPosition(&bar.fill->object(), {2, 2}, 0.4f, 3, 0.4f).clock(valorClock);
  punch(bar.nextLevel, 0.3f, 0.2f, 4, 0.5f).onEnd([&run, hero] {
    // Cleared on every way out of the callback, or the coroutine that waits for this flag would
    // never go on to the next bar.
    const engine::OnExit over([&run] { run._perkShowProcess = false; });
    // Another gain may have filled the bar as well.
    if (hero && (PassiveSkillsUI::isActive() ||
                 hero->ClearCounterProgress() < hero->ClearCounterNextPerk()))
      return;
    tellPerkChoice(run, hero, false);
    if (!run.IsConnected() && hero) {
      if (canChoose(run) || Fading::isLeaving())  // the exit waits for the choice
        run.ShowGetSkillsScreen(hero);
      else
        run.start(offerLater(&run, hero));
    }
    // In a shared run, the screen isn't opened here; only this flag is set.
    run.needShowPerksScreen = run.IsConnected();
  });
}

}  // namespace

static bool hasPerkToChoose(const Ref<Character>& hero) {
  return hero && hero->ClearCounterProgress() >= hero->ClearCounterNextPerk() &&
         canLearnMore(*hero);
}

engine::Routine offerMissedPerks(Ref<GameManager> run) {
  for (const Ref<Character>& hero : run->Player_Local()) {
    // Waits at least once for each hero, so the second hero's cards can't cover those of the
    // first.
    do co_await engine::seconds(0.5);  // saved cards come first
    while (run->perkShowProcess() || PassiveSkillsUI::isActive());
    if (hasPerkToChoose(hero)) run->ShowGetSkillsScreen(hero);
  }
}

namespace {

void endValor(GameManager& run, Ref<Character> hero, int progress, bool full) {
  const ValorBar bar(run);
  bar.text->text(valorText(progress));
  fadeOut(bar.text, 0.6f, 1);
  fadeOut(bar.back, 0.5f, 1.45f);
  fadeOut(bar.fill, 0.5f, 1.45f);
  fadeOut(bar.level, 0.6f, 1.2f);
  // The next level's number is left to offerPerk, which fades and punches it. The hero is checked
  // because it may have vanished during the animation.
  if (full && hero) return offerPerk(run, hero);
  run._perkShowProcess = false;
  fadeOut(bar.nextLevel, 0.6f, 0.6f);
  if (SFXController::Instance)
    SFXController::Instance->PlaySFX(run.sfx_OnClearProgressNotFull, false);
  tellPerkChoice(run, hero, true);
}

struct ValorGain {
  Ref<Character> hero;
  int before, points;
};

ValorGain gainValor(const GameManager& run, const Ref<Character>& hero, int value) {
  const ValorGain gain{hero, hero->ClearCounterProgress(), valorPoints(run, value)};
  // Points beyond the next perk are lost: 9 of 10 plus 3 gives 10. The gain keeps the full 3 for
  // the text.
  hero->ClearCounterProgress(
      std::clamp(gain.before + gain.points, 0, hero->ClearCounterNextPerk()));
  return gain;
}

void showValor(GameManager& run, const ValorGain& gain) {
  const ValorBar bar(run);
  const Ref<Character> hero = gain.hero;
  // Returns before the flag is set, so nobody waits for a bar that can't be shown.
  if (!bar.isWhole() || !hero) return;
  const auto share = [&](int progress) {
    return static_cast<float>(progress) / static_cast<float>(hero->ClearCounterNextPerk());
  };
  const int progress = hero->ClearCounterProgress();
  const bool full = progress >= hero->ClearCounterNextPerk();
  // Starts from the old share, because the hero already has the new points. From 4 to 7 of 10, the
  // bar runs from 0.4 to 0.7.
  bar.fill->fillAmount(share(gain.before));
  bar.text->text(valorText(progress) + " (+" + std::to_string(gain.points) + ")");
  bar.level->text(std::to_string(hero->PerksCounter()));
  bar.nextLevel->text(std::to_string(hero->PerksCounter() + 1));
  const Colour white{1, 1, 1, 1};
  fadeTo(bar.text, white.withAlpha(0.8f), 0.6f, 0.15f);
  fadeTo(bar.level, white.withAlpha(0.8f), 0.6f, 0.2f);
  fadeTo(bar.nextLevel, white.withAlpha(0.8f), 0.6f, 0.2f);
  fadeTo(bar.back, white.withAlpha(0.3f), 0.3f, 0.2f);
  fadeTo(bar.fill, white, 0.2f, 0.2f);

  run._perkShowProcess = true;
  tween::fill(bar.fill, share(progress), 1.1f)
      .delay(0.5f)
      .ease(engine::Ease::InOutCubic)
      .clock(valorClock);
  // Ends after about 1 second, while the bar still fills until 1.6. endValor therefore delays the
  // fading of the bar by 1.45, to about 2.45.
  punch(bar.text, 0.2f, 0.6f, 3, 0.2f).onEnd([&run, hero, progress, full] {
    endValor(run, hero, progress, full);
  });
}

}  // namespace

void GameManager::ClearProgressUI() {
  const ValorBar bar(*this);
  if (!bar.isWhole()) return;
  for (const auto& label : {bar.text, bar.level, bar.nextLevel}) label->colour = {0, 0, 0, 0};
  bar.back->colour = bar.fill->colour = {0, 0, 0, 0};
  bar.fill->fillAmount(0);
}

void GameManager::ClearProgressIncrement(int value) {
  const auto hero = soleHero();
  // In a shared run, a hero who is dead or away gets no points.
  if (_isConnected && (!hero || !hero->alive || PlayerInputManager::isAway())) return;
  ClearProgressUI();
  start(ClearProgressIncrementCoroutine(value));
}

static int pendingPerks = 0;

bool purse::hasPendingPerk() { return pendingPerks > 0; }

engine::Routine GameManager::ClearProgressIncrementCoroutine(int value) {
  // All heroes get their points now, because taking the stairs can end this before the last bar.
  std::vector<ValorGain> gains;
  for (const Ref<Character>& hero : Player_Local()) gains.push_back(gainValor(*this, hero, value));
  for (auto gain = gains.begin(); gain != gains.end(); ++gain) {
    // Counts the later heroes with a perk to choose. This works only because all points were given
    // before the loop.
    const auto toCome = std::count_if(
        gain + 1, gains.end(), [](const ValorGain& later) { return hasPerkToChoose(later.hero); });
    pendingPerks += int(toCome);
    // Taken back at the end of each turn, and also if the coroutine is destroyed while it waits,
    // so the count can't stay too high.
    const engine::OnExit passed([toCome] { pendingPerks -= int(toCome); });
    showValor(*this, *gain);
    if (SFXController::Instance) SFXController::Instance->PlaySFX(sfx_OnClearProgress, false);
    // Covers the whole animation, which lasts just under 3 seconds without a perk. The loop after
    // it waits for the choice.
    co_await engine::realSeconds(3);
    while (_perkShowProcess || PassiveSkillsUI::isActive()) co_await engine::nextFrame();
  }
}

// Shows the bar at once, without the queue for several heroes.
void GameManager::ClearProgressFunction(Ref<Character> player, int value) {
  if (player) showValor(*this, gainValor(*this, player, value));
}
