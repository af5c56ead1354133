#pragma once

#include <string>

#include "engine/core/component.h"
#include "game/combat/forward.h"

// Finds pictures of creatures for lists. The results may be empty.
struct QD_ScenarioCreatureRowVisuals {
  using Picture = engine::Ref<engine::Picture>;
  using Root = engine::Ref<engine::SceneObject>;

  static Picture TryGetSpriteFromCreature(const engine::Ref<Creature>& creature);
  static Picture ExtractSpriteFromHierarchy(const Root& root);
  // Creates a copy if needed, because some creatures only get their appearance at run time.
  static Picture TryGetSpriteFromTemplate(const Root& model);
  static Picture TryGetSpriteFromResourcesPath(const std::string& resourcesPath);
  static Picture TryGetSpriteForSpawnRowPrefabPath(const std::string& prefabPath);
};
