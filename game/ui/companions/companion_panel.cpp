/*
 * Shows one creature's health, level, order and remaining revivals, and tells short presses from
 * long ones. The bars follow the creature each frame, while the other values change when an update
 * method is called. OnBeginPressed notes the time and starts a wait that turns the camera to the
 * creature; OnEndPressed ends it and, after a short press, opens the orders on the companion bar.
 * The same class serves as the group's button when `allCreatures` is set.
 */
#include "game/ui/companions/companion_panel.h"

#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/text/label.h"
#include "game/combat/controller/summons.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/heroes/character.h"
#include "game/heroes/hero_values.h"
#include "game/monsters/companion.h"
#include "game/ui/companions/companion_bar.h"

COMPONENT(PetUI_stats, background, icon, hp_bar, mp_bar, behIcon, txt_lvl, txt_immortalsCounter,
          creature, allCreatures, icon_stop, icon_ignore, icon_def, icon_agr, OnBeginPressed,
          OnEndPressed)

using engine::as;
using engine::Ref;

namespace {

constexpr double longPress = 0.4;  // seconds

int resurrectionsLeft(const Creature& creature) {
  const auto pet = creature.get<MobPet>();
  // Creatures without a MobPet, such as heroes, and pets with a negative counter have nothing to
  // show.
  if (!pet || pet->ressurectionCounter < 0 || !pet->PetSkills()) return 0;
  // With 3 revivals and a counter of 1, 2 are left. The result may fall below zero, and the label
  // is then blank.
  return pet->PetSkills()->GetValue(PetBonusTypes::Immortal_Count) - pet->ressurectionCounter;
}

}  // namespace

void PetUI_stats::SetCreature(Ref<Creature> c, Ref<engine::Picture> sprite) {
  creature = c;
  // An empty creature is allowed and stands for the group, so the methods that read from it are
  // skipped.
  if (c) {
    UpdateLvl();
    UpdateImmortalsCount();
    UpdateBehIcon();
  }
  icon->setEnabled(bool(sprite));
  if (!sprite) return;
  icon->picture = sprite;
  const auto mob = as<Mob>(c);
  if (!c)
    icon->colour = {1, 1, 1, 1};
  else if (mob && mob->upper != MobUppers::normal)
    icon->colour = mob->_defColor;
}

void PetUI_stats::SetBackgroundColor(engine::Colour colour) { background->colour = colour; }

void PetUI_stats::UpdateImmortalsCount() { UpdateImmortalsCount(resurrectionsLeft(*creature)); }

void PetUI_stats::UpdateImmortalsCount(int newValue) {
  txt_immortalsCounter->text(newValue >= 1 ? std::to_string(newValue) : "");
}

void PetUI_stats::UpdateBehIcon() {
  // A hidden icon is not refreshed, so show it before calling this.
  if (!behIcon || !behIcon->object().isActive() || !creature) return;
  const auto pet = as<MobPet>(creature);
  // Indexed by the value of PetBehaviours, which must be below 5. The first has no picture, so the
  // icon is switched off for it.
  const Ref<engine::Picture> marks[] = {{}, icon_stop, icon_ignore, icon_def, icon_agr};
  behIcon->picture = pet ? marks[std::size_t(pet->petBehaviour)] : nullptr;
  behIcon->setEnabled(bool(behIcon->picture));
}

void PetUI_stats::UpdateLvl() { txt_lvl->text(std::to_string(shownLevel(*creature))); }

void PetUI_stats::lateFrame() {
  if (!creature) return;
  hp_bar->fillAmount(creature->HP_cur() / creature->HP_max());
  mp_bar->fillAmount(creature->ST_cur() / creature->ST_max());
}

// --- Presses ---

void PetUI_stats::OnBeginPressed() {
  // Unscaled time keeps the length of a press the same when the game is slowed or paused.
  pressTimer = engine::time::unscaledNow();
  if (allCreatures) return;
  stopAllRoutines();
  start(followWithCamera());
}

engine::Routine PetUI_stats::followWithCamera() {
  co_await engine::realSeconds(longPress);
  // Checked after the wait: the camera stays put if the game is not at normal speed by then or the
  // creature is gone.
  if (engine::time::scale() == 1 && CameraController::Instance && creature)
    CameraController::Instance->customTarget = &creature->object();
}

void PetUI_stats::OnEndPressed() {
  stopAllRoutines();
  // No press began here. This happens when a gamepad press chose an order and closed the settings:
  // its release arrives at the panel and must not open them again.
  if (pressTimer == 0) return;
  // Has to be worked out before release(), which sets the timer to zero.
  const bool isShort = engine::time::unscaledNow() - pressTimer < longPress;
  release();
  const auto bar = isShort ? summons::companionBar() : nullptr;
  if (!bar) return;
  if (allCreatures)
    bar->ShowGroupBehaviours();
  else if (const auto pet = as<MobPet>(creature))
    bar->ShowPetBehaviourSettings(pet);
}

void PetUI_stats::release() {
  // The timer shows that this panel was pressed. Without the test, removing an idle panel would
  // clear a camera target set by someone else.
  if (std::exchange(pressTimer, 0) != 0 && CameraController::Instance)
    CameraController::Instance->customTarget = {};
}

// Releases the camera without opening the orders, as the companion may be dead.
void PetUI_stats::destroyed() { release(); }
