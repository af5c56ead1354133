// BaseManager: the gold mine, and money that flies to the counters.
#include "engine/animation/animator.h"
#include "engine/animation/tween.h"
#include "engine/core/date.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/text/label.h"
#include "game/camp/fortress/base_manager.h"
#include "game/camp/fortress/building.h"
#include "game/dungeon/run/scores.h"
#include "game/flow/rest.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/input/key_binding.h"
#include "game/ui/hud/counters.h"

using engine::Ref, engine::Vec2;
using engine::texts::translate;
using Prefs = FileBasedPrefs;

namespace {

// The timer set in UpdateGoldCoroutine waits one second longer, 601 against 600, so its call gets
// past the age check in UpdateGold.
constexpr double updateInterval = 600;  // seconds
constexpr const char *lastCollectKey = "lastCollectTime", *updateTiles = "updateTiles";

// Levels outside 0 to 10 earn 50, the same as levels 0 and 1; level 3 earns 200. Keep the rates
// even: a coin carries half of one, and an odd rate would lose the remainder.
int goldPerHour(int mineLevel) {
  constexpr int byLevel[] = {50, 50, 100, 200, 300, 400, 500, 600, 700, 800, 1000};
  return mineLevel >= 0 && mineLevel < int(std::size(byLevel)) ? byLevel[mineLevel] : 50;
}

bool isTimeTrusted() { return TimeService::Instance && TimeService::Instance->IsTimeTrusted(); }

// The returned coin isn't started yet: the caller sets its value, then calls Initialize. The
// counter's position is converted to the canvas's local space, in which the coin itself is placed.
Ref<BaseCoinsUpper> throwMoney(const Ref<engine::SceneObject>& model,
                               const Ref<engine::SceneObject>& canvas, Vec2 from,
                               const engine::Component& counter) {
  const auto made = engine::spawn(model, canvas);
  if (!made) return {};  // the scene is ending
  made->localPosition({from.x, from.y, 0});
  const auto coin = made->get<BaseCoinsUpper>();
  coin->targetPosition = canvas->pointToLocal(Vec2(counter.object().position()));
  coin->active = true;
  return coin;
}

// Pays the rest at once if the routine ends early, for example with the scene.
struct Unthrown {
  MoneyType type;
  int amount;
  // The object lives in the routine's frame, so this runs on each way out. The routine lowers
  // `amount` for each coin thrown, and after the last one nothing is left to pay.
  ~Unthrown() {
    if (amount > 0) flying_money::arrive(type, amount);
  }
};

}  // namespace

// --- Filling ---

void BaseManager::UpdateGold() {
  const double now = engine::time::unscaledNow();
  // A negative lastGoldUpdateTime skips the age check, so the update runs at once.
  if (lastGoldUpdateTime >= 0 && now - lastGoldUpdateTime < updateInterval) return;
  // Without this, an earlier routine still waiting for the time service would run beside the new
  // one.
  stop(goldUpdate_);
  goldUpdate_ = start(UpdateGoldCoroutine());
}

engine::Routine BaseManager::UpdateGoldCoroutine() {
  while (!TimeService::Instance || !TimeService::Instance->IsInitialized)
    co_await engine::nextFrame();
  // lastGoldUpdateTime is left alone here, so a failed try doesn't hold back the next call.
  if (!isTimeTrusted()) {
    SetUI(-1);
    co_return;
  }
  perHGold = goldPerHour(buildingsDB.at(0)->lvl);
  // The difference can be negative after a wrong clock, which must not block the mine.
  const DateTime passed = std::abs(TimeService::Instance->UtcNow() - LoadLastCollectTime());
  // Only whole hours pay, and at most maxGoldTime of them: 150 minutes at 200 an hour give 2 * 200
  // = 400.
  curGold = int(std::clamp<DateTime>(passed / ticksPerHour, 0, maxGoldTime)) * perHGold;
  SetUI(curGold);
  lastGoldUpdateTime = engine::time::unscaledNow();
  // For players who stay in the fortress
  later(
      "fillMine", updateInterval + 1, [this] { UpdateGold(); }, engine::Clock::Real);
}

DateTime BaseManager::LoadLastCollectTime() const {
  if (const auto time = engine::Date::fromIso(Prefs::GetString(lastCollectKey, "")))
    return time->ticks;
  return TimeService::Instance->UtcNow() - maxGoldTime * ticksPerHour;  // full at first
}

void BaseManager::SaveLastCollectTime(DateTime time) {
  Prefs::SetString(lastCollectKey, engine::Date{time}.toIso());
  Prefs::ManualySave();
}

// A negative amount stands for an unknown one: the label goes blank and imgGold_badWiFi appears.
void BaseManager::SetUI(int goldAmount) {
  txtGold->text(goldAmount < 0    ? ""
                : goldAmount == 0 ? "0"
                                  : engine::texts::format("+{0}", {goldAmount}));
  imgGold->fillAmount(perHGold > 0 ? float(goldAmount) / float(perHGold * maxGoldTime) : 0);
  if (const auto motion = btnGold->get<engine::Animator>()) motion->set("Ready", goldAmount > 0);
  coinsGamepadIcon->setActive(goldAmount > 0);  // only shown for gamepads
  imgGold_badWiFi->object().setActive(goldAmount < 0);
}

// --- Emptying ---

