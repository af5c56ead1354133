#include "game/combat/custom_network.h"

#include "engine/core/unbuilt.h"

engine::Ref<engine::SceneObject> CustomNetwork::Instantiate(engine::Ref<engine::SceneObject> go,
                                                            engine::Vec3 position, float rotation) {
  return UNBUILT();
}

engine::Ref<engine::SceneObject> CustomNetwork::Instantiate(const std::string& path,
                                                            engine::Vec3 position, float rotation) {
  return UNBUILT();
}

void CustomNetwork::DisableReaction(engine::Ref<engine::SceneObject> entity) { UNBUILT(); }
