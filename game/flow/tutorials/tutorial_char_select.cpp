/*
 * Teaches the choice of a class and of a skill before a raid, and later the use of the arsenal.
 * begin reads the stored marks to find out which lesson is due, and greetWith opens its dialogue.
 * Each step then waits until the dialogue is over, masks a part of the screen, checks a flag or
 * the input once per frame and opens the next dialogue. The offer for a second player is hidden at
 * the greeting and comes back at the end of a lesson.
 */
#include "game/flow/tutorials/tutorial_char_select.h"

#include "engine/animation/tween.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/selection.h"
#include "game/camp/people/dialogue_graph.h"
#include "game/camp/people/dialogue_view.h"
#include "game/camp/preparation/hero_select.h"
#include "game/camp/preparation/items_shop_manager.h"
#include "game/flow/tutorials/kit.h"
#include "game/flow/tutorials/tutorial_mask.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/tutorials.h"
#include "game/foundation/lists.h"
#include "game/foundation/prefs.h"
#include "game/heroes/chosen_class.h"
#include "game/input/key_binding.h"
#include "game/skills/upgrades.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/split_screen_canvas.h"

COMPONENT(Tutorial_CharSelect, _dialogueSystem, _dialogue_Greetings, _dialogue_AfterSelectChar,
          _dialogue_AfterSkillUpgrade, _startDialogueBtn, _mask, _choseCharsManager,
          _charSelectBtns, _charSkillsContainer, _charSkillUpgradePanel, _dialogue_BuildArsenal,
          _dialogue_BuildArsenal_afterTutorial, _arsenalTabButton, _equipmentBody, _arsenalBtns,
          ButtonStartDialogue, Event_OnClick, Tutorial_SelectChar, Tutorial_SelectSkill,
          Tutorial_AddSkillPoints, Tutorial_ShowArsenalTab)

using engine::Ref, engine::SceneObject, engine::Vec2;
using engine::texts::translate;
using Lesson = Tutorial_CharSelect;
using Prefs = FileBasedPrefs;
using Directions = TutorialMask_138::Directions;
namespace selection = engine::selection;

// --- When it begins ---

void Lesson::started() {
  _mask->Hide();
  start(begin());
}

engine::Routine Lesson::begin() {
  // Due once the fortress tutorial is done and this one isn't.
  const bool isDue = Prefs::GetInt(keys::tut_base) == 1 && Prefs::GetInt(keys::tut_charScreen) == 0;
  const bool isExperienced = Prefs::GetInt(keys::maxRaids) > 3;
  // After more than three raids, the player is offered a button instead of being interrupted.
  if (isDue && isExperienced) {
    offerTutorial(_startDialogueBtn);
    co_return;
  }
  display::show(_startDialogueBtn, false);
  // A value of 1 means that the arsenal lesson is waiting; openArsenal sets it to 2 at its end.
  if (!isDue && Prefs::GetInt(keys::tut_arsenal) != 1) co_return;
  co_await engine::realSeconds(0.1);
  isDue ? StartTutorial() : OnBuildArsenal();
}

void Lesson::ButtonStartDialogue() {
  // The lesson about classes goes before the one about the arsenal. If neither is due, the button
  // stays as it is.
  if (Prefs::GetInt(keys::tut_charScreen) == 0)
    StartTutorial();
  else if (Prefs::GetInt(keys::tut_arsenal) == 1)
    OnBuildArsenal();
  else
    return;
  display::show(_startDialogueBtn, false);
}

void Lesson::StartTutorial() { greetWith(_dialogue_Greetings); }

void Lesson::OnBuildArsenal() { greetWith(_dialogue_BuildArsenal); }

void Lesson::greetWith(const Ref<DialogueGraph>& dialogue) {
  selection::clear();
  _dialogueSystem->ShowDialogue(dialogue);
  // Clears the focus a second time, as something may have set it again while the dialogue was
  // opening.
  start(DisableNavigation(0.5f));
  CheckCoopState(false);
}

engine::Routine Lesson::DisableNavigation(float delay) {
  co_await engine::realSeconds(delay);
  if (!_dialogueSystem->IsActive()) selection::clear();  // an answer may need the focus
}

void Lesson::CheckCoopState(bool active) {
  // Called with false when a lesson begins and with true when it is over. When hiding, it notes
  // whether the offer was visible; when showing, it asks again whether a player can join.
  const auto offer = _choseCharsManager->splitScreenActiveGo;
  const auto badges = SplitScreenCanvas::Instance;
  // A gamepad may have been connected or removed during the tutorial.
  coopState =
      active ? KeyBinding::Instance->canConnectPlayer() : offer && offer->isActiveInHierarchy();
  display::show(offer, active && coopState);
  if (badges) badges->object().setActive(active);
}

