#include "engine/scene/frame_steps.h"

// Steps whose facility has no body yet.
namespace engine::steps {

void deliverAnswers() {}
void forgetNet() {}

}  // namespace engine::steps
