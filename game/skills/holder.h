#pragma once

#include <optional>

#include "engine/core/types/values.h"
#include "game/combat/forward.h"
#include "game/foundation/constants.h"
#include "game/heroes/forward.h"
#include "game/skills/forward.h"

enum class SkillType : int;

// A skill and its owner's level.
class SkillHolder {
 public:
  SkillHolder() = default;
  SkillHolder(engine::Ref<CharacterSkill> skill, int lvl, CharacterStats customLvlStat)
      : skill(skill), lvl(lvl), customLvlStat(customLvlStat) {}

  engine::Ref<CharacterSkill> skill;
  int lvl = 0;
  CharacterStats customLvlStat = CharacterStats::_null;  // gives the level instead of the store

  int GetLvlFull(engine::Ref<Character> character, SkillType skillType) const;
  void LoadSkill();
  void SaveSkill() const;
};

// The skill in a slot, with its running use. source: the caster.
class CharacterSkillHolder : public SkillHolder {
 public:
  using SkillHolder::SkillHolder;

  bool wasPressed = false;          // the button is held, or the skill is switched on
  int chargeCounter = 0;            // steps reached; -1: fully charged
  float nextActivateTimeLoop = -1;  // game time at which the held button acts; -1: never
  int usedLevel = 0;  // fixed as the last use began, whatever he learns or spends; 0: no use yet
  std::optional<bool> withoutMana;  // whether the next payment may do without; none: not asked yet

  bool PlayAnimation(engine::Ref<Controller> source, bool state);
  void Activate(const DamageStruct& damage, engine::Ref<Controller> source, bool state);
  void CustomLongPress(engine::Ref<Controller> source);
  void OnDeactivate(const DamageStruct& damage, engine::Ref<Controller> source, int lvl);
  void OnExit(engine::Ref<Controller> source);
  // By chance some cast on without mana. The answer holds until the payment, a refusal until the
  // button is let go.
  bool GoesWithoutMana(const Character& hero);

 private:
  enum class Button { Refused, Waits, Plays };
  // plays: in, whether it is a press; out, what the skill is to play.
  Button takeButton(Controller& source, int level, bool& plays);
  Button takeHeld(float delays, bool& plays);
};
