/*
 * Keeps a skill's price and cooldown up to date and turns touches into the same input calls that
 * start and end attacks. Each late frame looks up the local hero and its controller, then passes
 * the price and the remaining wait to showPrice and showWait. Presses take another path: they go
 * through press to PlayerInputManager, and the result shows up here only through the controller's
 * state.
 */
#include "game/ui/hud/skill_button.h"

#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/colours.h"
#include "game/heroes/character.h"
#include "game/heroes/control/skill_slots.h"
#include "game/input/key_binding.h"
#include "game/input/player_input_manager.h"
#include "game/ui/kit/display.h"

COMPONENT(SkillButton, player, slot, icon, cooldown, seconds, price)

using engine::Ref;

namespace {

constexpr float shortWait = 0.4f;  // seconds; shorter cooldowns are not shown
constexpr engine::Colour affordable{1, 1, 1, 1};

// Depends on the order of InputTypes: every value before GAMEPAD counts as touch.
bool isTouched(int player) {
  return KeyBinding::Instance && KeyBinding::Instance->InputType(player) < InputTypes::GAMEPAD;
}

// Returns the current price of a use.
float priceOf(Character& hero, PlayerController& controller, SkillButton::Slots slot) {
  // Dash must be handled before the cast below, which needs the other slots to have the same
  // numbers as their SkillType.
  if (slot == SkillButton::Slots::Dash) return controller.RollPrice();
  const auto type = SkillType(int(slot));
  const CharacterSkillHolder* holder = controller.GetSkill(type);
  // A price of 0 makes showPrice hide the label's parent.
  if (!holder || !holder->skill) return 0;
  const CharacterSkill& skill = *holder->skill;
  // Held skills cost most at the start.
  if (skill.skillType == CharacterSkill::SkillTypes::LongPress) return hero.GetAttackPrice(1);
  return skill.stPrice.GetPrice(&controller, skill.skillLvls,
                                slots::nextLevel(controller, *holder));
}

}  // namespace

void SkillButton::lateFrame() {
  const bool isLearnt =
      slot != Slots::Dash || !GameManager::Instance || GameManager::Instance->veterans > 0;
  if (const auto face = get<engine::Image>()) face->catchesPointer = isLearnt && isTouched(player);
  // Only an opacity of 0 is raised to 1. Other values stay, so that a partial fade of the same
  // group is not undone each frame.
  if (float& alpha = get<engine::CanvasGroup>()->alpha; slot == Slots::Dash)
    alpha = !isLearnt ? 0 : alpha > 0 ? alpha : 1;
  const Ref<Character> hero = GameManager::localHero(player);
  const auto controller = hero ? as<PlayerController>(hero->ctrl) : nullptr;
  if (!controller) return;
  showPrice(priceOf(*hero, *controller, slot), hero->ST);
  showWait(controller->nextAttack - engine::time::nowSeconds());
}

void SkillButton::showPrice(float mana, float available) {
  if (!price) return;
  // A price of 4.5 is shown as 5, but the colour compares the exact value: with 4.6 mana it is
  // still affordable.
  const int whole = engine::toIntTowardZero(std::ceil(mana));
  display::show(price->object().parent(), whole > 0);
  display::write(price, std::to_string(whole));
  price->colour = mana <= available ? affordable : tooDear;
}

void SkillButton::showWait(float left) {
  // Only the remaining time is known, so the longest one since the last end counts as the whole
  // cooldown. If 2 seconds were left at first, 0.5 fills a quarter. Reaching 0 resets it for the
  // next use.
  wait_ = left <= 0 ? 0 : std::max(wait_, left);
  const bool shown = wait_ > shortWait;
  if (cooldown) cooldown->fillAmount(shown ? left / wait_ : 0);
  // At 1.3 seconds the text is "2"; from 1 second on there is only the fill.
  if (seconds)
    display::write(seconds, shown && left > 1 ? std::to_string(int(std::ceil(left))) : "");
}

bool SkillButton::pointerPressed(const engine::PointerEvent& event) {
  const bool taken = Button::pointerPressed(event);
  if (isUsable()) press(true);
  return taken;
}

// Sent without checking isUsable, so that a held attack also ends if the button has become
// unusable meanwhile.
void SkillButton::pointerReleased(const engine::PointerEvent& event) {
  Button::pointerReleased(event);
  press(false);
}

void SkillButton::press(bool down) {
  const Ref<PlayerInputManager> input = PlayerInputManager::Instance;
  if (!input) return;
  switch (slot) {
    case Slots::Attack:
      return input->SpdAttackPress(down);
    case Slots::Power:
      return input->StrAttackPress(down);
    case Slots::Special:
      return input->SpecAttackPress(down);
    case Slots::Dash:
      // A dash has no held state, so the release is ignored.
      if (down) input->Roll();
  }
}
