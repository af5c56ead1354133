/*
 * Works out whom an attack reaches and how hard, and carries out hits on things that are not
 * creatures. The attacker's type decides where the values come from: heroes use their weapons,
 * rings and perks, mobs their priority, and others get a neutral value. Colliders found by physics
 * are sifted with enemyOf, on which the crowd factor also relies. What is no enemy can go to
 * hitThing, whose false result leaves the caller free to try something else. Containers are
 * handled apart because they take their own kind of damage. The list of scorch marks is the only
 * state kept between calls.
 */
#include "game/combat/attacks/blow.h"

#include "engine/core/random.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/objects/breakable.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/items/equipment.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/bosses/boss_parts.h"
#include "game/monsters/mob.h"
#include "game/ui/settings/settings_manager.h"

using engine::Ref;

namespace blow {

bool isMonster(const Controller& attacker) { return dynamic_cast<const AIController*>(&attacker); }

bool isBoss(const Creature& creature) {
  const auto* mob = dynamic_cast<const Mob*>(&creature);
  return mob && mob->mobPriority == MobPriority::boss;
}

float criticalChance(const Creature& attacker) {
  if (const auto* hero = dynamic_cast<const Character*>(&attacker)) return hero->CriticalChance();
  const auto* mob = dynamic_cast<const Mob*>(&attacker);
  // A mob of any priority but normal gets 5. Normal mobs and other creatures get 1.
  return mob && mob->mobPriority != MobPriority::normal ? 5 : 1;
}

std::vector<Ref<ItemEffectWeapon>> weaponEffects(const Creature& attacker) {
  const auto* hero = dynamic_cast<const Character*>(&attacker);
  // Without a main weapon the list is empty, even if the other hand holds something.
  if (!hero || !hero->Weapon) return {};
  // A copy, so that adding the second hand's effects does not change the weapon itself.
  std::vector<Ref<ItemEffectWeapon>> effects = hero->Weapon->effects;
  if (hero->ShieldWeapon)
    effects.insert(effects.end(), hero->ShieldWeapon->effects.begin(),
                   hero->ShieldWeapon->effects.end());
  return effects;
}

std::vector<Ref<ItemEffectWeapon>> mainWeaponEffects(const Creature& attacker) {
  const auto* hero = dynamic_cast<const Character*>(&attacker);
  if (!hero || !hero->Weapon) return {};
  return hero->Weapon->effects;
}

bool shoots(const Character& hero) {
  const auto isBowOrStaff = [](WeaponTypes weapon) {
    return weapon == WeaponTypes::bows || weapon == WeaponTypes::stuffs;
  };
  // Either the hero's own weapon type or that of the equipped weapon is enough.
  return isBowOrStaff(hero.weaponType) || (hero.Weapon && isBowOrStaff(hero.Weapon->weaponType));
}

bool hasCrowdBonus(const Creature& attacker) {
  const auto* hero = dynamic_cast<const Character*>(&attacker);
  return hero && hero->Weapon && hero->Weapon->ItemContainsEffect(WeaponEffects::MeleeZoneMod);
}

float crowdFactor(const Creature& attacker, const std::vector<Ref<engine::Collider>>& struck) {
  if (!hasCrowdBonus(attacker)) return 1;
  const auto enemies = std::ranges::count_if(
      struck, [&](const Ref<engine::Collider>& thing) { return bool(enemyOf(attacker, thing)); });
  // One enemy gives 1 and three give 1.3. With no enemy it is 0.85, which then matters only for
  // other things that are struck.
  return 0.85f + 0.15f * float(enemies);
}

float pushBonus(const Creature& attacker) {
  const auto* hero = dynamic_cast<const Character*>(&attacker);
  return hero ? hero->ring_pushAttackPercentMod * 0.01f : 0;
}

void payStamina(Creature& attacker, float price, float factor) {
  // Does not test whether the creature can pay. The whirlwind, for one, pays first and looks at
  // the rest afterwards.
  attacker.ST_cur(attacker.ST - attacker.GetAttackPrice(price) * factor);
}

Ref<Creature> enemyOf(const Creature& attacker, const Ref<engine::Collider>& thing) {
  const Ref<Creature> other = thing ? thing->get<Creature>() : nullptr;
  // The attacker drops out as well, since it shares its own faction.
  return other && other->faction != attacker.faction ? other : nullptr;
}

// --- Things ---

// Marks too close to each other are left out, because together they would look like a black hole.
void leaveScorchMark(engine::Vec2 at) {
  constexpr float apart = 0.8f;
  static std::vector<Ref<engine::SceneObject>> marks;
  // Marks that have been destroyed leave empty references. They must go before the distance test
  // reads positions, and the list would otherwise keep growing.
  std::erase(marks, nullptr);
  const auto assets = AssetsContainerManager::Instance();
  if (!assets || !assets->template_dec_explosionTrace || !SettingsManager::vid_destrContainer() ||
      std::ranges::any_of(marks, [&](const auto& mark) {
        return engine::distance(engine::Vec2(mark->position()), at) < apart;
      }))
    return;
  const auto mark = engine::spawn(assets->template_dec_explosionTrace,
                                  {at, float(engine::cosmeticRandom().range(0, 360))});
  marks.push_back(mark);
  const auto run = GameManager::Instance;
  if (mark && !(run && run->BossArena)) engine::destroy(mark, 60);
}

bool isHidden(Controller& attacker, const engine::Collider& thing) {
  // Looks towards the collider's own centre, which can lie away from the position of its object.
  return attacker.ObstacleToTarget(thing.object().pointToWorld(thing.offset()));
}

void damageContainer(Creature& attacker, Container& container, float damage) {
  container.SetDamage(damage, false, false, &attacker.object());
}

void hitContainer(Controller& attacker, const engine::Collider& thing, Container& container,
                  float factor) {
  Creature& own = *attacker._creature;
  const engine::Vec2 here = attacker.object().position(), there = thing.object().position();
  show::effect(container.DamageParticles, (here + there) / 2, 1);
  bool breaks = false;
  if (const auto* hero = dynamic_cast<const Character*>(&own)) {
    // The perk's value multiplies the factor: a value of 2 turns 10 damage into 20.
    if (int perk = 0; hero->HasPassiveParam(PerkEffectTypes::params_containers_destrChest, perk))
      factor *= float(perk);
    for (const Ref<SO_ItemWeapon>& weapon : {hero->Weapon, hero->ShieldWeapon})
      breaks |= weapon && weapon->ItemContainsEffect(WeaponEffects::destroyContainers);
  }
  container.SetDamage(own.attackDamageContainers * factor, isMonster(attacker), breaks,
                      &own.object());
}

bool hitThing(Controller& attacker, const engine::Collider& thing, bool levers) {
  const bool byMonster = isMonster(attacker);
  // A lever that is hidden or not wanted does not end the search: the thing is still tried as a
  // wall and then as a part of a boss.
  if (const Ref<ActivateOnAttack> lever = thing.get<ActivateOnAttack>();
      lever && levers && !isHidden(attacker, thing)) {
    lever->SetDamage(attacker._creature);
  } else if (const Ref<DestroyableWall> wall = thing.get<DestroyableWall>();
             wall && !isHidden(attacker, thing)) {
    // A monster's blow counts as 3 against a wall, a hero's as 1.
    wall->strike(attacker.object(), byMonster ? 3 : 1, byMonster);
  } else if (const Ref<BodyPartGetDamage> part = thing.get<BodyPartGetDamage>()) {
    // Monsters do half damage to parts of bosses: 40 becomes 20. Unlike levers and walls, parts
    // are hit without a test for obstacles.
    part->SetDamage(attacker._creature->DamageFull() * (byMonster ? 0.5f : 1), &attacker);
  } else {
    return false;
  }
  return true;
}

}  // namespace blow
