#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "engine/core/component.h"

// Outlines the cells of a selected thing that its picture does not show.
class InEditor_SelectionGizmoRenderer : public engine::Component {
 public:
  using Thing = engine::Ref<engine::SceneObject>;

  Thing prefab_wireCube;  // closed line, one per shape

  void SyncSelection(const std::vector<Thing>& selected);
  void DisableAll() { SyncSelection({}); }

 private:
  struct Entry {
    Thing container;
    std::uint32_t placeVersion;  // of the thing, when the outline was drawn
  };
  void outline(const Thing& thing);
  std::map<Thing, Entry> _entries;
};
