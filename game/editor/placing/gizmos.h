#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "engine/core/component.h"

// Covers cells that its picture does not show.
class IInEditorSelectionGizmo {
 public:
  virtual ~IInEditorSelectionGizmo() = default;
  virtual void CollectSelectionGizmos(std::vector<engine::Rect>& shapes) const = 0;
};

// Outlines those cells while such a thing is selected.
class InEditor_SelectionGizmoRenderer : public engine::Component {
 public:
  using Thing = engine::Ref<engine::SceneObject>;

  Thing prefab_wireCube;  // a closed line, for each shape

  void SyncSelection(const std::vector<Thing>& selected);
  void DisableAll() { SyncSelection({}); }

 private:
  struct Entry {
    Thing container;
    std::uint32_t placeVersion;  // of the thing, when it was outlined
  };
  void outline(const Thing& thing);
  std::map<Thing, Entry> _entries;
};
