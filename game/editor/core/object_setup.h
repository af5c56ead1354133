#pragma once

#include <vector>

#include "engine/core/component.h"

// Prepares a placed object for the editor, so that it can be seen and picked but does nothing else.
struct InEditor_MapObjectEditorSetup {
  using Root = engine::Ref<engine::SceneObject>;

  static constexpr const char* OtherLightSpriteTag = "OtherLight";  // never tinted

  static void DisableChildColliders(const Root& root);
  static void EnsureRootPickableColliderAndLayer(const Root& root);
  static void EnsureSpriteRendererLayer(const Root& root);
  static bool IsZone(const engine::SceneObject& object);  // zones surround other things
  // Returns what can be picked there. Zones come last: things inside them are more likely meant.
  static std::vector<engine::Ref<engine::Collider>> PickableAt(engine::Vec2 place);
  // Keeps furniture upright, however it is rotated. In the game, it does this by itself.
  static void SetUpright(const Root& root);
  // Otherwise, a trap's current animation colours would be saved.
  static void StopClips(const Root& root);

  // Gives placed things the colours of the brush, even if these were chosen at random.
  static void CaptureBrushSpriteColors(const Root& root, std::vector<engine::Colour>& output);
  static void ApplyBrushSpriteColors(const Root& root, const std::vector<engine::Colour>& colors);
};

// Part of templates: how they are shown in the editor's palette.
class InEditor_ObjCustomProps : public engine::Component {
 public:
  engine::Ref<engine::Picture> customPreview;  // empty: its first sprite
  engine::Vec2 customIconSize{1, 1};
};

// Not used by any template. Clicks on this part select `rootObject`.
class InEditor_SelectableObject : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> rootObject;
};
