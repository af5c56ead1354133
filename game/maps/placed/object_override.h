#pragma once

#include "engine/core/values.h"

class Container;

// What a map or its scenario changes in an object.
struct QD_ObjectScenarioPropertiesSnapshotUtility {
  static int ReadContainerHp(const engine::Ref<Container>& container);  // none: 0
  static void ApplyContainerHp(const engine::Ref<Container>& container, int hp);
};
