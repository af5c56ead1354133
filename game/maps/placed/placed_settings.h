#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/combat/forward.h"
#include "game/dungeon/objects/guaranteed_loot.h"
#include "game/foundation/constants.h"
#include "game/monsters/affix.h"
#include "game/monsters/kinds.h"

// The author's settings for a container.
class EditorProperties_Container : public engine::Component {
 public:
  bool useGuaranteedLootOverride = false;
  GuaranteedLootPickMode guaranteedLootPickMode = GuaranteedLootPickMode::DropAll;
  int guaranteedLootFixedCount = 1;
  std::vector<QD_ContainerGuaranteedLootEntryData> guaranteedLootEntries;
  std::vector<std::string> guaranteedLootItemNames;  // in older maps, which only have names
};

// The author's settings for a creature.
class EditorProperties_Creature : public engine::Component {
 public:
  NESTED_ENUM(LevelingTypes, Auto = 0, Fixed = 1, RandomRange = 2)

  LevelingTypes levelingType = LevelingTypes::Auto;
  int level_variable_auto = 0;  // percent of the level rolled by the dungeon; 0: 100 %
  int level_variable_fixed = 0;
  int level_variable_random_1 = 0;
  int level_variable_random_2 = 0;
  bool useAutoSize = true;
  c::Factions faction = c::Factions::Human;
  MobPriority mobPriority = MobPriority::normal;
  MobUppers customUpper = MobUppers::normal;  // affix
  engine::Colour customColor;
  std::string scenarioCreatureGroupKey;
  bool useGuaranteedDeathLootOverride = false;
  GuaranteedLootPickMode guaranteedDeathLootPickMode = GuaranteedLootPickMode::DropAll;
  int guaranteedDeathLootFixedCount = 1;
  std::vector<QD_ContainerGuaranteedLootEntryData> guaranteedDeathLootEntries;

  void enabled() override;  // opens its window on a double click
  void disabled() override;

  engine::Ref<Creature> creature() { return EnsureCreatureResolved(); }
  void creature(const engine::Ref<Creature>& one) { resolved = one; }
  engine::Ref<Creature> EnsureCreatureResolved();
  void OnAddInScene() { SyncDefaultsFromPrefabComponents(); }
  void SyncDefaultsFromPrefabComponents();
  void ShowProperties();

  void CheckAutoLvl();
  void CheckFixedLvl();
  void CheckRandomLvl();

  void UpdateColor(engine::Colour color);
  // For any creature. The tint is multiplied with the original colours of its sprites.
  static void UpdateColor(const engine::Ref<Creature>& creature, engine::Colour color);

 private:
  engine::Ref<Creature> resolved;
};

// Stores the original colours of a tinted creature's sprites.
class UntintedSprites : public engine::Component {
 public:
  std::vector<engine::Ref<engine::Sprite>> sprites;
  std::vector<engine::Colour> colours;

  engine::Colour colourOf(const engine::Ref<engine::Sprite>& sprite);
};
