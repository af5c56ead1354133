#pragma once

#include "engine/core/types/values.h"

// The three slots of a hero. Each skill is made for one of them.
ENUM(SkillType, SpeedAttack = 0, StrengthSkill = 1, SpecialSkill = 2)
