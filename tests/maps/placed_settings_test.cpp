/*
 * Checks how the settings of placed creatures, objects and traps are read from a scene object,
 * limited, applied and compared with a baseline. The tests build their parts on or beneath one
 * root, hand that root or one of its components to static helpers, and read the fields back. Steps
 * within a test build on each other: values read early serve as the baseline for what later calls
 * change.
 */
#include "game/maps/placed/placed_settings.h"

#include "engine/animation/animator.h"
#include "engine/render/light.h"
#include "engine/render/renderer.h"
#include "game/dungeon/objects/props.h"
#include "game/dungeon/traps/floor_traps.h"
#include "game/editor/core/object_setup.h"
#include "game/maps/placed/colours.h"
#include "game/maps/placed/death_loot.h"
#include "game/maps/placed/obstacle_zone.h"
#include "game/maps/placed/trap_values.h"
#include "game/monsters/mob.h"
#include "tests/fight.h"

using engine::Colour;
using engine::createObject;
using engine::Ref;
using engine::SceneObject;
using Tint = QD_ObjectSpriteColorEditorUtility;
using Glow = QD_ObjectLightColorEditorUtility;
using Harm = QD_TrapDamageEditorUtility;
using Motion = QD_TrapAnimationEditorUtility;

namespace {

class PlacedSettings : public Fight {
 protected:
  Ref<SceneObject> root = createObject("thing");

  engine::Sprite& sprite(const std::string& name, Colour colour = {}) {
    engine::Sprite& made = createObject(name, root)->add<engine::Sprite>();
    made.colour = colour;
    return made;
  }
};

}  // namespace

TEST_F(PlacedSettings, aRangeOfLevelsAlwaysHasRoom) {
  // Both bounds are raised to at least 1, and an upper bound below the lower one becomes the lower
  // plus one: 5 to 3 turns into 5 to 6. Equal bounds may stay, so 0 and 0 give 1 and 1.
  struct {
    int low, high, lowThen, highThen;
  } const cases[] = {{5, 3, 5, 6}, {0, 0, 1, 1}, {2, 10, 2, 10}, {-4, 2, 1, 2}};
  EditorProperties_Creature& settings = root->add<EditorProperties_Creature>();
  for (const auto& c : cases) {
    settings.level_variable_random_1 = c.low;
    settings.level_variable_random_2 = c.high;
    settings.CheckRandomLvl();
    EXPECT_EQ(settings.level_variable_random_1, c.lowThen);
    EXPECT_EQ(settings.level_variable_random_2, c.highThen);
  }
}

TEST_F(PlacedSettings, aTintLiesOverTheColoursOfACreature) {
  Mob& mob = root->add<Mob>();
  engine::Sprite &body = sprite("body"), &hand = sprite("hand", {0.5f, 1, 0.5f, 1});
  engine::Sprite &shine = sprite("_lightSprite"), &crown = sprite("crown");
  crown.object().tag = InEditor_MapObjectEditorSetup::OtherLightSpriteTag;
  const Ref<Creature> creature = &mob;
  // The default colour is white, which counts as no tint, so the flag stays off.
  EditorProperties_Creature::UpdateColor(creature, {});
  EXPECT_FALSE(mob.ignoreUpperColor);
  EditorProperties_Creature::UpdateColor(creature, {1, 0, 0, 1});
  // The second tint replaces the first. Multiplying onto the already red hand would give (0.5, 0,
  // 0), but the hand's own (0.5, 1, 0.5) times (1, 0.5, 0.5) gives the expected (0.5, 0.5, 0.25).
  EditorProperties_Creature::UpdateColor(creature, {1, 0.5f, 0.5f, 1});
  EXPECT_TRUE(mob.ignoreUpperColor);
  EXPECT_EQ(body.colour, Colour(1, 0.5f, 0.5f, 1));
  EXPECT_EQ(hand.colour, Colour(0.5f, 0.5f, 0.25f, 1));
  // Light sprites keep their colour, whether they are known by the name _lightSprite or by the
  // tag.
  EXPECT_EQ(shine.colour, Colour());
  EXPECT_EQ(crown.colour, Colour());
  EditorProperties_Creature::UpdateColor(creature, {});
  EXPECT_EQ(hand.colour, Colour(0.5f, 1, 0.5f, 1));
}

TEST_F(PlacedSettings, deathLootStaysWithinItsLimits) {
  using Loot = QD_CreatureGuaranteedLootUtility;
  Mob& mob = root->add<Mob>();
  mob.guaranteedDeathLootEntries = {{"bread", 0, 500, 7}, {"club", 1, 1, -5}};
  // Mode 3 falls back to DropAll, and the count may not exceed the number of entries, so 9 becomes
  // 2.
  mob.guaranteedDeathLootPickMode = GuaranteedLootPickMode(3);
  mob.guaranteedDeathLootFixedCount = 9;
  const auto settings = Loot::EnsureEditorProperties(root, &mob);
  EXPECT_EQ(settings->guaranteedDeathLootFixedCount, 2);
  EXPECT_EQ(settings->guaranteedDeathLootPickMode, GuaranteedLootPickMode::DropAll);
  const auto& bread = settings->guaranteedDeathLootEntries.at(0);
  // A weight of 0 is raised to 1 and a stack of 500 is cut to 99. The quality 7 is not kept either
  // but becomes -1.
  EXPECT_EQ(std::tuple(bread.weight, bread.usableStackCount, bread.equipQuality),
            std::tuple(1, 99, -1));

  settings->guaranteedDeathLootEntries = {{"cheese", 1, 1, -1}};  // the author's own list is kept
  mob.useGuaranteedDeathLootOverride = true;
  // The component exists by now, so this call takes over the mob's flag but not its two entries.
  Loot::EnsureEditorProperties(root, &mob);
  EXPECT_TRUE(settings->useGuaranteedDeathLootOverride);
  EXPECT_EQ(settings->guaranteedDeathLootEntries.at(0).itemName, "cheese");
  Loot::SyncEditorToMob(&mob, settings);
  EXPECT_EQ(mob.guaranteedDeathLootEntries.size(), 1u);
}

