// The value of an injector at each level, and the creatures that it affects.
#include "engine/scene/scene_object.h"
#include "game/combat/effects/effect_asset.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/mob.h"
#include "tests/skills/caster.h"

namespace {

using engine::Ref;
using engine::SceneObject;
using Injector = SkillDamageInjectContainer;
using Types = Injector::InjectTypes;
using Kinds = ConditionClass::ConditionType;

struct Conditions : Skills {
  Ref<Mob> rat = monster(MobClassess::animal), skeleton = monster(MobClassess::undead);

  Ref<Mob> monster(MobClassess kind) {
    const Ref<Mob> mob = engine::as<Mob>(enter<AIController, Mob>({.at = {3, 0}})->_creature);
    mob->mobClass = kind;
    return mob;
  }
  static bool applies(const ConditionClass& condition, const Ref<Creature>& target) {
    return condition.Check(target ? &target->object() : nullptr, 5, 1);
  }
};

TEST(Injectors, valuesGrowInsideTheirLevels) {
  Injector one = injector(Types::AddDamageValue, 10);
  one.defaultValue = {10, 1.5f, {2, 50}};
  one.customValues = {{100, 1, {10, 20}}, {7, 0, {30, 50}}};
  one.baseTime = 3;
  one.addTimePerLvl = 0.5f;
  const struct {
    int lvl;
    float value;
    bool works;
  } cases[] = {{1, 10, false},  {2, 10, true},     {5, 14.5f, true}, {10, 100, true},
               {20, 110, true}, {21, 38.5f, true}, {30, 7, true},    {60, 7, true}};
  for (auto [lvl, value, works] : cases) {
    EXPECT_FLOAT_EQ(one.GetResult(lvl), value) << lvl;
    EXPECT_EQ(one.CheckLvl(lvl), works) << lvl;
  }
  EXPECT_FLOAT_EQ(one.GetResultTime(4), 4);
  one.defaultValue.lvlsInterval = {2, 30};
  one.customValues.clear();
  EXPECT_FALSE(one.CheckLvl(31));
  one.IsEnabled = false;
  EXPECT_FALSE(one.CheckLvl(5));
}

TEST_F(Conditions, askTheTarget) {
  rat->ArmorType = c::ArmorTypes::Heavy;
  rat->Armor = 3;
  rat->HP = 40;
  skeleton->ArmorType = c::ArmorTypes::None;
  skeleton->mobPriority = MobPriority::boss;
  const struct {
    const char* what;
    ConditionClass condition;
    bool rat, skeleton, hero, nobody;
  } cases[] = {
      {"nothing", {}, true, true, true, true},
      {"animals",
       {.condition = Kinds::MonsterType, .mobClasses = {MobClassess::animal}},
       true,
       false,
       false,
       false},
      {"heroes are people",
       {.condition = Kinds::MonsterType, .mobClasses = {MobClassess::humanoid}},
       false,
       false,
       true,
       false},
      {"all but animals",
       {.condition = Kinds::ExceptType, .mobClasses = {MobClassess::animal}},
       false,
       true,
       true,
       true},
      {"wounded",
       {.condition = Kinds::HP_percent, .condValue = 50, .lessValue = true},
       true,
       false,
       false,
       false},
      {"unarmoured", {.condition = Kinds::ArmorType}, false, true, true, false},
      {"heavily armoured",
       {.condition = Kinds::ArmorType,
        .armorType = c::ArmorTypes::Heavy,
        .customValue = true,
        .condValue = 3},
       true,
       false,
       false,
       false},
      {"ordinary", {.condition = Kinds::MonsterPriority}, true, false, true, true},
      {"killed", {.condition = Kinds::KillsCount}, false, false, false, false},
  };
  for (const auto& [what, condition, forRat, forSkeleton, forHero, forNobody] : cases) {
    EXPECT_EQ(applies(condition, rat), forRat) << what;
    EXPECT_EQ(applies(condition, skeleton), forSkeleton) << what;
    EXPECT_EQ(applies(condition, hero), forHero) << what;
    EXPECT_EQ(applies(condition, {}), forNobody) << what;
  }
}

TEST_F(Conditions, countTheKilled) {
  const std::vector<Ref<SceneObject>> killed = {&rat->object(), &skeleton->object()};
  const struct {
    const char* what;
    std::vector<ConditionClass> conditions;
    bool applies;
    int count;
  } cases[] = {
      {"no condition only counts", {}, false, 2},
      {"two killed", {{.condition = Kinds::KillsCount, .condValue = 2}}, true, 2},
      {"three killed", {{.condition = Kinds::KillsCount, .condValue = 3}}, false, 2},
      {"the living", {{.condition = Kinds::KillsAlive, .condValue = 1}}, true, 1},
      {"the undead",
       {{.condition = Kinds::KillsType, .condValue = 1, .mobClasses = {MobClassess::undead}}},
       true,
       1},
      {"chance alone", {{.condition = Kinds::Chance, .condValue = 100}}, false, 0},
  };
  for (const auto& [what, conditions, applies, expected] : cases) {
    Injector one = injector(Types::Vampire_HP, 1);
    one.conditions = conditions;
    int count = 0;
    EXPECT_EQ(one.CheckKilled(killed, 5, count), applies) << what;
    EXPECT_EQ(count, expected) << what;
  }
}

TEST_F(Conditions, canAskTheCasterInstead) {
  Injector one = injector(Types::AddDamageValue, 1);
  one.conditions = {
      {.condition = Kinds::HP_percent, .self = true, .condValue = 50, .lessValue = true}};
  EXPECT_FALSE(one.CheckTarget(&rat->object(), 1, &player->object()));
  hero->HP = 10;
  EXPECT_TRUE(one.CheckTarget(&rat->object(), 1, &player->object()));
}

TEST(Injectors, debuffsKeepTheirOwnWhereNothingIsSet) {
  const Ref<Debuff> slow = engine::makeAsset<Debuff>();
  slow->_value = 30;
  slow->_time = 4;
  Injector one = injector(Types::AddTargetDebuff, 0);
  EXPECT_FLOAT_EQ(one.GetDebuff(slow, 1)->_value, 30);
  EXPECT_FLOAT_EQ(one.GetDebuff(slow, 1)->_time, 4);
  one.defaultValue.baseValue = 50;
  one.baseTime = 2;
  EXPECT_FLOAT_EQ(one.GetDebuff(slow, 1)->_value, 50);
  EXPECT_FLOAT_EQ(one.GetDebuff(slow, 1)->_timeReal, 2);
  EXPECT_FLOAT_EQ(slow->_value, 30);
}

TEST_F(Conditions, leaveSoManyObjectsForACertainTime) {
  SpawnedObjectData data;
  data.spawnedPrefab = engine::createTemplate("rune");
  data.spawnCount = {2, 4};
  data.randomOffset = 1;
  data.destroyTimer = {0.1f, 0.1f};
  for (int i = 0; i < 20; ++i) {
    const auto made = data.SpawnObjects(player, &rat->object());
    EXPECT_TRUE(made.size() == 2 || made.size() == 3) << made.size();
    for (const auto& rune : made)
      EXPECT_LE(distance(rune->position(), rat->object().position()), 1.001f);
    steps(7);
    EXPECT_FALSE(made.front());
  }
}

}  // namespace
