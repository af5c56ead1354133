/*
 * Brings a dead hero back with half of the full health, for half of the helper's remaining health.
 * `physicsStep` matches the area to the hero's state before the base class handles the press, and
 * `Condition` decides who may help.
 */
#include "game/dungeon/usables/ressurect_creature.h"

#include "engine/core/types/type.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene_object.h"
#include "game/combat/effects/effect_kinds.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"

COMPONENT(UO_RessurectCreature, parentCreature)

void UO_RessurectCreature::Initialize() {
  if (!parentCreature) parentCreature = object().getInParents<Creature>();
  area_ = get<engine::Collider>();
}

bool UO_RessurectCreature::Condition(engine::Ref<Creature> hero) {
  const auto run = GameManager::Instance;
  if (hero != parentCreature && engine::is<Character>(hero) && !parentCreature->alive &&
      hero->faction == parentCreature->faction && run && run->location != Locations::_treasury)
    return true;
  // A refusal also clears the press, so none carries over to a later helper.
  _pressed = false;
  return false;
}

// Switches the area on when the hero dies, so that a friend who is already there enters it.
void UO_RessurectCreature::physicsStep() {
  if (area_ && area_->isEnabled() == parentCreature->alive)
    area_->setEnabled(!parentCreature->alive);
  IUOPress::physicsStep();
}

void UO_RessurectCreature::OnUse() {
  UO->OverlapTarget();
  const auto hero = engine::as<Character>(parentCreature);
  if (!hero) return;
  effects::endHealingBlocks(*hero);
  // A maximum of 100 gives 50. The health comes before `alive`, so the hero is not alive without
  // health in between.
  hero->AddHP(hero->HP_max() / 2);
  hero->alive = true;
  hero->SetGhostState();
  if (!target()) return;
  HitTerms price{.critical = 0, .notPlayerDamage = true, .ignoreShield = true};
  price.ignoreDefencePersent = 100;
  target()->SetDamage(target()->HP / 2, price);
}
