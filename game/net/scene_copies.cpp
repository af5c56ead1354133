#include "game/net/scene_copies.h"

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/net/entity.h"
#include "engine/net/session.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "game/monsters/saveable.h"
#include "game/persistence/object_states.h"

using engine::Ref;
using engine::SceneObject;

namespace {

std::string sharedNameOf(const SceneObject& object) {
  const auto entity = object.get<engine::net::Entity>();
  const auto saved = object.get<SavingObject>();
  if (entity && !entity->sharedName.empty()) return entity->sharedName;
  return saved && !saved->path.empty() ? saved->GetClearPath() : object.templateName();
}

}  // namespace

bool sharing::hasTemplate(const SceneObject& object) {
  const auto model = engine::resources::find<SceneObject>(sharedNameOf(object));
  return model && model->get<engine::net::Entity>();
}

void sharing::detachAll(SceneObject& object) {
  for (const auto& entity :
       object.getAllInChildren<engine::net::Entity>(SceneObject::Inactive::Include))
    if (hasTemplate(entity->object())) entity->object().setParent({});
}

void sharing::attach(SceneObject& object) {
  if (object.parent() && !hasTemplate(object)) return;
  if (const auto entity = object.get<engine::net::Entity>())
    entity->sharedName = sharedNameOf(object);
  if (!engine::net::attach(&object) && engine::net::connected())
    engine::log::error("No other player can see " + object.name, &object);
}

void sharing::shareChanges(const SceneObject& object) {
  const auto entity = object.get<engine::net::Entity>();
  const auto& properties = entity->state().all();
  const auto found =
      std::ranges::find(properties, "Kept", [](const auto* property) { return property->name(); });
  if (found == properties.end()) return;
  auto& kept = dynamic_cast<engine::net::Text&>(**found);
  if (entity->isOwner()) return kept(object_states::sharedState(object));
  entity->state().changed("Kept").add(entity.get(), [entity, &kept](int) {
    object_states::applySharedState(entity->object(), kept());
  });
}

Ref<SceneObject> sharing::replace(SceneObject& old, const Ref<SceneObject>& model) {
  if (!model) return {};
  if (const auto body = old.get<engine::Body>()) body->kind(engine::Body::Kind::Kinematic);
  if (const auto collider = old.get<engine::Collider>()) collider->setEnabled(false);
  return engine::net::spawn(model, old.position(), old.angle());
}

// Old saves may contain a folder that no longer exists, so the name alone is tried as well.
Ref<SceneObject> sharing::templateOf(const SceneObject& object) {
  const auto saved = object.get<SavingObject>();
  if (!saved || saved->path.empty()) return {};
  if (const auto model = engine::resources::find<SceneObject>(saved->path)) return model;
  return engine::resources::find<SceneObject>(saved->path.substr(saved->path.rfind('/') + 1));
}
