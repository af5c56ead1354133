/*
 * Passes the Particles on its object to the interface's batch, and needs that component to exist,
 * since both methods dereference it unchecked.
 */
#include "engine/ui/particle_image.h"

#include "engine/core/types/type.h"
#include "engine/render/batch.h"
#include "engine/render/particles.h"
#include "engine/scene/scene_object.h"

COMPONENT(engine::ParticleImage)

namespace engine {

void ParticleImage::created() {
  catchesPointer = false;
  Particles& particles = *get<Particles>();
  particles.inInterface = particles.unscaled = true;
  particles.inWorld = false;
}

void ParticleImage::paint(Painter& painter) const {
  const Particles& particles = *get<Particles>();
  painter.batch.additive(particles.glows ? 1 : 0);
  particles.paint(painter.batch, painter.place);
  // What is drawn next with this batch must not inherit the additive setting.
  painter.batch.additive(0);
}

}  // namespace engine
