#pragma once

#include <optional>

#include "engine/core/types/values.h"
#include "game/combat/forward.h"
#include "game/foundation/constants.h"
#include "game/heroes/forward.h"
#include "game/skills/forward.h"

enum class SkillType : int;

// A skill and its level.
class SkillHolder {
 public:
  SkillHolder() = default;
  SkillHolder(engine::Ref<CharacterSkill> skill, int lvl, CharacterStats customLvlStat)
      : skill(skill), lvl(lvl), customLvlStat(customLvlStat) {}

  engine::Ref<CharacterSkill> skill;
  int lvl = 0;
  CharacterStats customLvlStat = CharacterStats::_null;  // provides the level instead of the store

  int GetLvlFull(engine::Ref<Character> character, SkillType skillType) const;
  void LoadSkill();
  void SaveSkill() const;
};

// The skill in a slot, and the state of its current use. `source` is the caster.
class CharacterSkillHolder : public SkillHolder {
 public:
  using SkillHolder::SkillHolder;

  bool wasPressed = false;          // the button is held, or the skill is on
  int chargeCounter = 0;            // steps charged; -1: all
  float nextActivateTimeLoop = -1;  // game time when the held button takes effect; -1: never
  int usedLevel = 0;                // set when the last use began; 0: not used yet
  std::optional<bool> withoutMana;  // whether the next use is free; empty: not decided yet

  bool PlayAnimation(engine::Ref<Controller> source, bool state);
  void Activate(const DamageStruct& damage, engine::Ref<Controller> source, bool state);
  void CustomLongPress(engine::Ref<Controller> source);
  void OnDeactivate(const DamageStruct& damage, engine::Ref<Controller> source, int lvl);
  void OnExit(engine::Ref<Controller> source);
  // Whether this use works without mana, by chance. Decided once per payment, or if the answer is
  // no, until the button is released.
  bool GoesWithoutMana(const Character& hero);

 private:
  enum class Button { Refused, Waits, Plays };
  // `plays` is true for a press, and then returns whether the skill should play.
  Button takeButton(Controller& source, int level, bool& plays);
  Button takeHeld(float delays, bool& plays);
};
