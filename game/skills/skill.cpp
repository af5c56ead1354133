#include "game/skills/character_skill.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

ASSET(CharacterSkill, skillIcon, localizedTitle, localizedDescription, isDef, serializedVariable,
      skillType, stPrice, stRequired, animationID, randomIndexMax, animationID_charge,
      chargeParticlesPos_start, chargeParticlesPos_end, ignoreAutoCharge, altActionDelay,
      animationDelay, animDelayAfterInvoke, animationSpeedMod, animationSpeedAgilityMultiplier,
      animationSpeedUseWeaponMod, useIfOtherWeaponType, customSprite_RightHand,
      customSprite_LeftHand, skillStates, skillLvls, skillCharges, chargeParticles, spawnOnEnable,
      spawnOnDisable, onDeactivate, sfx_onEnter_volume, sfx_onEnter_delay, sfx_onEnter,
      sfx_onInvoke_volume, sfx_onInvoke_delay, sfx_onInvoke, mainClass, mainSkillSlot)

std::string CharacterSkill::Title() const { return UNBUILT(); }

std::string CharacterSkill::Description() const { return UNBUILT(); }

std::string CharacterSkill::GetID() const { return UNBUILT(); }

std::string CharacterSkill::GetID_Short() const { return UNBUILT(); }

bool CharacterSkill::PlayAnimation(engine::Ref<Controller> source, int lvl,
                                   bool switchState) const {
  return UNBUILT();
}

void CharacterSkill::ActivateSkillStates(engine::Ref<Controller> source, int lvl,
                                         bool switchState) const {
  UNBUILT();
}

void CharacterSkill::Activate(const SkillLvl& skillLvl, const DamageStruct& damage,
                              engine::Ref<Controller> source, int lvl, bool state,
                              bool ignoreST) const {
  UNBUILT();
}

void CharacterSkill::InvokeTarget(engine::Ref<engine::SceneObject> target, int lvl) const {
  UNBUILT();
}

void CharacterSkill::CustomLongPress(engine::Ref<Controller> source, int lvl) const { UNBUILT(); }

int CharacterSkill::MaxChargeLvl(engine::Ref<Controller> source, int lvl) const {
  return UNBUILT();
}

std::vector<const SkillLvl*> CharacterSkill::GetCharges(engine::Ref<Controller> source,
                                                        int lvl) const {
  return UNBUILT();
}

void CharacterSkill::ActivateCharge(const DamageStruct& damage, engine::Ref<Controller> source,
                                    int lvl, int chargeLvl, bool state) const {
  UNBUILT();
}

std::pair<bool, float> CharacterSkill::TryUseSt(const DamageStruct& damage,
                                                engine::Ref<Controller> source, int lvl,
                                                bool ignoreMessage) const {
  return UNBUILT(std::pair(true, 0.f));
}

std::pair<bool, float> CharacterSkill::TryUseSt(engine::Ref<Controller> source, int lvl) const {
  return UNBUILT(std::pair(true, 0.f));
}
