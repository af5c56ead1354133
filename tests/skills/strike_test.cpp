// Skills that hit, shoot or hide.
#include "engine/core/time.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/items/equipment.h"
#include "game/items/item_effect.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/mob.h"
#include "game/skills/effects/damage_zone.h"
#include "game/skills/effects/movement.h"
#include "game/skills/effects/shoot.h"
#include "tests/skills/caster.h"

namespace {

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;
using Injector = SkillDamageInjectContainer;
using Types = Injector::InjectTypes;

// Plays melee zones, volleys, a thrown shield and stealth on a small stage and reads the result
// from health, stamina, arrows and flags. Tests place creatures, fill the shared block with
// injectors or chained effects, and invoke an effect with it, so a change to the block lasts for
// the later strikes of the same test. The first hit of a zone lands during Invoke and the others
// in later frames, which is why tests step the engine before they compare losses.
class Strikes : public Skills {
 protected:
  Ref<SE_DamageZone> zone = engine::makeAsset<SE_DamageZone>();
  SkillLvl block;

  Strikes() {
    zone->customDistanceMod = 0;
    hero->attackRange = 1.5f;
    hero->criticalChance = -100;
    block.mainDamageType = c::DamageTypes::Phys_slash;
  }
  Ref<Creature> victim(Vec2 at) { return enter({.at = at})->_creature; }
  // Counts from a health of 100, so a test that strikes again either restores that value or
  // subtracts the earlier loss.
  static float lost(const Ref<Creature>& one) { return 100 - one->HP; }
  // Creatures must be placed before this call, because the waiting comes first and the blow
  // follows at once.
  void strike(const DamageStruct& damage) {
    steps(40);  // until new creatures have started, and hits are no longer weakened by the last one
    zone->Invoke(damage, player, 1, &block);
  }
};

// Near and aside can be reached. The others are spared for standing behind the hero, for siding
// with him, or for the wall in between.
TEST_F(Strikes, hitsEverybodyInFrontOneAFrame) {
  const auto near = victim({1, 0}), aside = victim({1, 0.5f}), behind = victim({-2, 0});
  const auto friendly = enter({.at = {1, -0.5f}, .faction = c::Factions::Human})->_creature;
  const auto hidden = victim({1.5f, 1});
  wall({1, 0.9f}, {1, 0.1f});
  strike(10);
  EXPECT_EQ((lost(near) > 0) + (lost(aside) > 0), 1);
  steps(3);
  EXPECT_GT(lost(near), 0);
  EXPECT_FLOAT_EQ(lost(near), lost(aside));
  EXPECT_EQ(lost(behind) + lost(friendly) + lost(hidden), 0);
}

TEST_F(Strikes, standStillInAPause) {
  const auto first = victim({1, 0}), second = victim({1, 0.5f});
  const auto hurt = [&] { return (lost(first) > 0) + (lost(second) > 0); };
  for (const bool isExplosion : {false, true}) {
    steps(40);
    // Comes after the waiting and restores both, because hurt() would also count a loss from the
    // previous round.
    first->HP = second->HP = 100;
    if (isExplosion)
      player->start(SE_DamageZone::StaticOverlapAttackEventCoroutine(
          player, {first->coll, second->coll}, 10, 1, nullptr));
    else
      zone->Invoke(10, player, 1, &block);
    engine::time::scale(0);
    steps(5);
    EXPECT_EQ(hurt(), 1) << isExplosion;
    engine::time::scale(1);
    steps(2);
    EXPECT_EQ(hurt(), 2) << isExplosion;
  }
}

TEST_F(Strikes, untypedDamageTakesTheTypeOfTheSkill) {
  const auto first = victim({1, 0});
  strike({c::DamageTypes::_none, 10});
  EXPECT_GT(lost(first), 0);
  // Now neither the damage nor the skill names a type, so there is nothing to fall back on and the
  // strike must cost no health.
  block.mainDamageType = c::DamageTypes::_none;
  const float before = lost(first);
  strike({c::DamageTypes::_none, 10});
  steps(2);
  EXPECT_NEAR(lost(first), before, 0.2f);
}

TEST_F(Strikes, injectorsChangeReachDamageAndTheAttacker) {
  const auto far = victim({2.5f, 0});
  strike(10);
  steps(2);
  EXPECT_EQ(lost(far), 0);
  block.damageInjectors = {injector(Types::MultiplyRange, 200),
                           injector(Types::DamagePercentPerTick, 50)};
  strike(10);
  steps(2);
  const float once = lost(far);
  EXPECT_GT(once, 0);
  EXPECT_FLOAT_EQ(player->damagePerTickCounter, 50);
  // Only has an effect before the one for range.
  std::swap(block.damageInjectors[0], block.damageInjectors[1]);
  strike(10);
  steps(2);
  // Losses add up, so the earlier one is subtracted. With 50 percent more, the new hit costs 1.5
  // times the old.
  EXPECT_NEAR(lost(far) - once, once * 1.5f, 0.3f);
}

TEST_F(Strikes, injectorsRaiseEveryHitAndPayForEveryKill) {
  const auto tough = victim({1, 0});
  strike(10);
  steps(2);
  const float plain = lost(tough);

  Injector feast = injector(Types::Vampire_ST, 7);
  // Pays when a hit has brought a kill: two weak victims die, so 2 * 7 = 14, and the tough one
  // adds nothing.
  feast.conditions = {{.condition = ConditionClass::ConditionType::KillsCount, .condValue = 1}};
  block.damageInjectors = {injector(Types::AddDamageValue, 10), feast};
  const auto weak = {victim({1, 0.6f}), victim({1, -0.6f})};
  steps(40);
  tough->HP = 100;
  for (const auto& one : weak) one->HP = 1;
  hero->ST = 0;
  // Invoked directly, as strike() would let another 40 frames pass after health and stamina have
  // been set.
  zone->Invoke(10, player, 1, &block);
  steps(4);
  EXPECT_NEAR(lost(tough), 2 * plain, 0.3f);
  EXPECT_NEAR(hero->ST, 14, 1);
}

TEST_F(Strikes, aBroadBlowHurtsMoreAmongMany) {
  const auto broad = engine::makeAsset<ItemEffectWeapon>();
  broad->effect = WeaponEffects::MeleeZoneMod;
  hero->Weapon = engine::makeAsset<SO_ItemWeapon>();
  hero->Weapon->effects = {broad};
  const auto first = victim({1, 0});
  strike(10);
  steps(2);
  // Measured with the weapon already in hand, so the later factor of 1.3 comes from the two extra
  // victims and not from the weapon itself.
  const float alone = lost(first);
  EXPECT_GT(alone, 0);
  victim({1, 0.6f});
  victim({1, -0.6f});
  steps(40);
  first->HP = 100;
  zone->Invoke(10, player, 1, &block);
  steps(4);
  EXPECT_NEAR(lost(first), 1.3f * alone, 0.3f);
}

TEST_F(Strikes, chainedEffectsRunOnceAStrikeAndOnlyWhenItHits) {
  // A local class cannot use the automatic variables of its function, so the counter is static and
  // has to be reset by hand.
  static int hits;
  hits = 0;
  struct Counter : SkillEffect {
    void Invoke(DamageStruct, Ref<Controller>, int, const SkillLvl*) const override { ++hits; }
  };
  block.effectsList = {{engine::makeAsset<Counter>(), true, zone}};
  strike(10);
  steps(3);
  EXPECT_EQ(hits, 0);
  victim({1, 0});
  victim({1, 0.5f});
  strike(10);
  steps(4);
  EXPECT_EQ(hits, 1);
}

// --- Volleys ---

class Volleys : public Strikes {
 protected:
  Ref<SE_Shoot> shoot = engine::makeAsset<SE_Shoot>();

