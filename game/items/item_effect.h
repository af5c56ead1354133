#pragma once

#include <string>
#include <vector>

#include "engine/core/asset.h"
#include "game/combat/forward.h"
#include "game/foundation/constants.h"
#include "game/heroes/perks/perk_effect.h"
#include "game/items/forward.h"
#include "game/items/kinds.h"
#include "game/skills/forward.h"
#include "game/skills/kinds.h"

// What an item does for the hero who uses it. Its level is stored in the item.
class ItemEffect : public engine::Asset {
 public:
  // Texts
  engine::LocalText titleLocalized;  // empty: the title of effectBuff
  std::string titlePostfix;
  engine::LocalText titlePostfixLocalized;
  engine::LocalText itemPostfixLocalized;  // ends the item's title if this is its last effect
  engine::LocalText descriptionLocalized;  // {0} is the value
  bool UseEffectDescription = false;       // uses the description of effectBuff
  bool UseEffectReplaceDescription = false;
  engine::Ref<engine::Picture> Icon;

  // What it gives
  engine::Ref<Buff> effectBuff;
  engine::Ref<Debuff> effectDebuff;  // not read
  bool useEffectToPets = false;      // companions get the buff as well
  bool ignorePlayer = false;         // with useEffectToPets: only companions get it
  engine::Ref<engine::SceneObject> effectVisual;
  engine::Ref<engine::SceneObject> companionEffectVisual;
  engine::Ref<engine::Sound> effectProcSound;

  // Value
  std::vector<int> customLvlValues = std::vector<int>(5);  // by level
  bool decimalValues = false;                              // the values are in tenths
  int customValue = 0;                                     // for levels outside the table
  std::string path;                                        // path of this asset, as used in saves
  bool bigDescription = false;

  void loaded() override;  // sets `path`
  float GetCustomValue(int lvl) const;
  std::string GetDescription(int lvl) const;
  std::string GetTitle() const;
  std::string GetPostfix() const;
};

class ItemEffectWeapon : public ItemEffect {
 public:
  WeaponEffects effect{};
  bool customSkillEffect = false;     // not read
  engine::Ref<SO_Skill> customSkill;  // not read
  SkillType customSkillType{};        // not read
};

class ItemEffectArmor : public ItemEffect {
 public:
  ArmorEffect effect{};
  bool customSkillEffect = false;     // not read
  engine::Ref<SO_Skill> customSkill;  // not read
  SkillType customSkillType{};        // not read
  bool zeroingOnRemove = false;       // removing the item ends the whole buff, not just its part
  std::vector<PassiveSkillEffect> perkStats;
};

// For artifacts and rings. A ring has its own copies, because each has a level.
class ItemEffectArtifact : public ItemEffect {
 public:
  struct ItemEffectLvl {
    float value1 = 0;
    float value2 = 0;
    float value3 = 0;
    engine::Ref<engine::SceneObject> customGO;
  };

  ArtifactEffects effect{};
  int value = 1;
  std::vector<ItemEffectLvl> customLvls;
  int customLvl = 0;  // 0 to 4, shown as I to V
  engine::Ref<engine::SceneObject> valueGO;
  CharacterStats targetStat{};
  std::vector<engine::Ref<ItemEffectArtifact>> incompatibleEffects;

  std::string GetLvlString() const;
};

// Adds levels to one skill, or to all skills of a slot.
class ItemEffectArt_RingSkill : public ItemEffectArtifact {
 public:
  std::vector<engine::Ref<CharacterSkill>> allAvailableSkills;
  engine::Ref<CharacterSkill> resultSkill;
  SkillType skillSlot{};

  void GetRandomSkill();
  void GetSkillByIndex(int index);
  int GetIndex() const;
};

class ItemEffectCurse : public ItemEffect {
 public:
  NESTED_ENUM(CurseTypes, ReduceStr = 0, ReduceAgl = 1, ReduceEnd = 2, ReduceInt = 3,
              RedSphereEffs = 4, SkillsPrice = 5, MissChance = 6, CoinsPrice = 7, StunChance = 8,
              CritChance = 9, ShadowChance = 10, BleedChance = 11)

  CurseTypes Type{};
  int value = 0;
};

struct ItemEffectArmorVisuals {
  static bool AppliesToCompanions(ArmorEffect effect) {
    return effect == ArmorEffect::companionsDealAndGetDamage;
  }
};