// --- What all steps do ---

// Keeps the focus on the allowed controls, unless a window is open.
void Lesson::keepSelected(const Objects& allowed, const Ref<SceneObject>& other) const {
  // Moves the focus only if it is on a control outside the allowed ones and the replacement is
  // visible and can be reached. If nothing is selected, that stays so.
  const auto focus = selection::get();
  if (focus && !contains(allowed, focus) && selection::reaches(*other) &&
      other->isActiveInHierarchy())
    selection::set(other);
}

Ref<SceneObject> Lesson::currentClass() const {
  // A class number without a button falls back to the first button.
  const int hero = classOfLeader();
  return _charSelectBtns.at(hero >= 0 && hero < int(_charSelectBtns.size()) ? std::size_t(hero)
                                                                            : 0);
}

// --- The class ---

// Returns the area of all available classes.
engine::Rect Lesson::classesOnScreen() const {
  // Starts with the current class and grows to include each visible button. Two buttons that span
  // 10 to 50 and 60 to 100 across give an area from 10 to 100.
  engine::Rect row = currentClass()->get<engine::RectTransform>()->onScreen();
  for (const auto& button : _charSelectBtns) {
    if (!button->isActiveInHierarchy()) continue;
    const engine::Rect one = button->get<engine::RectTransform>()->onScreen();
    row = engine::Rect::between(
        {std::min(row.x, one.x), std::min(row.y, one.y)},
        {std::max(row.max().x, one.max().x), std::max(row.max().y, one.max().y)});
  }
  return row;
}

void Lesson::Tutorial_SelectChar() { start(chooseClass()); }

engine::Routine Lesson::chooseClass() {
  co_await engine::until([this] { return !_dialogueSystem->IsActive(); });
  selection::set(currentClass());
  co_await engine::nextFrame();
  // Cleared after the focus was set and before the handler is added, so only a choice made from
  // here on counts.
  isCharSelected = false;
  // Passed as a function, so the area can follow the buttons if they move.
  _mask->ShowMask([this] { return classesOnScreen(); });
  _mask->ActivateFinger();
  _mask->ShowTip(translate("Tips/Tutorial/Chars_Select"), Directions::Right, 0, 150);
  _choseCharsManager->OnCharacterSelected.add(this, &Lesson::OnCharacterSelected);
  constexpr float longest = 35;  // seconds
  Patience patience;
  // Also ends after 35 seconds or at the eleventh click. The tutorial then goes on with the class
  // that is already chosen.
  for (float time = 0; !isCharSelected && time <= longest && patience.tryWaiting();
       time += engine::time::delta()) {
    keepSelected(_charSelectBtns, currentClass());
    co_await engine::nextFrame();
  }
  selection::clear();
  // Has to be removed, or later choices would still reach this lesson.
  _choseCharsManager->OnCharacterSelected.remove(this, &Lesson::OnCharacterSelected);
  _mask->HideTip();
  co_await engine::realSeconds(0.2);
  _mask->Hide();
  _dialogueSystem->ShowDialogue(_dialogue_AfterSelectChar);
}

// --- The skills ---

void Lesson::Tutorial_SelectSkill() { start(chooseSkill()); }

engine::Routine Lesson::chooseSkill() {
  co_await engine::until([this] { return !_dialogueSystem->IsActive(); });
  Objects slots;
  // The slots are the controls that may keep the focus. There must be at least one, as the first
  // one is used without a check.
  for (const auto& skill : _choseCharsManager->skillsUI) slots.emplace_back(&skill->object());
  selection::set(slots.front());
  co_await engine::nextFrame();
  _mask->ActivateFinger(false);
  _mask->ShowMask(_charSkillsContainer);
  co_await engine::realSeconds(0.2);
  _mask->ShowTip(translate("Tips/Tutorial/Chars_Skills"), Directions::Up);
  isSkillSelected_ = false;
  _choseCharsManager->OnSelectSkill.add(this, &Lesson::noteSkill);
  // Has no time limit, unlike the choice of a class. After too many clicks the first skill is
  // selected, and the loop ends when the event for it arrives.
  for (Patience patience; !isSkillSelected_; co_await engine::nextFrame()) {
    keepSelected(slots, slots.front());
    if (!patience.tryWaiting()) _choseCharsManager->ChoseSkillButton(0);
  }
  selection::clear();
  _choseCharsManager->OnSelectSkill.remove(this, &Lesson::noteSkill);
  // The mask moves on from the row of skills to the panel that upgrades the selected one.
  _mask->ShowMask(_charSkillUpgradePanel);
  _mask->HideTip();
  co_await engine::realSeconds(0.5);
  _mask->ShowTip(translate("Tips/Tutorial/Chars_SkillUpgrade"), Directions::Left, 0, -60, 0.1f);
  co_await engine::realSeconds(0.4);
  co_await awaitPress();
  _mask->Hide();
  _mask->HideTip();
  _dialogueSystem->ShowDialogue(_dialogue_AfterSkillUpgrade);
  // Stored after the last step, so leaving before this point repeats the lesson.
  Prefs::SetInt(keys::tut_charScreen, 1);
  co_await engine::nextFrame();
  co_await engine::until([this] { return !_dialogueSystem->IsActive(); });
  selection::set(currentClass());
  CheckCoopState(true);
}

