/*
 * Names the skill types so that headers can refer to them without including their definitions.
 */
#pragma once
class CharacterSkill;
class SO_Skill;
class SkillEffect;
struct ChargeParticles;
struct SkillDamageInjectContainer;
struct SkillLvl;
struct SkillState;
