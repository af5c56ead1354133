// Controller: the wizard's spells.
#include "game/combat/controller/controller.h"

#include "engine/core/unbuilt.h"
#include "engine/scene/scene_object.h"
#include "game/combat/attacks/blow.h"
#include "game/combat/creature/creature.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/foundation/show.h"
#include "game/heroes/control/player_controller.h"
#include "game/monsters/ai/ai_controller.h"

using engine::Vec2;

namespace {

void castMagic(AIController& ai) {
  ai.MagicEvent();
  show::effect(ai.healParticles, ai.object().position(), 2);
  const Creature& own = *ai._creature;
  show::soundEverywhere(own.MagicCastSounds.empty() ? std::vector{own.WizHealSound}
                                                    : own.MagicCastSounds);
}

void throwFireball(AIController& ai) {
  if (!ai.fireball) ai.fireball = ai.arrowGo;
  const Vec2 front = ai.object().forward();
  const auto made = blow::makeProjectile(
      ai.fireball, Vec2(ai.object().position()) + front * ai.arrowSpawnPosOffset);
  if (const auto ball = made ? made->get<ArrowController>() : nullptr)
    ball->Init(ai._creature->Damage() * (ai.attackDamageMod * (ai.necrSpAtck1 * 0.02f + 1)),
               {.parent = ai._creature->faction,
                .direction = front,
                .source = &ai,
                .stunMod = ai.attackStunningMod,
                .criticalMod = ai.stealthDamageMod});
}

// Of a hero who is led by a plain controller, without the skill system.
void castClassSpell(Controller& caster, int index) { UNBUILT(); }

}  // namespace

void Controller::WizEvent(int index) {
  using T = CharacterSkill::AnimationTriggers;
  if (auto* player = dynamic_cast<PlayerController*>(this))
    return player->LastSkillAnimationEvent({T::WizAtckSpd, T::WizHeal, T::WizStr, T::WizSpecial});
  auto* ai = dynamic_cast<AIController*>(this);
  if (!ai) return castClassSpell(*this, index);
  if (index == 2 &&
      (ai->HasBehavior(BEHAVIORS::USE_MAGIC_DEBUFF) || ai->HasBehavior(BEHAVIORS::USE_MAGIC_BUFF)))
    castMagic(*ai);
  else if (ai->HasBehavior(BEHAVIORS::RUN_ATTACK))
    ai->RunAttackEvent();
  else
    throwFireball(*ai);
}

void Controller::WizSpecial(bool press) { UNBUILT(); }

engine::Routine Controller::FireTimedDamage(float cooldown) {
  UNBUILT();
  co_return;
}