  Volleys() {
    const Ref<SceneObject> arrow = engine::createTemplate("arrow");
    arrow->add<engine::Body>();
    arrow->add<ArrowController>();
    shoot->arrowPrefab = arrow;
  }
  // Asks for a number of arrows through an injector that holds the difference from the usual one:
  // 3 gives 2, and 0 gives -1, which takes the single arrow away.
  void fire(int projectiles) {
    block.damageInjectors.clear();
    if (projectiles != 1) {
      Injector more = injector(Types::NONE, static_cast<float>(projectiles - 1));
      more.mainType = Injector::InjectGlobalType::Projectile;
      more.injectAmmoType = Injector::InjectAmmoTypes::MultiShoot;
      block.damageInjectors = {more};
    }
    for (const auto& old : engine::findAll<ArrowController>()) destroy(Ref(&old->object()));
    shoot->Invoke(10, player, 1, &block);
  }
  // The arrows in the order in which they were shot.
  std::vector<Ref<ArrowController>> fly(int projectiles) {
    fire(projectiles);
    steps(40);
    return engine::findAll<ArrowController>();
  }
};

TEST_F(Volleys, fanOutInPairsWithHalfTheDamage) {
  // Expected counts for a fan, a full circle and a sequence. Fans and circles grow by pairs around
  // the first arrow, so 4 gives 3 and 6 gives 5, but a fan keeps 2 where a circle drops to 1. For
  // 20, the fan ends at 11 and the circle at 9.
  const struct {
    int asked, fan, around, sequence;
  } cases[] = {{0, 0, 0, 0}, {1, 1, 1, 1}, {2, 2, 1, 2}, {3, 3, 3, 3},   {4, 3, 3, 4},
               {6, 5, 5, 6}, {7, 7, 7, 7}, {9, 9, 9, 9}, {20, 11, 9, 20}};
  for (auto [asked, fan, around, sequence] : cases) {
    shoot->series360 = shoot->multiArchSequence = false;
    EXPECT_EQ(fly(asked).size(), std::size_t(fan)) << asked;
    shoot->series360 = true;
    EXPECT_EQ(fly(asked).size(), std::size_t(around)) << asked;
    shoot->series360 = false;
    shoot->multiArchSequence = true;
    if (asked < 10) EXPECT_EQ(fly(asked).size(), std::size_t(sequence)) << asked;
  }
  shoot->multiArchSequence = false;
  const auto arrows = fly(3);
  ASSERT_EQ(arrows.size(), 3u);
  // The first arrow keeps the full 10 and flies straight. Those of the pair get half, and turn
  // aside by a third each way.
  EXPECT_FLOAT_EQ(arrows[0]->damageStruct.dmg_phys_slash, 10);
  EXPECT_FLOAT_EQ(arrows[1]->damageStruct.dmg_phys_slash, 5);
  EXPECT_EQ(arrows[0]->dir, Vec2(1, 0));
  EXPECT_EQ(arrows[1]->dir, Vec2(1, -1 / 3.f));
  EXPECT_EQ(arrows[2]->dir, Vec2(1, 1 / 3.f));
}

TEST_F(Volleys, leaveByGameTime) {
  const auto flying = [] { return engine::findAll<ArrowController>().size(); };
  steps(1);  // starts the run's clock
  fire(5);
  engine::time::scale(0);
  steps(5);
  EXPECT_EQ(flying(), 1u) << "the rest waits for the end of the pause";
  engine::time::scale(1);
  steps(4);
  EXPECT_EQ(flying(), 5u);

  // With both switches on, the sequence decides the timing: two arrows after six frames, where the
  // fan above had sent all five after four.
  shoot->series360 = shoot->multiArchSequence = true;
  fire(5);
  steps(6);
  EXPECT_EQ(flying(), 2u) << "a sequence takes its time, also all around";
  steps(20);
  EXPECT_EQ(flying(), 5u);
}

TEST_F(Volleys, perksOfLaterProjectilesAddUp) {
  perk(PerkEffectTypes::stats_arrowRicochetChance, 100);
  const auto arrows = fly(3);
  ASSERT_EQ(arrows.size(), 3u);
  for (int i = 0; i < 3; ++i) EXPECT_EQ(arrows[std::size_t(i)]->maxNeighbours, 2 + i);
}

TEST_F(Volleys, projectilesCarryTheSkill) {
  Injector crit = injector(Types::CritChance, 20), fury = injector(Types::NONE, 20);
  fury.mainType = Injector::InjectGlobalType::Projectile;
  fury.injectAmmoType = Injector::InjectAmmoTypes::AddDmgOnThrow;
  // Shot before the injectors are set, because fire() clears that list.
  const auto arrow = fly(1).front();
  const auto target = victim({5, 5});
  block.damageInjectors = {crit, crit, fury, injector(Types::Vampire_ST, 6)};
  hero->ST = 0;
  EXPECT_FLOAT_EQ(arrow->CheckSkillTargetStats(target, block.damageInjectors), 40);
  arrow->CheckSkillAfterDamage(target, block.damageInjectors);
  // Each hit raises the arrow's own damage by 20 percent of what it has by then: 10 becomes 12,
  // and 12 becomes 14.4.
  EXPECT_FLOAT_EQ(arrow->damageStruct.dmg_phys_slash, 12);
  EXPECT_FLOAT_EQ(hero->ST, 6);
  target->alive = false;
  arrow->CheckSkillAfterDamage(target, block.damageInjectors);
  EXPECT_FLOAT_EQ(arrow->damageStruct.dmg_phys_slash, 14.4f) << "also by a hit that kills";
  EXPECT_FLOAT_EQ(hero->ST, 12);
  block.conditions = {{.condition = ConditionSelfClass::ConditionType::NONE}};  // never true
  // The arrow has to be given the block again to learn the new condition. The injectors passed
  // below are the same as before, so it is the failed condition that brings the chance from 40 to
  // 0.
  arrow->InjectSkill(block, 1);
  EXPECT_FLOAT_EQ(arrow->CheckSkillTargetStats(target, block.damageInjectors), 0);
}

TEST_F(Volleys, thrownShieldIsCalledBackBeforeItFliesAgain) {
  const Ref<SE_ShootShieldThrow> thrower = engine::makeAsset<SE_ShootShieldThrow>();
  thrower->projectilePrefab = shoot->arrowPrefab;
  thrower->Invoke(10, player, 1, &block);
  const auto shield = player->shieldThrowTemp;
  ASSERT_TRUE(shield);
  EXPECT_FLOAT_EQ(shield->damageStruct.dmg_phys_bludge, 10);
  thrower->Invoke(10, player, 1, &block);
  EXPECT_EQ(engine::findAll<ArrowController>().size(), 1u);
}

// --- Stealth ---

TEST_F(Strikes, hidingFadesTheHeroAndLosesThoseWhoDoNotSeeHim) {
  const Ref<AIController> hunter = enter<AIController, Mob>({.at = {4, 0}});
  wall({2, 0});
  // The hunter starts with the hero as its target and a wall between them, so hiding must make it
  // drop a target that it cannot see.
  hunter->_target = &player->object();
  run.mobsGo = {&hunter->object()};
  engine::Sprite& body = player->object().add<engine::Sprite>();
  const Ref<SE_SwitchStealth> hide = engine::makeAsset<SE_SwitchStealth>();

  hide->Invoke({}, player, 20, true);
  EXPECT_TRUE(player->stealth && player->canRunInStealth && !player->canDushInStealth);
  EXPECT_FLOAT_EQ(body.colour.a, 0.25f);
  EXPECT_FALSE(hunter->_target);
  hide->Invoke({}, player, 20, false);
  EXPECT_FALSE(player->stealth);
  EXPECT_FLOAT_EQ(body.colour.a, 1);
}

}  // namespace
