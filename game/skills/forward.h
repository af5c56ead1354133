#pragma once
class SkillDamageInjectContainer;
class SkillLvl;
