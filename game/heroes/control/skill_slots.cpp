#include "game/heroes/control/skill_slots.h"

#include "engine/animation/animator.h"
#include "engine/core/types/type.h"
#include "game/combat/attacks/blow.h"
#include "game/dungeon/kinds.h"
#include "game/heroes/character.h"
#include "game/input/key_binding.h"
#include "game/input/player_input_manager.h"
#include "game/items/equipment.h"
#include "game/ui/hud/character_stats_ui.h"

using engine::Ref;

namespace slots {

Ref<Character> heroOf(const PlayerController& controller) {
  return as<Character>(controller._creature);
}

int fullLevel(const PlayerController& controller, const CharacterSkillHolder& holder) {
  return holder.usedLevel > 0 ? holder.usedLevel : nextLevel(controller, holder);
}

int nextLevel(const PlayerController& controller, const CharacterSkillHolder& holder) {
  const Ref<Character> hero = heroOf(controller);
  // In the tower, heroes can have skills that they never learnt.
  return std::max(hero ? holder.GetLvlFull(hero, holder.skill->mainSkillSlot) : holder.lvl, 1);
}

bool isKind(const CharacterSkillHolder& holder, CharacterSkill::SkillTypes kind) {
  return holder.skill && holder.skill->skillType == kind;
}

Ref<CharacterStatsUI> panelOf(int player) {
  if (!PlayerInputManager::Instance) return {};
  const auto& panels = PlayerInputManager::Instance->characterStatsUI;
  return std::size_t(player) < panels.size() ? panels[std::size_t(player)] : nullptr;
}

const ChargeParticles* chargeLooks(const PlayerController& controller,
                                   const CharacterSkillHolder& holder) {
  const std::vector<ChargeParticles>& all = holder.skill->chargeParticles;
  if (all.empty()) return nullptr;
  const int level = std::clamp(fullLevel(controller, holder), 0, static_cast<int>(all.size()) - 1);
  return &all[static_cast<std::size_t>(level)];
}

void showCharging(const PlayerController& controller, const CharacterSkill& skill, bool on) {
  if (controller.anim) controller.anim->set(engine::enumName(skill.animationID_charge), on);
}

// Without a pointer to aim with, ranged heroes need to lock on targets farther away.
float lockRange(const Controller& controller) {
  constexpr float ofShooters = 4;
  const auto* player = dynamic_cast<const PlayerController*>(&controller);
  const Ref<Character> hero = player ? heroOf(*player) : nullptr;
  const bool isAimed =
      player && PlayerInputManager::inputTypeOf(player->playerID()) == InputTypes::PC;
  if (isAimed || !hero || !blow::shoots(*hero)) return controller.attackRotateRange;
  return std::max(controller.attackRotateRange, ofShooters);
}

void releaseButtons(PlayerController& controller) {
  const auto hero = heroOf(controller);
  controller.StopCharges();
  const auto input = Creature::PIM();
  if (!input) return;
  input->Attack(hero, false, false);
  input->AttackStr(hero, false);
  releaseSpecialButton(controller);
}

void releaseSpecialButton(PlayerController& controller) {
  const auto hero = heroOf(controller);
  if (const auto input = Creature::PIM(); input && controller.blockWasPressed)
    input->Block(hero, false, false);
  // Held skills resume when possible. A switch would turn back, so its button must be released.
  const bool isFriend = hero && !hero->NetConfirm();  // the buttons are in that player's game
  if (KeyBinding::Instance && !isFriend &&
      isKind(controller.characterSkillHolder_Spec, CharacterSkill::SkillTypes::Switch) &&
      KeyBinding::Instance->InputData(controller.playerID()).attackSpecialPressed)
    controller.lockLastSkill = true;
}

}  // namespace slots
