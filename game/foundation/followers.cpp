#include "game/foundation/followers.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(ParticleToTarget, Target, system)

void ParticleToTarget::started() { UNBUILT(); }

void ParticleToTarget::frame() { UNBUILT(); }
