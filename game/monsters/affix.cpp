#include "game/monsters/affix.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"
#include "game/foundation/dictionary.h"
#include "game/monsters/mob.h"

RECORD(MobUpperData, EXCEPT_BEHAVIORS, REQUIRED_BEHAVIORS, icon, color, customClass,
       exceptThisClass, onlyBig, sizeMod, HP_value_mod, HP_multiplier_mod, MP_value_mod,
       MP_multiplier_mod, Damage_value_mod, Damage_multiplier_mod, SpeedMove_multiplier_mod,
       SpeedFight_multiplier_mod, XP_multiplier_mod, Armor_value_mod, additionalBehaviors,
       removeBehaviors)
COMPONENT(MobUpgradesData, upgradesDictionary)

engine::Ref<MobUpgradesData> MobUpgradesData::Instance;

void Mob::UseUppers() { UNBUILT(); }

void Mob::GetUpper() { UNBUILT(); }

MobUpperData::Types MobUpperData::defaultHP() const { return UNBUILT(); }

MobUpperData::Types MobUpperData::defaultMP() const { return UNBUILT(); }

MobUpperData::Types MobUpperData::defaultDamage() const { return UNBUILT(); }

MobUpperData::Types MobUpperData::defaultSpeedMove() const { return UNBUILT(); }

MobUpperData::Types MobUpperData::defaultSpeedFight() const { return UNBUILT(); }

MobUpperData::Types MobUpperData::defaultXp() const { return UNBUILT(); }

MobUpperData::Types MobUpperData::defaultArmor() const { return UNBUILT(); }
