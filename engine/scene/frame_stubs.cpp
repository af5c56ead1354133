#include "engine/scene/frame_steps.h"

// Steps whose facility has no body yet.
namespace engine::steps {

void deliverAnswers() {}
void pointAtColliders() {}
void runInterface() {}
void layOutInterface() {}
void drawInWorld(const CameraView&, Batch&) {}
void drawInterface(Batch&) {}
void forgetInterface() {}
void forgetNet() {}

}  // namespace engine::steps
