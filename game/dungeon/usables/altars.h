#pragma once

#include <functional>
#include <vector>

#include "game/dungeon/usables/usable_object.h"
#include "game/foundation/constants.h"
#include "game/monsters/forward.h"

enum class DebuffTypes : int;

// What all altars share.
class Altar : public RestingUse {
 public:
  std::vector<engine::Ref<engine::SceneObject>> disableOnUse;
  std::vector<engine::Ref<engine::SceneObject>> enableOnUse;

  bool Condition(engine::Ref<Creature> hero) override;
  void DisableIUO() override;  // makes it rest without giving anything; for saves
  void showUse() override;     // the same, but also shows the particles of a use

 protected:
  void showUsed(bool isUsed) override;
};

// An altar that gives an effect.
class EffectAltar : public Altar {
 public:
  float chanceOnEnable = 0;  // of hiding each entry of randomEnableOnUse
  std::vector<engine::Ref<engine::SceneObject>> randomEnableOnUse;
  bool disableAnimationOnUse = false;

 protected:
  void showUsed(bool isUsed) override;
  void beginUse();
};

// Blesses the heroes of all players, and cures the one who uses it.
class UO_Altar : public EffectAltar {
 public:
  engine::Ref<Buff> effect;
  std::vector<DebuffTypes> removeEffects_OnUse;

  void OnUse() override;
  void cleanse();  // cures the user
};

// Gives a random buff or debuff.
class UO_AltarRandomEffect : public EffectAltar {
 public:
  std::vector<engine::Ref<Buff>> effects_buffs;
  std::vector<engine::Ref<Debuff>> effects_debuffs;
  int buff_customTimer = 30;  // seconds; 0: the effect's own
  int debuff_customTimer = 20;

  void OnUse() override;
};

// Creatures that an altar summons together.
struct RandomCreature {
  std::vector<engine::Ref<Mob>> creatures;
  int minFloor = 0;  // the depth must be greater than this
  float time = 0;    // lifetime in seconds
};

// Summons creatures. They replace those that the hero has from other altars.
class UO_AltarSpawnCreature : public Altar {
 public:
  bool immortalCreatures = true;
  std::vector<RandomCreature> creatures;
  bool randomCreature = false;  // false: the last entry that the depth allows
  c::Factions creatureFaction = c::Factions::Human;
  float rangeAroundTarget = 1;
  engine::Ref<Buff> buff;  // lasts as long as the creatures

  void OnUse() override;
};

// A crystal of a puzzle. For each hit, the location's script decides what happens to it.
class UO_ActivatedCrystal : public IUO {
 public:
  NESTED_ENUM(ActivateState, normal = 0, activatedAndWait = 1, failed = 2, success = 3)

  engine::Colour color_normal, color_activated, color_fail;
  engine::Ref<engine::Sprite> sr_bg, sr_top, sr_crystal, sr_light;
  engine::Ref<engine::Light> sflight;
  engine::Ref<engine::SceneObject> template_onAttack, template_onBreak;
  std::vector<engine::Ref<engine::Sound>> sfx_onAttack;
  engine::Ref<engine::Sound> sfx_onDestroy;
  std::function<ActivateState(engine::Ref<UO_ActivatedCrystal>)> onActivate;
  ActivateState currentState = ActivateState::normal;
  bool _wasFailed = false;  // used by the script
  engine::RoutineHandle tempRoutine;

  void Initialize() override;
  void OnUse() override;
  void SetState(ActivateState state);
  void ShakeCrystal(float time);
  void TryDoRed();
  void DeactivateCrystal();
  bool IsActivate() const;  // false: broken
  bool WasFailed() const { return _wasFailed; }
  void SetWasFailed() { _wasFailed = true; }
  engine::Routine ChangeColor(engine::Colour start, engine::Colour finish, float delay);

 private:
  engine::Routine blendTo(engine::Colour colour);
};
