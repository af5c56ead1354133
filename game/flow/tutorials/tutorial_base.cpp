/*
 * Leads a new player through a greeting, one free building and a closing dialogue. started decides
 * whether this is due, and greet opens the first dialogue once no window is open. build then runs
 * awaitChoice, awaitBuilding and finish one after the other; they check once per frame the flags
 * that handlers of the fortress events set. finish marks the tutorial as done, so a new player who
 * leaves before that is greeted again.
 */
#include "game/flow/tutorials/tutorial_base.h"

#include "engine/animation/animator.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/rich_text.h"
#include "game/camp/fortress/base_manager.h"
#include "game/camp/fortress/building.h"
#include "game/camp/people/dialogue_graph.h"
#include "game/camp/people/dialogue_view.h"
#include "game/dungeon/camera/shake.h"
#include "game/flow/tutorials/kit.h"
#include "game/flow/tutorials/tutorial_mask.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/tutorials.h"
#include "game/foundation/prefs.h"
#include "game/heroes/chosen_class.h"
#include "game/input/glyphs.h"
#include "game/input/key_binding.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/window_layer.h"

COMPONENT(Tutorial_Base, _dialogueSystem, _dialogue_GreetingsAndBuild, _dialogue_AfterBuild, _mask,
          _buildingsScroll, _buildingsGrid, bld_warrior, bld_archer, bld_wizard,
          btn_upgradeBuilding, but_Gold, _buildingGrid_defPosition, _buildingGrid_defSizeDelta,
          Tutorial_TakeClass, Tutorial_Build, Tutorial_LoadNextScene)

using engine::Ref, engine::Vec2;
using engine::texts::translate;
using Prefs = FileBasedPrefs;
using Directions = TutorialMask_138::Directions;

namespace {

BaseManager& fortress() { return *BaseManager::Instance; }

bool isSeen(const Ref<engine::RectTransform>& part) {
  return part && part->object().isActiveInHierarchy();
}

// Gives the position in buildingsDB, which the fortress functions expect. A building that isn't in
// the list gives the size of the list.
int indexOf(const Ref<Building>& building) {
  const auto& all = fortress().buildingsDB;
  return int(std::ranges::find(all, building) - all.begin());
}

}  // namespace

void Tutorial_Base::started() {
  // Comes before the checks, so that the mask is also hidden when there is no tutorial.
  _mask->Hide();
  if (Prefs::GetInt(keys::tut_base) != 0) return;
  // Up to three raids still count as new.
  if (Prefs::GetInt(keys::maxRaids) <= 3) {
    start(greet());
    return;
  }
  // The player knows all this already. Mark it as done, as other things depend on it.
  Prefs::SetInt(keys::tut_base, 1);
  Prefs::SetInt(keys::tut_charScreen, 1);
  fortress().UpdateBuildStates();
}

engine::Routine Tutorial_Base::greet() {
  co_await engine::realSeconds(0.3);
  // Another window may be open on arrival, and the greeting waits until it is closed.
  co_await engine::until([] { return !WindowLayer::innermost(); });
  StartTutorial();
}

void Tutorial_Base::StartTutorial() {
  _dialogueSystem->ShowDialogue(_dialogue_GreetingsAndBuild);
  // What is switched off from here on comes back later: awaitBuilding shows the description again,
  // and finish releases the view and the gold button.
  freezeView(true);
  if (but_Gold) but_Gold->setEnabled(false);
  display::show(fortress().descText, false);
  const auto quests = fortress().QuestsListObject;
  if (quests && quests->isActiveInHierarchy()) fortress().ShowDailyQuests(false);
  if (KeyBinding::menusUseGamepad()) engine::selection::clear();
}

// While the view is frozen, the buildings of the first three classes are visible.
void Tutorial_Base::freezeView(bool frozen) {
  _buildingsScroll->vertical = _buildingsScroll->horizontal = !frozen;
  // The zoom component is optional.
  if (const auto zoom = _buildingsGrid->get<ZoomScale>()) zoom->setEnabled(!frozen);
  // Releasing the view leaves the grid where it is. Freezing also moves it to its default place
  // and size.
  if (!frozen) return;
  _buildingsGrid->anchored = Vec2(_buildingGrid_defPosition);
  _buildingsGrid->size = Vec2(_buildingGrid_defSizeDelta);
}