// Waits for any press and its release. Buttons still work meanwhile.
engine::Routine Lesson::awaitPress() {
  wasClicked = false;
  // Remembers the previous frame: held, then not held, ends the wait. A button that is already
  // down at the start counts too, so its release is enough.
  const auto isOver = [this, wasHeld = engine::input::anyInputHeld()]() mutable {
    // The focus has been cleared by now, so the gamepad's button has to buy the skill directly.
    if (KeyBinding::menusUseGamepad() &&
        KeyBinding::Instance->InputData().WasPressed.Btn_X.triggered())
      _choseCharsManager->BuySkillButton();
    const bool isHeld = engine::input::anyInputHeld();
    return wasClicked || (std::exchange(wasHeld, isHeld) && !isHeld);
  };
  co_await engine::until(isOver);
}

// Only once, as a player who leaves early sees the tutorial again.
void Lesson::Tutorial_AddSkillPoints() {
  if (Prefs::GetInt(keys::tut_skillPoints) != 0) return;
  // The mark is stored along with the points, long before the lesson is finished, so repeating the
  // lesson gives no more of them.
  Prefs::SetInt(keys::tut_skillPoints, 1);
  // Points are kept per class, so the class number is part of the key. A leader with 2 points has
  // 5 afterwards.
  const std::string key = keys::curPoints + std::to_string(classOfLeader());
  Prefs::SetInt(key, Prefs::GetInt(key) + 3);
  _choseCharsManager->UpdateSkillPoints();
  _choseCharsManager->UpdateAttributes();  // they can be raised with the new points
  _choseCharsManager->DrawDetails();       // the next point now needs more experience
}

// --- The arsenal ---

void Lesson::Tutorial_ShowArsenalTab() { start(openArsenal()); }

engine::Routine Lesson::openArsenal() {
  using Tabs = ItemsShopManager::ShopTabs;
  co_await engine::until([this] { return !_dialogueSystem->IsActive(); });
  ItemsShopManager& arsenal = *ItemsShopManager::Instance;
  _mask->ShowMask(_arsenalTabButton);
  _mask->ActivateFinger();
  // With a gamepad the tab is opened at once, and for others after too many clicks.
  for (Patience patience; arsenal.tab != Tabs::Equipment; co_await engine::nextFrame())
    if (!patience.tryWaiting() || KeyBinding::menusUseGamepad())
      arsenal.TabButton(int(Tabs::Equipment));
  _mask->ShowMask(_equipmentBody);
  _mask->ActivateFinger(false);
  _mask->ShowTip(translate("Tips/Tutorial/Arsenal_Open"), Directions::Down);
  arsenal.OnEquipmentSlotClick.add(this, &Lesson::Event_OnEquipmentClick);
  const Ref<SceneObject> first = _arsenalBtns.front();
  selection::set(first);
  // Cleared after the focus was set, so that setting it can't end the step.
  isEquipmentClicked = false;
  // Opening another tab also ends this step.
  for (Patience patience;
       !isEquipmentClicked && arsenal.tab == Tabs::Equipment && patience.tryWaiting();
       co_await engine::nextFrame())
    keepSelected(_arsenalBtns, first);
  selection::clear();
  start(DisableNavigation(0.5f));
  _mask->Hide();
  _mask->HideTip();
  // Removed however the step ended, so clicks after the lesson don't reach it.
  arsenal.OnEquipmentSlotClick.remove(this, &Lesson::Event_OnEquipmentClick);
  _dialogueSystem->ShowDialogue(_dialogue_BuildArsenal_afterTutorial);
  Prefs::SetInt(keys::dialogue_arsenal, 1);
  Prefs::SetInt(keys::tut_arsenal, 2);  // only now, in case the player leaves early
  co_await engine::nextFrame();
  co_await engine::until([this] { return !_dialogueSystem->IsActive(); });
  const SceneObject& wares = arsenal.ScrollContentTransform->object();
  // The first item for sale gets the focus, but only if the shop is visible and has one. Otherwise
  // it returns to the first button of the arsenal.
  const bool showsWares = arsenal.Shop->isActiveInHierarchy() && wares.childCount() > 0;
  selection::set(showsWares ? wares.child(0) : first);
  CheckCoopState(true);
}
