#pragma once

#include <vector>

#include "engine/core/component.h"

// Draws lines from selected things to their partners: the other end of a teleport, or a door's key.
class ConnectionsLineRenderer : public engine::Component {
 public:
  using Thing = engine::Ref<engine::SceneObject>;
  struct LineClass {
    Thing root, target;
    engine::Ref<engine::Line> lineRenderer;

    bool IsActive() const;
    void DrawLines() const;
  };

  Thing prefab_lineRenderer;
  std::vector<LineClass> lineRenderers;

  void lateFrame() override;
  void TryAdd(const Thing& thing);
  void TryRemove(const Thing& thing);
  void DisableAll();

 private:
  static Thing partnerOf(const Thing& thing);
};
