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

// A monster: a creature with rank, level and loot, and sometimes an affix.
class Mob : public Creature {
 public:
  using MobClassess = ::MobClassess;
  using MobPriority = ::MobPriority;
  using MobUppers = ::MobUppers;
  // Picture of the body while it has at least this share of its health.
  struct CustomSprite {
    float hpValue = 0;
    engine::Ref<engine::Picture> sprite;
  };

  Mob();
  ~Mob() override;

  // Body
  engine::Ref<engine::Sound> SeeTargetSound;
  bool isBigMonster = false;
  CharacterClasses customClassIndex = CharacterClasses::WARRIOR;  // for attack animations
  std::vector<CustomSprite> customSprites;
  engine::Ref<engine::Picture> customArrowSprite;
  bool autoSetScale = true;  // larger at higher levels

  // Level
  bool autoSetLvl = false;                     // chosen by the floor
  int XP_price = 0;                            // raised by Init according to the level
  std::vector<bool> fem{false, false, false};  // by language: whether the name is feminine
  int Armor = 0;
  c::ArmorTypes ArmorType = c::ArmorTypes::Medium;

  // Loot
  engine::Ref<engine::SceneObject> Coins;  // template of dropped coins
  int maxLoot = 6;
  int minLoot = 0;
  int _coinsDrop = 0;  // total value of its coins
  std::vector<engine::Ref<ItemDrop>> dropHeals;
  std::vector<engine::Ref<SO_Item>> dropTrash;
  std::vector<engine::Ref<SO_Item>> dropItems;
  bool useGuaranteedDeathLootOverride = false;
  std::vector<QD_ContainerGuaranteedLootEntryData> guaranteedDeathLootEntries;
  GuaranteedLootPickMode guaranteedDeathLootPickMode = GuaranteedLootPickMode::DropAll;
  int guaranteedDeathLootFixedCount = 1;
  std::vector<engine::Ref<engine::SceneObject>> dropedGo;  // inactive until it dies

  // Rank
  bool uncheckInGM = false;  // not needed to clear the floor
  MobClassess mobClass = MobClassess::animal;
  bool useLevelBonuses = true;
  MobPriority mobPriority = MobPriority::normal;
  MobUppers upper = MobUppers::normal;
  engine::Colour TargetOutline{0, 0, 0, 0};  // not read
  bool ignoreUpperColor = false;
  std::string _cachedName;
  engine::Ref<engine::ShadowCaster> _shadowPolygon;
  engine::Ref<engine::Object> damageSourceTemp;  // what dealt the killing blow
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
  void InitializeSpawnedMob(float time);  // for a summon, which dies after this time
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
