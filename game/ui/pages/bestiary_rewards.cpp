// BasicListAdapterBestiary: rewards for new ranks.
#include "engine/animation/tween.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/input/devices.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "engine/ui/widgets/recycling_list.h"
#include "game/camp/fortress/base_manager.h"
#include "game/camp/fortress/creature_details.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/purse.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/input/key_binding.h"
#include "game/monsters/mob.h"
#include "game/ui/hud/counters.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/kit/display.h"
#include "game/ui/pages/bestiary_list.h"
#include "game/ui/rows/bestiary_row.h"

using engine::Ref, engine::Vec2;
using Prefs = FileBasedPrefs;
namespace tween = engine::tween;

namespace {

// An empty clip list stays silent, so an effect can be left without sounds; pick() is not called
// on an empty vector.
void playOne(const std::vector<Ref<engine::Sound>>& clips) {
  if (!clips.empty()) show::menuSound(engine::cosmeticRandom().pick(clips));
}

// Money and ranks must be stored in the same frame. During a run, the run's purse must get the
// gold, too, as it overwrites the stored amount at the end.
int pay(const std::map<Ref<Mob>, int>& ranks) {
  // Adds up the payouts first and writes the money once, while each rank gets its own key. The
  // ranks passed in are the new ones to be remembered as paid.
  int sum = 0;
  for (const auto& [mob, rank] : ranks) {
    sum += mob->GetRankRewardPayout();
    Prefs::SetInt(keys::besty_rankReward_ + mob->creatureID, rank);
  }
  Prefs::SetInt(keys::money, Prefs::GetInt(keys::money) + sum);
  if (const auto run = GameManager::Instance) {
    purse::receive(sum);
    run->ForceUpdateGoldAndGems();
    run->Inventory->UpdateStats();  // the bag doesn't update it by itself
  }
  if (const auto fortress = BaseManager::Instance) fortress->needSaving = true;
  return sum;
}

}  // namespace

int BasicListAdapterBestiary::pendingRewards() {
  // gather() must run first, as the creature lists may still be empty. The count asks the
  // creatures themselves rather than mobRankRewards, so it does not depend on what the list has
  // loaded. _SecretMobs are left out.
  gather();
  const auto pays = [](const Ref<Mob>& mob) { return mob->mobPrice > 0 && mob->RankReward() > 0; };
  return int(std::ranges::count_if(Mobs, pays) + std::ranges::count_if(Bosses, pays));
}

// --- One reward ---

void BasicListAdapterBestiary::OnRankRewardButtonClick(int index) {
  // Single claims are refused while collectAll() runs, so that no claim here changes the map
  // between its first coins and its payment.
  if (index < 0 || index >= int(SortedMobs.size()) || isCollectingAllRankRewards) return;
  const auto pending = mobRankRewards.find(SortedMobs[std::size_t(index)]);
  if (pending == mobRankRewards.end()) return;
  const auto row = rowAt(index);
  // The coins need a row on screen, the payment does not. They start before the reload, while the
  // row still stands where the player clicked.
  if (row && isVisible(*row))
    SpawnRankRewardCoinEffect(row->rankRewardText->object().position(), true);
  // The entry is copied into a map of its own for pay(), so it can be erased only afterwards, and
  // must be erased before the list is rebuilt.
  pay({*pending});
  mobRankRewards.erase(pending);
  reloadSilently();
}

void BasicListAdapterBestiary::reloadSilently() {
  playAudio = false;
  ReloadListFull();
  playAudio = true;
}

bool BasicListAdapterBestiary::isVisible(const BestiaryObjectViewsHolder& row) const {
  // Only the height of the row's middle counts. With a viewport from 100 to 500, a row centred at
  // 90 is out of view even if its edge still shows, and one centred at 500 is in view.
  const engine::Rect seen = list->view()->viewport->onScreen();
  const Vec2 middle = row.get<engine::RectTransform>()->onScreen().centre();
  return row.object().isActiveInHierarchy() && middle.y >= seen.y &&
         middle.y <= seen.y + seen.height;
}

void BasicListAdapterBestiary::TryCollectSelectedRankReward() {
  const auto focus = engine::selection::get();
  // Works only while no creature is selected, that is, with selectedIndex at -1. The focus may be
  // on a control inside a row, so the row is looked up among its parents.
  if (selectedIndex >= 0 || !focus) return;
  const auto row = focus->getInParents<BestiaryObjectViewsHolder>();
  if (!row || !mobRankRewards.contains(SortedMobs.at(std::size_t(row->index)))) return;
  row->TakeReward();
  // Taking the reward can reload the list, so the focus is put back on the same object, unless
  // that has been hidden.
  if (focus->isActiveInHierarchy()) engine::selection::set(focus);
}

// --- Coins ---

