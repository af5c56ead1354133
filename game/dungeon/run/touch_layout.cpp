#include "game/dungeon/run/touch_layout.h"

#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/slider.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/places/tutorial_light.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/autosave.h"
#include "game/foundation/prefs.h"
#include "game/input/key_binding.h"
#include "game/input/player_input_manager.h"
#include "game/input/touch_move.h"
#include "game/ui/kit/display.h"
#include "game/ui/settings/settings_manager.h"

COMPONENT(TouchLayout, inputGO, skillsButtons, skillsButtonsIcons, useButton,
          sensChangeTargetButton, stickSetComplete, skillsButtonsSize, skillsButtonsAlpha,
          skillsButtonsSizeText, skillsButtonsAlphaText, defaultSkillScale, defaultSkillAlpha,
          skillButtonsLoaded, StickSettings, StickSettingsReset, ButtonsSkillsChange)

using engine::Ref;
using engine::SceneObject;

Ref<TouchLayout> TouchLayout::Instance;

namespace {

constexpr float addedScale = 0.5f;  // added to the size that the player chose

// Returns the movable controls that are shown: stick or arrows, and the buttons.
std::vector<Ref<UI_move>> shownMovers(const TouchLayout& layout) {
  std::vector<Ref<UI_move>> movers;
  for (const Ref<SceneObject>& panel : layout.inputGO)
    if (panel && panel->isActive())
      for (const auto& mover : panel->getAllInChildren<UI_move>(SceneObject::Inactive::Include))
        movers.push_back(mover);
  return movers;
}

Ref<UI_move> moverOf(const Ref<SceneObject>& object) {
  return object ? object->get<UI_move>() : nullptr;
}

void applyLook(const TouchLayout& layout) {
  const float size = layout.skillsButtonsSize->value(), alpha = layout.skillsButtonsAlpha->value();
  for (const Ref<engine::Image>& button : layout.skillsButtons) {
    button->object().localScale(size + addedScale);
    button->colour.a = alpha - 0.2f;
  }
  for (const Ref<engine::Image>& icon : layout.skillsButtonsIcons) {
    icon->object().localScale(size);
    icon->colour.a = std::min(1.f, alpha + 0.3f);
    const auto face = icon->object().parent();  // has the colour of the class
    if (const auto image = face ? face->get<engine::Image>() : nullptr)
      image->colour.a = alpha - 0.2f;
  }
}

void showValues(const TouchLayout& layout) {
  if (!layout.skillsButtonsSizeText || !layout.skillsButtonsAlphaText) return;
  layout.skillsButtonsSizeText->text(
      engine::texts::number(layout.skillsButtonsSize->value(), "0.0#"));
  layout.skillsButtonsAlphaText->text(
      engine::texts::number(layout.skillsButtonsAlpha->value(), "0.0#"));
}

void storeValues(const TouchLayout& layout) {
  storeOption("butSkillScale", layout.skillsButtonsSize->value());
  storeOption("butSkillAlpha", layout.skillsButtonsAlpha->value());
}

// In the tutorial, players only see attacks that they have learned.
bool isLearned(std::size_t skillButton) {
  using Learned = LocationManager_TutorialLight;
  const bool learned[] = {Learned::CanUse_AttackSpd, Learned::CanUse_AttackStr,
                          Learned::CanUse_AttackSpec};
  return GameManager::Instance->location != Locations::tutorial ||
         skillButton >= std::size(learned) || learned[skillButton];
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

void TouchLayout::created() {
  Instance = this;
  display::show(stickSetComplete, false);
}

void TouchLayout::StickSettings(bool active) {
  GameManager& run = *GameManager::Instance;
  if (!active) display::show(stickSetComplete, false);
  if (active) run.ShowSettings(false);
  display::show(run.PauseGO, !active);
  if (active) display::show(stickSetComplete, true);  // last, so that it is the innermost window
  using enum GameManager::ScreenStates;
  run.ChangeState(active ? INPUT_SETTINGS : PAUSE);

  for (std::size_t i = 0; active && i < skillsButtons.size(); ++i)
    skillsButtons[i]->object().setActive(isLearned(i));
  for (const auto& mover : shownMovers(*this)) mover->ChangeMoveState(active);
  if (KeyBinding::Instance && KeyBinding::Instance->activePlayersCount() == 1)
    editUseButton(useButton, active);
  if (active) return;

  run.ShowSettings(true);
  const InputTypes input = run.inputType();
  const bool isTouch = input == InputTypes::STICK || input == InputTypes::ARROWS;
  display::show(sensChangeTargetButton, isTouch && !SettingsManager::main_autoTarget());
  const bool walks = KeyBinding::Instance &&
                     KeyBinding::Instance->InputData(0).movementDirection != engine::Vec2{};
  if (run.PIM && run.PIM->DushButton) run.PIM->DushButton->object().setActive(walks);
}

void TouchLayout::StickSettingsReset() {
  for (const auto& mover : shownMovers(*this)) mover->ResetMethod();
  if (const auto mover = moverOf(useButton)) mover->ResetMethod();
  skillsButtonsSize->setSilent(defaultSkillScale);
  skillsButtonsAlpha->setSilent(defaultSkillAlpha);
  applyLook(*this);
  showValues(*this);
  storeValues(*this);
}

void TouchLayout::ButtonsSkillsChange() {
  if (!skillButtonsLoaded) return;
  showValues(*this);
  applyLook(*this);
  storeValues(*this);
}

void TouchLayout::LoadStickSettings() {
  if (!skillsButtonsSize || !skillsButtonsAlpha) return;
  skillButtonsLoaded = false;
  skillsButtonsSize->value(FileBasedPrefs::GetFloat("butSkillScale", defaultSkillScale));
  skillsButtonsAlpha->value(FileBasedPrefs::GetFloat("butSkillAlpha", defaultSkillAlpha));
  showValues(*this);
  applyLook(*this);
  for (const auto& button : skillsButtons)
    if (const auto mover = moverOf(&button->object())) mover->Load();
  display::show(stickSetComplete, false);
  skillButtonsLoaded = true;
}
