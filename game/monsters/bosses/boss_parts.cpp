#include "game/monsters/bosses/boss_parts.h"

#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene_object.h"
#include "game/combat/hit/harm.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/foundation/show.h"
#include "game/heroes/control/player_controller.h"
#include "game/monsters/bosses/boss_ai.h"

COMPONENT(BodyPartGetDamage, parentAI, getMaxDamageTrigger, minAttacks, _curAttacks, partHP, _curHP,
          hpReg, damageToParentPercent, particlesOnDamage, particlesOnStun, sfx_getCriticalDamage,
          coll, nextDamageTimer)

using engine::Ref;
using engine::Vec2;

void BodyPartGetDamage::created() {
  coll = get<engine::Collider>();
  _curHP = partHP;
}

void BodyPartGetDamage::physicsStep() {
  if (_curHP < partHP)
    _curHP += hpReg * engine::time::step();
  else
    _curAttacks = 0;
}

void BodyPartGetDamage::SetDamage(const DamageStruct& damage, Ref<engine::Object> source,
                                  float wear) {
  if (!parentAI || !parentAI->object().isActiveInHierarchy() || !parentAI->_creature ||
      !parentAI->_creature->alive || engine::time::nowSeconds() < nextDamageTimer)
    return;
  wearDown(float(damage), source);
  harm::sendPartDamage(*parentAI->_creature, damage * wear);
  if (damageToParentPercent > 0)
    parentAI->_creature->SetDamage(damage * damageToParentPercent,
                                   {.source = source, .customPopupPosition = object().position()});
  nextDamageTimer = engine::time::nowSeconds() + 0.15f;
}

void BodyPartGetDamage::wearDown(float damage, const Ref<engine::Object>& source) {
  if (parentAI->staing == 0 || !parentAI->canBeStunned) return;
  _curHP -= damage;
  ++_curAttacks;
  const Vec2 centre = object().pointToWorld(coll ? coll->offset() : Vec2{});
  if (_curHP > 0 || _curAttacks < minAttacks) {
    show::effect(particlesOnDamage, centre, 2);
    return;
  }
  if (parentAI->EnsureAnim()) parentAI->anim->trigger(getMaxDamageTrigger);
  _curAttacks = 0;
  _curHP = partHP;
  if (const auto cameras = CameraController::Instance) {
    if (const auto player = as<PlayerController>(source))
      cameras->Shake(player->playerID(), 0.15f, 0.15f);
    else
      cameras->ShakeAll(0.15f, 0.15f);
  }
  show::effect(particlesOnStun, centre, 2);
  show::sound(object().position(), sfx_getCriticalDamage);
}

// Arrows only count from a short distance, and wear the part down half as fast as other hits.
bool BodyPartGetDamage::SetDamageFromArrow(const DamageStruct& damage, Ref<engine::Object> source,
                                           Ref<Creature>& parentCreature) {
  parentCreature = parentAI ? parentAI->_creature : nullptr;
  const auto shooter = as<engine::Component>(source);
  if (!parentAI || !shooter || &shooter->object() == &parentAI->object() ||
      distance(Vec2(shooter->object().position()), Vec2(object().position())) > 3)
    return true;
  constexpr float wear = 0.5f;
  SetDamage(damage, source, wear);
  _curHP = std::min(_curHP + float(damage) * (1 - wear), partHP);
  if (engine::random().shareChance(0.3f)) _curAttacks = std::max(_curAttacks - 1, 0);
  return true;
}
