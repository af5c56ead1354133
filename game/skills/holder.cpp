#include "game/skills/holder.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

RECORD(SkillHolder, skill, lvl, customLvlStat)

RECORD(CharacterSkillHolder)

int SkillHolder::GetLvlFull(engine::Ref<Character> character, SkillType skillType) const {
  return UNBUILT(lvl);
}

void SkillHolder::LoadSkill() { UNBUILT(); }

void SkillHolder::SaveSkill() const { UNBUILT(); }

bool CharacterSkillHolder::PlayAnimation(engine::Ref<Controller> source, bool state) {
  return UNBUILT();
}

void CharacterSkillHolder::Activate(const DamageStruct& damage, engine::Ref<Controller> source,
                                    bool state) {
  UNBUILT();
}

void CharacterSkillHolder::CustomLongPress(engine::Ref<Controller> source) { UNBUILT(); }

void CharacterSkillHolder::OnDeactivate(const DamageStruct& damage, engine::Ref<Controller> source,
                                        int lvl) {
  UNBUILT();
}

void CharacterSkillHolder::OnExit(engine::Ref<Controller> source) { UNBUILT(); }
