#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/maps/lists/dropdowns.h"
#include "game/scenario/model/creature_tags.h"

class UniqueObjOnScene;

// Finds the id that scenarios use for something on the map that the author has clicked on. If there
// is none, userMessage says why.
struct QD_ScenarioObjectPickResolve {
  using Thing = engine::Ref<engine::SceneObject>;

  static std::vector<Thing> GetCollidersUnderCursor(engine::Vec2 worldPoint);  // zones last
  static Thing ResolveSavedObjectRoot(const Thing& hit);
  static bool TryResolveUniqueId(const Thing& hit, QD_MapObjectDropdownMode mode,
                                 std::string& uniqueId, std::string& userMessage);
  static engine::Vec2 GetFocusWorldPosition(const engine::Ref<UniqueObjOnScene>& uniq);
};

// The same for creatures, which get their id when they are first picked.
struct QD_ScenarioCreaturePickResolve {
  using Thing = engine::Ref<engine::SceneObject>;

  static Thing ResolveMapCreatureRoot(const Thing& hit);  // may be empty
  static bool TryResolveMapCreatureId(const Thing& hit, std::string& mapCreatureId,
                                      std::string& userMessage);
  static engine::Vec2 GetFocusWorldPosition(
      const engine::Ref<QD_ScenarioMapCreatureIdentity>& identity);
};
