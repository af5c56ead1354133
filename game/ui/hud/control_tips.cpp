#include "game/ui/hud/control_tips.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/foundation/autosave.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/input/key_binding.h"
#include "game/ui/kit/key_icon_object.h"
#include "game/ui/settings/controls.h"
#include "game/ui/settings/settings_manager.h"

COMPONENT(ControlTips, tipsPC, tipsGamepad)

void ControlTips::created() { Instance = this; }

void ControlTips::started() { UpdateWithSettings(); }

void ControlTips::frame() {
  const auto hero = isShown_ ? soleHero() : nullptr;
  if (!hero || !hero->ctrl || !hero->ctrl->run || FileBasedPrefs::GetInt(keys::controlTips) != 0)
    return;
  OnChosen();
  storeOption(keys::showInpTips, 0);
  controls::setSilently(SettingsManager::Instance->_inp_showTips, false);
  UpdateWithSettings();
}

void ControlTips::OnChosen() { storeOption(keys::controlTips, 1); }

void ControlTips::UpdateWithSettings() {
  if (!SettingsManager::Instance) return;
  const auto run = GameManager::Instance;
  const bool allowed = !KeyBinding::isSplitScreen() && SettingsManager::inp_showTips() &&
                       !(run && run->location == Locations::tutorial);
  const InputTypes type = SettingsManager::input_type();
  const auto show = [](const std::vector<engine::Ref<engine::SceneObject>>& tips, bool on) {
    for (const auto& tip : tips) {
      tip->setActive(on);
      if (const auto glyph = on ? tip->get<KeyIconObject>() : nullptr) glyph->Refresh();
    }
  };
  isShown_ = allowed;
  show(tipsPC, allowed && type == InputTypes::PC);
  show(tipsGamepad, allowed && type == InputTypes::GAMEPAD);
}
