#pragma once

#include <vector>

#include "engine/core/types/values.h"
#include "game/combat/forward.h"

// Particles and sounds while a hero charges a skill.
struct ChargeParticles {
  std::vector<engine::Ref<engine::SceneObject>> prefabs;
  engine::Ref<engine::Sound> sfx_onStart;
  engine::Ref<engine::Sound> sfx_onCharge;  // for each step
  engine::Ref<engine::Sound> sfx_onComplete;

  void PlaySfxOnStart(engine::Ref<Controller> source) const;
  void PlaySfxOnCharge(engine::Ref<Controller> source) const;
  void PlaySfxOnComplete(engine::Ref<Controller> source) const;
  void SpawnParticles(engine::Ref<Controller> source) const;
  void DisableParticles(engine::Ref<Controller> source) const;
};