void BasicListAdapterBestiary::SpawnRankRewardCoinEffect(Vec2 position,
                                                         bool updateMoneyPanelOnFinish) {
  constexpr int coins = 5;
  constexpr float flight = 0.5f;
  show::menuSound(sfx_collectRankRewardMain);
  const auto purse = MoneyGemsPanel::Instance;
  // Without a money panel there is no goal to fly to, so only the main sound is heard and no panel
  // update is scheduled.
  if (!purse || !coinsEffectTemplate) return;
  playOne(sfx_collectRankReward);
  const auto canvas = rootCanvas ? rootCanvas : Ref(&object());
  // Coins are children of the canvas, so both the goal and the start are converted to its local
  // space. Each coin starts 22 units from the start in a random direction, which keeps the five
  // from forming one pile.
  const Vec2 goal = canvas->pointToLocal(Vec2(purse->GetTextTransform()->position()));
  for (int i = 0; i < coins; ++i) {
    const auto coin = engine::spawn(coinsEffectTemplate, canvas);
    if (!coin) return;
    const Vec2 beside = Vec2::fromAngle(engine::cosmeticRandom().range(0.f, 360.f)) * 22;
    coin->localPosition(canvas->pointToLocal(position) + beside);
    coin->get<BaseCoinsUpper>()->targetPosition = goal;
    coin->get<BaseCoinsUpper>()->StartCoinAnimation();
  }
  if (!updateMoneyPanelOnFinish) return;
  // The money is stored by the caller, but the panel waits until the coins land. The flag makes
  // sure that only one of this timer and FlushPendingMoneyPanelUpdate() does the update: whichever
  // comes first clears it.
  pendingMoneyPanelUpdate = true;
  const auto arrive = [this] {
    if (std::exchange(pendingMoneyPanelUpdate, false) && MoneyGemsPanel::Instance)
      MoneyGemsPanel::Instance->OnUpdateAnimated(true, false);
    playOne(sfx_rankRewardFinished);
  };
  later("coinsArrive", flight, arrive, engine::Clock::Real);
}

void BasicListAdapterBestiary::FlushPendingMoneyPanelUpdate() {
  // For a page that closes before the coins land: the panel then gets its new amount at once,
  // without the animation.
  if (std::exchange(pendingMoneyPanelUpdate, false) && MoneyGemsPanel::Instance)
    MoneyGemsPanel::Instance->OnUpdate();
}

// --- All rewards ---

bool BasicListAdapterBestiary::IsCollectAllAvailable() const {
  return btn_collectAllRankRewards && btn_collectAllRankRewards->object().isActive() &&
         int(mobRankRewards.size()) >= rewardsForCollectAll &&
         Prefs::GetInt(keys::bld_bestiary) >= 1 && !isCollectingAllRankRewards;
}

void BasicListAdapterBestiary::UpdateCollectAllButton() {
  if (!btn_collectAllRankRewards) return;
  // Unlike IsCollectAllAvailable(), this ignores a running collection, so the button can stay in
  // view but greyed out meanwhile. With 12 rewards it is hidden, with 13 it is offered, provided
  // that bld_bestiary is at least 1.
  const bool isOffered =
      int(mobRankRewards.size()) >= rewardsForCollectAll && Prefs::GetInt(keys::bld_bestiary) >= 1;
  if (!isOffered) {
    StopCollectAllButtonSway();
    ResetCollectAllR1Hold();
  }
  // Must come before the sway and the icon: StartCollectAllButtonSway() gives up on an inactive
  // button, and IsCollectAllAvailable() requires an active one.
  display::show(btn_collectAllRankRewards, isOffered);
  if (isOffered) {
    int sum = 0;
    for (const auto& [mob, rank] : mobRankRewards) sum += mob->GetRankRewardPayout();
    const std::string caption =
        engine::texts::upper(engine::texts::translate("UI/Inventory/ButtonGetAll"));
    btn_collectAllRankRewards->object()
        .getInChildren<engine::Label>(engine::SceneObject::Inactive::Include)
        ->text("<color=yellow>" + caption + "</color>\n+" + moneyText(sum));
    btn_collectAllRankRewards->interactable(!isCollectingAllRankRewards);
    isCollectingAllRankRewards ? StopCollectAllButtonSway() : StartCollectAllButtonSway();
  }
  UpdateCollectAllGamepadIconVisibility();
}

void BasicListAdapterBestiary::OnCollectAllRankRewardsClick() {
  // Checks the number again, because a click gets here without passing IsCollectAllAvailable().
  if (isCollectingAllRankRewards || int(mobRankRewards.size()) < rewardsForCollectAll) return;
  start(collectAll());
}

