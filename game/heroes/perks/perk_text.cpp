#include "game/heroes/perks/perk.h"

#include "engine/core/unbuilt.h"
#include "game/heroes/perks/perk_effect.h"

std::string OneTimeBonus::GetTitle() const { return UNBUILT(); }

std::string OneTimeBonus::GetDescription(bool showArrows) const { return UNBUILT(); }

std::string OneTimeBonus::GetDescription(bool showArrows, bool addSpaces) const {
  return UNBUILT();
}

std::string PassiveSkillPenalty::GetDescription(bool showArrows) const { return UNBUILT(); }

std::string PassiveSkill::GetTitle() const { return UNBUILT(); }

std::string PassiveSkill::GetDescription(bool showArrows) const { return UNBUILT(); }

std::string PassiveSkill::GetDescription(bool showArrows, bool ignoreNewTag) const {
  return UNBUILT();
}

std::string PassiveSkill::GetDescription(int lvl, bool showArrows, bool ignoreNewTag) const {
  return UNBUILT();
}

std::string PassiveSkill::GetPenaltyDescription() const { return UNBUILT(); }

std::string PassiveSkillEffect::GetString(int prevValue, bool showArrows) const {
  return UNBUILT();
}

std::string PassiveSkillEffect::GetString(int prevValue, bool showArrows, int prevTenths) const {
  return UNBUILT();
}