// For players who haven't seen the choice after the first dungeon.
void Tutorial_Base::Tutorial_TakeClass() {
  startWithClass(classOfLeader());
  // The three buildings load their stored state again before the fortress updates what it shows.
  for (const auto& entry : {bld_warrior, bld_archer, bld_wizard})
    entry->get<Building>()->LoadBuildingPrefs();
  fortress().UpdateBuildStates();
}

void Tutorial_Base::Tutorial_Build() {
  freezeView(true);
  start(build());
}

engine::Routine Tutorial_Base::build() {
  // Waits for the current dialogue to end, as the mask would otherwise appear during it.
  co_await engine::until([this] { return !_dialogueSystem->IsActive(); });
  const int hero = classOfLeader();
  // Class 1 leads to the archers' building and class 2 to the wizards'. Any other number,
  // including 0, leads to the warriors'.
  const auto entry = hero == 1 ? bld_archer : hero == 2 ? bld_wizard : bld_warrior;
  // Without a visible building, the steps are skipped, but finish still runs and releases the
  // view.
  if (entry && entry->isActiveInHierarchy()) {
    target_ = entry->get<Building>();
    // Added before the waiting begins, so that no selection is missed.
    fortress().OnSelectBuilding.add(this, &Tutorial_Base::noteChoice);
    co_await awaitChoice();
    fortress().OnBuild.add(this, &Tutorial_Base::noteBuilding);
    // From now on, each selected building becomes free, until the handlers are removed below.
    fortress().OnSelectBuilding.add(this, &Tutorial_Base::ActivateFreeBuilding);
    co_await awaitBuilding();
    // The free price has to end and the handlers have to go before the building is selected again,
    // or ActivateFreeBuilding could run for that selection and make the next one free as well.
    fortress().freeBuild = false;
    fortress().OnBuild.removeAll(this);
    fortress().OnSelectBuilding.removeAll(this);
    fortress().ButtBuilding(fortress().selectedIndex);
  }
  _mask->Hide();
  co_await finish();
}

// Once the right building was selected, the flag stays set, even if another one follows before the
// routine looks at it.
void Tutorial_Base::noteChoice() { isChosen_ |= fortress().temp == target_; }

void Tutorial_Base::noteBuilding() { wasBuilded = true; }

void Tutorial_Base::showTarget() {
  // A function instead of a fixed rectangle, so the position is worked out when the mask asks for
  // it. The area reaches 80 units from the middle to each side; at a canvas scale of 1.5 it is 240
  // pixels wide.
  const auto area = [this] {
    const Vec2 middle = target_->get<engine::RectTransform>()->onScreen().centre();
    const Vec2 half = Vec2{80, 80} * _mask->get<engine::Canvas>()->scale();
    return engine::Rect::between(middle - half, middle + half);
  };
  _mask->ShowMask(area, true);
  _mask->ActivateFinger(true);
}

void Tutorial_Base::showUpgradeButton() {
  _mask->ShowMask(btn_upgradeBuilding);
  _mask->ActivateFinger(true);
}

// Waits until the player has selected the building. With a gamepad, or after too many wrong clicks,
// it is selected automatically.
engine::Routine Tutorial_Base::awaitChoice() {
  showTarget();
  isChosen_ = false;
  for (Patience patience; !isChosen_;) {
    co_await engine::nextFrame();
    // Stays in the loop without helping while a mouse player has clicks left. Ten releases are
    // allowed, and the eleventh brings help.
    if (isChosen_ || (patience.tryWaiting() && !KeyBinding::menusUseGamepad())) continue;
    co_await engine::realSeconds(0.5);
    engine::selection::set(&target_->object());
    // This doesn't set the flag itself. If the fortress doesn't report the selection, the loop
    // goes round again.
    fortress().ButtBuildingAnimation(indexOf(target_));
  }
}