engine::Routine BasicListAdapterBestiary::collectAll() {
  isCollectingAllRankRewards = true;
  // Resets the flag even if the routine is destroyed between two frames; otherwise no reward could
  // be collected any more.
  const engine::OnExit over([this] { isCollectingAllRankRewards = false; });
  ResetCollectAllR1Hold();
  StopCollectAllButtonSway();
  btn_collectAllRankRewards->interactable(false);
  UpdateCollectAllGamepadIconVisibility();
  // The positions are copied before the first wait, so the coins don't depend on the rows later.
  // Rows out of view get no coins but are still paid: with 20 rewards and 6 of them in view, there
  // are 6 bursts and 20 payouts.
  std::vector<Vec2> places;
  for (const auto& object : list->rows()) {
    const auto row = object->get<BestiaryObjectViewsHolder>();
    if (!isVisible(*row) || !mobRankRewards.contains(SortedMobs[std::size_t(row->index)])) continue;
    places.emplace_back(row->rankRewardText->object().position());
    display::show(row->reward(), false);
    display::show(row->locationsContainer, true);
  }
  // One burst a frame. Only the last one schedules the panel update, so the amount on the panel
  // changes once for all of them.
  for (std::size_t i = 0; i < places.size(); ++i) {
    SpawnRankRewardCoinEffect(places[i], i + 1 == places.size());
    co_await engine::nextFrame();
  }
  pay(mobRankRewards);
  mobRankRewards.clear();
  // Cleared here and not just by the guard, which would act only after the reload. The rows and
  // the button are thus rebuilt with the collection finished and no rewards left in the map.
  isCollectingAllRankRewards = false;
  reloadSilently();
}

// --- The button for all rewards ---

void BasicListAdapterBestiary::StartCollectAllButtonSway() {
  const auto rect = btn_collectAllRankRewards->get<engine::RectTransform>();
  // A stored base position means that the button already sways. Starting again would take a point
  // in mid-swing for the base, and the button would drift. From a base of 10 it moves to 14 in
  // 0.75 seconds and back in the same time, endlessly.
  if (collectAllBtnBaseAnchoredPos || !rect->object().isActiveInHierarchy()) return;
  collectAllBtnBaseAnchoredPos = rect->anchored;
  tween::anchored(rect, rect->anchored + Vec2{0, CollectAllBtnSwayAmount},
                  CollectAllBtnSwayDuration)
      .ease(engine::Ease::InOutSine)
      .loops(-1, true);
}

void BasicListAdapterBestiary::StopCollectAllButtonSway() {
  if (!collectAllBtnBaseAnchoredPos || !btn_collectAllRankRewards) return;
  const auto rect = btn_collectAllRankRewards->get<engine::RectTransform>();
  // The tween has to end first, or it would move the button away from the restored position.
  // Emptying the base allows the next start.
  tween::kill(rect);
  rect->anchored = *std::exchange(collectAllBtnBaseAnchoredPos, {});
}

// Hidden in the bag, where R1 turns the pages.
void BasicListAdapterBestiary::UpdateCollectAllGamepadIconVisibility() {
  const auto& ring = btn_collectAllRankRewards_gamepadIconFill;
  if (!ring) return;
  const bool isShown =
      IsCollectAllAvailable() && KeyBinding::menusUseGamepad() && !GameManager::Instance;
  // The ring's parent is switched, so the whole icon goes with it. The ring is emptied so that it
  // doesn't reappear partly filled.
  ring->object().parent()->setActive(isShown);
  if (!isShown) ring->fillAmount(0);
}

// Holding R1 collects all rewards, a short press only that of the selected row.
void BasicListAdapterBestiary::UpdateCollectAllR1Hold() {
  const auto* player = KeyBinding::GetPlayer(KeyBinding::Instance->lastActivePlayer());
  if (!IsCollectAllAvailable() || !player) return ResetCollectAllR1Hold();
  if (player->held("R1")) {
    // Unscaled time lets the hold progress while the game is slowed or paused. After 0.75 of the
    // 1.5 seconds the ring is half full; at 1.5 the collection starts, and the triggered flag
    // prevents a second start in the same hold.
    collectAllR1HoldTime += engine::time::unscaledDelta();
    if (const auto& ring = btn_collectAllRankRewards_gamepadIconFill)
      ring->fillAmount(std::clamp(collectAllR1HoldTime / CollectAllR1HoldDuration, 0.f, 1.f));
    if (collectAllR1HoldTime >= CollectAllR1HoldDuration &&
        !std::exchange(collectAllR1HoldTriggered, true))
      OnCollectAllRankRewardsClick();
    return;
  }
  // Read before the reset clears both values. A release after 0.2 seconds is a tap and takes one
  // reward; a release after a completed hold takes nothing more.
  const bool wasTapped = collectAllR1HoldTime > 0 && !collectAllR1HoldTriggered;
  ResetCollectAllR1Hold();
  if (wasTapped) TryCollectSelectedRankReward();
}

void BasicListAdapterBestiary::ResetCollectAllR1Hold() {
  collectAllR1HoldTime = 0;
  collectAllR1HoldTriggered = false;
  if (const auto& ring = btn_collectAllRankRewards_gamepadIconFill) ring->fillAmount(0);
}

void BasicListAdapterBestiary::disabled() {
  // Puts the button back on its base position, so the next start doesn't measure from a displaced
  // one.
  StopCollectAllButtonSway();
  ResetCollectAllR1Hold();
  FlushPendingMoneyPanelUpdate();
}

void BasicListAdapterBestiary::destroyed() {
  // Another instance may have registered meanwhile, and its entry must stay.
  if (Instance == this) Instance = nullptr;
}
