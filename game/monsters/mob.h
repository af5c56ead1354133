#pragma once

#include <string>
#include <vector>

#include "game/combat/creature/creature.h"
#include "game/combat/forward.h"
#include "game/dungeon/forward.h"
#include "game/dungeon/objects/guaranteed_loot.h"
#include "game/foundation/forward.h"
#include "game/items/forward.h"
#include "game/monsters/forward.h"
#include "game/monsters/kinds.h"
#include "game/monsters/saveable.h"

enum class MobUppers : int;

// A monster: a creature with a rank, a level, perhaps an affix, and loot.
class Mob : public Creature {
 public:
  using MobClassess = ::MobClassess;
  using MobPriority = ::MobPriority;
  using MobUppers = ::MobUppers;
  // The body's picture from a share of its health downwards.
  struct CustomSprite {
    float hpValue = 0;
    engine::Ref<engine::Picture> sprite;
  };

  Mob();
  ~Mob() override;

  // Body
  engine::Ref<engine::Sound> SeeTargetSound;
  bool isBigMonster = false;
  CharacterClasses customClassIndex = CharacterClasses::WARRIOR;  // whose attack animations it uses
  std::vector<CustomSprite> customSprites;
  engine::Ref<engine::Picture> customArrowSprite;
  bool autoSetScale = true;  // grows with its level

  // Level
  bool autoSetLvl = false;  // takes the level from the floor's roll
  int XP_price = 0;         // Init turns the template's value into that of the level
  std::vector<bool> fem{false, false, false};  // by language: the name takes the female form
  int Armor = 0;
  c::ArmorTypes ArmorType = c::ArmorTypes::Medium;

  // Loot
  engine::Ref<engine::SceneObject> Coins;  // template of a coin drop
  int maxLoot = 6;
  int minLoot = 0;
  int _coinsDrop = 0;  // value of all coins rolled
  std::vector<engine::Ref<ItemDrop>> dropHeals;
  std::vector<engine::Ref<SO_Item>> dropTrash;
  std::vector<engine::Ref<SO_Item>> dropItems;
  bool useGuaranteedDeathLootOverride = false;
  std::vector<QD_ContainerGuaranteedLootEntryData> guaranteedDeathLootEntries;
  GuaranteedLootPickMode guaranteedDeathLootPickMode = GuaranteedLootPickMode::DropAll;
  int guaranteedDeathLootFixedCount = 1;
  std::vector<engine::Ref<engine::SceneObject>> dropedGo;  // prepared, switched off until it dies

  // Rank
  bool uncheckInGM = false;  // does not count for clearing the floor
  MobClassess mobClass = MobClassess::animal;
  bool useLevelBonuses = true;
  MobPriority mobPriority = MobPriority::normal;
  MobUppers upper = MobUppers::normal;
  engine::Colour TargetOutline{0, 0, 0, 0};  // not read
  bool ignoreUpperColor = false;
  std::string _cachedName;
  engine::Ref<engine::ShadowCaster> _shadowPolygon;
  engine::Ref<engine::Object> damageSourceTemp;  // who dealt the killing blow
  bool upperWasUsed = false;
  std::vector<LocationData> locations;
  Locations mainLocation = Locations::CUSTOM_MAP;

  // Life
  void Init() override;
  static void ScaleCombatStatsForLevel(float baseHealth, float baseDamage, float baseStamina,
                                       int level, float& health, float& damage, float& stamina);
  static int ExperienceAtLevel(int base, int level);
  void ApplyBossLootLevelBonuses();
  int Armor_Full() const;
  std::string CreatureNameFull(bool showLvl);
  bool IsFemale() const;
  void SetHeroCaptain();
  void ApplyHeroCaptainColor();
  void TryBindCaptainToStairs();
  void InitializeSpawnedMob(float time);  // a summoned creature that dies after so many seconds
  void UpdateTargetProperties(bool selected, int torch);
  void EnableShadows(bool active);
  void FindOnThisLocation();

  // Bestiary
  int Score() const;
  int Rank() const;
  int RankReward() const;
  int GetRankRewardValue(int rank) const;
  int GetRankRewardPayout() const;

  // Affix
  void UseUppers();
  void GetUpper();

  // Loot and death
  int coinsDrop() const { return _coinsDrop; }
  void GenerateLoot();
  void NormalizeCoins(std::vector<engine::Ref<ItemDrop>>& coins);
  void GenerateGuaranteedDeathLootOnly();
  int ResolveGuaranteedDeathLootDropCount(int poolSize);
  void TryAddGuaranteedDeathLootDrop(const QD_ContainerGuaranteedLootEntryData& entry);
  void RegenerateRuntimeDeathLoot();
  void ClearRuntimeDeathLootDrops();
  void Death() override;
  engine::Routine KillDelay(float time);
  void OnGetDamage();
  void AddToGM_RPC();
};
