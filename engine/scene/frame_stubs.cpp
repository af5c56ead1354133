#include "engine/scene/frame_steps.h"

// Steps whose facility has no body yet.
namespace engine::steps {

void deliverAnswers() {}
void animatePhysics(float) {}
void movePathAgents(float) {}
void pointAtColliders() {}
void runInterface() {}
void runTweens(float, float) {}
void animate(float, float) {}
void layOutInterface() {}
void drawInWorld(const CameraView&, Batch&) {}
void drawInterface(Batch&) {}
void forgetAnimation() {}
void forgetInterface() {}
void forgetNet() {}

}  // namespace engine::steps
