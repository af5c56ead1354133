#include "game/ui/hud/device_guide.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/input/key_binding.h"
#include "game/skills/character_skill.h"
#include "game/ui/hud/top_bar.h"
#include "game/ui/kit/action_key.h"
#include "game/ui/kit/display.h"

COMPONENT(DeviceGuide, roll, map, companions, quests, potions, toLastPotion, lastPotion, attack,
          power, special)

using engine::Ref;
using engine::SceneObject;

namespace {

std::string deviceOf(int player) {
  const KeyBinding& keys = *KeyBinding::Instance;
  if (keys.UsesGamepad(player)) return "gamepad";
  return keys.InputType(player) < InputTypes::GAMEPAD ? "touch" : "keyboard";
}

void showParts(SceneObject& parent, const std::string& device) {
  static const std::set<std::string> devices{"keyboard", "gamepad", "touch", "buttons"};
  for (SceneObject* child : parent.children()) {
    if (devices.contains(child->name))
      child->setActive(child->name == device || (child->name == "buttons" && device != "touch"));
    showParts(*child, device);
  }
}

void show(const Ref<engine::Image>& image, const Ref<PlayerController>& controller,
          SkillType slot) {
  const auto holder = controller ? controller->GetSkill(slot) : nullptr;
  if (image && holder && holder->skill) image->picture = holder->skill->skillIcon;
}

}  // namespace

void DeviceGuide::enabled() {
  player_ = -1;
  refresh();
}

void DeviceGuide::frame() { refresh(); }

void DeviceGuide::refresh() {
  if (!KeyBinding::Instance) return;
  const int player = KeyBinding::Instance->lastActivePlayer();
  const std::string device = deviceOf(player);
  if (player == player_ && device == device_) return;
  player_ = player;
  device_ = device;
  showParts(object(), device);
  for (const auto& key : object().getAllInChildren<ActionKey>(SceneObject::Inactive::Include))
    key->player = player;
  const auto run = GameManager::Instance;
  const auto hero = run ? run->Player_Mine(player) : nullptr;
  const auto controller = hero ? hero->get<PlayerController>() : nullptr;
  display::show(roll, run && run->veterans > 0);
  using Tab = UI_RightTopBar::States;
  bool isNamed = false;
  for (const auto& [row, tab] :
       {std::pair{map, Tab::minimap}, {companions, Tab::pets}, {quests, Tab::quests}}) {
    const bool isFirst = !isNamed && run && run->rightBar && !run->rightBar->IsHidden(tab);
    display::show(row, isFirst);
    isNamed |= isFirst;
  }
  const int slots = hero ? hero->usablesSize : 0;
  display::show(potions, slots > 0);
  display::show(toLastPotion, slots > 1);
  display::show(lastPotion, slots > 1);
  if (lastPotion) lastPotion->action = "SlotsQuick" + std::to_string(slots);
  show(attack, controller, SkillType::SpeedAttack);
  show(power, controller, SkillType::StrengthSkill);
  show(special, controller, SkillType::SpecialSkill);
}
