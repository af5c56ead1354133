#include "engine/net/entity.h"

#include "engine/net/exchange.h"
#include "engine/net/session_state.h"

COMPONENT(engine::net::Entity, stateClass, sharedName, outlivesScenes, endsWithSession, isGuestsToo)
COMPONENT(engine::net::EntityListener)

namespace engine::net {

bool Entity::isOwner() const { return id_ && owner() == ownNumber_; }
int Entity::owner() const { return Exchange::ownerOf(id_); }

State& Entity::state() const {
  if (!state_) throw std::logic_error("the entity was never attached");
  return *state_;
}

void Entity::destroyed() { Exchange::detach(*this); }

Ref<Entity> EntityListener::entity() const { return object().getInParents<Entity>(); }

bool attach(const Ref<SceneObject>& object) {
  const Ref<Entity> entity = object->get<Entity>();
  return entity && Exchange::attach(*entity);
}

// --- What the rules ask ---

bool isShared(const SceneObject& object) {
  if (object.isTemplate()) return isSharedTemplate(object);
  if (!connected()) return false;
  const Ref<Entity> entity = object.get<Entity>();
  return entity && entity->isAttached();
}

bool decides(const SceneObject& object) {
  if (!connected()) return true;
  const Ref<Entity> entity = object.get<Entity>();
  return !entity || !entity->isAttached() || entity->isOwner();
}

Ref<SceneObject> spawn(const Ref<SceneObject>& model, Vec3 position, float angle) {
  const Ref<SceneObject> made = engine::spawn(model, {position, angle});
  if (made && connected()) try {
      attach(made);
    } catch (...) {
      engine::destroy(made);  // the caller will try again
      throw;
    }
  return made;
}

// Only its owner can destroy it, for all games.
void destroy(const Ref<SceneObject>& object) {
  if (object && decides(*object)) engine::destroy(object);
}

}  // namespace engine::net
