#include "game/skills/effects/charge_particles.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "game/foundation/show.h"
#include "game/skills/caster.h"

RECORD(ChargeParticles, prefabs, sfx_onStart, sfx_onCharge, sfx_onComplete)

using engine::Ref;

void ChargeParticles::PlaySfxOnStart(Ref<Controller> source) const {
  show::sound(source->object().position(), sfx_onStart);
}

void ChargeParticles::PlaySfxOnCharge(Ref<Controller> source) const {
  show::sound(source->object().position(), sfx_onCharge);
}

void ChargeParticles::PlaySfxOnComplete(Ref<Controller> source) const {
  show::sound(source->object().position(), sfx_onComplete);
}

void ChargeParticles::SpawnParticles(Ref<Controller> source) const {
  const auto [entry, isNew] = playerOf(source)->spawnedBySkillCharge.try_emplace(this);
  if (isNew)
    for (const Ref<engine::SceneObject>& model : prefabs)
      entry->second.push_back(
          engine::spawn(model, engine::Place{source->object().position()}, &source->object()));
  else
    for (const Ref<engine::SceneObject>& particles : entry->second) {
      particles->setActive(false);
      particles->setActive(true);  // restarts them
    }
}

void ChargeParticles::DisableParticles(Ref<Controller> source) const {
  const auto& spawned = playerOf(source)->spawnedBySkillCharge;
  if (const auto entry = spawned.find(this); entry != spawned.end())
    for (const Ref<engine::SceneObject>& particles : entry->second) particles->setActive(false);
}
