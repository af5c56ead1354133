#include "game/combat/custom_network.h"

#include "engine/assets/resources.h"
#include "engine/scene/scene_object.h"

engine::Ref<engine::SceneObject> CustomNetwork::Instantiate(engine::Ref<engine::SceneObject> go,
                                                            engine::Vec3 position, float rotation) {
  if (!go) return {};
  return engine::spawn(go, engine::Place{position, rotation});
}
engine::Ref<engine::SceneObject> CustomNetwork::Instantiate(const std::string& path,
                                                            engine::Vec3 position, float rotation) {
  return Instantiate(engine::resources::find<engine::SceneObject>(path), position, rotation);
}
void CustomNetwork::DisableReaction(engine::Ref<engine::SceneObject> entity) {}
