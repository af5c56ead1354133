#include "game/monsters/mob.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

RECORD(Mob::CustomSprite, hpValue, sprite)
COMPONENT(Mob, SeeTargetSound, isBigMonster, customClassIndex, customSprites, customArrowSprite,
          autoSetScale, autoSetLvl, XP_price, fem, Armor, ArmorType, Coins, maxLoot, minLoot,
          _coinsDrop, dropHeals, dropTrash, dropItems, useGuaranteedDeathLootOverride,
          guaranteedDeathLootEntries, guaranteedDeathLootPickMode, guaranteedDeathLootFixedCount,
          dropedGo, uncheckInGM, mobClass, useLevelBonuses, mobPriority, upper, TargetOutline,
          ignoreUpperColor, _cachedName, _shadowPolygon, damageSourceTemp, upperWasUsed, locations,
          mainLocation)

Mob::Mob() = default;

Mob::~Mob() = default;

void Mob::Init() {
  Creature::Init();
  UNBUILT();
}

void Mob::ScaleCombatStatsForLevel(float baseHealth, float baseDamage, float baseStamina, int level,
                                   float& health, float& damage, float& stamina) {
  health = baseHealth;
  damage = baseDamage;
  stamina = baseStamina;
  UNBUILT();
}

void Mob::ApplyBossLootLevelBonuses() { UNBUILT(); }

int Mob::Armor_Full() const { return Armor + defenceMod_companion; }

std::string Mob::CreatureNameFull(bool showLvl) { return UNBUILT(); }

bool Mob::IsFemale() const { return UNBUILT(); }

void Mob::SetHeroCaptain() { UNBUILT(); }

void Mob::ApplyHeroCaptainColor() { UNBUILT(); }

void Mob::TryBindCaptainToStairs() { UNBUILT(); }

void Mob::InitializeSpawnedMob(float time) { UNBUILT(); }

void Mob::UpdateTargetProperties(bool selected, int torch) { UNBUILT(); }

void Mob::EnableShadows(bool active) { UNBUILT(); }

void Mob::FindOnThisLocation() { UNBUILT(); }

int Mob::Score() const { return UNBUILT(); }

int Mob::Rank() const { return UNBUILT(); }

int Mob::RankReward() const { return UNBUILT(); }

int Mob::GetRankRewardValue(int rank) const { return UNBUILT(); }

int Mob::GetRankRewardPayout() const { return UNBUILT(); }
