#include "game/net/custom_network.h"

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/net/session.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/combat/controller/controller.h"

using engine::Ref;
using engine::SceneObject;

Ref<SceneObject> CustomNetwork::Instantiate(Ref<SceneObject> go, engine::Vec3 position,
                                            float rotation) {
  if (!go) return {};
  engine::Place place{position, rotation};
  if (Controller::IsConnected() && engine::net::isShared(*go)) try {
      return engine::net::spawn(go, position, rotation);
    } catch (const std::exception& e) {
      engine::log::error("[Network] Cannot instantiate object: " + go->name +
                         "\nException: " + e.what());
    }
  return engine::spawn(go, place);
}

Ref<SceneObject> CustomNetwork::Instantiate(const std::string& path, engine::Vec3 position,
                                            float rotation) {
  return Instantiate(engine::resources::find<SceneObject>(path), position, rotation);
}

void CustomNetwork::DisableReaction(Ref<SceneObject> entity) {
  if (!entity || !Controller::IsConnected() || !engine::net::isShared(*entity) ||
      engine::net::decides(*entity))
    return;
  for (const Ref<engine::Sprite>& sprite :
       entity->getAllInChildren<engine::Sprite>(SceneObject::Inactive::Include))
    sprite->colour = {0, 0, 0, 0};
}
