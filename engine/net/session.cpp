#include "engine/net/session.h"

#include "engine/scene/scene_object.h"

namespace engine::net {

Ref<SceneObject> spawn(const Ref<SceneObject>& model, Vec3 position, float angle) {
  return engine::spawn(model, {position, angle});
}
void destroy(const Ref<SceneObject>& object) { engine::destroy(object); }

}  // namespace engine::net
