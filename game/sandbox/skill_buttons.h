#pragma once

#include "engine/core/component.h"
#include "game/input/forward.h"
#include "game/skills/forward.h"

// Presses a hero's first three skills, carries them out when his clips say so, and charges them
// while their button is held.
class SandboxSkills : public engine::Component {
 public:
  void started() override;
  void frame() override;

  // Moments of clips
  void AttackEvent(float) { strike(); }
  void ArchEvent(float) { strike(); }
  void ExplosionEvent(int) { strike(); }
  void ChangeAlpha() { strike(); }
  void ThrowShield() { strike(); }

 private:
  void press(CharacterSkillHolder& holder);
  void release(CharacterSkillHolder& holder);
  void charge(CharacterSkillHolder& holder);
  void unleash(CharacterSkillHolder& holder);
  void strike();
  void end(CharacterSkillHolder& holder);

  engine::Ref<PlayerController> ctrl_;
  CharacterSkillHolder* waiting_ = nullptr;  // for its clip
};
