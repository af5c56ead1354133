#pragma once

#include <string>

#include "engine/core/component.h"
#include "game/combat/forward.h"

// What lists show of a creature beside its name. Any answer may be none.
struct QD_ScenarioCreatureRowVisuals {
  using Picture = engine::Ref<engine::Picture>;
  using Root = engine::Ref<engine::SceneObject>;

  static Picture TryGetSpriteFromCreature(const engine::Ref<Creature>& creature);
  static Picture ExtractSpriteFromHierarchy(const Root& root);
  // Some creatures only get their looks when they are made.
  static Picture TryGetSpriteFromTemplate(const Root& model);
  static Picture TryGetSpriteFromResourcesPath(const std::string& resourcesPath);
  static Picture TryGetSpriteForSpawnRowPrefabPath(const std::string& prefabPath);
};
