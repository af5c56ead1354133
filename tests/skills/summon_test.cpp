// Skills that leap, place objects or summon companions, used by a real archer.
#include "caster.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/objects/spawners.h"
#include "game/foundation/keys/run.h"
#include "game/heroes/statistics.h"
#include "game/items/equipment.h"
#include "game/monsters/companion.h"
#include "game/skills/effects/movement.h"
#include "game/skills/effects/spawn.h"
#include "game/skills/level.h"
#include "tests/input/duel.h"

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;
using engine::resources::find;
using Injector = SkillDamageInjectContainer;
using Inject = Injector::InjectTypes;
using Summon = Injector::InjectSummonTypes;

// Puts a real archer into a duel and checks skills that move him, place objects, or summon, heal
// and control companions. Tests fill the block with an effect and injectors and run it through
// cast(), while pressSpecial() takes the longer way from the mouse button through the skill
// holder. Frames have to run for whatever takes time, and results are read from the player's
// records of placed objects and summoned mobs, or from the state of the creatures. Dash and Whirl
// are created by the tests themselves, so that one skill can be compared at several frame rates.
class Casting : public Duel {
 protected:
  Ref<PlayerController> player = enter("CharacterArcher");
  // Has to stay declared below player, since members are initialised in the order of declaration
  // and this one reads it.
  Ref<Character> hero = engine::as<Character>(player->_creature);
  SkillLvl block{.mainDamageType = c::DamageTypes::Magic};

  Casting() {
    engine::random().seed(1);
    player->object().angle(0);
    hero->criticalChance = -100;
  }
  template <class Effect>
  Ref<Effect> withEffect() {
    // Replaces the effects of the block but leaves its injectors, which a test has to clear itself
    // before it casts something different.
    const auto effect = engine::makeAsset<Effect>();
    effect->invokeMode = SkillEffect::InvokeMode::Invoke;
    block.effectsList = {{effect}};
    return effect;
  }
  // The returned reference is meant to be used at once, as adding another injector may move those
  // already in the list.
  Injector& with(Inject type, float value) {
    return block.damageInjectors.emplace_back(injector(type, value));
  }
  Injector& with(Summon type, float value) {
    Injector& made = with(Inject::NONE, value);
    made.mainType = Injector::InjectGlobalType::Summon;
    made.injectSummon = type;
    return made;
  }
  void cast() { block.Activate({c::DamageTypes::Magic, 10}, player, 1, true); }
  // Goes through real input: installs the skill, fills up stamina so that the price can be paid,
  // holds the button for 3 frames and runs 22 more for the skill to act.
  void pressSpecial(const char* skill) {
    player->characterSkillHolder_Spec = {find<CharacterSkill>(skill), 1, CharacterStats::_null};
    hero->ST = hero->ST_max();
    fake::mouseButton(2, true);
    frames(3);
    fake::mouseButton(2, false);
    frames(22);
  }
  Ref<SceneObject> placed(const Ref<SkillEffect>& effect) {
    return player->spawnedBySkillEffects[effect];
  }
  Ref<Mob> summoned(std::size_t index) { return player->SpawnedMobs.at(index)->get<Mob>(); }
};

TEST_F(Casting, tumbleEndsBehindTheNearestEnemyAndBlastHurtsAllAround) {
  const auto near = dummy({3, 0}), other = dummy({0, -3.5f});
  near->object().angle(180);
  pressSpecial("skill_spcArchRoll");
  EXPECT_NEAR(place(player).x, 3.6f, 0.2f);
  EXPECT_NEAR(place(player).y, 0, 0.1f);

  frames(50);
  // Brings this dummy to 1.2 from the landing place. The blast must reach it and the one passed by
  // the roll, but not the one at a distance of 5.
  other->object().position(place(player) + Vec2{1.2f, 0});
  const auto far = dummy(place(player) + Vec2{0, 5});
  pressSpecial("skill_spcArchExpl");
  EXPECT_LT(near->HP, near->HP_max() - 1);
  EXPECT_LT(other->HP, other->HP_max() - 1);
  EXPECT_EQ(far->HP, far->HP_max());
  const auto flash = placed(find<SkillEffect>("BlastFlash"));
  ASSERT_TRUE(flash && flash->isActive());
  frames(60);
  EXPECT_FALSE(flash->isActive());
}