engine::Routine Tutorial_Base::awaitBuilding() {
  showUpgradeButton();
  co_await engine::nextFrame();
  wasBuilded = false;
  if (KeyBinding::menusUseGamepad()) engine::selection::clear();
  display::show(fortress().descText, true);
  co_await engine::realSeconds(0.1);
  // Without a visible button, or above level 1, there is nothing to build here. The caller still
  // removes the handlers.
  if (!isSeen(btn_upgradeBuilding) || fortress().temp->lvl > 1) co_return;

  // Called directly, because the building was selected before the handler was added.
  ActivateFreeBuilding();
  const std::string button = KeyBinding::menusUseGamepad() ? " " + glyphs::buttonText("Btn_X") : "";
  _mask->ShowTip(engine::texts::format(translate("Tips/Tutorial/Base_Building"), {button}),
                 Directions::Left, 0, 0, 0.2f);
  Patience patience;
  // canBuild holds whether the button was visible a frame ago, so the mask changes only when that
  // changes. It starts as true, since the check above has just found the button.
  for (bool canBuild = true; !wasBuilded; co_await engine::nextFrame()) {
    // The player may select a complete building, which has no button.
    if (std::exchange(canBuild, isSeen(btn_upgradeBuilding)) != isSeen(btn_upgradeBuilding))
      isSeen(btn_upgradeBuilding) ? showUpgradeButton() : showTarget();
    const bool pressesButton = KeyBinding::menusUseGamepad() && !WindowLayer::isPressSpent() &&
                               KeyBinding::Instance->InputData().WasPressed.Btn_X.triggered();
    // Asked exactly once per frame, outside the condition below, as each call also counts the
    // clicks.
    const bool isHelped = !patience.tryWaiting();
    // The player may have selected something else, so the target is selected again before the
    // purchase.
    if (isHelped) fortress().ButtBuildingAnimation(indexOf(target_));
    if (pressesButton || isHelped) {
      fortress().ButBuy();
      // Set here too, so that the loop ends even if the purchase raises no event.
      wasBuilded = true;
    }
  }
  _mask->HideTip();
}

// Also applies to any other building that the player selects meanwhile.
void Tutorial_Base::ActivateFreeBuilding() {
  // The text, the colours and the button are just the display. freeBuild is what tells the
  // fortress not to charge.
  BaseManager& camp = fortress();
  camp.butPriceText->text(
      engine::coloured("yellow", "0 " + engine::texts::upper(translate("UI/Words/forCoins"))));
  camp.butBuyText->tint = camp.butPriceText->tint = {};
  camp.butUpgradeBuilding->interactable(true);
  camp.freeBuild = true;
}

// The new building may start a dialogue first.
engine::Routine Tutorial_Base::finish() {
  // Stored before the last dialogue, so leaving during it doesn't repeat the tutorial.
  Prefs::SetInt(keys::tut_base, 1);
  Prefs::SetInt(keys::onBuild_base, 1);
  const auto isFree = [this] { return !WindowLayer::innermost() && !_dialogueSystem->IsActive(); };
  co_await engine::until(isFree);
  _dialogueSystem->ShowDialogue(_dialogue_AfterBuild);
  // The dialogue may not count as active right after it was requested, so one frame passes before
  // its end is awaited.
  co_await engine::nextFrame();
  co_await engine::until([this] { return !_dialogueSystem->IsActive(); });
  if (but_Gold) but_Gold->setEnabled(true);
  freezeView(false);
  fortress().UpdateBuildStates();
}

void Tutorial_Base::Tutorial_LoadNextScene() {
  // Both actions are set off by the end of the dialogue and run 0.6 seconds after it. By then the
  // button may be blocked, so it is checked at that moment and not before.
  _dialogueSystem->_onDialogueEnd.add(this, std::function<void()>([this] {
                                        constexpr double wait = 0.6;
                                        later("ButNext", wait, [] {
                                          if (fortress().btn_next->interactable())
                                            fortress().ButNext();  // unless the player is leaving
                                        });
                                        later("KillAnimations", wait,
                                              [this] { _dialogueSystem->ForceKillAllTweens(); });
                                      }));
}
