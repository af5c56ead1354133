// Controller: the hunter's specials, and missed attacks.
#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/combat/controller/controller.h"
#include "game/combat/effects/effect_asset.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"

using engine::Ref;

// Only heroes can miss, because of a debuff.
bool Controller::CheckAttackMiss(Ref<Creature> target) {
  const Ref<Character> hero = as<Character>(_creature);
  if (!hero || !engine::random().percentChance(float(hero->debuff_missAttackChance))) return false;
  target->DodgePopup();
  return true;
}

void Controller::HunterSpecial(bool press) {
  const char* const triggers[] = {"BackRoll", "knives360", "hunterSpec"};
  // A negative value turns into a huge number in this cast, so the one upper bound below rejects
  // everything outside 0 to 2 on both sides.
  const auto chosen = std::size_t(hunterSkill_Special);
  if (press && chosen < std::size(triggers) && EnsureAnim()) anim->trigger(triggers[chosen]);
}

void Controller::HunterSign() {
  using T = CharacterSkill::AnimationTriggers;
  if (IsConnected() && !_creature->NetConfirm()) return;
  // A PlayerController resolves the event through its skills; what follows serves heroes with a
  // plain controller.
  if (auto player = dynamic_cast<PlayerController*>(this))
    return player->LastSkillAnimationEvent({T::hunterSpec, T::ArchExpl});
  const Ref<Character> hero = as<Character>(_creature);
  if (!hero) return;
  // Comes before the debuff check, so a necromancer gets the rune even without a hunterSignDebuff.
  if (hero->charClass == CharacterClasses::NECROM) return Necr_StrAttack_RUNES();
  if (!hunterSignDebuff) return;

  // The clone takes the bonus, which would otherwise pile up on hunterSignDebuff with each use. At
  // huntSpec3 = 10 it adds 0.3, and the radius below is (1 + 1) * 3 = 6.
  const Ref<Debuff> sign = engine::clone(hunterSignDebuff);
  sign->value(sign->value() + huntSpec3 * 0.03f);
  for (const Ref<engine::Collider>& near : engine::physics::inCircle(
           object().position(), (huntSpec3 * 0.1f + 1) * 3, engine::LayerMask::all())) {
    const Ref<Creature> other = near ? near->get<Creature>() : nullptr;
    if (!other || other->faction == hero->faction || other->BuffsContains(sign, true) ||
        ObstacleToTarget(other->object().position(), true))
      continue;
    // Paid per creature marked. The check follows the effect, so with ST 3 two creatures are
    // marked: 1 is left after the first, nothing after the second.
    hero->ST_cur(hero->ST - 2);
    other->AddEffect(sign);
    if (hero->ST <= 0) break;
  }
}