TEST_F(Casting, leapGoesAheadWithoutATargetStopsAtWallsAndHurtsEnemiesOnItsPath) {
  const auto leap = withEffect<SE_JumpToTarget>();
  leap->lerpMovement = leap->damageEveryoneInRay = true;
  wall({5.5f, 0}, {1, 3});
  // Without a target a leap covers 3 units. The second would end at 6, but the wall around 5.5
  // holds the hero at 4.5.
  for (const float x : {3.f, 4.5f}) {
    cast();
    frames(10);
    EXPECT_NEAR(place(player).x, x, 0.01f);
  }

  player->object().position({0, 10});
  leap->selectTargetType = SE_JumpToTarget::SelectTargetType::Distant;
  leap->rangeMod = 20;
  with(Inject::NONE, 10).injectAmmoType = Injector::InjectAmmoTypes::DamageFromDistance;
  const auto near = dummy({3, 10}), far = dummy({8, 10});
  for (const auto& mob : {near, far}) {  // so that hits get no bonus for surprise or from behind
    mob->get<AIController>()->_target = &hero->object();
    mob->object().angle(180);
  }
  const auto lossOf = [](const Ref<Mob>& mob) { return mob->HP_max() - mob->HP; };
  cast();
  frames(14);
  EXPECT_GE(lossOf(near), 9);
  // Both are hit in the same leap, yet the far one loses five times as much, because the injector
  // makes damage depend on distance.
  EXPECT_NEAR(lossOf(far) / lossOf(near), 5, 0.1f);
}

// Measures skills that move the hero through his enemies.
struct Dash : Duel {
  const double frameSeconds;

  explicit Dash(double frameSeconds) : Duel(Device::PC, frameSeconds), frameSeconds(frameSeconds) {}
  // The base class of tests leaves this pure virtual. An empty body lets a test create the fixture
  // itself, several times and with different frame lengths.
  void TestBody() override {}

  // Returns how long the hero moves, and how far he gets.
  std::pair<double, float> of(const char* who, const char* skill) {
    const auto player = enter(who);
    player->characterSkillHolder_Spec = {find<CharacterSkill>(skill), 1, CharacterStats::_null};
    dummy({3.9f, 0});
    fake::mouseMove({1270, 360});
    frames(int(0.5 / frameSeconds));
    fake::mouseButton(2, true);
    double begins = 0, ends = 0;
    for (double time = 0; time < 0.6; time += frameSeconds) {
      const Vec2 before = place(player);
      frames();
      fake::mouseButton(2, false);
      // Skips frames in which he moves less than 0.1, which is 0.01 when squared, so the time runs
      // from the first to the last frame of clear movement.
      if ((place(player) - before).squaredLength() < 0.01f) continue;
      if (begins == 0) begins = time;
      ends = time;
    }
    return {ends - begins, place(player).x};
  }
};

// Measures how long a berserker's whirl takes for a number of blows.
struct Whirl : Duel {
  explicit Whirl(double frameSeconds) : Duel(Device::PC, frameSeconds) {}
  void TestBody() override {}

  double seconds(int blows) {
    const auto player = enter("CharacterBerserker");
    player->_creature->stMax = player->_creature->ST = 1000;
    const auto target = dummy({0.7f, 0});
    frames(10);
    fake::mouseButton(1, true);
    const double start = engine::time::now();
    // A frame in which health drops counts as one blow. The loop also ends after 30 seconds of
    // game time, so a target that is no longer hit cannot hang the test.
    for (float before = target->HP; blows > 0 && engine::time::now() < start + 30; frames())
      if (std::exchange(before, target->HP) > target->HP) --blows;
    return engine::time::now() - start;
  }
};

TEST(Whirls, areAsQuickOnEachMachine) {
  // The temporary fixture is gone at the end of this statement, before the one for the other frame
  // rate is created.
  const double slow = Whirl(1. / 25).seconds(20);
  EXPECT_NEAR(slow, Whirl(1. / 60).seconds(20), 0.1);
}

TEST(Dashes, lastAsLongOnEachMachine) {
  const struct {
    const char *hero, *skill;
  } cases[] = {{"CharacterArcher", "skill_spcArchRoll"}, {"CharacterHunter", "skill_huntSpecStep"}};
  for (const auto& [hero, skill] : cases) {
    const auto [usual, goal] = Dash(1. / 60).of(hero, skill);
    // Guards the comparisons below, which would also hold for a hero who does not move at any
    // frame rate.
    EXPECT_GT(goal, 3);
    for (const double frame : {1. / 30, 1. / 144}) {
      SCOPED_TRACE(testing::Message() << skill << " at " << 1 / frame << " frames a second");
      const auto [seconds, there] = Dash(frame).of(hero, skill);
      // Movement is measured in whole frames, so one frame of difference is allowed, but at least
      // 0.026. That makes about 0.034 at 30 frames a second and 0.027 at 144.
      EXPECT_NEAR(seconds, usual, std::max(frame, 0.026) + 0.001);
      EXPECT_NEAR(there, goal, 0.1f);
    }
  }
}

