#include "engine/scene/frame_steps.h"

#include "engine/physics/moved.h"

// Steps whose facility has no body yet.
namespace engine::steps {

void openStore() {}
void deliverAnswers() {}
void animatePhysics(float) {}
void movePathAgents(float) {}
void simulate(float) {}
void reportContacts() {}
void pointAtColliders() {}
void runInterface() {}
void runTweens(float, float) {}
void animate(float, float) {}
void layOutInterface() {}
void flushStore() {}
void drawInWorld(const CameraView&, Batch&) {}
void drawInterface(Batch&) {}
void forgetPhysics() {}
void forgetAnimation() {}
void forgetInterface() {}
void forgetStore() {}
void forgetNet() {}

}  // namespace engine::steps

namespace engine {
void physicsMoved(SceneObject&) {}
}  // namespace engine
