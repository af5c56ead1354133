#pragma once
class Character;
class PassiveSkill;
struct PassiveVisualEffect;