TEST_F(Casting, objectIsUsedAgainAndEachUseRestartsItsTime) {
  const auto effect = withEffect<SE_SpawnObject>();
  effect->spawnPrefab = find<SceneObject>("RollDust");
  effect->disableType = SE_SpawnObject::DisableTypes::Destroy;
  effect->autoDestroyTimer = 1;
  effect->offset = {1, 0};
  effect->useLocalOffset = true;
  cast();
  const auto first = placed(effect);
  frames(40);
  // The offset turns with the hero, so at 90 degrees (1, 0) becomes (0, 1).
  player->object().angle(90);
  cast();
  frames(40);
  ASSERT_TRUE(first && placed(effect) == first);
  EXPECT_NEAR(first->position().y, 1, 0.01f);
  // Now 55 frames have passed since the second cast and the object is gone. It was still there 80
  // frames after the first, so the second cast must have restarted its time.
  frames(15);
  EXPECT_FALSE(first);
}

TEST_F(Casting, summonsKeepTheirLimitFightAndGetWhatItemsGive) {
  withEffect<SE_SpawnCreature>();
  with(Summon::SummonCreature, 2).spawnObjData.spawnedPrefab = find<SceneObject>("Pet_Skeleton");
  with(Summon::SummonLvl, 17);
  // Adds one level for every 3 floors: a depth of 10 gives 3, and 17 + 3 = 20.
  with(Summon::SummonLvlEachFloors, 3);
  FileBasedPrefs::SetInt("curDeep", 10);
  const auto gift = find<Buff>("eff_b_shieldWall");
  // Given before there are any companions, so it must reach one that is summoned later. After its
  // removal, the second companion must come without it.
  player->AddEffect_Pets(gift, 7);
  FileBasedPrefs::SetInt(keys::summonBehTemp, 99);  // as from a damaged file
  cast();
  const auto first = summoned(0);
  EXPECT_EQ(first->get<MobPet>()->petBehaviour, PetBehaviours::Angry);
  EXPECT_EQ(first->lvl, 20);
  EXPECT_EQ(first->XP_price + first->mobPrice + first->maxLoot, 0) << "its death pays nothing";
  EXPECT_EQ(first->BuffsGet(gift)->value(), 7);
  player->RemoveEffect_Pets(gift, 7);
  EXPECT_FALSE(first->BuffsGet(gift));

  hero->charClass = CharacterClasses::NECROM;
  hero->specialClassPoins = 12;
  cast();
  hero->charClass = CharacterClasses::ARCHER;
  const auto second = summoned(1);
  EXPECT_EQ(second->lvl, 42);
  EXPECT_FALSE(second->BuffsGet(gift));
  frames(2);
  // The limit is two, so the next cast has to dismiss one. Low health singles out this one,
  // although the first is older.
  second->HP = 5;
  second->_defenceAfterDamage = true;  // weakens the blow that dismisses it
  cast();
  frames(5);
  player->UpdateSpawnedMobsList();
  ASSERT_EQ(player->SpawnedMobs.size(), 2u);
  EXPECT_EQ(summoned(0), first);
  EXPECT_FALSE(second && second->alive);
  using Deeds = CharacterStatisticDatabase;
  EXPECT_EQ(Deeds::GetValue_Main(Deeds::StatisticTypes::creaturesSummoned), 3);

  const auto enemy = dummy({23, 10});
  player->object().position({20, 10});
  player->SetSpawnedMobsPositions(false, false);
  EXPECT_LE((Vec2(first->object().position()) - place(player)).length(), 1.5f);
  frames(300);
  EXPECT_LT(enemy->HP, enemy->HP_max() - 5);
  block.CustomLongPress(player, 1);
  frames(5);
  player->UpdateSpawnedMobsList();
  EXPECT_EQ(player->SpawnedMobs.size(), 1u);
}

