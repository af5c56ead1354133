#pragma once

#include "engine/core/types/values.h"

// The three slots of a hero, and the slot that a skill is made for.
ENUM(SkillType, SpeedAttack = 0, StrengthSkill = 1, SpecialSkill = 2)
