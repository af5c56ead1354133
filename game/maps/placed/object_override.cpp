#include "game/maps/placed/object_override.h"

#include "engine/scene/scene_object.h"
#include "game/dungeon/objects/container.h"
#include "game/net/container.h"

using Utility = QD_ObjectScenarioPropertiesSnapshotUtility;

int Utility::ReadContainerHp(const engine::Ref<Container>& container) {
  return container ? engine::toIntNearest(container->hp) : 0;
}

void Utility::ApplyContainerHp(const engine::Ref<Container>& container, int hp) {
  if (!container) return;
  container->hp = float(hp);
  auto shared = container->get<ContainerNetworkController>();
  if (const auto parent = container->object().parent(); !shared && parent)
    shared = parent->get<ContainerNetworkController>();
  if (shared) shared->UpdateStateHP();
}
