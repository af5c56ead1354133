/*
 * Forward declarations let headers name these types without including their definitions.
 */
#pragma once
class Character;
class OneTimeBonus;
class PassiveSkill;
class Perk;
enum class PassiveSkillTypes : int;
enum class PerkEffectTypes : int;
