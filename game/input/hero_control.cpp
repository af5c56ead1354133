/*
 * Defines the construction, engine callbacks, score and camera methods of PlayerController. Just
 * created does a step of its own before UNBUILT(), by calling its base class.
 */
#include "game/input/player_controller.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

// ThrowShield, LastSkillCustomLongPress and Evnt_BerserkerAura are methods, defined in
// hero_skills.cpp, so renaming them there affects this list.
COMPONENT(PlayerController, characterSkillHolder_Spd, characterSkillHolder_Str,
          characterSkillHolder_Spec, SE_StopOtherSkills, chargeParticles_Template, canRunInStealth,
          canDushInStealth, score, DushSounds, _playerID, sprintTrailsActive, sprintTrails,
          clearedFloors, LastSkillCustomLongPress, ThrowShield, Evnt_BerserkerAura)

PlayerController::PlayerController() = default;

PlayerController::~PlayerController() = default;

void PlayerController::created() {
  // An override replaces the base version, so Controller's own setup runs just because it is
  // called here, ahead of anything that is particular to players.
  Controller::created();
  UNBUILT();
}

void PlayerController::started() { UNBUILT(); }

void PlayerController::frame() { UNBUILT(); }

void PlayerController::physicsStep() { UNBUILT(); }

void PlayerController::Init() { UNBUILT(); }

void PlayerController::SetController(bool value) { UNBUILT(); }

void PlayerController::AddScore(int value) { UNBUILT(); }

void PlayerController::ClearedFloorsSet(int value) { UNBUILT(); }

void PlayerController::ShakeCameraInstance(float time, float strength, bool ignoreControlled) {
  UNBUILT();
}
