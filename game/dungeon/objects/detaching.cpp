/*
 * Takes objects out of their parent, either listed children when their holder is destroyed or the
 * object itself when it starts.
 */
#include "game/dungeon/objects/detaching.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/in_editor.h"

COMPONENT(DetachBeforeDestroy, objects)
COMPONENT(DetachOnSpawn)

void DetachBeforeDestroy::destroyed() {
  // Nothing is detached while the scene unloads, so the children go with it.
  if (!GameManager::Instance || engine::scenes::isUnloading(object().scene())) return;
  for (auto child = objects.rbegin(); child != objects.rend(); ++child)
    if (*child) (*child)->setParent({});
}

void DetachOnSpawn::started() {
  if (isInEditor()) return;
  object().setParent({});
  if (GameManager::isOnline()) engine::scenes::move(&object(), engine::scenes::active());
}