TEST_F(Casting, summonsAreHealedByTheirMasterAndByTheDeathOfAnother) {
  withEffect<SE_SpawnCreature>();
  with(Summon::SummonCreature, 1).spawnObjData.spawnedPrefab = find<SceneObject>("Pet_Skeleton");
  // A copy, so that the buff set below does not end up in the shared asset that find() returns.
  hero->Shield = engine::clone(find<SO_ItemShield>("roundShield"));
  const auto book = hero->Shield->newPetsBuff = engine::makeAsset<Buff>();
  book->buffType = BuffTypes::MaxPets;
  cast();
  cast();
  frames(2);
  const auto first = summoned(0), second = summoned(1);
  ASSERT_TRUE(first->alive) << "the book makes room for one more";

  first->HP = 1;
  // The number is a percentage of the maximum, so 25 restores a quarter. Without arguments, as at
  // the end of this test, health is filled up.
  player->HealPets(25, true);
  EXPECT_NEAR(first->HP, 1 + first->HP_max() / 4, 0.01f);
  first->HP = 1;
  // The same buff object now plays another part: when one companion dies, the other gets back half
  // of its maximum health.
  book->buffType = BuffTypes::_OnSpawnedCreatureDie_HealAndBuff;
  second->OnDie();
  EXPECT_NEAR(first->HP, 1 + first->HP_max() / 2, 0.01f);
  player->HealPets();
  EXPECT_FLOAT_EQ(first->HP, first->HP_max());
}

TEST_F(Casting, objectOfAnInjectorIsMadeOnceAndFetched) {
  const auto effect = withEffect<SE_SpawnObjectFromInjector>();
  with(Inject::SpawnObject, 0).spawnObjData.spawnedPrefab = engine::createTemplate("totem");
  cast();
  const auto first = placed(effect);
  // The second cast must bring the existing object to the hero's new place instead of making
  // another.
  player->object().position({4, 2});
  cast();
  ASSERT_TRUE(first && placed(effect) == first);
  EXPECT_EQ(Vec2(first->position()), Vec2(4, 2));
}

TEST_F(Casting, zoneSealsItsMakerUntilALongPressTakesItAway) {
  const auto effect = withEffect<SE_SpawnSpecialZone>();
  effect->mpSealDebuff = engine::makeAsset<Debuff>();
  effect->mpSealDebuff->debuffType = DebuffTypes::MP_Seal;
  effect->mpSealDebuff->time(1);
  const auto model = engine::createTemplate("pentagram");
  model->add<Spawner>().setEnabled(false);
  with(Inject::SpawnObject, 0).spawnObjData.spawnedPrefab = model;
  with(Summon::SummonLvl, 4);
  // This time wins over the 1 that was set on the debuff itself, so the seal is expected to last
  // 9.
  with(Summon::Lifetime, 0).baseTime = 9;
  cast();
  const auto first = hero->tempSpawner;
  cast();
  EXPECT_FALSE(first);
  EXPECT_EQ(hero->tempSpawner->targetLvl, 4);
  EXPECT_EQ(hero->BuffsGet(DebuffTypes::MP_Seal)->time(), 9);
  // Emptied first, so that the 12 found after the long press are what taking the zone away gives
  // back.
  hero->ST = 0;
  block.CustomLongPress(player, 1);
  EXPECT_FALSE(hero->tempSpawner || hero->BuffsGet(DebuffTypes::MP_Seal));
  EXPECT_NEAR(hero->ST, 12, 0.01f);
}

TEST_F(Casting, controlEndsWithTheNextOneWithDeathOrWithItsTime) {
  withEffect<SE_Control>()->range = 6;
  const auto control = with(Inject::AddBuffSelf, 1).addBuffSelf = engine::makeAsset<Buff>();
  control->buffType = BuffTypes::Control;
  block.damageInjectors[0].baseTime = 1;
  const auto takeOne = [&](Vec2 at) {
    const auto mind = engine::spawn(find<SceneObject>("Mobs/Skeleton"), {at})->get<AIController>();
    frames(2);
    mind->_creature->lvl = hero->lvl;
    cast();
    EXPECT_TRUE(mind->friendly && player->controlledMob == mind);
    return mind;
  };
  // The second take must release the first mob, which goes back to the faction of the monsters.
  const auto first = takeOne({4, 0}), second = takeOne({0, 3});
  EXPECT_EQ(first->_creature->faction, c::Factions::Monster);
  second->_creature->SetDamage(9999);
  EXPECT_FALSE(player->controlledMob || hero->BuffsContainsType(BuffTypes::Control));
  const auto third = takeOne({-2, 0});
  frames(70);
  EXPECT_EQ(third->_creature->faction, c::Factions::Monster);
}