TEST_F(PlacedSettings, tintAndLightAreTwoColours) {
  engine::Sprite& shine = sprite("_lightSprite", {1, 1, 1, 0.2f});
  EXPECT_FALSE(Tint::HasEditableSpriteRenderers(root));
  EXPECT_FLOAT_EQ(Glow::ReadValues(root).color.a, 0.5f);
  engine::Sprite& body = sprite("body", {1, 0, 0, 1});
  QD_ObjectVisualColorEditorUtility::SeedSessionFromScene(root);
  QD_ObjectVisualColorEditorUtility::ApplyLightColor(root, {0, 0, 1, 2});
  EXPECT_EQ(shine.colour, Colour(0, 0, 1, 0.4f));
  EXPECT_EQ(body.colour, Colour(1, 0, 0, 1));
  QD_ObjectVisualColorEditorUtility::ClearSession(root);

  const auto plain = Tint::ReadValues(root);
  engine::Sprite& lid = sprite("lid", {1, 0, 0, 0.5f});
  QD_ObjectVisualColorEditorUtility::SeedSessionFromScene(root);
  QD_ObjectVisualColorEditorUtility::ApplyLightColor(root, {0, 1, 0, 1});
  EXPECT_EQ(lid.colour, Colour(1, 0, 0, 0.5f));  // each part keeps its own transparency
  QD_ObjectVisualColorEditorUtility::ClearSession(root);
  // Body and lid differ in nothing but alpha, which already counts as mixed. The colour reported
  // is still the body's.
  const auto mixed = Tint::ReadValues(root);
  EXPECT_TRUE(mixed.hasMixedColors);
  EXPECT_EQ(mixed.color, plain.color);
  EXPECT_TRUE(Tint::ValuesMatchBaseline(mixed, mixed));
  EXPECT_FALSE(Tint::ValuesMatchBaseline(plain, mixed));  // the colour was changed everywhere
  EXPECT_FALSE(Tint::ValuesMatchBaseline(plain, Tint::ReadPrefabBaseline("no such thing")));
  // This component on the root switches both colour editors off, although the sprites are still
  // there.
  root->add<QD_NotMovementZone>();
  EXPECT_FALSE(Tint::HasEditableSpriteRenderers(root) || Glow::HasEditableLightColor(root));
}

TEST_F(PlacedSettings, aTrapIsSetAsAWhole) {
  const auto spike = [&](float damage) -> TrapSpikesTrigger& {
    TrapSpikesTrigger& made = createObject("spike", root)->add<TrapSpikesTrigger>();
    made.damage = damage;
    return made;
  };
  TrapSpikesTrigger &first = spike(5), &second = spike(5);
  TrapDamageContinus& fire = createObject("fire", root)->add<TrapDamageContinus>();
  fire.damage = 5;
  const auto before = Harm::ReadValues(root);
  EXPECT_EQ(before.sourceCount, 3);
  EXPECT_FALSE(before.hasMixedDamage);
  EXPECT_TRUE(before.hasMixedDamageType);  // the fire's damage has another type
  // Applied to all three sources at once: the negative damage is raised to 0, and the fire takes
  // the given type too.
  Harm::ApplyMapSaveData(root, true, -3, 12);
  EXPECT_EQ(first.damage + second.damage + fire.damage, 0);
  EXPECT_EQ(fire._damageType, c::DamageTypes::Electricity);
  EXPECT_FALSE(Harm::ValuesMatchBaseline(Harm::ReadValues(root), before));
  EXPECT_EQ(Harm::DamageTypeToDropdownIndex(c::DamageTypes::_none), 0);
  EXPECT_EQ(Harm::DamageTypeFromDropdownIndex(20), c::DamageTypes::Electricity);

  EXPECT_FALSE(Motion::HasAnyEditableTrapMotion(root));
  first.animator = true;
  EXPECT_FALSE(Motion::UsesSpikeAnimatorSpeed(first));  // there is no animator above it
  const auto blade = createObject("blade", root);
  blade->add<AutoRotator>().speed = 3;
  blade->add<engine::Animator>().speed = 1.5f;
  // The edge sits beneath the blade, so unlike the first spike it has an animator above it.
  TrapSpikesTrigger& edge = createObject("edge", blade)->add<TrapSpikesTrigger>();
  edge.animator = true;
  // Two sources with different playback speeds are counted. The speed shown is the animator's 1.5,
  // and the mixed flag tells that it does not hold for both.
  const auto usual = Motion::ReadValues(root);
  EXPECT_EQ(std::pair(usual.playbackSpeed, usual.rotationSpeed), std::pair(1.5f, 3.f));
  EXPECT_TRUE(usual.hasMixedPlaybackSpeed);
  EXPECT_EQ(usual.playbackSourceCount, 2);
  // Just the playback speed is marked as configured, so the 9 is ignored and the rotation still
  // matches the baseline.
  Motion::ApplyMapSaveData(root, true, 2, false, 9);
  EXPECT_EQ(edge.customSpeed, 2);
  const auto faster = Motion::ReadValues(root);
  EXPECT_FALSE(Motion::PlaybackSpeedMatchesBaseline(faster, usual));
  EXPECT_TRUE(Motion::RotationSpeedMatchesBaseline(faster, usual));
}
