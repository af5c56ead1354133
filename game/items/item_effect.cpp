#include "game/items/item_effect.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

ASSET(ItemEffect, titleLocalized, titlePostfix, titlePostfixLocalized, itemPostfixLocalized,
      descriptionLocalized, UseEffectDescription, UseEffectReplaceDescription, Icon, effectBuff,
      effectDebuff, useEffectToPets, ignorePlayer, effectVisual, companionEffectVisual,
      effectProcSound, customLvlValues, decimalValues, customValue, path, bigDescription)

ASSET(ItemEffectWeapon, effect, customSkillEffect, customSkill, customSkillType)

ASSET(ItemEffectArmor, effect, customSkillEffect, customSkill, customSkillType, zeroingOnRemove,
      perkStats)

RECORD(ItemEffectArtifact::ItemEffectLvl, value1, value2, value3, customGO)

ASSET(ItemEffectArtifact, effect, value, customLvls, customLvl, valueGO, targetStat,
      incompatibleEffects)

ASSET(ItemEffectArt_RingSkill, allAvailableSkills, resultSkill, skillSlot)

ASSET(ItemEffectCurse, Type, value)

float ItemEffect::GetCustomValue(int lvl) const { return UNBUILT(); }

std::string ItemEffect::GetDescription(int lvl) const { return UNBUILT(); }

std::string ItemEffect::GetTitle() const { return UNBUILT(); }

std::string ItemEffect::GetPostfix() const { return UNBUILT(); }

std::string ItemEffectArtifact::GetLvlString() const { return UNBUILT(); }

void ItemEffectArt_RingSkill::GetRandomSkill() { UNBUILT(); }

void ItemEffectArt_RingSkill::GetSkillByIndex(int index) { UNBUILT(); }

int ItemEffectArt_RingSkill::GetIndex() const { return UNBUILT(); }