void BaseManager::GetCurGold() {
  if (!isTimeTrusted()) {
    if (TimeService::Instance) TimeService::Instance->RefreshServerTime();
    stop(goldUpdate_);
    goldUpdate_ = start(updateGoldOnceTrusted());
    ShowMessage(translate("Tips/UI/MineCoins_offline"), {1, 0, 0, 1});
    return show::menuSound(sfx_getGold_Fail);
  }
  if (curGold == 0) {
    ShowMessage(translate("Tips/UI/MineCoins_empty"), {1, 0.92156863f, 0.015686275f, 1});
    return show::menuSound(sfx_getGold_Fail);
  }
  flying_money::send(MoneyType::gold, curGold);
  // Coins of an earlier collection may still be on their way out; the Unthrown of that routine
  // pays for those not yet thrown.
  stop(_spawnCoinsCoroutine);
  // UpdateGoldCoroutine makes curGold a multiple of perHGold, so it splits evenly: 600 gold at 200
  // an hour gives 600 / 100 = 6 coins.
  _spawnCoinsCoroutine = start(SpawnCoins(curGold / (perHGold / 2)));
  show::menuSound(sfx_getGold_Success);
  UpdateMoneyText();
  // Counting restarts from now, so a started hour isn't carried over: if 400 gold are collected
  // after 150 minutes, the last 30 minutes don't count towards the next hour.
  SaveLastCollectTime(TimeService::Instance->UtcNow());
  curGold = 0;
  needSaving = true;
  SetUI(0);
  if (NotificationManager::Instance) NotificationManager::Instance->ScheduleMineNotification();
}

// Otherwise, the mine would stay closed after the connection is back, until the next visit.
engine::Routine BaseManager::updateGoldOnceTrusted() {
  // UpdateGoldCoroutine gives up when the time isn't trusted, so the wait has to come first.
  co_await engine::until(isTimeTrusted);
  co_await UpdateGoldCoroutine();
}

engine::Routine BaseManager::SpawnCoins(int count) {
  // Read once, because an update may change perHGold while this routine waits between coins.
  const int value = perHGold / 2;
  // Must exist before the first coin. With 6 coins of 100, an end after the fourth leaves 200 for
  // the destructor to pay.
  Unthrown rest{MoneyType::gold, count * value};
  for (int i = 0; i < count; ++i) {
    // The square root spreads the coins evenly over a disc of radius 30; a plain random radius
    // would crowd them around the centre.
    const Vec2 beside = Vec2::fromAngle(engine::cosmeticRandom().range(0.f, 360.f)) *
                        (30 * std::sqrt(engine::cosmeticRandom().range(0.f, 1.f)));
    const Vec2 mine = canvasGO->pointToLocal(Vec2(btnGold->object().position()));
    const auto coin = throwMoney(goldGo, canvasGO, mine + beside, *txt_coins);
    if (!coin) co_return;
    coin->value = value;
    // Lowered only once the coin exists. If the spawn fails, its share is still in `rest` and gets
    // paid.
    rest.amount -= value;
    coin->Initialize();
    // About half of the coins follow the previous one without a pause, which makes the stream
    // uneven.
    if (engine::cosmeticRandom().shareChance(0.5f)) co_await engine::realSeconds(spawnInterval);
  }
  later(
      updateTiles, 0.5, [this] { InvokeUpdateBuildings(); }, engine::Clock::Real);
}

void BaseManager::CancelGoldCollectionAnimations() {
  stop(_spawnCoinsCoroutine);
  // The tile update runs on a named timer of its own, so stopping the routine wouldn't cancel it.
  cancel(updateTiles);
  if (!tmp_message) return;
  engine::tween::kill(tmp_message);
  engine::tween::kill(&tmp_message->object());
  isShowMessage = false;
}

// --- The purse ---

void BaseManager::UpdateMoneyText() {
  if (!txt_coins) return;
  const int money = Prefs::GetInt(keys::money);
  txt_coins->text(moneyText(money));
  txt_gems->text(moneyText(Prefs::GetInt(keys::gems)));
  if (temp && !freeBuild) showPrice();
  if (!AchievementsManager::IsSignedIn()) return;
  // Exactly 25,000 isn't enough, as the comparison is strict. With 60,000, the first two are sent,
  // and again on each later call.
  for (const auto& [threshold, id] : {std::pair{25'000, "gold_25000"},
                                      {50'000, "gold_50000"},
                                      {200'000, "gold_200000"},
                                      {1'000'000, "gold_1000000"}})
    if (money > threshold) AchievementsManager::SendAchievement(id);
}

void BaseManager::updatePurse() {
  InvokeUpdateBuildings();
  UpdateMoneyText();
}

void BaseManager::GemsSpawn(Ref<engine::SceneObject> go, Vec2 position, int times) {
  flying_money::send(MoneyType::gems, times * go->get<BaseCoinsUpper>()->value);
  // The handle isn't kept, so several gem routines can run side by side and
  // CancelGoldCollectionAnimations doesn't stop them.
  start(GemsSpawnCoroutine(go, position, times));
  if (CheckQuestsOnGemsSpawn && QuestsListObject) CheckTodayQuestsToList(-1);
}

engine::Routine BaseManager::GemsSpawnCoroutine(Ref<engine::SceneObject> go, Vec2 position,
                                                int times) {
  const int value = go->get<BaseCoinsUpper>()->value;
  Unthrown rest{MoneyType::gems, times * value};
  for (int i = 0; i < times; ++i) {
    // One random number serves both axes, so the gems start along a diagonal through `position`.
    const auto beside = float(engine::cosmeticRandom().range(-60, 60));
    const auto gem = throwMoney(go, canvasGO, position + Vec2{beside, beside}, *txt_gems);
    if (!gem) co_return;
    rest.amount -= value;
    gem->Initialize();
    co_await engine::realSeconds(0.05f);
  }
}