TEST_F(Casting, controlAndDebuffsFindTheirTargets) {
  // Hidden is nearest at 1.8 but stands behind the wall, so control must choose near at 2. Second
  // at 3 lies within the range of 4 used below, and far at 6 does not.
  const auto near = dummy({2, 0}), second = dummy({0, 3}), hidden = dummy({-1.8f, 0});
  const auto far = dummy({0, -6});
  wall({-1, 0}, {0.5f, 1});
  withEffect<SE_Control>()->range = 4;
  const auto control = with(Inject::AddBuffSelf, 1).addBuffSelf = engine::makeAsset<Buff>();
  control->buffType = BuffTypes::Control;
  block.damageInjectors[0].baseTime = 5;
  near->lvl = hero->lvl;
  near->get<AIController>()->_creature = near;
  cast();
  EXPECT_EQ(player->controlledMob, near->get<AIController>());
  EXPECT_EQ(near->faction, hero->faction);
  block.CustomLongPress(player, 1);
  EXPECT_EQ(near->faction, c::Factions::Monster);

  const auto around = withEffect<SE_AddEffect>();
  around->targets_enemies = true;
  around->range = 4;
  // The control injector is still in the block and would otherwise be cast along with the debuff.
  block.damageInjectors.clear();
  with(Inject::AddTargetDebuff, 0.3f).addDebuffsToTarget = {
      find<Debuff>("eff_d_onAttack_slowdown")};
  block.damageInjectors[0].baseTime = 6;
  cast();
  const auto slowOn = [](const Ref<Mob>& mob) { return mob->BuffsGet(DebuffTypes::Slowly); };
  ASSERT_TRUE(slowOn(near) && slowOn(second));
  EXPECT_NE(slowOn(near), slowOn(second));
  EXPECT_EQ(slowOn(second)->timeReal(), 6);
  EXPECT_FALSE(slowOn(far));
}

TEST_F(Casting, returnPointBringsHimBackOnceAndGoesWithItsBuff) {
  const auto effect = withEffect<SE_LongPress_CreateReturnPoint>();
  effect->returnPointPrefab = engine::createTemplate("point");
  effect->onCreateEffect = engine::makeAsset<Buff>();
  effect->onCreateEffect->buffType = BuffTypes::TeleportPoint;
  effect->effectTimer.baseValue = 1;
  block.CustomLongPress(player, 1);
  // The first cast brings him back to 0 and uses up the point, so the second leaves him at 5.
  for (const float x : {0.f, 5.f}) {
    player->object().position({5, 0});
    cast();
    EXPECT_EQ(place(player).x, x);
  }
  block.CustomLongPress(player, 1);
  const auto point = placed(effect);
  frames(45);
  EXPECT_TRUE(point);
  frames(10);
  EXPECT_FALSE(point);
}

TEST_F(Casting, necromancerWithoutSkillsHasOneUniqueSkeletonAndOneRune) {
  Controller& bare = hero->object().add<Controller>();
  bare._creature = hero;
  const auto common = find<SceneObject>("Pet_Skeleton"),
             unique = find<SceneObject>("Mobs/Skeleton");
  // The unique skeleton is last in the list but must be summoned first, and just once: the second
  // call brings a common one.
  bare.Skeletons = {common, common, common, unique};
  bare.necrSpec1 = 25;
  hero->ST = hero->stMax = 1000;
  bare.Necr_SpawnPet();
  bare.Necr_SpawnPet();
  ASSERT_EQ(bare.SpawnedMobs.size(), 2u);
  EXPECT_EQ(bare.SpawnedMobs[0]->templateName(), "Skeleton");
  EXPECT_EQ(bare.SpawnedMobs[1]->templateName(), "Pet_Skeleton");
  // No frame has run since stamina was set, so the two prices alone account for the difference.
  EXPECT_NEAR(hero->ST, 1000 - 2 * hero->GetAttackPrice(4.5f), 0.01f);

  bare.necroRune_Spawner = engine::createTemplate("rune");
  bare.Necr_CreateRune();
  const auto first = bare.NecrCurrentRune;
  bare.Necr_CreateRune();
  EXPECT_FALSE(first);
  // Counted from the second rune, which has replaced the first: it must outlast 245 frames and be
  // gone after 255.
  frames(245);
  EXPECT_TRUE(bare.NecrCurrentRune);
  frames(10);
  EXPECT_FALSE(bare.NecrCurrentRune);
}
