#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "game/dungeon/places/tutorial_light.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/prefs.h"
#include "game/input/key_binding.h"
#include "game/input/player_input_manager.h"
#include "game/input/touch_move.h"
#include "game/ui/settings/settings_manager.h"

using engine::Ref;
using engine::SceneObject;

namespace {

constexpr std::size_t movementControl = 1;              // of the input layouts
constexpr float loadedScale = 0.5f, slidScale = 0.75f;  // added to the size that the player chose

Ref<SceneObject> activeMovement(const GameManager& run) {
  if (run.inputGO.size() <= movementControl) return {};
  const Ref<SceneObject>& control = run.inputGO[movementControl];
  return control && control->isActive() ? control : nullptr;
}

Ref<UI_move> moverOf(const Ref<SceneObject>& object) {
  return object ? object->get<UI_move>() : nullptr;
}

void look(const GameManager& run, float addedScale) {
  const float size = run.skillsButtonsSize->value(), alpha = run.skillsButtonsAlpha->value();
  for (const Ref<engine::Image>& button : run.skillsButtons) {
    button->object().localScale(size + addedScale);
    button->colour.a = alpha - 0.2f;
  }
  for (const Ref<engine::Image>& icon : run.skillsButtonsIcons) {
    icon->object().localScale(size);
    icon->colour.a = alpha + 0.3f;
  }
}

void showValues(const GameManager& run) {
  if (!run.skillsButtonsSizeText || !run.skillsButtonsAlphaText) return;
  run.skillsButtonsSizeText->text(engine::texts::number(run.skillsButtonsSize->value()));
  run.skillsButtonsAlphaText->text(engine::texts::number(run.skillsButtonsAlpha->value()));
}

void storeValues(const GameManager& run) {
  FileBasedPrefs::SetFloat("butSkillScale", run.skillsButtonsSize->value());
  FileBasedPrefs::SetFloat("butSkillAlpha", run.skillsButtonsAlpha->value());
}

// New players see only the attacks that they have learned.
bool isLearned(const GameManager& run, std::size_t skillButton) {
  using Learned = LocationManager_TutorialLight;
  const bool learned[] = {Learned::CanUse_AttackSpd, Learned::CanUse_AttackStr,
                          Learned::CanUse_AttackSpec};
  return run.location != Locations::tutorial || skillButton >= std::size(learned) ||
         learned[skillButton];
}

void editUseButton(const Ref<SceneObject>& button, bool editing) {
  if (!button) return;
  button->setActive(editing);
  if (const auto mover = moverOf(button)) {
    mover->setEnabled(true);
    mover->ChangeMoveState(editing);
  }
  if (const auto control = button->get<engine::Button>()) control->setEnabled(!editing);
  if (const auto label = button->getInChildren<engine::Label>(SceneObject::Inactive::Include))
    label->text(editing ? "[Interaction]" : "");
}

}  // namespace

void GameManager::StickSettings(bool active) {
  if (stickSetComplete) stickSetComplete->setActive(active);
  if (PauseGO) PauseGO->setActive(!active);
  ShowSettings(!active);
  ChangeState(active ? ScreenStates::INPUT_SETTINGS : ScreenStates::PAUSE);

  if (const Ref<SceneObject> movement = activeMovement(*this)) {
    if (const auto mover = moverOf(movement)) mover->ChangeMoveState(active);
    for (const auto& image :
         movement->getAllInChildren<engine::Image>(SceneObject::Inactive::Include))
      if (&image->object() != movement.get()) image->catchesPointer = !active;
  }
  for (std::size_t i = 0; i < skillsButtons.size(); ++i) {
    SceneObject& button = skillsButtons[i]->object();
    if (active) button.setActive(isLearned(*this, i));
    if (const auto mover = moverOf(&button)) mover->ChangeMoveState(active);
  }
  if (KeyBinding::Instance && KeyBinding::Instance->activePlayersCount() == 1)
    editUseButton(useButton, active);
  if (active) return;

  const bool isTouch = inputType() == InputTypes::STICK || inputType() == InputTypes::ARROWS;
  if (sensChangeTargetButton)
    sensChangeTargetButton->setActive(isTouch && !SettingsManager::main_autoTarget());
  const bool walks = KeyBinding::Instance &&
                     KeyBinding::Instance->InputData(0).movementDirection != engine::Vec2{};
  if (PIM && PIM->DushButton) PIM->DushButton->object().setActive(walks);
}

void GameManager::StickSettingsReset() {
  if (const auto mover = moverOf(activeMovement(*this))) mover->ResetMethod();
  for (const auto& button : skillsButtons)
    if (const auto mover = moverOf(&button->object())) mover->ResetMethod();
  if (const auto mover = moverOf(useButton)) mover->ResetMethod();
  skillsButtonsSize->setSilent(defaultSkillScale);
  skillsButtonsAlpha->setSilent(defaultSkillAlpha);
  look(*this, loadedScale);
  showValues(*this);
  storeValues(*this);
}

void GameManager::ButtonsSkillsChange() {
  if (!skillButtonsLoaded) return;
  showValues(*this);
  look(*this, slidScale);
  storeValues(*this);
}

void GameManager::LoadStickSettings() {
  if (!skillsButtonsSize || !skillsButtonsAlpha) return;
  skillButtonsLoaded = false;
  skillsButtonsSize->value(FileBasedPrefs::GetFloat("butSkillScale", defaultSkillScale));
  skillsButtonsAlpha->value(FileBasedPrefs::GetFloat("butSkillAlpha", defaultSkillAlpha));
  showValues(*this);
  look(*this, loadedScale);
  for (const auto& button : skillsButtons)
    if (const auto mover = moverOf(&button->object())) mover->Load();
  if (stickSetComplete) stickSetComplete->setActive(false);
  skillButtonsLoaded = true;
}
