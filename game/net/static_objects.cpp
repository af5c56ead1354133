#include "game/net/static_objects.h"

#include "engine/animation/animator.h"
#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/net/session.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/traps/floor_traps.h"
#include "game/dungeon/usables/levers.h"
#include "game/monsters/saveable.h"
#include "game/net/scene_copies.h"

COMPONENT(StaticNetworkObject, instantiateOnAwake)
COMPONENT(StaticObjectCustomController, disableAnimations, disableEnabledTrap, customObjectsArray,
          instantiateOnAwake)

using engine::Ref;
using engine::SceneObject;

namespace {

void share(SceneObject& object, bool isAttached, bool& replaces) {
  if (!net::connected() || !sharing::hasTemplate(object)) return;
  if (object.parent()) {
    object.setParent({});
    replaces = true;
  }
  if (isAttached) return;
  if (net::isClient()) return object.setActive(false);
  if (!replaces) {
    sharing::detachAll(object);
    return sharing::attach(object);
  }
  const auto saved = object.get<SavingObject>();
  if (!saved) return;
  try {
    sharing::replace(object, sharing::templateOf(object));
  } catch (const std::exception& e) {
    engine::log::error("CAN'T INST STATIC OBJ [" + saved->path + "]\n" + e.what(), &object);
  }
  engine::destroy(Ref(&object));
}

}  // namespace

void StaticNetworkObject::started() { share(object(), isAttached(), instantiateOnAwake); }

void StaticNetworkObject::Attached() { sharing::shareChanges(entity()->object()); }

void StaticObjectCustomController::started() { share(object(), isAttached(), instantiateOnAwake); }

// --- Moving parts ---

void StaticObjectCustomController::Attached() {
  if (isOwner()) return;
  if (const auto clips = get<engine::ClipPlayer>(); clips && disableAnimations)
    clips->setEnabled(false);
  if (const auto trap = get<TrapEnableDisable>(); trap && disableEnabledTrap)
    trap->setEnabled(false);
  state().changed("ObjectsArray[]").add(this, [this](int) { OnObjectsUpdated(); });
  // Otherwise, the copy's own lever would start parts that were stopped earlier.
  if (const auto lever = object().getInChildren<UO_Switch>()) lever->ignoreStartState = true;
  OnObjectsUpdated();
}

void StaticObjectCustomController::SimulateOwner() {
  auto& parts = state().ObjectsArray;
  for (int i = 0; i < std::min(parts.length(), int(customObjectsArray.size())); ++i) {
    const auto& part = customObjectsArray[std::size_t(i)];
    if (!part) continue;
    parts[i].ObjectEnabled(part->isActiveInHierarchy());
    if (!part->isActiveInHierarchy()) continue;
    const float angle = part->localAngle();
    parts[i].ObjectPosition(part->localPosition());
    parts[i].ObjectRotation(angle - 360 * std::floor(angle / 360));
    parts[i].ObjectScale(part->localScale());
  }
}

void StaticObjectCustomController::OnObjectsUpdated() {
  if (!isAttached()) return;
  auto& parts = state().ObjectsArray;
  for (int i = 0; i < std::min(parts.length(), int(customObjectsArray.size())); ++i) {
    const auto& part = customObjectsArray[std::size_t(i)];
    if (!part) continue;
    part->setActive(parts[i].ObjectEnabled());
    if (!part->isActive()) continue;
    const engine::Vec3 at = parts[i].ObjectPosition(), scale = parts[i].ObjectScale();
    part->localPosition({at.x, at.y, part->localPosition().z});
    part->localAngle(parts[i].ObjectRotation());
    part->localScale({scale.x, scale.y});
  }
}
