#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/slider.h"
#include "engine/ui/text/label.h"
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

constexpr float addedScale = 0.5f;  // to the size that the player chose

// Stick or arrows, and the buttons of the other thumb.
std::vector<Ref<UI_move>> shownMovers(const GameManager& run) {
  std::vector<Ref<UI_move>> movers;
  for (const Ref<SceneObject>& panel : run.inputGO)
    if (panel && panel->isActive())
      for (const auto& mover : panel->getAllInChildren<UI_move>(SceneObject::Inactive::Include))
        movers.push_back(mover);
  return movers;
}

Ref<UI_move> moverOf(const Ref<SceneObject>& object) {
  return object ? object->get<UI_move>() : nullptr;
}

void look(const GameManager& run) {
  const float size = run.skillsButtonsSize->value(), alpha = run.skillsButtonsAlpha->value();
  for (const Ref<engine::Image>& button : run.skillsButtons) {
    button->object().localScale(size + addedScale);
    button->colour.a = alpha - 0.2f;
  }
  for (const Ref<engine::Image>& icon : run.skillsButtonsIcons) {
    icon->object().localScale(size);
    icon->colour.a = std::min(1.f, alpha + 0.3f);
    const auto face = icon->object().parent();  // in the colour of the class
    if (const auto image = face ? face->get<engine::Image>() : nullptr)
      image->colour.a = alpha - 0.2f;
  }
}

void showValues(const GameManager& run) {
  if (!run.skillsButtonsSizeText || !run.skillsButtonsAlphaText) return;
  run.skillsButtonsSizeText->text(engine::texts::number(run.skillsButtonsSize->value(), "0.0#"));
  run.skillsButtonsAlphaText->text(engine::texts::number(run.skillsButtonsAlpha->value(), "0.0#"));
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
  if (!active && stickSetComplete) stickSetComplete->setActive(false);
  if (active) ShowSettings(false);
  if (PauseGO) PauseGO->setActive(!active);
  if (active && stickSetComplete) stickSetComplete->setActive(true);  // last: the innermost window
  ChangeState(active ? ScreenStates::INPUT_SETTINGS : ScreenStates::PAUSE);

  for (std::size_t i = 0; active && i < skillsButtons.size(); ++i)
    skillsButtons[i]->object().setActive(isLearned(*this, i));
  for (const auto& mover : shownMovers(*this)) mover->ChangeMoveState(active);
  if (KeyBinding::Instance && KeyBinding::Instance->activePlayersCount() == 1)
    editUseButton(useButton, active);
  if (active) return;

  ShowSettings(true);
  const bool isTouch = inputType() == InputTypes::STICK || inputType() == InputTypes::ARROWS;
  if (sensChangeTargetButton)
    sensChangeTargetButton->setActive(isTouch && !SettingsManager::main_autoTarget());
  const bool walks = KeyBinding::Instance &&
                     KeyBinding::Instance->InputData(0).movementDirection != engine::Vec2{};
  if (PIM && PIM->DushButton) PIM->DushButton->object().setActive(walks);
}

void GameManager::StickSettingsReset() {
  for (const auto& mover : shownMovers(*this)) mover->ResetMethod();
  if (const auto mover = moverOf(useButton)) mover->ResetMethod();
  skillsButtonsSize->setSilent(defaultSkillScale);
  skillsButtonsAlpha->setSilent(defaultSkillAlpha);
  look(*this);
  showValues(*this);
  storeValues(*this);
}

void GameManager::ButtonsSkillsChange() {
  if (!skillButtonsLoaded) return;
  showValues(*this);
  look(*this);
  storeValues(*this);
}

void GameManager::LoadStickSettings() {
  if (!skillsButtonsSize || !skillsButtonsAlpha) return;
  skillButtonsLoaded = false;
  skillsButtonsSize->value(FileBasedPrefs::GetFloat("butSkillScale", defaultSkillScale));
  skillsButtonsAlpha->value(FileBasedPrefs::GetFloat("butSkillAlpha", defaultSkillAlpha));
  showValues(*this);
  look(*this);
  for (const auto& button : skillsButtons)
    if (const auto mover = moverOf(&button->object())) mover->Load();
  if (stickSetComplete) stickSetComplete->setActive(false);
  skillButtonsLoaded = true;
}
