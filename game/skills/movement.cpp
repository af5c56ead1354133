#include "game/skills/movement.h"

#include "engine/core/random.h"
#include "engine/core/type.h"
#include "engine/core/unbuilt.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/monsters/ai/ai_controller.h"

ASSET(SE_JumpToTarget, selectTargetType, jumpToCursorIfPossible, damageEveryoneInRay, lerpMovement,
      preferBack, sfx_onFinish_volume, sfx_onFinish, rangeMod)

ASSET(SE_Control, range, multiplyRangeInjector, sfx_onSuccess_volume, sfx_onSuccess,
      sfx_onFail_volume, sfx_onFail, sfx_onCancelControl)

ASSET(SE_AddEffect, targets_self, targets_friends, targets_enemies, range, multiplyRangeInjector)

ASSET(SE_LongPress_CreateReturnPoint, returnPointPrefab, onReturningParticles, sfx_onInstall,
      sfx_onRemove, sfx_onUse, onCreateEffect, effectTimer)

ASSET(SE_SwitchStealth)

void SE_JumpToTarget::Invoke(DamageStruct damage, engine::Ref<Controller> source, int lvl,
                             const SkillLvl* effectsContainer) const {
  UNBUILT();
}

engine::Routine SE_JumpToTarget::JumpToTargetCoroutine(DamageStruct damage,
                                                       engine::Ref<Controller> source, int lvl,
                                                       const SkillLvl* effectsContainer,
                                                       engine::Vec2 targetPoint,
                                                       engine::Vec2 direction, int steps) const {
  return UNBUILT();
}

float SE_JumpToTarget::GetColliderRadius(engine::Ref<engine::Collider> collider,
                                         engine::Ref<Creature> creature) const {
  return UNBUILT();
}

void SE_Control::Activate(DamageStruct damage, engine::Ref<Controller> source, int lvl,
                          const SkillLvl* effectsContainer) const {
  UNBUILT();
}

void SE_Control::OnLongPress(engine::Ref<Controller> source, int lvl) const { UNBUILT(); }

void SE_AddEffect::Activate(DamageStruct damage, engine::Ref<Controller> source, int lvl,
                            const SkillLvl* effectsContainer) const {
  UNBUILT();
}

void SE_AddEffect::ActivateEffect(engine::Ref<Controller> source,
                                  const SkillDamageInjectContainer& injector, int lvl,
                                  float rangeFactor) const {
  UNBUILT();
}

void SE_LongPress_CreateReturnPoint::OnLongPress(engine::Ref<Controller> source, int lvl) const {
  UNBUILT();
}

void SE_LongPress_CreateReturnPoint::Activate(DamageStruct damage, engine::Ref<Controller> source,
                                              int lvl, const SkillLvl* effectsContainer) const {
  UNBUILT();
}

void SE_LongPress_CreateReturnPoint::DisableSkill(engine::Ref<Creature> creature) const {
  UNBUILT();
}

// --- Stealth ---

namespace {

constexpr engine::Colour faint{1, 1, 1, 0.25f}, lessFaint{1, 1, 1, 0.4f}, solid{1, 1, 1, 1};

// Hair, helmet and armour lie over other parts and would vanish first.
bool isWorn(const engine::Ref<engine::Sprite>& sprite, const engine::Ref<Character>& hero) {
  return hero && (sprite == hero->HeadSprite_Hair || sprite == hero->HeadSprite_Helmet ||
                  sprite == hero->BodySprite_Armor);
}

void fade(Controller& source, bool on) {
  using Inactive = engine::SceneObject::Inactive;
  const engine::Ref<Character> hero = engine::as<Character>(source._creature);
  for (const auto& sprite : source.object().getAllInChildren<engine::Sprite>(Inactive::Include))
    if (const std::string& name = sprite->object().name; name != "ShieldEffect" && name != "Light")
      sprite->colour = !on ? solid : isWorn(sprite, hero) ? lessFaint : faint;
  if (!hero) return;
  for (const engine::Ref<engine::Line>& leg : {hero->LegLine_R, hero->LegLine_L})
    if (leg) leg->setEnabled(!on);
}

// Those who chase him may lose him; who no longer sees him surely does.
void shakeOff(Controller& source, int lvl) {
  if (!GameManager::Instance) return;
  for (const engine::Ref<engine::SceneObject>& mob : GameManager::Instance->mobsGo) {
    const auto ai = mob && mob->isActiveInHierarchy() ? mob->get<AIController>() : nullptr;
    if (!ai || !ai->_enableAI || ai->_target != &source.object()) continue;
    if (engine::random().unit() >= static_cast<float>(lvl) * 0.01f + 0.24f &&
        !source.ObstacleToTarget(mob->position(), true))
      continue;
    ai->_target = nullptr;
    ai->later("Walk", 0.5, [ai = ai.get()] { ai->Walk(2); });
  }
}

}  // namespace

void SE_SwitchStealth::Invoke(DamageStruct, engine::Ref<Controller> source, int lvl,
                              bool state) const {
  source->stealth = state;
  if (!state) return fade(*source, false);
  if (source->_creature->BuffsContainsType(BuffTypes::GetWeapon_Torch))
    source->_creature->RemoveEffect(BuffTypes::GetWeapon_Torch);
  fade(*source, true);
  if (const auto player = engine::as<PlayerController>(source)) {
    player->canRunInStealth = lvl > 15;
    player->canDushInStealth = lvl > 24;
  }
  shakeOff(*source, lvl);
}
